#include "ScrollBar.h"

#include <algorithm>

#include "Application.h"
#include "ImageSheets.h"

namespace {

constexpr double kWidth = 5;
constexpr double kShortest = 24;
constexpr double kLengthOfContent = 100;  // of the bar, were the content as high as the view
constexpr double kFadeTime = 400;

}  // namespace

ScrollBar::ScrollBar(const ScrollBarOptions& options, double viewWidth, double height, double scrolledHeight)
    : viewHeight(height),
      contentHeight(scrolledHeight),
      length(std::max(kLengthOfContent * viewHeight / contentHeight, kShortest)) {
  const Ref<ImageSheet> sheet = newImageSheet(options.sheet);
  const auto add = [&](const Key& frame) {
    const auto piece = imageFromImageSheet(sheet, frame);
    check(piece != nullptr, "ERROR: newScrollView: scroll bar frame expected, got nil");
    return insert(piece);
  };
  const auto top = add(options.topFrame), middle = add(options.middleFrame), bottom = add(options.bottomFrame);
  middle->setHeight(length - top->height() - bottom->height());
  top->y = top->height() / 2;
  middle->y = top->height() + middle->height() / 2;
  bottom->y = length - bottom->height() / 2;

  x = (viewWidth - kWidth) / 2;
  alpha = 0;
  follow(0);
}

void ScrollBar::follow(double contentY) {
  const double scrolled = std::clamp(-contentY / (contentHeight - viewHeight), 0.0, 1.0);
  y = -viewHeight / 2 + scrolled * (viewHeight - length);
}

void ScrollBar::show() {
  if (fade) fade->cancel();
  fade = nullptr;
  alpha = 1;
}

void ScrollBar::hide() {
  if (!fade) fade = app().transitions.to(*this, {.alpha = 0, .time = kFadeTime, .transition = Easing::kOutQuad});
}
