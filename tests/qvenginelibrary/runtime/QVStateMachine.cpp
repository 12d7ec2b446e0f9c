#include "QVStateMachine.h"

#include <gtest/gtest.h>

#include <string>

namespace {

enum class DoorState { kShut, kOpen, kBroken };
enum class DoorInput { kPush, kPull, kKick, kJam };
using enum DoorState;
using enum DoorInput;

class Door : public Counted, public StateMachine<Door, DoorState, DoorInput, std::string> {
 public:
  Door() : Machine(*this, kMachine) {}

  std::string log;
  std::vector<DoorInput> whenOpened;

 private:
  static const Definition kMachine;

  void note(const std::string& text) { log += text + (state() == kShut ? "|" : "/"); }
  void shut(const std::string& params) { note("shut" + params); }
  void leave() { note("leave"); }
  void creak(const std::string& params, DoorState from, DoorState to) {
    note("creak" + params + std::to_string(static_cast<int>(from)) + std::to_string(static_cast<int>(to)));
  }
  void open() {
    note("open");
    for (DoorInput input : std::exchange(whenOpened, {})) transitionWithInput(input);
    note("opened");
  }
  void jam() { throw Error("jammed"); }
};

const Door::Definition Door::kMachine = {
    .initialState = kShut,
    .initialParameters = "!",
    .states = {
        {kShut, {.onEnter = &Door::shut, .onExit = &Door::leave, .transitionTable = {{kPush, kOpen, &Door::creak}}}},
        {kOpen,
         {.onEnter = &Door::open, .transitionTable = {{kPull, kShut}, {kPush, kOpen}, {kJam, kShut, &Door::jam}}}},
        {kBroken, {}},
    }};

TEST(QVStateMachine, CallsInOrderWithTheParams) {
  auto door = make<Door>();
  EXPECT_EQ(door->state(), kShut);
  EXPECT_EQ(door->log, "");
  door->resetState();
  EXPECT_EQ(std::exchange(door->log, {}), "leave|shut!|");

  door->transitionWithInput(kKick);  // the table lacks it
  EXPECT_EQ(door->log, "");
  door->transitionWithInput(kPush, "+");
  EXPECT_EQ(std::exchange(door->log, {}), "leave|creak+01|open/opened/");
  door->loadState(kBroken);
  door->transitionWithInput(kPush);
  EXPECT_EQ(door->state(), kBroken);
  EXPECT_EQ(door->log, "");
}

TEST(QVStateMachine, InputsOnTheWayWaitTheirTurn) {
  auto door = make<Door>();
  door->whenOpened = {kPull, kPush};
  door->transitionWithInput(kPush);
  EXPECT_EQ(door->log, "leave|creak01|open/opened/shut|leave|creak01|open/opened/");
}

TEST(QVStateMachine, AFailedCallbackBlocksNothing) {
  auto door = make<Door>();
  door->whenOpened = {kJam, kPull};
  EXPECT_THROW(door->transitionWithInput(kPush), Error);
  EXPECT_EQ(door->state(), kOpen);
  EXPECT_FALSE(door->machineIsOnTransition());
  door->transitionWithInput(kPush);  // after the pull that was left waiting
  EXPECT_EQ(door->log, "leave|creak01|open/opened/shut|leave|creak01|open/opened/");
}

TEST(QVStateMachine, TheOwnerMayEndItself) {
  struct Guest : Counted, StateMachine<Guest, int, int> {
    Guest(Ref<Guest>& host, const Definition& table) : Machine(*this, table), held(host) {}
    Ref<Guest>& held;
    int visits = 0;
  };
  const auto leave = [](Guest& guest) {
    guest.held = nullptr;
    ++guest.visits;
  };
  static const Guest::Definition kTable = {
      .initialState = 1, .states = {{1, {.transitionTable = {{0, 2}}}}, {2, {.onEnter = leave, .onExit = leave}}}};
  static_assert(!std::is_copy_constructible_v<Guest::Machine>);
  const std::function<void(Guest&)> kWays[] = {[](Guest& guest) { guest.transitionWithInput(0); },
                                               [](Guest& guest) { guest.setState(2); },
                                               [](Guest& guest) { guest.loadState(2), guest.resetState(); }};
  for (const auto& enter : kWays) {
    Ref<Guest> guest;
    guest = make<Guest>(guest, kTable);
    const Weak<Guest> watched = guest;
    enter(*guest);
    EXPECT_FALSE(watched);
  }
}

}  // namespace
