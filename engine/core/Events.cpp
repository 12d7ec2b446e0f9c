/*
 * Keeps the listeners in one channel per event name and calls them in order when an event is
 * dispatched. Removal marks an entry; a sweep takes marked entries and those with dead owners off
 * the list once no dispatch is running over that channel. A dispatch holds its own reference to
 * the shared state, so a listener may add, remove or even end the source during a call.
 */
#include "Events.h"

#include <algorithm>

#include "Application.h"

struct EventSource::Entry final : Counted {
  ListenerId id{};
  Identity identity{};
  Weak<Counted> owner;
  Listener listener;
  // Tells a listener without an owner, which lives until it is removed, from one whose owner is
  // gone: the weak reference is empty in both cases.
  bool isOwned = false;
  bool isRemoved = false;

  bool isLive() const { return !isRemoved && (!isOwned || owner); }
};

/// The listeners by event name. Shared with the dispatches under way, which may outlive the source.
struct EventSource::State final : Counted {
  struct Channel {
    std::string event;
    std::vector<Ref<Entry>> entries;
    int dispatches = 0;
    bool hasRemoved = false;
  };
  // Boxed, so that a channel keeps its address when a listener adds one for a new event name
  // during a dispatch.
  std::vector<Ref<Boxed<Channel>>> channels;
  std::uint64_t lastId = 0;

  Channel* find(std::string_view event) const {
    for (const auto& channel : channels) {
      if (channel->content.event == event) return &channel->content;
    }
    return nullptr;
  }
  static void sweep(Channel& channel) {
    // A running dispatch walks the entries by index, so nothing may shift until the outermost one
    // has finished.
    if (channel.dispatches > 0 || !channel.hasRemoved) return;
    channel.hasRemoved = false;
    std::vector<Ref<Entry>> removed;  // ends after the list is whole again: what its functions hold may reach for it
    for (Ref<Entry>& entry : channel.entries) {
      if (!entry->isLive()) removed.push_back(std::move(entry));
    }
    std::erase(channel.entries, nullptr);
  }
  static void remove(Channel& channel, const auto& isMeant) {
    for (const Ref<Entry>& entry : channel.entries) {
      if (!isMeant(*entry)) continue;
      entry->isRemoved = true;
      channel.hasRemoved = true;
    }
    sweep(channel);
  }
};

ListenerId EventSource::add(std::string_view event, const Identity& identity, Weak<Counted> owner, Listener listener) {
  if (!content) content = make<State>();
  auto& state = static_cast<State&>(*content);
  State::Channel* channel = state.find(event);
  if (!channel) {
    state.channels.push_back(make<Boxed<State::Channel>>(State::Channel{std::string(event), {}}));
    channel = &state.channels.back()->content;
  }
  if (identity != Identity{}) {
    for (const Ref<Entry>& entry : channel->entries) {
      if (entry->isLive() && entry->identity == identity) return entry->id;
    }
  }
  // An owner's end sets no flag, so it is set here to force the sweep. With 4 entries in a
  // capacity of 4 and one owner gone, 3 remain and the new one fits without growing the vector.
  if (channel->entries.size() == channel->entries.capacity()) {  // those whose owners are gone make room first
    channel->hasRemoved = true;
    State::sweep(*channel);
  }
  auto entry = make<Entry>();
  entry->id = ListenerId{++state.lastId};
  entry->identity = identity;
  // Read before the move below, which empties the weak reference. An owner that is already gone
  // still counts as one, so its listener is never called.
  entry->isOwned = owner.wasSet();
  entry->owner = std::move(owner);
  entry->listener = std::move(listener);
  channel->entries.push_back(entry);
  return entry->id;
}

void EventSource::remove(std::string_view event, const Identity& identity) {
  if (!content) return;
  if (auto* channel = static_cast<State&>(*content).find(event)) {
    State::remove(*channel, [&](const Entry& entry) { return entry.identity == identity; });
  }
}

void EventSource::removeListener(ListenerId listener) {
  if (!content || listener == ListenerId::kNone) return;
  const Ref<Counted> alive = content;  // the listener may have been the last to hold its source
  for (const auto& channel : static_cast<State&>(*alive).channels) {
    State::remove(channel->content, [&](const Entry& entry) { return entry.id == listener; });
  }
}

void EventSource::removeAllListeners() {
  if (!content) return;
  const Ref<Counted> alive = content;
  for (const auto& channel : static_cast<State&>(*alive).channels) {
    State::remove(channel->content, [](const Entry&) { return true; });
  }
}

bool EventSource::hasListeners(std::string_view event) const {
  if (!content) return false;
  const auto* channel = static_cast<State&>(*content).find(event);
  return channel && std::ranges::any_of(channel->entries, [](const Ref<Entry>& entry) { return entry->isLive(); });
}

std::vector<ListenerId> EventSource::listeners(std::string_view event) const {
  std::vector<ListenerId> functions, methods;
  const auto* channel = content ? static_cast<State&>(*content).find(event) : nullptr;
  if (!channel) return {};
  for (const Ref<Entry>& entry : channel->entries) {
    if (entry->isLive()) (entry->identity == Identity{} ? functions : methods).push_back(entry->id);
  }
  functions.insert(functions.end(), methods.begin(), methods.end());
  return functions;
}

Value EventSource::dispatch(Event& event) {
  if (!content) return {};
  const Ref<Counted> alive = content;
  State::Channel* channel = static_cast<State&>(*alive).find(event.name);
  if (!channel) return {};

  // Counts nested dispatches of one event and sweeps after the last, also when an exception
  // passes. It is destroyed before the reference above, so the channel still exists then.
  struct Underway {
    explicit Underway(State::Channel& entered) : channel(entered) { ++channel.dispatches; }
    ~Underway() {
      --channel.dispatches;
      State::sweep(channel);
    }
    State::Channel& channel;
  } underway(*channel);

  Value answer;
  // Entries added during this round lie beyond the count and wait for the next event.
  const std::size_t count = channel->entries.size();
  for (std::size_t i = 0; i < count; ++i) {
    // A copy, since a listener that adds another may reallocate the vector.
    const Ref<Entry> entry = channel->entries[i];
    if (!entry->isLive()) {
      channel->hasRemoved = true;
      continue;
    }
    // Keeps the owner alive until the call returns, even if the listener drops the last other
    // reference.
    const Ref<Counted> owner = entry->owner.lock();
    app().guard([&] {
      Value answered = entry->listener(event);
      if (!answer.holds()) answer = std::move(answered);
    });
  }
  return answer;
}
