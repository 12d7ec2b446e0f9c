#include "Alone.h"
#include "ButtonBasic.h"
#include "ButtonMultiState.h"
#include "ButtonOld.h"
#include "ButtonSkeleton.h"
#include "LibraryModules.h"
#include "TestApplication.h"
#include "TouchablePlace.h"

namespace {

constexpr Point kMiddle{160, 240}, kOutside{10, 10};
constexpr char kGate[] = "qvenginelibrary/QVAssets/QVContentParentalGate/QVContentParentalGate-sheet.png";

const ButtonStyle kNumber{.imageSheet = kGate,
                          .defaultImage = "bt_number_notpressed",
                          .overImage = "bt_number_pressed",
                          .font = "gamefont",
                          .fontSize = 20,
                          .labelColor = {Colour(0)},
                          .labelYOffset = -3};

}  // namespace

class ButtonSkins : public TestApplication {
 protected:
  ButtonSkins() { addLibraryModules(); }

  static void press() { app().touches.feed(TouchPhase::kBegan, kMiddle); }
  static void release(Point place = kMiddle) {
    app().touches.feed(TouchPhase::kMoved, place);
    app().touches.feed(TouchPhase::kEnded, place);
  }
  /// The pictures and texts that can be seen, from the bottom to the top.
  static std::string shown(const Group& group) {
    std::string names;
    for (std::size_t position = 1; position <= group.numChildren(); ++position) {
      const DisplayObject& child = *group.child(position);
      if (!child.isVisible) continue;
      const auto* inner = dynamic_cast<const Group*>(&child);
      names += inner ? shown(*inner) : child.label() + " ";
    }
    return names;
  }
  auto logs(const char* word) {
    return [this, word] { log += std::string(word) + " "; };
  }
  std::string log;
};

TEST_F(ButtonSkins, OneObjectIsDarkAndSmallWhilePressed) {
  const auto button = make<ButtonBasic>(
      {.contents = Image::fromFile("qvenginelibrary/QVAssets/QVClose_button.png"), .onRelease = logs("close")});
  showAlone(button);
  EXPECT_EQ(button->config.width, 44);
  press();
  EXPECT_EQ(button->contents->fill, Colour(0.75));
  EXPECT_EQ(button->contents->xScale, 0.9);
  release();
  EXPECT_EQ(button->contents->fill, Colour());
  EXPECT_EQ(button->contents->yScale, 1);
  EXPECT_EQ(log, "close ");
}

TEST_F(ButtonSkins, TwoPicturesTakeTheirLabelsAndContentWithThem) {
  const auto part = [](const char* label) {
    const auto group = make<Group>();
    group->insert(make<Text>({.text = label}));
    return ButtonExtraContent::Part{.group = group};
  };
  ButtonStyle twoColours = kNumber;
  twoColours.labelColor.over = Colour(1);
  const struct {
    ButtonBaseOld::Params params;
    const char *released, *pressed;
  } kCases[] = {
      {{.label = "7", .style = kNumber}, "bt_number_notpressed 7 ", "bt_number_pressed 7 "},
      {{.label = "7", .style = twoColours}, "bt_number_notpressed 7 ", "bt_number_pressed 7 "},
      {{.style = kNumber, .extraContent = ButtonExtraContent{.default_ = part("star")}},
       "bt_number_notpressed star  ",
       "bt_number_pressed star  "},
      {{.style = kNumber, .extraContent = ButtonExtraContent{.default_ = part("star"), .over = part("sun")}},
       "bt_number_notpressed star  ",
       "bt_number_pressed sun  "},
  };
  for (const auto& [params, released, pressed] : kCases) {
    const auto button = make<ButtonOld>(params);
    showAlone(button);
    EXPECT_EQ(shown(*button), released);
    press();
    EXPECT_EQ(shown(*button), pressed);
    release(kOutside);
    EXPECT_EQ(shown(*button), released);
  }

  const auto button = make<ButtonOld>({.label = "7", .style = twoColours, .pressedLabelYOffset = 2});
  showAlone(button);
  button->setLabel("8");
  EXPECT_EQ(shown(*button), "bt_number_notpressed 8 ");
  press();
  EXPECT_EQ(shown(*button), "bt_number_pressed 8 ");
  EXPECT_EQ(button->label(), "8");
  EXPECT_EQ(button->pressed->child(2)->y, 2);
  EXPECT_EQ(button->released->child(2)->y, -3);
}

TEST_F(ButtonSkins, HaveSmallBlackLabelsUnlessTheyAreToldOtherwise) {
  const ButtonStyle plain{
      .imageSheet = kGate, .defaultImage = "bt_number_notpressed", .overImage = "bt_number_pressed"};
  const auto button = make<ButtonOld>({.label = "7", .style = plain});
  showAlone(button);
  press();
  EXPECT_EQ(shown(*button), "bt_number_pressed 7 ");
  const Text* const label = findTopmost<TextObject>(*button)->main.get();
  EXPECT_EQ(label->fontSize(), 12);
  EXPECT_EQ(label->fill, Colour(0));
}

TEST_F(ButtonSkins, TellWhereTheFingerWasLifted) {
  showAlone(make<ButtonOld>({.style = kNumber,
                             .onPress = logs("press"),
                             .onReleaseInBounds = logs("release"),
                             .onReleaseOutBounds = logs("leave"),
                             .onEvent = [this](TouchEvent& event) { log += std::string(nameOf(event.phase)) + " "; }}));
  press();
  release();
  press();
  release(kOutside);
  EXPECT_EQ(log, "press began moved release ended press began moved leave ended ");
}

// --- figures --------------------------------------------------------------------------------------------------------

namespace {

FrameSequence animation(const char* name, const char* frame) {
  return {.name = name, .frames = {frame, frame}, .time = 100};
}
const QVSkeleton::Params kFigure{
    .imageSheet = kGate,
    .animations = {animation("released", "bt_number_notpressed"), animation("pressing", "bt_closesimple_notpressed"),
                   animation("pressed", "bt_number_pressed"), animation("releasing", "bt_closesimple_pressed")}};

}  // namespace

TEST_F(ButtonSkins, AFigureMovesFromLookToLook) {
  const auto button = make<ButtonSkeleton>({.skeleton = kFigure, .action = {.onReleaseInBounds = logs("release")}});
  showAlone(button);
  EXPECT_EQ(button->config.width, 38);
  button->gameObject_start();
  const auto playing = [&](double later) {
    advance(later);
    return button->skeleton->animation();
  };
  EXPECT_EQ(playing(250), "released");
  press();
  EXPECT_EQ(playing(50), "pressing");
  button->gameObject_pause();
  EXPECT_EQ(playing(200), "pressing");
  button->gameObject_resume();
  EXPECT_EQ(playing(100), "pressed");
  EXPECT_EQ(playing(500), "pressed");
  release();
  EXPECT_EQ(playing(50), "releasing");
  EXPECT_EQ(playing(100), "released");
  EXPECT_EQ(log, "release ");
}

TEST_F(ButtonSkins, AFigureGoesOnAfterItsLastFrame) {
  const auto figure = app().stage.insert(make<QVSkeleton>(kFigure));
  figure->gameObject_start();
  figure->setAnimationByName("pressing");
  advance(300);
  figure->addAnimationByName("pressed");
  EXPECT_EQ(figure->animation(), "pressed");
  figure->addAnimationByName("released");
  EXPECT_EQ(figure->animation(), "pressed");
  advance(300);
  EXPECT_EQ(figure->animation(), "released");
}

// --- states ---------------------------------------------------------------------------------------------------------

TEST_F(ButtonSkins, AStateMayChangeUnderTheFinger) {
  const auto labelled = [this](const char* label, const char* next) {
    return [this, label, next](ButtonMultiState& button) {
      return make<ButtonBaseOld>({.label = label, .style = kNumber, .onRelease = [this, label, next, &button] {
                                    log += std::string(label) + " ";
                                    button.setState(next);
                                  }});
    };
  };
  const auto button =
      make<ButtonMultiState>({.width = 38,
                              .height = 38,
                              .stateBuilders = {{"on", labelled("on", "off")}, {"off", labelled("off", "on")}},
                              .initialState = "on"});
  showAlone(button);
  EXPECT_EQ(shown(*button), "bt_number_notpressed on ");
  press();
  EXPECT_EQ(shown(*button), "bt_number_pressed on ");
  button->setState("off");
  EXPECT_EQ(shown(*button), "bt_number_pressed off ");
  release();
  EXPECT_EQ(shown(*button), "bt_number_notpressed on ");
  EXPECT_EQ(log, "off ");
  EXPECT_EQ(button->current()->buttonMultiState, button.get());
}

TEST_F(ButtonSkins, AStateLivesWithItsButton) {
  const auto figure = [](ButtonMultiState&) { return make<ButtonBaseSkeleton>({.skeleton = kFigure}); };
  const auto whole = [](ButtonMultiState&) { return make<ButtonSkeleton>({.skeleton = kFigure}); };
  const auto button = make<ButtonMultiState>(
      {.stateBuilders = {{"first", figure}, {"second", figure}, {"whole", whole}}, .initialState = "first"});
  EXPECT_EQ(button->current()->gameObject_state(), GameObjectState::kStateDead);
  button->gameObject_start();
  const Ref<ButtonSkin> first = button->current();
  EXPECT_EQ(first->gameObject_state(), GameObjectState::kStateAlive);
  button->setState("second");
  EXPECT_EQ(first->gameObject_state(), GameObjectState::kStateDead);
  EXPECT_EQ(button->current()->gameObject_state(), GameObjectState::kStateAlive);

  try {
    button->setState("whole");
    FAIL();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(),
                 "ERROR : QVWidget.ButtonMultiState : button state \"whole\" has a qvbutton field. Did you call i.e. "
                 "ButtonSkeleton.new() instead of ButtonBaseSkeleton.new() ?");
  }
  EXPECT_EQ(button->currentState(), "second");
}
