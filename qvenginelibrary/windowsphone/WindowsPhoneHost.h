#pragma once

#include <string>

#include "Events.h"

// On Windows Phone the game runs inside a host program, which has what other systems offer as plug-ins. The two speak
// in events of the application.

/// A request to the host, or something that it reports.
struct HostEvent : Event {
  explicit HostEvent(std::string event, Record content = {}) : Event(std::move(event)), fields(std::move(content)) {}
  Record fields;
};

/// Answers what the host answers; absent when it has no such service.
Value askHost(const std::string& request, const Record& fields = {});
bool hostServes(const std::string& request);
/// Calls the function with the fields of each event of that name.
ListenerId listenToHost(const std::string& event, Callable listener);
