#include "Image.h"
#include "Pages.h"
#include "QVMapScroll.h"

namespace {

constexpr char kPicture[] = "Default-Landscape@2x~ipad.png";
constexpr double kWidth = 1024, kHeight = 768;
constexpr double kWindowBottom = 350, kButtonsY = 375, kLowerButtonsY = 413, kBarSize = 10;

/// Who is on the picture, and where.
constexpr struct {
  const char* name;
  double x, y;
} kCreatures[] = {{"Ghost", 172, 610}, {"Drop", 335, 690}, {"Devil", 512, 700}, {"Sun", 692, 685}, {"Leaf", 855, 610}};

class MapPage : public LivingGroup {
 public:
  MapPage() {
    const auto window = insert(make<Container>(screenWidth, kWindowBottom - kPageTop));
    window->x = centerX;
    window->y = (kPageTop + kWindowBottom) / 2;
    const auto inWindow = window->insert(make<Group>());
    inWindow->x = -window->x;
    inWindow->y = -window->y;

    const auto map = inWindow->insert(make<Group>());
    const auto picture = map->insert(Image::fromFile(kPicture, kWidth, kHeight));
    picture->x = kWidth / 2;
    picture->y = kHeight / 2;
    for (const auto& [name, x, y] : kCreatures) {
      creatures.push_back(map->insert(galleryButton(name, x, y, [name = name] { tell(name); })));
    }
    map->x = screenLeft;
    map->y = kPageTop;
    scroller = addMapScrolling(map, {.borders = {screenLeft, kPageTop, screenRight, kWindowBottom},
                                     .max = 2.5,
                                     .customBarParams = {.width = kBarSize,
                                                         .customSliderRGB = Colour(1, 0.8),
                                                         .xOffset = -2 * kBarSize,
                                                         .yOffset = -2 * kBarSize,
                                                         .fade = true},
                                     .useOverlay = true});
    gameObject_insert(*scroller);

    insert(galleryButton("In", 52, kButtonsY, [this] { scroller->zoom(1.25); }));
    insert(galleryButton("Out", 111, kButtonsY, [this] { scroller->zoom(0.8); }));
    insert(galleryButton("Next creature", 219, kButtonsY, [this] { focusOnNext(); }));
    insert(galleryButton("Bars", 65, kLowerButtonsY, [this] { toggleBars(); }));
    insert(galleryButton("Drag bars", 160, kLowerButtonsY, [this] {
      scroller->enableBarControl();
      tell("The bars can be dragged");
    }));
    insert(galleryButton("Zoom", 255, kLowerButtonsY, [this] { toggleZoom(); }));
  }

 private:
  void focusOnNext() {
    scroller->focusOnItem(*creatures[next], [name = kCreatures[next].name](QVMapScroll::FocusResult result) {
      tell(std::string(name) + (result.cancelled ? " was passed" : " is there"));
    });
    next = (next + 1) % creatures.size();
  }
  void toggleBars() {
    areBarsShown = !areBarsShown;
    areBarsShown ? scroller->showBars() : scroller->hideBars();
  }
  void toggleZoom() {
    canZoom = !canZoom;
    scroller->canZoom(canZoom);
    tell(canZoom ? "Two fingers zoom" : "Two fingers do nothing");
  }

  Ref<QVMapScroll> scroller;
  std::vector<Ref<DisplayObject>> creatures;
  std::size_t next = 0;
  bool areBarsShown = true, canZoom = true;
};

}  // namespace

Ref<LivingGroup> mapScrollPage() { return make<MapPage>(); }
