#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <utility>

#include "Error.h"

/// The base of everything that is shared: it carries the number of its owners.
/// Make such an object with `make<T>(...)`; `Ref` and `Weak` to it work from inside its constructor on.
/// One that is a member or stands on the stack is simply never ended by its `Ref`s.
class Counted {
 public:
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;

  /// Whether its last owner has let go: it is falling apart, and none of its functions may be called any more.
  bool isEnding() const { return owners >= kEnding; }

 protected:
  Counted() = default;
  virtual ~Counted() { leaveObservers(); }

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class Weak;

  /// Stays behind for the observers of an object that is gone.
  struct Watch {
    const Counted* object;
    int observers = 0;
  };

  void take() const { ++owners; }
  void leave() const {
    if (--owners > 0) return;
    owners = kEnding;  // a Ref taken and dropped while the object ends must not end it again
    leaveObservers();  // nobody calls an object that is falling apart
    delete this;
  }
  void leaveObservers() const {
    Watch* left = std::exchange(watch, nullptr);
    if (!left) return;
    left->object = nullptr;
    if (left->observers == 0) delete left;
  }
  Watch* watched() const {
    if (isEnding()) return new Watch{nullptr};  // gone for whoever comes now; it belongs to that observer alone
    if (!watch) watch = new Watch{this};
    return watch;
  }

  static constexpr int kEnding = 1 << 30;
  mutable int owners = 1;
  mutable Watch* watch = nullptr;
};

/// Owns a counted object together with all other `Ref`s to it; may be empty.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  explicit Ref(T* shared) : object(shared) {
    if (object) object->Counted::take();
  }
  Ref(const Ref& other) : Ref(other.object) {}
  Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(Ref<U>&& other)
  noexcept : object(other.release()) {}
  ~Ref() {
    if (object) object->Counted::leave();
  }
  Ref& operator=(Ref other) noexcept {
    std::swap(object, other.object);
    return *this;
  }

  T* get() const { return object; }
  T* operator->() const { return object; }
  T& operator*() const { return *object; }
  explicit operator bool() const { return object != nullptr; }
  /// Whether it has other owners beside this one, or beside as many as the caller knows of.
  bool isShared(int known = 1) const { return object && object->Counted::owners > known; }
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return object == other.get();
  }
  bool operator==(std::nullptr_t) const { return object == nullptr; }

  /// This object as another type, or nothing when it is not one.
  template <class U>
  Ref<U> as() const {
    return Ref<U>(dynamic_cast<U*>(object));
  }

  /// Takes over the owner that a new object starts with.
  static Ref adopt(T* fresh) {
    Ref result;
    result.object = fresh;
    return result;
  }
  T* release() { return std::exchange(object, nullptr); }

 private:
  T* object = nullptr;
};

template <class T, class... Arguments>
Ref<T> make(Arguments&&... arguments) {
  return Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
}
/// A class with a struct of parameters takes them in braces: `make<Text>({.text = "PLAY", .fontSize = 30})`. Something
/// else may come before them.
template <class T>
Ref<T> make(typename T::Params params) {
  return Ref<T>::adopt(new T(std::move(params)));
}
template <class T, class First>
Ref<T> make(First&& first, typename T::Params params) {
  return Ref<T>::adopt(new T(std::forward<First>(first), std::move(params)));
}

/// Observes a counted object without keeping it alive.
template <class T>
class Weak {
 public:
  Weak() = default;
  Weak(std::nullptr_t) {}
  explicit Weak(const T* observed) { observe(observed); }
  template <class U>
  requires std::convertible_to<U*, T*> Weak(const Ref<U>& other) { observe(static_cast<const T*>(other.get())); }
  Weak(const Weak& other) : watch(other.watch), object(other.object) {
    if (watch) ++watch->observers;
  }
  Weak(Weak&& other) noexcept
      : watch(std::exchange(other.watch, nullptr)), object(std::exchange(other.object, nullptr)) {}
  ~Weak() {
    if (watch && --watch->observers == 0 && !watch->object) delete watch;
  }
  Weak& operator=(Weak other) noexcept {
    std::swap(watch, other.watch);
    std::swap(object, other.object);
    return *this;
  }

  /// The object, or nullptr when it is gone. Hold a `lock()` where a call may end it.
  T* get() const { return watch && watch->object ? object : nullptr; }
  /// Raises an error when it is gone.
  T* operator->() const {
    if (T* living = get()) return living;
    throw Error("an object was used that is gone");
  }
  Ref<T> lock() const { return Ref<T>(get()); }
  explicit operator bool() const { return get() != nullptr; }
  /// Whether it ever observed something, gone or not.
  bool wasSet() const { return watch != nullptr; }
  bool operator==(const T* other) const { return get() == other; }

 private:
  void observe(const T* observed) {
    if (!observed) return;
    watch = observed->Counted::watched();
    ++watch->observers;
    object = const_cast<T*>(observed);
  }

  Counted::Watch* watch = nullptr;
  T* object = nullptr;
};

template <class T>
struct std::hash<Ref<T>> {
  std::size_t operator()(const Ref<T>& ref) const noexcept { return std::hash<T*>()(ref.get()); }
};
