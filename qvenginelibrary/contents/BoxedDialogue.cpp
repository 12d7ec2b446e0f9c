#include "BoxedDialogue.h"

#include "QVBitmapText.h"
#include "QVConfiguration.h"

namespace {

constexpr double kTitleWidth = 300;
constexpr double kInset = 32;  // of the frame's edges from its corners

std::string sheetOf(const std::string& module, const std::string& ending) {
  return "qvenginelibrary/QVAssets/" + module + "/" + module + ending + "-sheet.png";
}

/// One picture serves for all corners, and one for two edges each.
BorderStyle frame(const std::string& sheet) {
  const auto picture = [&](const char* name) { return ImageParams{.name = name, .imageSheet = sheet}; };
  const auto corner = [&](double xScale, double yScale) {
    return BorderPiece{.image = picture("box_qarvel_topleft"), .xScale = xScale, .yScale = yScale};
  };
  const BorderPiece top{.image = picture("box_qarvel_top"), .scaled = true, .insetLeft = kInset, .insetRight = kInset};
  const BorderPiece left{
      .image = picture("box_qarvel_left"), .scaled = true, .insetTop = kInset, .insetBottom = kInset};
  BorderStyle style{.topBorder = top,
                    .bottomBorder = top,
                    .leftBorder = left,
                    .rightBorder = left,
                    .topLeftCorner = corner(1, 1),
                    .topRightCorner = corner(-1, 1),
                    .bottomRightCorner = corner(-1, -1),
                    .bottomLeftCorner = corner(1, -1)};
  style.bottomBorder->yScale = -1;
  style.rightBorder->xScale = -1;
  return style;
}

BorderStyle header(const std::string& sheet) {
  const auto picture = [&](const char* name) { return ImageParams{.name = name, .imageSheet = sheet}; };
  return {.topBorder =
              BorderPiece{
                  .image = picture("boxheaderbig_center"), .scaled = true, .insetLeft = kInset, .insetRight = kInset},
          .topLeftCorner = BorderPiece{.image = picture("boxheaderbig_left")},
          .topRightCorner = BorderPiece{.image = picture("boxheaderbig_left"), .xScale = -1}};
}

}  // namespace

ImageParams boxedImage(const std::string& module, const std::string& frame) {
  return {.name = frame, .imageSheet = sheetOf(module, "")};
}

ButtonStyle boxedButton(const std::string& module, const std::string& frames) {
  return {.imageSheet = sheetOf(module, ""),
          .defaultImage = frames + "_notpressed",
          .overImage = frames + "_pressed",
          .font = kBoxedFont,
          .fontSize = 20,
          .labelColor = {Colour(0)},
          .labelYOffset = -3};
}

ContentStylesheet boxedStylesheet(const std::string& module) {
  QVBitmapText->loadFont(kBoxedFont, configQV->libAssetsFolder + "Fonts/");
  const std::string tiles = sheetOf(module, "Tiles");
  ContentStylesheet sheet;
  sheet.text = {{"Title", {.font = kBoxedFont, .size = 15, .color = rgb(255, 0, 0)}}};
  sheet.border = {{"Header", header(tiles)}};
  sheet.box = {
      {"Default", {.color = rgb(13, 172, 248), .inset = {kInset, kInset, kInset, kInset}, .border = frame(tiles)}}};
  sheet.images = {{"icon", boxedImage(module, "rodudaroz_logo")}};
  sheet.positions = {{"Icon", {-100, -125}}, {"Title", {0, -138}}};
  return sheet;
}

BoxedDialogue::BoxedDialogue(QVContentStack& host, ContentStylesheet look) : DialogueContent(host, std::move(look)) {
  const auto [width, height] = stylesheet.boxDimensions;
  boxGroup->insert(
      QVStyle->newBox("Default", {.x = 0, .y = 0, .width = width, .height = height, .styleSheet = stylesheet}));
  if (stylesheet.border.contains("Header")) {
    boxGroup->insert(
        QVStyle->newBorder("Header", {.x = 0, .y = 0, .width = width, .height = height, .styleSheet = stylesheet}));
  }
  insertImage("icon", "Icon");
}

Ref<Image> BoxedDialogue::insertImage(const std::string& name, const std::string& position) {
  const auto found = stylesheet.images.find(name);
  if (found == stylesheet.images.end()) return {};
  const auto image = boxGroup->insert(QVStyle->newImage(found->second));
  image->x = positionOf(position).x;
  image->y = positionOf(position).y;
  return image;
}

void BoxedDialogue::insertTitle(const std::string& text) {
  insertImage("titleHolder", "TitleHolder");
  insertText("Title", text, kTitleWidth);
}
