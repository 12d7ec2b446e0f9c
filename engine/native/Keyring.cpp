#include "Keyring.h"

#include <dlfcn.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <future>
#include <optional>

#include "Application.h"
#include "NativeInterface.h"

namespace {

constexpr const char* kLibrary = "libsecret-1.so.0";
constexpr const char* kNameAttribute = "name";
constexpr std::chrono::seconds kFarewell(1);  // for what is being stored when the program ends

/// The system's library for secrets, as far as it is needed here. It stays loaded as long as the program.
class SecretLibrary {
 public:
  explicit SecretLibrary(const std::string& program) : handle(dlopen(kLibrary, RTLD_NOW)) {
    if (!handle) return;
    find(newSchema, "secret_schema_new");
    find(lookup, "secret_password_lookup_sync");
    find(store, "secret_password_store_sync");
    find(clear, "secret_password_clear_sync");
    find(freeText, "secret_password_free");
    find(newCancellable, "g_cancellable_new");
    find(cancelAll, "g_cancellable_cancel");
    if (!isWhole) return;
    constexpr int kNoFlags = 0, kText = 0;
    schema = newSchema(program.c_str(), kNoFlags, kNameAttribute, kText, nullptr);
    cancellable = newCancellable();
  }

  std::optional<std::string> read(const std::string& name) const {
    char* const found = schema ? lookup(schema, cancellable, nullptr, kNameAttribute, name.c_str(), nullptr) : nullptr;
    if (!found) return std::nullopt;
    std::string text = found;
    freeText(found);
    return text;
  }
  void write(const std::string& name, const std::optional<std::string>& text) const {
    if (!schema) return;
    if (!text) {
      clear(schema, cancellable, nullptr, kNameAttribute, name.c_str(), nullptr);
    } else {
      constexpr const char* kUsualKeyring = nullptr;
      store(schema, kUsualKeyring, name.c_str(), text->c_str(), cancellable, nullptr, kNameAttribute, name.c_str(),
            nullptr);
    }
  }
  /// Ends what still waits for an answer, in whatever thread.
  void cancel() const {
    if (cancellable) cancelAll(cancellable);
  }

 private:
  template <class Function>
  void find(Function& function, const char* name) {
    function = reinterpret_cast<Function>(dlsym(handle, name));
    isWhole = isWhole && function;
  }

  void* handle;
  bool isWhole = true;
  void* schema = nullptr;
  void* cancellable = nullptr;
  // The attributes come last, by name and value.
  void* (*newSchema)(const char* name, int flags, ...) = nullptr;
  char* (*lookup)(const void* schema, void* cancellable, void** error, ...) = nullptr;
  int (*store)(const void* schema, const char* keyring, const char* label, const char* text, void* cancellable,
               void** error, ...) = nullptr;
  int (*clear)(const void* schema, void* cancellable, void** error, ...) = nullptr;
  void (*freeText)(char* text) = nullptr;
  void* (*newCancellable)() = nullptr;
  void (*cancelAll)(void* cancellable) = nullptr;
};

class Keyring : public Counted {
 public:
  ~Keyring() override {
    if (last.valid() && last.wait_for(kFarewell) != std::future_status::ready && library) library.load()->cancel();
    last = {};  // waits for its end
    delete library;
  }

  void read(const std::string& name, const Callable& answer) {
    start([name](const SecretLibrary& secrets) { return secrets.read(name); });
    handOver(last, answer);
  }
  void write(const std::string& name, const std::optional<std::string>& text) {
    start([name, text](const SecretLibrary& secrets) {
      secrets.write(name, text);
      return std::nullopt;
    });
  }

 private:
  using Found = std::shared_future<std::optional<std::string>>;
  using Work = std::function<std::optional<std::string>(const SecretLibrary&)>;

  /// One after the other, in threads of their own.
  void start(const Work& work) {
    auto run = [this, work, program = app().settings.identifier, before = std::move(last)]() mutable {
      if (before.valid()) before.wait();
      before = {};
      if (!library) library = new SecretLibrary(program);
      return work(*library);
    };
    last = std::async(std::launch::async, std::move(run)).share();
  }

  /// Looks in every frame whether it is there.
  static void handOver(const Found& found, const Callable& answer) {
    app().native.answerLater([found, answer] {
      if (found.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return handOver(found, answer);
      answer(found.get());
    });
  }

  std::atomic<SecretLibrary*> library = nullptr;
  Found last;
};

}  // namespace

Record desktopKeyring() {
  const auto keyring = make<Keyring>();
  return {{"read", [keyring](std::string name, Callable answer) { keyring->read(name, answer); }},
          {"write", [keyring](std::string name, std::optional<std::string> text) { keyring->write(name, text); }}};
}
