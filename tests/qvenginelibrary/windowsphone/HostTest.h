#pragma once

#include <gmock/gmock.h>

#include "Json.h"
#include "Stored.h"
#include "WindowsPhoneHost.h"

/// The library on a Windows phone. The program around it serves what the test says, and writes down what it is asked.
struct HostTest : Stored {
  HostTest() {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine("windowsphone");
    restart(settings);
    addLibraryModules();
  }

  void serve(const std::string& request, const Value& answer = {}) {
    app().events.addListener(request, [this, request, answer](const HostEvent& event) {
      asked.push_back(event.fields.isEmpty() ? request : request + " " + encodeJson(event.fields));
      return answer;
    });
  }
  static void report(const std::string& name, const Record& fields = {}) {
    HostEvent event(name, fields);
    app().events.dispatch(event);
  }
  std::vector<std::string> takeAsked() { return std::exchange(asked, {}); }

  std::vector<std::string> asked;
};
