#include "QVNotification.h"

#include <unordered_map>

#include "Console.h"
#include "QVConfiguration.h"
#include "QVUtil.h"

namespace {

struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

void warn(const std::string& warning) { app().console.print(warning + "\n" + currentStackTrace()); }

bool isDebugging() { return configQV->debug; }

/// Listeners were taken away while they were called, and now it matters in which order they stand.
void warnOfOrder(const std::string& mistake, const std::string& level, std::span<const Signal> path) {
  if (!isDebugging()) return;
  app().console.print("QVNotification :: Warning :: notify tried to call a listener " + mistake +
                      ". This probably means the following signal is order-dependent at index " + level);
  Record names;
  for (const Signal& signal : path) names.append(signal.text());
  printTable(names);
}

}  // namespace

struct NotificationCentre::Listener final : Counted {
  Listener(Weak<Counted> listening, const Method& meant, Callable called)
      : observer(std::move(listening)), hasObserver(observer.wasSet()), method(meant), function(std::move(called)) {}

  const Weak<Counted> observer;
  const bool hasObserver;
  const Method method;
  const Callable function;

  bool isLive() const { return !hasObserver || observer; }
  /// The same function is called once for a notification, however often it was registered without an observer.
  const void* identity() const { return hasObserver ? this : function.identity(); }
};

struct NotificationCentre::Node final : Counted {
  std::vector<Ref<Listener>> listeners;
  std::unordered_map<std::string, Ref<Node>, TextHash, std::equal_to<>> signals;

  bool isEmpty() const { return listeners.empty() && signals.empty(); }
  Ref<Node> find(std::string_view signal) const {
    const auto found = signals.find(signal);
    return found == signals.end() ? nullptr : found->second;
  }
  Node& findOrMake(std::string_view signal) {
    const auto found = signals.find(signal);
    if (found != signals.end()) return *found->second;
    return *signals.emplace(signal, make<Node>()).first->second;
  }
  void forgetIfEmpty(std::string_view signal) {
    const auto found = signals.find(signal);
    if (found != signals.end() && found->second->isEmpty()) signals.erase(found);
  }
  /// The last listener moves into the gap. The notifications under way count on it.
  Ref<Listener> takeAt(std::size_t place) {
    Ref<Listener> taken = std::exchange(listeners[place], listeners.back());
    listeners.pop_back();
    return taken;
  }
  void remove(const Counted* observer, const Method& method, const Callable* function) {
    const auto isMeant = [&](const Listener& listener) {
      if (function ? listener.function != *function : listener.method != method) return false;
      return !listener.hasObserver || listener.observer == observer;
    };
    std::vector<Ref<Listener>> removed;  // what their functions hold ends after the walk, and may take others away
    for (std::size_t i = listeners.size(); i-- > 0;) {
      if (!listeners[i]->isLive() || isMeant(*listeners[i])) removed.push_back(takeAt(i));
    }
  }

  void addAll(const Record& definition, const Weak<Counted>& observer) {
    for (const auto& [signal, listener] : definition.entries()) {
      if (const auto function = listener.as<Callable>()) {
        findOrMake(signal.toText()).listeners.push_back(make<Listener>(observer, Method{}, *function));
      } else if (const auto nested = listener.as<Record>()) {
        findOrMake(signal.toText()).addAll(*nested, observer);
      } else {
        warn("QVNotification :: register :: Warning :: Invalid listener definition table.");
      }
    }
  }
  void removeAll(const Record& definition, const Counted* observer) {
    for (const auto& [signal, listener] : definition.entries()) {
      const std::string name = signal.toText();
      const Ref<Node> child = find(name);
      if (!child) continue;
      if (const auto function = listener.as<Callable>()) {
        child->remove(observer, {}, &*function);
      } else if (const auto nested = listener.as<Record>()) {
        child->removeAll(*nested, observer);
      } else {
        warn("QVNotification :: deregister :: Warning :: Invalid listener definition table.");
      }
      forgetIfEmpty(name);
    }
  }
};

NotificationCentre::NotificationCentre() : root(make<Node>()) {}
NotificationCentre::~NotificationCentre() = default;

Callable NotificationCentre::add(const Signal& signal, Weak<Counted> observer, const Method& method,
                                 Callable function) {
  root->findOrMake(signal.text()).listeners.push_back(make<Listener>(std::move(observer), method, function));
  return function;
}

void NotificationCentre::remove(const Signal& signal, const Counted* observer, const Method& method,
                                const Callable* function) {
  const Ref<Node> node = root->find(signal.text());
  if (!node) return;
  node->remove(observer, method, function);
  root->forgetIfEmpty(signal.text());
}

void NotificationCentre::addAll(const Record& definition, const Weak<Counted>& observer) {
  root->addAll(definition, observer);
}
void NotificationCentre::removeAll(const Record& definition, const Counted* observer) {
  root->removeAll(definition, observer);
}

void NotificationCentre::deregisterAll(const Signal& signal) {
  const Ref<Node> removed = root->find(signal.text());  // its functions end after it has left the map
  if (removed) root->signals.erase(root->signals.find(signal.text()));
}

void NotificationCentre::deregister(const Signal& signal) {
  if (isDebugging()) {
    const std::string name(signal.text());
    warn("QVNotification :: Warning :: You are deregistering all listeners of signal " + name +
         " via a call to :deregister(" + name + "). This is deprecated. Use :deregisterAll(" + name + ") instead.");
  }
  deregisterAll(signal);
}

std::vector<Value> NotificationCentre::send(std::span<const Signal> path, Arguments payload) {
  const Ref<NotificationCentre> alive(this);
  std::vector<Value> answers;
  Ref<Node> node = root;
  for (std::size_t level = 0; level < path.size(); ++level) {
    node = node->find(path[level].text());
    if (!node) break;
    call(*node, path, level + 1, payload, answers);
  }
  return answers;
}

/// Who has had a turn in one walk over the listeners of a node.
class NotificationCentre::Turns {
 public:
  explicit Turns(std::vector<Called>& list) : called(list), begin(list.size()) {}
  ~Turns() {
    while (called.size() > begin) {
      const Called ending = std::move(called.back());  // what its function holds may notify in its turn
      called.pop_back();
    }
  }
  Turns(const Turns&) = delete;
  Turns& operator=(const Turns&) = delete;

  /// Whether it is the listener's first.
  bool take(const Ref<Listener>& listener) {
    const void* const identity = listener->identity();
    for (std::size_t i = begin; i < called.size(); ++i) {
      if (called[i].identity == identity) return false;
    }
    called.push_back({identity, listener});
    return true;
  }

 private:
  std::vector<Called>& called;
  const std::size_t begin;
};

/// Walks by place, from the last listener down, because a removal moves the last one into the gap: what is met a second
/// time there has had its turn.
void NotificationCentre::call(Node& node, std::span<const Signal> path, std::size_t level, Arguments payload,
                              std::vector<Value>& answers) {
  Turns turns(called);
  for (std::size_t place = node.listeners.size(); place-- > 0;) {
    if (place >= node.listeners.size()) {
      warnOfOrder("that does not exist", "\t" + std::to_string(level), path);
      continue;
    }
    const Ref<Listener> listener = node.listeners[place];
    if (!turns.take(listener)) {
      warnOfOrder("twice in the same loop", std::to_string(level), path);
      continue;
    }
    const Ref<Counted> observer = listener->observer.lock();
    if (listener->hasObserver && !observer) {
      node.takeAt(place);
      continue;
    }
    Value answer = listener->function.call(payload);
    if (!answer.isAbsent()) answers.push_back(std::move(answer));
  }
}

Callable NotificationCentre::signal(const Signal& signal) {
  return Callable([centre = Weak<NotificationCentre>(this), signal](Arguments payload) -> Value {
    const Ref<NotificationCentre> alive = centre.lock();
    return alive ? Record::list(alive->send(std::span(&signal, 1), payload)) : Record();
  });
}
