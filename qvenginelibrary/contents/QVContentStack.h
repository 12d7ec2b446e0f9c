#pragma once

#include <functional>
#include <optional>
#include <string>

#include "QVContentLoading.h"

struct QVContentStackParams {
  // Of the area that it covers, from its origin; absent is the visible screen with a margin.
  std::optional<double> width{}, height{};
  std::optional<double> anchorX{}, anchorY{};
  GameObjectNotifications notifications{};
};

/// Contents over whatever the screen shows, one above the other: questions, pages, popups.
///
///     const auto stack = make<QVContentStack>();
///     stack->gameObject_start();  // above all screens, unless it is in a group already
///     stack->pushContentAndStart<QVContentBlockedVersion>({.canClose = true});
///     stack->pushContentAndStart(configQV->libPath + "QVContents.QVContentRating.QVContentRating", params);
///
/// Those that are found by their module's name get a `Value` that holds their `Params`; a placeholder stands in for
/// what is not found. Contents end themselves. Stopping the stack takes them all away.
///
/// A position counts from 1, the bottom; 0 is just above the top, -1 the top, -2 the one below.
class QVContentStack : public LivingGroup {
 public:
  using Params = QVContentStackParams;
  explicit QVContentStack(const Params& params = {});

  template <class T>
  Ref<T> pushContentAndStart(typename T::Params params = {}) {
    const Ref<T> content = newContent<T>(std::move(params));
    pushContentAndStart(Ref<Content>(content));
    return content;
  }
  Ref<Content> pushContentAndStart(const std::string& module, const Value& params = {});
  /// Shows a loading screen first. The content follows when that has gone.
  template <class T>
  void pushContentAndStartWithLoading(typename T::Params params = {}, const QVContentLoadingParams& loading = {}) {
    showLoading(loading, [this, params] { pushContentAndStart<T>(params); });
  }
  void pushContentAndStartWithLoading(const std::string& module, const Value& params = {},
                                      const QVContentLoadingParams& loading = {});

  /// One that is yet to be pushed.
  template <class T>
  Ref<T> newContent(typename T::Params params = {}) {
    return make<T>(*this, std::move(params));
  }
  Ref<Content> newContent(const std::string& module, const Value& params = {});
  void pushContent(const Ref<Content>& content) { pushContentAtIndex(0, content); }
  void pushContentAndStart(const Ref<Content>& content);
  /// Those from there up move one place up.
  void pushContentAtIndex(int position, const Ref<Content>& content);
  /// Answers whether the upper one is here; else the other is not pushed.
  bool pushUnderContent(const Content& upper, const Ref<Content>& content);
  bool pushUnderContentAndStart(const Content& upper, const Ref<Content>& content);

  std::size_t getAmountContents() const { return contents->numChildren(); }
  bool isEmpty() const { return getAmountContents() == 0; }
  /// 0 when it is not here.
  std::size_t getIndexOfContent(const Content& content) const { return contents->positionOf(content); }
  /// The top one, or that at a position; nothing where there is none.
  Ref<Content> peekContent(int position = -1) const;

  // What is given to these goes to the content's `gameObject_stop`.

  /// Takes the top one off at once. Without any it only warns.
  Ref<Content> popContent(Arguments arguments = {}) { return popContentAtIndex(-1, arguments); }
  /// Raises an error where there is none.
  Ref<Content> popContentAtIndex(int position, Arguments arguments = {});
  /// Those that are pushed meanwhile go too.
  void popAllContents(Arguments arguments = {});
  /// It goes by itself as soon as it lies on top.
  void setWillPopContent(Content& content) { content.willAutoPop = true; }
  /// Takes it off, or, beneath others, stops it and leaves it there until they have gone. This is how contents end.
  void popOrStopContent(Content& content, Arguments arguments = {});

  /// No touch reaches any content for as long as somebody holds the answer.
  Ref<Counted> lockTouches();

 private:
  void onStart(Arguments arguments) final;
  void onStop(Arguments arguments) final;
  std::size_t placeOf(int position) const;
  void remove(Content& content, Arguments arguments);
  void showLoading(QVContentLoadingParams loading, std::function<void()> push);

  const Ref<Group> contents;
  Weak<Counted> touchLock;
  bool isEmptying = false;
};

/// How a content is made when it is found by its name; the module's value.
struct ContentModule {
  std::function<Ref<Content>(QVContentStack& host, const Value& params)> make{};
};
/// What is given to a content. Rules describe it in a record, which parameters with a `read` understand.
template <class Params>
Params contentParams(const Value& given) {
  Params params = given.get(Params{});
  if constexpr (requires(const Record& described) { params.read(described); }) {
    if (const auto described = given.as<Record>()) params.read(*described);
  }
  return params;
}
template <class T>
Value loadContent() {
  return Value(ContentModule{[](QVContentStack& host, const Value& params) -> Ref<Content> {
    return host.newContent<T>(contentParams<typename T::Params>(params));
  }});
}
