// Opening a scene with sixty styled elements, whose sheets are loaded.
#include "BareLoop.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "QVStyle.h"
#include "Scenes.h"
#include "Sheets.h"

namespace {

constexpr int kOfEach = 10;

/// Ten of each: buttons, labelled buttons, texts, pictures, title plates and shop rows.
struct StyledScene : Scene {
  // Each round adds six elements directly to the view, 40 below the last ones, from 20 to 380. The
  // check in openStyledScene counts on these six.
  void create(const Value&) override {
    for (int i = 0; i < kOfEach; ++i) {
      const double place = 20 + 40 * i;
      view->insert(QVStyle->newButton("homeSettingsButton", {.x = 40, .y = place}));
      view->insert(QVStyle->newButton("buyCoinsButton", {.label = "300", .x = 120, .y = place}));
      view->insert(QVStyle->newText("settingsOptions", {.label = "SOUNDS:", .x = 200, .y = place}));
      view->insert(QVStyle->newImage({.name = "coin_pack1", .imageSheet = kPopupSheet, .x = 280, .y = place}));
      view->insert(QVStyle->newHolder("BoxTitleHolder", {.label = "LEVEL 12", .x = 160, .y = place}));
      view->insert(QVStyle->newBorder("coinShopButtonBox", {.x = 160, .y = place, .width = 260, .height = 68}));
    }
  }
};

/// What cannot be left out: the pictures and texts themselves, without a style.
struct BareScene : Scene {
  void create(const Value&) override {
    const Ref<ImageSheet> sheet = newImageSheet(kPopupSheet);
    // Three of the six styled kinds carry a label, hence three texts for each round; the pictures
    // go through frames 1 to 60 and then begin again.
    for (int i = 0; i < 7 * kOfEach; ++i) view->insert(Image::fromSheet(*sheet, 1 + i % 60));
    for (int i = 0; i < 3 * kOfEach; ++i) view->insert(make<Text>({.text = "LEVEL 12"}));
  }
};

void openStyledScene(benchmark::State& state) {
  // The using makes takePrinted reachable from this function, for the message of the check below.
  struct Application final : BenchApplication {
    using BenchApplication::takePrinted;
  } application;
  addLibraryModules();
  addGameModules();
  app().modules.load("QVStyleConfig");
  // Both scenes are bound under a name, since gotoScene is given only that name.
  app().modules.bind("StyledScene", make<StyledScene>());
  app().modules.bind("BareScene", make<BareScene>());
  // No step runs here, so update is called by hand to carry out the change, and with time 0 no
  // effect draws it out.
  const auto open = [](const char* scene) {
    app().scenes.gotoScene(scene, {.time = 0});
    app().scenes.update();
  };
  open("StyledScene");  // loads the sheets
  // Never read, but needed: BareScene uses only the popup sheet, and without these references the
  // others could be released while it is shown. Opening the styled scene would then include
  // loading them.
  const std::vector<Ref<ImageSheet>> loaded = {newImageSheet(kHomeSheet), newImageSheet(kPopupSheet),
                                               newImageSheet(kTilesSheet)};
  // An element that could not be made would make the scene look faster than it is. The printed
  // text then tells what went wrong.
  check(app().scenes.current()->view->numChildren() == 6 * kOfEach, application.takePrinted());
  besideBareLoop(
      state, [&] { open("StyledScene"); }, [&] { open("BareScene"); });
}
BENCHMARK(openStyledScene)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
