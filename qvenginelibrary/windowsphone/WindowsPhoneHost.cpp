#include "WindowsPhoneHost.h"

#include "Application.h"

Value askHost(const std::string& request, const Record& fields) {
  HostEvent event(request, fields);
  return app().events.dispatch(event);
}

bool hostServes(const std::string& request) { return app().events.hasListeners(request); }

ListenerId listenToHost(const std::string& event, Callable listener) {
  return app().events.addListener(event,
                                  [listener = std::move(listener)](const HostEvent& heard) { listener(heard.fields); });
}
