#include "AdCloseButton.h"

#include "QVConfiguration.h"

namespace {
constexpr char kPicture[] = "QVClose_button.png";
constexpr double kSize = 44;
}  // namespace

Ref<WidgetButton> newAdCloseButton(const std::string& id, Point place, double size, std::function<void()> onRelease) {
  const std::string picture = configQV->libAssetsFolder + kPicture;
  const ButtonStyle style{.width = size, .height = size, .defaultFile = picture, .overFile = picture};
  return QVStyle->newButton(style, {.x = place.x, .y = place.y, .id = id, .onRelease = std::move(onRelease)});
}

Ref<WidgetButton> newAdCloseButton(const std::string& id, std::function<void()> onRelease) {
  return newAdCloseButton(id, {screenRight - kSize / 2, screenTop + kSize / 2}, kSize, std::move(onRelease));
}
