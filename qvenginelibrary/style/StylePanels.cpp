#include "StylePanels.h"

#include <cmath>

#include "LevelBar.h"
#include "QVStyle.h"
#include "Shapes.h"

// --- frames ----------------------------------------------------------------------------------------------------------

namespace {

// In the order in which they are drawn. Sides are -1 for left and top, 1 for right and bottom.
constexpr struct {
  std::optional<BorderPiece> BorderStyle::*piece;
  bool isHorizontal;
  int side;
} kEdges[] = {
    {&BorderStyle::topBorder, true, -1},
    {&BorderStyle::bottomBorder, true, 1},
    {&BorderStyle::leftBorder, false, -1},
    {&BorderStyle::rightBorder, false, 1},
};
constexpr struct {
  std::optional<BorderPiece> BorderStyle::*piece;
  int xSide, ySide;
} kCorners[] = {
    {&BorderStyle::topLeftCorner, -1, -1},
    {&BorderStyle::topRightCorner, 1, -1},
    {&BorderStyle::bottomRightCorner, 1, 1},
    {&BorderStyle::bottomLeftCorner, -1, 1},
};

/// Builds a picture whose failure is reported as that of the panel it belongs to.
template <class Build>
auto buildPart(const char* failure, const Build& build) {
  try {
    return build();
  } catch (const std::exception& error) {
    throw Error(std::string("ERROR : QVStyle : ") + failure + "\n" + error.what());
  }
}

/// Stretches a picture, which may lie on its side, to what it measures on the screen.
void stretch(Image& image, std::optional<double> width, std::optional<double> height) {
  const bool isOnItsSide = std::lround(image.rotation / 90) % 2 != 0;
  const double ownWidth = image.contentWidth(), ownHeight = image.contentHeight();
  if (width) (isOnItsSide ? image.yScale : image.xScale) = *width / ownWidth;
  if (height) (isOnItsSide ? image.xScale : image.yScale) = *height / ownHeight;
}

Ref<DisplayObject> newPicture(const BorderPiece& piece) {
  if (piece.tiled) {
    TiledImageParams tiles = *piece.tiled;
    tiles.width = piece.width.value_or(tiles.width);
    tiles.height = piece.height.value_or(tiles.height);
    return QVStyle->newTiledImage(tiles);
  }
  if (piece.textured && !piece.scaled) {
    TexturedImageParams strip = *piece.textured;
    if (piece.width) strip.width = piece.width;
    if (piece.height) strip.height = piece.height;
    return QVStyle->newTiledTexturedImage(strip);
  }
  const Ref<Image> image = QVStyle->newImage(piece.image);
  if (piece.scaled) stretch(*image, piece.width, piece.height);
  return image;
}

Ref<DisplayObject> newPiece(const BorderPiece& piece) {
  const Ref<DisplayObject> picture = buildPart("newBorder - cant find border image", [&] { return newPicture(piece); });
  picture->xScale *= piece.xScale;
  picture->yScale *= piece.yScale;
  return picture;
}

/// Where an edge stands along its side: by the inset that it has, else in the middle.
double placeAlong(double side, double length, double before, double after) {
  if (before != 0) return -side / 2 + length / 2 + before;
  if (after != 0) return side / 2 - length / 2 - after;
  return 0;
}

}  // namespace

Ref<Group> StyleFactory::newBorder(const StyleOf<BorderStyle>& wanted, const BorderParams& params) {
  const BorderStyle style = getStyle(wanted, &StyleSheet::border, "newBorder", params.styleSheet);
  auto border = make<Group>();
  const Ref<Rect> filler = border->insert(make<Rect>(0, 0, params.width, params.height));
  filler->isVisible = false;  // the frame measures as the whole rectangle, wherever its pieces lie

  for (const auto& [member, isHorizontal, side] : kEdges) {
    if (!(style.*member)) continue;
    BorderPiece piece = *(style.*member);
    const double before = isHorizontal ? piece.insetLeft : piece.insetTop;
    const double after = isHorizontal ? piece.insetRight : piece.insetBottom;
    const double whole = isHorizontal ? params.width : params.height;
    std::optional<double>& length = isHorizontal ? piece.width : piece.height;
    if (!length) length = whole - before - after;
    if (*length <= 0) continue;
    const Ref<DisplayObject> edge = border->insert(newPiece(piece));
    const double along = placeAlong(whole, *length, before, after);
    edge->x = isHorizontal ? along : side * (params.width - edge->contentWidth()) / 2;
    edge->y = isHorizontal ? side * (params.height - edge->contentHeight()) / 2 : along;
  }
  for (const auto& [member, xSide, ySide] : kCorners) {
    if (!(style.*member)) continue;
    const BorderPiece& piece = *(style.*member);
    const Ref<DisplayObject> corner = border->insert(newPiece(piece));
    const double xInset = xSide < 0 ? piece.insetLeft : piece.insetRight;
    const double yInset = ySide < 0 ? piece.insetTop : piece.insetBottom;
    corner->x = xSide * ((params.width - corner->contentWidth()) / 2 - xInset);
    corner->y = ySide * ((params.height - corner->contentHeight()) / 2 - yInset);
  }
  border->x = params.x;
  border->y = params.y;
  return border;
}

// --- boxes -----------------------------------------------------------------------------------------------------------

Ref<Box> StyleFactory::newBox(const StyleOf<BoxStyle>& wanted, const BoxParams& params) {
  const BoxStyle style = getStyle(wanted, &StyleSheet::box, "newBox", params.styleSheet);
  const auto& [left, top, right, bottom] = style.inset;
  const BackgroundParams inside{.width = params.width - left - right, .height = params.height - top - bottom};
  const StyleOf<BackgroundStyle> background = style.background.value_or(BackgroundStyle{.color = style.color});

  auto box = make<Box>();
  box->background = box->insert(newBackground(background, inside));
  check(box->background != nullptr, "ERROR : QVStyle : newBox - the style has neither a background nor a colour");
  box->background->x = (left - right) / 2;
  box->background->y = (top - bottom) / 2;
  if (style.border) {
    const BorderParams around{.x = 0, .y = 0, .width = params.width, .height = params.height};
    box->border = box->insert(newBorder(*style.border, around));
  }
  box->x = params.x;
  box->y = params.y;
  return box;
}

// --- panels with a text ----------------------------------------------------------------------------------------------

namespace {

/// The text of a panel, whatever kind that is.
template <class Style>
StyledTextParams textOf(const Style& style, const std::string& label, Alignment align) {
  return {.label = label,
          .x = style.xOffset,
          .y = style.yOffset,
          .width = style.textWidth,
          .height = style.textHeight,
          .align = align,
          .shadowStyle = style.shadowText,
          .shadowOffset = style.shadowOffset};
}

/// Puts the middle of all that is in the panel at a place.
template <class Panel>
Ref<Panel> centreAt(Ref<Panel> panel, double x, double y) {
  panel->centreOnChildren();
  panel->x = x;
  panel->y = y;
  return panel;
}

}  // namespace

Ref<Holder> StyleFactory::newHolder(const StyleOf<HolderStyle>& wanted, const HolderParams& params) {
  const HolderStyle style = getStyle(wanted, &StyleSheet::holder, "newHolder", params.styleSheet);
  auto holder = make<Holder>();
  holder->background =
      holder->insert(buildPart("newHolder - Cant find holder background", [&] { return newImage(style.image); }));
  StyledTextParams label = textOf(style, params.label, style.align);
  label.anchorX = style.anchorX;
  label.anchorY = style.anchorY;
  label.referencePoint = style.referencePoint;
  holder->label = holder->insert(newText(style.text, label));
  return centreAt(holder, params.x, params.y);
}

Ref<Header> StyleFactory::newHeader(const StyleOf<HeaderStyle>& wanted, const HeaderParams& params) {
  const HeaderStyle style = getStyle(wanted, &StyleSheet::header, "newHeader", params.styleSheet);
  auto header = make<Header>();
  header->insert(buildPart("newHeader - Cant find header background image", [&]() -> Ref<DisplayObject> {
    if (!style.tiled) return newImage(style.image.value_or(ImageParams()));
    TiledImageParams tiles = *style.tiled;
    if (params.width > 0) tiles.width = params.width;
    if (params.height > 0) tiles.height = params.height;
    return newTiledImage(tiles);
  }));
  header->label = header->insert(newText(style.text, textOf(style, params.label, style.textAlign)));
  return centreAt(header, params.x, params.y);
}

Ref<PageMarker> StyleFactory::newPageMarker(const StyleOf<PageMarkerStyle>& wanted, const PageMarkerParams& params) {
  const PageMarkerStyle style = getStyle(wanted, &StyleSheet::pageMarker, "newPageMarker", params.styleSheet);
  auto marker = make<PageMarker>();
  const auto row = marker->insert(make<Group>());  // in it, places count from the first dot
  for (int page = 0; page < params.pageNumber; ++page) {
    const Ref<Image> dot = row->insert(newImage(style.defaultImage));
    dot->x = page * params.xOffset;
    dot->y = page * params.yOffset;
    marker->markers.push_back(dot);
  }
  marker->currentMarker = row->insert(newImage(style.overImage));
  return centreAt(marker, params.x, params.y);
}

void PageMarker::setIndex(int index) {
  if (index < 1 || static_cast<std::size_t>(index) > markers.size()) return;
  const Image& page = *markers[static_cast<std::size_t>(index) - 1];
  currentMarker->x = page.x;
  currentMarker->y = page.y;
}

// --- level bars ------------------------------------------------------------------------------------------------------

Ref<LevelBar> StyleFactory::newLevelBar(const StyleOf<LevelBarStyle>& wanted, const LevelBarParams& params) {
  const LevelBarStyle style = getStyle(wanted, &StyleSheet::levelBar, "newLevelBar", params.styleSheet);
  const auto bar =
      make<LevelBar>({.label = newText(style.text, {.anchorX = 1}),
                      .background = buildPart("newLevelBar - Cant find level bar background",
                                              [&] { return newImage(style.background); }),
                      .fill = buildPart("newLevelBar - Cant find level bar fill", [&] { return newImage(style.fill); }),
                      .mask = MaskPicture::load(style.mask),
                      .levelStringFormat = params.levelStringFormat,
                      .xOffset = params.xOffset,
                      .yOffset = params.yOffset,
                      .minX = params.minX,
                      .maxX = params.maxX});
  bar->x = params.x;
  bar->y = params.y;
  bar->setLevelString(params.initialLevel);
  bar->setPercentComplete({.percent = params.initialPercent, .notAnimated = true});
  return bar;
}
