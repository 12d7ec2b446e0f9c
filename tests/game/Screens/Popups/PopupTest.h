#pragma once

#include <gmock/gmock.h>

#include "Constants.h"
#include "ContentStack.h"
#include "EventAnalytics.h"
#include "FakeSocialNetwork.h"
#include "GameLevels.h"
#include "GameNotifications.h"
#include "Popup.h"
#include "QVCredits.h"
#include "QVSettings.h"
#include "StartedGame.h"

/// The started game with a stack of popups over its home screen.
class PopupTest : public StartedGame {
 protected:
  PopupTest() { openStack(); }

  void openStack() {
    stack = app().stage.insert(make<ContentStack>());
    stack->gameObject_start();
  }
  void killAndStart() {
    stack = {};
    StartedGame::killAndStart();
    openStack();
  }

  template <class T>
  Ref<T> open(typename T::Params params = {}) {
    const auto popup = stack->push<T>(std::move(params));
    advance(kFade);
    return popup;
  }
  /// Whether a popup of that kind lies on top, and can be used.
  template <class T>
  bool isOnTop() {
    const Ref<Popup> top = stack->peekContent();
    return top && top->isActive() && top.as<T>();
  }
  /// Presses a button and waits until all fades have ended.
  void tap(const std::string& button) { play("tap " + button + "\nwait 1200\n"); }

  static std::int64_t coins() { return QVCredits->getCredits(kCreditCoins); }
  static std::int64_t lives() { return QVCredits->getCredits(kCreditGifts); }
  static void setCoins(int coins) { QVCredits->setCredits(kCreditCoins, coins); }
  static void setLives(int lives) { QVCredits->setCredits(kCreditGifts, lives); }

  /// Writes down each notification of that name, with what it carries.
  template <class... Payload>
  void listenTo(const Notification<Payload...>& notification) {
    QVNotification->register_(Signal(notification),
                              Callable([this, name = std::string(notification.text())](Arguments given) {
                                std::string line = name;
                                for (const Value& value : given) line += " " + value.toText();
                                heard.push_back(line);
                              }));
  }

  static constexpr double kFade = 600;
  Ref<ContentStack> stack;
  std::vector<std::string> heard;
};

/// What the program tells the system's event log.
struct EventLog final : Counted {
  static Ref<EventLog> ofProgram() {
    const auto kept = make<EventLog>();
    app().analytics.log.replace([kept](const std::string& name, const Record& parameters) {
      kept->events.push_back(name);
      kept->last = parameters;
    });
    return kept;
  }
  std::vector<std::string> events;
  Record last;
};
