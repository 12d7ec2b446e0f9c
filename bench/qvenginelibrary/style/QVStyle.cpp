#include "QVStyle.h"

#include "BareLoop.h"
#include "LibraryModules.h"

namespace {

constexpr int kOfEachKind = 20;
constexpr char kSheet[] = "assets/General/General-sheet.png";
constexpr char kReleased[] = "bt_play_notpressed", kPressed[] = "bt_play_pressed";

struct StyledScreen : BenchApplication {
  StyledScreen() {
    addLibraryModules();
    StyleSheet styles;
    styles.text = {{"title", {.font = "gamefont", .size = 30}}};
    styles.buttons = {{"play", {.imageSheet = kSheet, .defaultImage = kReleased, .overImage = kPressed}}};
    configQVStyle.bind(styles);
  }
};

/// Opens a screen with 60 elements, beside one that makes the same objects by hand.
void openScreen(benchmark::State& state) {
  const StyledScreen application;
  const Ref<ImageSheet> sheet = newImageSheet(kSheet);
  const int released = *sheet->info->getFrameIndex(kReleased), pressed = *sheet->info->getFrameIndex(kPressed);
  besideBareLoop(
      state,
      [] {
        const auto screen = make<Group>();
        for (int i = 0; i < kOfEachKind; ++i) {
          screen->insert(QVStyle->newText("title", {.label = "LEVEL 12"}));
          screen->insert(QVStyle->newImage({.name = kReleased, .imageSheet = kSheet}));
          screen->insert(QVStyle->newButton("play", {.label = "PLAY"}));
        }
      },
      [&] {
        const auto screen = make<Group>();
        for (int i = 0; i < kOfEachKind; ++i) {
          screen->insert(make<Text>({.text = "LEVEL 12", .font = "gamefont", .fontSize = 30}));
          screen->insert(Image::fromSheet(*sheet, released));
          screen->insert(Image::fromSheet(*sheet, released));
          screen->insert(Image::fromSheet(*sheet, pressed));
          screen->insert(make<Text>({.text = "PLAY"}));
        }
      });
}
BENCHMARK(openScreen)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
