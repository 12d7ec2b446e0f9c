#include "Page.h"

#include <algorithm>
#include <cctype>

#include "Application.h"
#include "Console.h"
#include "Gallery.h"
#include "TouchablePlace.h"

namespace {

constexpr double kHeaderHeight = 48, kFooterHeight = 36;  // of the name, and of the last line
constexpr double kButtonHeight = 36, kButtonCorner = 10, kFontSize = 16, kLetterWidth = 9, kButtonPadding = 24;
constexpr double kRowHeight = 42, kRowWidth = 304, kGap = 8;
constexpr double kFieldMargin = 8, kFieldCorner = 14;

/// "btTakeAway" of "Take away"
std::string idOf(const std::string& label) {
  std::string id = "bt";
  bool isFirst = true;
  for (const char letter : label) {
    if (letter != ' ') id += isFirst ? static_cast<char>(std::toupper(letter)) : letter;
    isFirst = letter == ' ';
  }
  return id;
}

}  // namespace

double pageTop() { return screenTop + kHeaderHeight; }
double pageBottom(int rowsOfButtons) { return screenBottom - kFooterHeight - rowsOfButtons * kRowHeight; }

void tell(const std::string& what) {
  app().console.print(what);
  if (auto* const gallery = findTopmost<Gallery>(app().stage)) gallery->show(what);
}

Ref<DisplayObject> newGalleryButton(const GalleryButton& button, double x, double y, double width,
                                    Callback<ButtonEvent&> onDrag) {
  if (width == 0) width = kButtonPadding + kLetterWidth * static_cast<double>(button.label.size());
  const ButtonStyle face{.width = width,
                         .height = kButtonHeight,
                         .fontSize = kFontSize,
                         .labelColor = {Colour(1)},
                         .shape = ButtonShape::kRoundedRectangle,
                         .cornerRadius = kButtonCorner,
                         .fillColor = {kPlainColour, kBrightColour}};
  return QVStyle->newButton(face, {.label = button.label,
                                   .x = x,
                                   .y = y,
                                   .id = idOf(button.label),
                                   .onRelease = [act = button.onRelease] { act(); },
                                   .onDrag = std::move(onDrag)});
}

void insertButtons(LivingGroup& page, int row, const std::vector<GalleryButton>& buttons) {
  const auto count = static_cast<double>(buttons.size());
  const double step = (kRowWidth + kGap) / std::max(count, 2.0);
  double x = centerX - (count - 1) / 2 * step;
  for (const GalleryButton& button : buttons) {
    page.insert(newGalleryButton(button, x, pageBottom(row) + kRowHeight / 2, step - kGap));
    x += step;
  }
}

Ref<TextObject> newCaption(const std::string& text, double x, double y) {
  return QVStyle->newText(TextStyle{.font = "gamefont", .size = 14, .color = rgb(214, 186, 240)},
                          {.label = text, .x = x, .y = y});
}

Ref<Rect> newField(double top, double bottom) {
  auto field = make<Rect>(centerX, (top + bottom) / 2, screenWidth - 2 * kFieldMargin, bottom - top - 2 * kFieldMargin,
                          kFieldCorner);
  field->fill = kFieldColour;
  return field;
}

Ref<Group> insertWindow(LivingGroup& page, double top, double bottom) {
  const auto window = page.insert(make<Container>(screenWidth, bottom - top));
  window->x = centerX;
  window->y = (top + bottom) / 2;
  const auto inWindow = window->insert(make<Group>());
  inWindow->x = -window->x;
  inWindow->y = -window->y;
  return inWindow;
}
