#include "Http.h"

#include <curl/curl.h>

#include <atomic>
#include <mutex>
#include <new>
#include <thread>
#include <utility>

#include "Application.h"

namespace {

constexpr const char* kSchemes = "http,https";
constexpr long kMostRedirects = 10;
constexpr std::size_t kLargestAnswer = 16 << 20;
constexpr int kLongestSleep = 60000;  // milliseconds; new requests and the end wake the thread up

/// One request on its way.
class Transfer {
 public:
  Transfer(std::uint64_t number, HttpRequest asked)
      : number(number), request(std::move(asked)), easy(curl_easy_init()) {
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, kSchemes);
    set(CURLOPT_REDIR_PROTOCOLS_STR, kSchemes);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, kMostRedirects);
    set(CURLOPT_ACCEPT_ENCODING, "");  // whatever the library can unpack
    set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a name server that does not answer must not hold up the end of the program
    set(CURLOPT_WRITEFUNCTION, &Transfer::receive);
    set(CURLOPT_WRITEDATA, &response);
    // What is packed can be small and still too much, and the other way round.
    set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(kLargestAnswer));
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &Transfer::watch);
    setMethod();
    for (const auto& [name, value] : request.headers) {
      // With a semicolon the header is sent even though it is empty.
      headers = curl_slist_append(headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
    }
    set(CURLOPT_HTTPHEADER, headers);
  }
  ~Transfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }
  Transfer(const Transfer&) = delete;

  HttpReply reply(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    HttpReply answer{.isError = result != CURLE_OK, .url = std::move(request.url)};
    if (answer.isError) return answer;
    answer.status = static_cast<int>(status);
    answer.response = std::move(response);
    return answer;
  }

  const std::uint64_t number;
  HttpRequest request;
  CURL* const easy;

 private:
  template <class V>
  void set(CURLoption option, V value) {
    curl_easy_setopt(easy, option, value);
  }

  void setMethod() {
    if (request.method == "HEAD") {
      set(CURLOPT_NOBODY, 1L);
      return;
    }
    if (request.method != "GET" || !request.body.empty()) {
      set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
      set(CURLOPT_POSTFIELDS, request.body.data());
    }
    // POST must stay unnamed: a redirection may turn it into GET.
    if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }

  // These two are called by the library, which knows nothing of exceptions. Another answer than expected ends the
  // transfer.
  static std::size_t receive(const char* bytes, std::size_t, std::size_t count, std::string* response) noexcept {
    if (count > kLargestAnswer - response->size()) return CURL_WRITEFUNC_ERROR;
    try {
      response->append(bytes, count);
      return count;
    } catch (const std::bad_alloc&) {
      return CURL_WRITEFUNC_ERROR;
    }
  }
  static int watch(void*, curl_off_t, curl_off_t received, curl_off_t, curl_off_t) noexcept {
    return received > static_cast<curl_off_t>(kLargestAnswer);
  }

  curl_slist* headers = nullptr;
  std::string response;
};

/// Whether a part of a request would bring further lines, and with them headers of its own, into it.
bool hasLineBreak(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; }

bool isSendable(const HttpRequest& request) {
  if (request.method.empty() || hasLineBreak(request.method) || hasLineBreak(request.url)) return false;
  for (const auto& [name, value] : request.headers) {
    if (hasLineBreak(name) || hasLineBreak(value)) return false;
  }
  return true;
}

}  // namespace

/// Carries requests on a thread of its own, so that no frame waits for names, certificates or servers. Callbacks never
/// come here.
class Http::Transfers {
 public:
  Transfers() : multi((curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init())), thread([this] { work(); }) {}
  ~Transfers() {
    isEnding = true;
    curl_multi_wakeup(multi);
    thread.join();
    for (auto& [easy, transfer] : running) curl_multi_remove_handle(multi, easy);
    running.clear();
    curl_multi_cleanup(multi);
    curl_global_cleanup();
  }

  void add(std::uint64_t number, HttpRequest request) {
    {
      const std::lock_guard lock(mutex);
      asked.emplace_back(number, std::move(request));
    }
    curl_multi_wakeup(multi);
  }

  std::vector<Answer> takeAnswers() {
    const std::lock_guard lock(mutex);
    return std::exchange(answers, {});
  }

 private:
  void work() {
    while (!isEnding) {
      startAsked();
      int count = 0;
      curl_multi_perform(multi, &count);
      while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
        if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
      }
      curl_multi_poll(multi, nullptr, 0, kLongestSleep, nullptr);
    }
  }

  void startAsked() {
    std::vector<std::pair<std::uint64_t, HttpRequest>> starting;
    {
      const std::lock_guard lock(mutex);
      starting.swap(asked);
    }
    for (auto& [number, request] : starting) {
      auto transfer = std::make_unique<Transfer>(number, std::move(request));
      CURL* const easy = transfer->easy;
      running.emplace(easy, std::move(transfer));
      curl_multi_add_handle(multi, easy);
    }
  }

  void finish(CURL* easy, CURLcode result) {
    const auto transfer = std::move(running.extract(easy).mapped());
    curl_multi_remove_handle(multi, easy);
    Answer answer{transfer->number, transfer->reply(result)};
    const std::lock_guard lock(mutex);
    answers.push_back(std::move(answer));
  }

  CURLM* const multi;
  std::map<CURL*, std::unique_ptr<Transfer>> running;  // the thread's own
  std::mutex mutex;                                    // for the two lists
  std::vector<std::pair<std::uint64_t, HttpRequest>> asked;
  std::vector<Answer> answers;
  std::atomic<bool> isEnding = false;
  std::thread thread;  // last, so that it finds everything in place
};

Http::Http(bool isFake) : isFake(isFake) {}
Http::~Http() = default;

void Http::request(HttpRequest request, HttpCallback callback) {
  const std::uint64_t number = ++requests;
  waiting.emplace(number, std::move(callback));
  if (!isFake && !fake && isSendable(request)) {
    if (!transfers) transfers = std::make_unique<Transfers>();
    transfers->add(number, std::move(request));
    return;
  }
  std::optional<HttpReply> reply = fake ? fake(request) : std::nullopt;
  if (!reply) reply = HttpReply{.isError = true};
  reply->url = std::move(request.url);
  ownAnswers.push_back({number, *std::move(reply)});
}

void Http::update() {
  std::vector<Answer> answers = std::exchange(ownAnswers, {});
  if (transfers) {
    for (Answer& answer : transfers->takeAnswers()) answers.push_back(std::move(answer));
  }
  for (const Answer& answer : answers) {
    const auto entry = waiting.extract(answer.request);
    app().guard([&] { entry.mapped()(answer.reply); });
  }
}

void Http::endAll() { std::exchange(waiting, {}).clear(); }

std::string escapeUrl(std::string_view text) {
  if (text.empty()) return {};  // the library would look for its end
  char* const escaped = curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size()));
  std::string result = escaped ? escaped : "";
  curl_free(escaped);
  return result;
}

std::string unescapeUrl(std::string_view text) {
  if (text.empty()) return {};
  int length = 0;
  char* const plain = curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length);
  std::string result(plain ? plain : "", static_cast<std::size_t>(length));
  curl_free(plain);
  return result;
}

std::string_view withoutWebScheme(std::string_view url) {
  for (const std::string_view scheme : {"http://", "https://"}) {
    if (url.starts_with(scheme)) return url.substr(scheme.size());
  }
  return {};
}
