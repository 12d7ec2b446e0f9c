#include "AlertView.h"

#include <algorithm>

#include "Application.h"
#include "Screen.h"
#include "Shapes.h"
#include "Text.h"
#include "Utf8.h"

namespace {

// All in content units.
constexpr double kPanelWidth = 284, kPanelCorner = 18, kPanelBorder = 3;
constexpr double kMargin = 16, kGap = 10, kTextGap = 4;
constexpr double kTextWidth = kPanelWidth - 2 * kMargin;
constexpr double kTitleSize = 21, kButtonTextSize = 18, kSmallestTextSize = 8;
constexpr double kMessageSize = 16;
constexpr double kButtonHeight = 42, kButtonCorner = 13, kLip = 4;
constexpr double kScreenMargin = 12;
constexpr std::size_t kShortestText = 40;

constexpr Colour kPanelColour{0.99, 0.98, 1}, kBorderColour{0.72, 0.62, 0.9}, kShadowColour{0.12, 0.05, 0.25, 0.45};
constexpr Colour kTitleColour{0.25, 0.12, 0.45}, kMessageColour{0.38, 0.3, 0.5};
constexpr Colour kFaceColour{0.2, 0.58, 0.93}, kLipColour{0.1, 0.34, 0.66}, kShineColour{1, 1, 1, 0.22};

Ref<Rect> box(Point centre, double width, double height, double corner, const Colour& colour) {
  auto made = make<Rect>(centre.x, centre.y, width, height, corner);
  made->fill = colour;
  return made;
}

/// A text that wraps in the middle of its box. One that would be too high is made smaller, then cut off.
Ref<Text> text(const std::string& content, double size, double width, double highest, const Colour& colour) {
  auto made = make<Text>({.text = content, .width = width, .fontSize = size, .align = Alignment::kCentre});
  while (made->height() > highest && made->fontSize() > kSmallestTextSize) made->setFontSize(made->fontSize() - 1);
  while (made->height() > highest && made->text().size() > kShortestText) {
    const std::string_view shorter = wholeLetters(made->text(), made->text().size() * 9 / 10 - 1);
    made->setText(std::string(shorter) + " ...");
  }
  made->fill = colour;
  return made;
}

/// Whether every label fits on one line when the buttons share the width.
bool fitSideBySide(const std::vector<std::string>& labels, double width) {
  return std::ranges::all_of(labels, [&](const std::string& label) {
    return make<Text>({.text = label, .fontSize = kButtonTextSize})->width() <= width - kButtonCorner;
  });
}

}  // namespace

AlertView::AlertView(const NativeInterface::OpenAlert& alert) {
  const auto count = static_cast<double>(alert.buttons.size());
  const double shared = (kTextWidth - (count - 1) * kGap) / std::max(count, 1.0);
  const bool isRow = count < 2 || fitSideBySide(alert.buttons, shared);
  const double rows = isRow ? std::min(count, 1.0) : count;
  const double buttonsHeight = rows * (kButtonHeight + kGap);

  const double room = app().screen.visibleHeight - 2 * kScreenMargin - 2 * kMargin - buttonsHeight;
  std::vector<Ref<Text>> texts;
  if (!alert.title.empty()) texts.push_back(text(alert.title, kTitleSize, kTextWidth, room / 3, kTitleColour));
  if (!alert.message.empty()) {
    texts.push_back(text(alert.message, kMessageSize, kTextWidth, room * 2 / 3, kMessageColour));
  }
  double height = 2 * kMargin + buttonsHeight;
  for (const auto& line : texts) height += line->height() + kTextGap;

  x = app().screen.contentCenterX;
  y = app().screen.contentCenterY;
  insert(box({0, kLip}, kPanelWidth + 2 * kPanelBorder, height + 2 * kPanelBorder, kPanelCorner, kShadowColour));
  auto panel = insert(box({}, kPanelWidth, height, kPanelCorner, kPanelColour));
  panel->stroke = kBorderColour;
  panel->strokeWidth = kPanelBorder;

  double top = kMargin - height / 2;
  for (const auto& line : texts) {
    line->y = top + line->height() / 2;
    top += line->height() + kTextGap;
    insert(line);
  }
  const double width = isRow ? shared : kTextWidth;
  double left = -kTextWidth / 2;
  top += kGap;
  for (const std::string& label : alert.buttons) {
    addButton(label, {left + width / 2, top + kButtonHeight / 2}, width);
    (isRow ? left : top) += (isRow ? width : kButtonHeight) + kGap;
  }
}

void AlertView::addButton(const std::string& label, Point centre, double width) {
  const double height = kButtonHeight - kLip;
  auto lip = insert(box({centre.x, centre.y + kLip / 2}, width, height, kButtonCorner, kLipColour));
  auto face = insert(make<Group>());
  face->x = centre.x;
  face->y = centre.y - kLip / 2;
  face->insert(box({}, width, height, kButtonCorner, kFaceColour));
  face->insert(box({0, -height / 4}, width - 6, height / 2 - 4, kButtonCorner - 4, kShineColour));
  face->insert(text(label, kButtonTextSize, width, height, {}));
  buttons.push_back(
      {face,
       lip,
       {centre.x - width / 2, centre.y - kButtonHeight / 2, centre.x + width / 2, centre.y + kButtonHeight / 2}});
}

int AlertView::buttonAt(Point place) const {
  const Point inside{place.x - x, place.y - y};
  const auto found = std::ranges::find_if(buttons, [&](const Button& button) { return button.area.contains(inside); });
  return found == buttons.end() ? 0 : static_cast<int>(found - buttons.begin()) + 1;
}

void AlertView::press(int pressed) {
  int number = 0;
  for (const Button& button : buttons) {
    const bool isPressed = ++number == pressed;
    button.lip->isVisible = !isPressed;
    button.face->y = button.area.centre().y + (isPressed ? kLip / 2 : -kLip / 2);
  }
}
