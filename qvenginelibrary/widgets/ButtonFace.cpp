/*
 * Builds what is drawn beneath a button's label and switches it between released and pressed.
 * ButtonFace::make() picks the kind from the style; the constructor of that kind then inserts its
 * parts into the button and sets the public measures. Sheet frames go through FramePair, which
 * applies held sizes again after each change of frame. ShapeFace builds on FileFace and passes its
 * shape as the released part.
 */
#include "ButtonFace.h"

#include <algorithm>
#include <vector>

#include "Image.h"
#include "Shapes.h"
#include "Sprite.h"

namespace {

/// Between the edge and a label that is aligned to it.
constexpr double kLabelMargin = 10;
/// The label of a sliced button stands as if that were at least so high.
constexpr double kLowestLabelBox = 30;

// Names by member pointer the two style fields of one slice, and its cell in a grid of three
// columns and three rows.
struct Slice {
  std::string ButtonStyle::*released;
  std::string ButtonStyle::*pressed;
  std::size_t column, row;
};

// From the bottom up.
constexpr Slice kSlices[] = {
    {&ButtonStyle::topLeftImage, &ButtonStyle::topLeftOverImage, 0, 0},
    {&ButtonStyle::middleLeftImage, &ButtonStyle::middleLeftOverImage, 0, 1},
    {&ButtonStyle::bottomLeftImage, &ButtonStyle::bottomLeftOverImage, 0, 2},
    {&ButtonStyle::topRightImage, &ButtonStyle::topRightOverImage, 2, 0},
    {&ButtonStyle::middleRightImage, &ButtonStyle::middleRightOverImage, 2, 1},
    {&ButtonStyle::bottomRightImage, &ButtonStyle::bottomRightOverImage, 2, 2},
    {&ButtonStyle::topMiddleImage, &ButtonStyle::topMiddleOverImage, 1, 0},
    {&ButtonStyle::middleImage, &ButtonStyle::middleOverImage, 1, 1},
    {&ButtonStyle::bottomMiddleImage, &ButtonStyle::bottomMiddleOverImage, 1, 2},
};
// Indices into kSlices, so a change of its order has to change these too. Their three sprites give
// the sizes of the outer rows and columns.
constexpr std::size_t kTopLeft = 0, kBottomLeft = 2, kTopRight = 3;

// What shapes measure that are given no size.
constexpr double kShapeWidth = 150, kShapeHeight = 50;
// Spans 40 by 50 around its origin, with the tip at x = 20.
constexpr std::initializer_list<Point> kTriangle = {{-20, -25}, {20, 0}, {-20, 25}};

void expect(bool isGiven, const std::string& what) {
  check(isGiven, "ERROR: newButton: " + what + " expected, got nil");
}

/// Puts the top left corner into the button's origin.
void placeInCorner(DisplayObject& part) {
  // Parts are placed by their middle: one of 80 by 40 goes to 40, 20. As this reads the current
  // size, it has to run again after the size changes.
  part.x = part.width() / 2;
  part.y = part.height() / 2;
}

/// One picture for the released and one for the pressed button, both of which may be held at a size of their own.
class FramePair {
 public:
  // Each sequence has a single frame. A name that the sheet lacks raises an error before the
  // sprite is made.
  FramePair(const Ref<ImageSheet>& sheet, const std::string& released, const std::string& pressed)
      : sprite(make<Sprite>(sheet, std::vector<SpriteSequence>{{.name = "default", .frames = {find(*sheet, released)}},
                                                               {.name = "over", .frames = {find(*sheet, pressed)}}})) {}

  // An absent size leaves that side as the frame has it. The pair ends up released, so a caller
  // can measure the released size right after.
  void resize(std::optional<double> heldWidth, std::optional<double> heldHeight) {
    width = heldWidth;
    height = heldHeight;
    show(false);
  }
  void show(bool isPressed) const {
    sprite->setSequence(isPressed ? "over" : "default");  // which gives it the size of the frame
    // Has to follow the change of sequence, which would undo a size set before it.
    if (width) sprite->setWidth(*width);
    if (height) sprite->setHeight(*height);
  }

  const Ref<Sprite> sprite;

 private:
  static int find(const ImageSheet& sheet, const std::string& name) {
    const std::optional<int> number = sheet.info->getFrameIndex(name);
    check(number.has_value(), "ERROR : QVStyle : Cant find button image frame\n" + name);
    return *number;
  }

  std::optional<double> width, height;
};

/// Two frames of a sheet, which the fill colours tint.
class FrameFace final : public ButtonFace {
 public:
  FrameFace(const ButtonStyle& style, Group& button)
      : frames(newImageSheet(style.imageSheet), style.defaultImage,
               style.overImage.empty() ? style.defaultImage : style.overImage),
        tint(style.fillColor) {
    // The order matters: placing reads the size, and measure() copies both size and place.
    frames.resize(style.width, style.height);
    placeInCorner(*frames.sprite);
    measure(*button.insert(frames.sprite));
    // The pressed frame is put on to compare its size with the measured one, and stays until the
    // next show(). If the released frame is 100 by 50 and the pressed one 90 by 50, a touch area
    // of 100 by 50 is added.
    frames.show(true);
    if (frames.sprite->width() < width || frames.sprite->height() < height) keepTouched(button);
  }

  void show(bool isPressed) override {
    frames.show(isPressed);
    // The two frames may differ in size; without this the top left corner would shift on a press.
    placeInCorner(*frames.sprite);
    // When the style has a fill colour, this replaces one that setFillColor() gave before.
    if (tint) frames.sprite->fill = tint.during(isPressed);
  }
  void setFillColor(const Colour& colour) override { frames.sprite->fill = colour; }

 private:
  /// A smaller picture must not slip away from under the finger that presses it.
  void keepTouched(Group& button) const {
    const auto area = button.insert(::make<Rect>(width / 2, height / 2, width, height));
    // Hidden but hit-testable, the area draws nothing and still takes touches.
    area->isVisible = false;
    area->isHitTestable = true;
  }

  FramePair frames;
  const ButtonLook<Colour> tint;
};

/// Nine frames, of which the middle ones stretch.
class SlicedFace final : public ButtonFace {
 public:
  SlicedFace(const ButtonStyle& style, Group& button) {
    const Ref<ImageSheet> sheet = newImageSheet(style.imageSheet);
    // Filled in the order of kSlices, so that one index means the same slice in both.
    for (const Slice& slice : kSlices) slices.emplace_back(sheet, style.*slice.released, style.*slice.pressed);
    // Both sizes must be present here; make() checks that before it chooses this face.
    layOut(*style.width, *style.height);
    for (const FramePair& slice : slices) button.insert(slice.sprite);
    // A button 20 high has its label at 15, as if it were 30 high; one 60 high has it at 30.
    labelY = std::max(*style.height, kLowestLabelBox) / 2;
  }

  void show(bool isPressed) override {
    for (const FramePair& slice : slices) slice.show(isPressed);
  }
  void setFillColor(const Colour& colour) override {
    for (const FramePair& slice : slices) slice.sprite->fill = colour;
  }

 private:
  /// The corners keep their size. What has no room between them is hidden.
  void layOut(double wholeWidth, double wholeHeight) {
    const Sprite &left = *slices[kTopLeft].sprite, &right = *slices[kTopRight].sprite;
    const Sprite& bottom = *slices[kBottomLeft].sprite;
    // For a width of 200 and corners of 20 and 30, the middle gets 150. For a width of 40 it would
    // get -10, which becomes 0.
    const double widths[] = {left.width(), std::max(wholeWidth - left.width() - right.width(), 0.0), right.width()};
    const double heights[] = {left.height(), std::max(wholeHeight - left.height() - bottom.height(), 0.0),
                              bottom.height()};
    const double lefts[] = {0, widths[0], widths[0] + widths[1]};
    const double tops[] = {0, heights[0], heights[0] + heights[1]};

    for (std::size_t i = 0; i < slices.size(); ++i) {
      const std::size_t column = kSlices[i].column, row = kSlices[i].row;
      const bool isWide = column == 1, isHigh = row == 1;
      // Corners get neither size and keep that of their frame. A slice in the middle column is
      // held in width, one in the middle row in height, and the centre in both.
      slices[i].resize(isWide ? std::optional(widths[1]) : std::nullopt,
                       isHigh ? std::optional(heights[1]) : std::nullopt);
      Sprite& sprite = *slices[i].sprite;
      sprite.x = lefts[column] + widths[column] / 2;
      sprite.y = tops[row] + heights[row] / 2;
      sprite.isVisible = widths[column] > 0 && heights[row] > 0;
    }
    // Summed from the grid and not taken from the style: corners of 20 and 30 make the button 50
    // wide even if 40 was asked for.
    width = lefts[2] + widths[2];
    height = tops[2] + heights[2];
    // Side-aligned labels end at the middle of the corner columns: a left corner 20 wide gives 10.
    labelLeft = left.x;
    labelRight = right.x;
  }

  std::vector<FramePair> slices;
};

/// A picture file, at the size of the style if that has one.
Ref<Image> loadPicture(const ButtonStyle& style, const std::string& file) {
  // A width or a height alone has no effect; only both together set the size.
  Ref<Image> image = style.width && style.height ? Image::fromFile(file, *style.width, *style.height, style.baseDir)
                                                 : Image::fromFile(file, style.baseDir);
  expect(image != nullptr, "image file " + file);
  return image;
}

/// A picture file for the pressed button, and what the released one shows instead.
class FileFace : public ButtonFace {
 public:
  // Without a file for the pressed state the default one is loaded a second time, as each state
  // has an object of its own.
  FileFace(const ButtonStyle& style, Group& button)
      : FileFace(button, loadPicture(style, style.defaultFile),
                 loadPicture(style, style.overFile.empty() ? style.defaultFile : style.overFile)) {}

  void show(bool isPressed) override {
    released->isVisible = !isPressed || !pressed;
    if (pressed) pressed->isVisible = isPressed;
  }
  void setFillColor(const Colour& colour) override {
    released->fill = colour;
    if (pressed) pressed->fill = colour;
  }

 protected:
  // `whileReleased` must be present, while `whilePressed` may be empty. The released part alone
  // decides the measures.
  FileFace(Group& button, Ref<Tinted> whileReleased, Ref<Image> whilePressed)
      : released(std::move(whileReleased)), pressed(std::move(whilePressed)) {
    placeInCorner(*released);
    measure(*button.insert(released));
    if (!pressed) return;
    // Both share one middle, so a smaller pressed picture appears centred on the released one.
    pressed->x = released->x;
    pressed->y = released->y;
    pressed->isVisible = false;
    button.insert(pressed);
    released->isHitTestable = true;  // also while the other one, which may be smaller, stands for it
  }

  const Ref<Tinted> released;
  const Ref<Image> pressed;  // absent when the released one serves for both
};

// The style must have a shape. It is made at 0, 0 because FileFace places it once its size is
// known. Circles and polygons ignore the style's width and height.
Ref<Shape> makeShape(const ButtonStyle& style) {
  const double width = style.width.value_or(kShapeWidth), height = style.height.value_or(kShapeHeight);
  switch (*style.shape) {
    case ButtonShape::kRectangle:
      return make<Rect>(0, 0, width, height);
    case ButtonShape::kRoundedRectangle:
      return make<Rect>(0, 0, width, height, style.cornerRadius);
    case ButtonShape::kCircle:
      return make<Circle>(0, 0, style.radius);
    case ButtonShape::kPolygon:
      return make<Polygon>(0, 0, style.vertices.empty() ? std::vector(kTriangle) : style.vertices);
  }
  return {};
}

/// A drawn shape. A picture file may stand for it while it is pressed.
class ShapeFace final : public FileFace {
 public:
  // The base is constructed first, so `released` already holds the shape when the reference to it
  // is taken. The cast holds because makeShape() supplied that object.
  ShapeFace(const ButtonStyle& style, Group& button)
      : FileFace(button, makeShape(style), pressedPicture(style)),
        shape(static_cast<Shape&>(*released)),
        fillColor(style.fillColor),
        strokeColor(style.strokeWidth > 0 ? style.strokeColor : ButtonLook<Colour>()) {
    touchedPart = released;
    // The look is empty here also when the style's stroke width is 0, whatever stroke colour it
    // names.
    if (strokeColor) shape.strokeWidth = style.strokeWidth;
    // Puts on the released colours, which the base constructor leaves alone.
    show(false);
  }

  void show(bool isPressed) override {
    FileFace::show(isPressed);
    if (fillColor) shape.fill = fillColor.during(isPressed);
    if (strokeColor) shape.stroke = strokeColor.during(isPressed);
  }
  void setStrokeColor(const Colour& colour) override { shape.stroke = colour; }

 private:
  static Ref<Image> pressedPicture(const ButtonStyle& style) {
    // The shape stands for the released button, so a default file can only serve as the pressed
    // picture. With neither file the shape shows in both states.
    const std::string& file = style.overFile.empty() ? style.defaultFile : style.overFile;
    return file.empty() ? Ref<Image>() : loadPicture(style, file);
  }

  Shape& shape;
  const ButtonLook<Colour> fillColor, strokeColor;
};

}  // namespace

std::unique_ptr<ButtonFace> ButtonFace::make(const ButtonStyle& style, Group& button) {
  if (style.textOnly) return nullptr;
  const bool hasFrames = !style.defaultImage.empty() || !style.overImage.empty();
  const bool hasFiles = !style.defaultFile.empty() || !style.overFile.empty();
  // The order of these tests decides when a style fits several kinds: a shape wins over frames,
  // frames over files, and files over slices.
  if (style.shape) return std::make_unique<ShapeFace>(style, button);
  if (hasFrames) {
    expect(!style.defaultImage.empty(), "defaultFrame definition");
    expect(static_cast<bool>(style.imageSheet), "sheet definition");
    return std::make_unique<FrameFace>(style, button);
  }
  if (hasFiles) {
    expect(!style.defaultFile.empty(), "defaultFile definition");
    return std::make_unique<FileFace>(style, button);
  }
  // A single released slice is enough to ask for this kind. Width and height are then required, as
  // the middle slices stretch to fill them.
  const bool hasSlices = std::ranges::any_of(kSlices, [&](const Slice& s) { return !(style.*s.released).empty(); });
  if (!hasSlices && !style.imageSheet) return nullptr;
  expect(style.width.has_value(), "width");
  expect(style.height.has_value(), "height");
  expect(static_cast<bool>(style.imageSheet), "9 piece frame or default/over frame definition");
  return std::make_unique<SlicedFace>(style, button);
}

// Copies the values of this moment, so the part has to be sized and placed before. One of 100 by
// 50 gives label ends at 10 and 90 and a label middle at 25.
void ButtonFace::measure(const DisplayObject& released) {
  width = released.width();
  height = released.height();
  labelLeft = kLabelMargin;
  labelRight = width - kLabelMargin;
  labelY = height / 2;
  extraPlace = {released.x, released.y};
}
