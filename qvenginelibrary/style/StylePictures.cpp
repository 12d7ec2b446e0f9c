#include <array>
#include <cmath>

#include "Console.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "Textures.h"

// --- single pictures -------------------------------------------------------------------------------------------------

namespace {
Ref<Image> expectImage(Ref<Image> image, const char* asking, const std::string& name) {
  check(image != nullptr, std::string("ERROR : QVStyle : ") + asking + " - cant find image " + name);
  return image;
}
}  // namespace

Ref<Image> StyleFactory::newImage(const ImageParams& params) {
  if (params.builder) return expectImage(params.builder(), "newImage", params.name);
  if (params.localize) {
    ImageParams localised = lt(params);
    localised.localize = false;
    return newImage(localised);
  }
  Ref<Image> image;
  if (params.imageSheet) {
    image = imageFromImageSheet(params.imageSheet, params.name, params.useEngineMetatable);
  } else if (params.width > 0 && params.height > 0) {
    image = Image::fromFile(params.name, params.width, params.height);
  } else {
    app().console.print("WARNING : QVStyle : newImage - could not create image " + injectiveToString(params.name));
  }
  expectImage(image, "newImage", params.name);
  if (params.color) image->fill = *params.color;
  image->rotation = params.rotation;
  image->x = params.x;
  image->y = params.y;
  return image;
}

namespace {

std::vector<SpriteSequence> numbered(const SheetInfo& sheet, const std::vector<FrameSequence>& named) {
  std::vector<SpriteSequence> sequences;
  for (const FrameSequence& sequence : named) {
    sequences.push_back({.name = sequence.name,
                         .frames = {},
                         .time = sequence.time,
                         .loopCount = sequence.loopCount,
                         .loopDirection = sequence.loopDirection});
    for (const std::string& frame : sequence.frames) {
      const std::optional<int> number = sheet.getFrameIndex(frame);
      check(number.has_value(), "ERROR : QVStyle : newSprite - cant find image " + frame);
      sequences.back().frames.push_back(*number);
    }
  }
  return sequences;
}

}  // namespace

Ref<Sprite> StyleFactory::newSprite(const SpriteParams& params) {
  const Ref<ImageSheet> sheet = newImageSheet(params.imageSheet);
  auto sprite = make<Sprite>(sheet, numbered(*sheet->info, params.sequences));
  sprite->x = params.x;
  sprite->y = params.y;
  return sprite;
}

std::optional<ImageSize> StyleFactory::getImageSize(const ImageParams& params) const {
  if (params.width > 0 && params.height > 0) return ImageSize{params.width, params.height};
  if (!params.imageSheet) return std::nullopt;
  return imageFromImageSheetSize(newImageSheet(params.imageSheet)->info, params.name);
}

Ref<Image> StyleFactory::newBackgroundImage(const ImageParams& params) {
  if (params.builder) return newImage(params);
  return expectImage(
      params.imageSheet ? bgImageFromImageSheet(params.imageSheet, params.name) : bgImageFromImageName(params.name),
      "newBackgroundImage", params.name);
}

// --- tiles -----------------------------------------------------------------------------------------------------------

namespace {

/// Tiles one after the other, to the right or downwards.
struct Row {
  bool isDownwards;
  double length;
  int count;  ///< at least
  double offset;
  bool isMirrored;
  const char* stuck;  ///< what is wrong when it does not get on
};

template <class NewTile>
Ref<Group> newRow(const Row& row, bool constrainScale, const NewTile& newTile) {
  auto group = make<Group>();
  double covered = 0;
  for (int i = 0; covered < row.length || i < row.count; ++i) {
    const Ref<DisplayObject> tile = group->insert(Ref<DisplayObject>(newTile()));
    (row.isDownwards ? tile->y : tile->x) = covered;
    if (row.isMirrored && i % 2 == 1) (row.isDownwards ? tile->yScale : tile->xScale) *= -1;
    const double advance = (row.isDownwards ? tile->contentHeight() : tile->contentWidth()) + row.offset;
    check(advance > 0, row.stuck);
    covered += advance;
  }
  if (!constrainScale && row.length > 0) {
    row.isDownwards ? group->setHeight(row.length) : group->setWidth(row.length);
  }
  return group;
}

/// Covers a line, a column or a block with what `newTile` makes.
template <class NewTile>
void layTiles(TiledImage& into, const TiledImageParams& params, const NewTile& newTile) {
  const Row line{.isDownwards = false,
                 .length = params.width,
                 .count = params.horizontalTiles,
                 .offset = params.tileOffsetX,
                 .isMirrored = params.mirrorHorizontally,
                 .stuck = "ERROR: Style : addNewHorizontalLine - tileOffsetX + tile width is negative"};
  Row column{.isDownwards = true,
             .length = params.height,
             .count = params.verticalTiles,
             .offset = params.tileOffsetY,
             .isMirrored = params.mirrorVertically,
             .stuck = "ERROR: Style : addNewVerticalLine - tileOffsetY + tile height is negative"};
  const auto tileOf = [&](const char* operation) {
    return [&, operation] {
      try {
        into.images.push_back(newTile());
      } catch (const std::exception& error) {
        throw Error(std::string("ERROR : Style : ") + operation + " - invalid tile image\n" + error.what());
      }
      return into.images.back();
    };
  };
  const auto newLine = [&] { return newRow(line, params.constrainScale, tileOf("addNewHorizontalLine")); };

  const bool isWide = line.length > 0 || line.count > 0, isHigh = column.length > 0 || column.count > 0;
  if (isWide && isHigh) {
    column.stuck = "ERROR: Style : addNewBlock - tileOffsetY + line height is negative";
    into.insert(newRow(column, params.constrainScale, newLine));
  } else if (isWide) {
    into.insert(newLine());
  } else {
    into.insert(newRow(column, params.constrainScale, tileOf("addNewVerticalLine")));
  }
}

}  // namespace

Ref<TiledImage> StyleFactory::newTiledImage(const TiledImageParams& params) {
  auto tiles = make<TiledImage>();
  layTiles(*tiles, params, [&] { return newImage(params.image); });
  return tiles;
}

Ref<TiledSprite> StyleFactory::newTiledSprite(const TiledSpriteParams& params) {
  auto tiles = make<TiledSprite>();
  const TiledImageParams places{.width = params.width,
                                .height = params.height,
                                .tileOffsetX = params.tileOffsetX,
                                .tileOffsetY = params.tileOffsetY};
  layTiles(*tiles, places, [&] {
    const Ref<Sprite> tile = newSprite({.imageSheet = params.imageSheet, .sequences = params.sequenceData});
    tile->setSequence(params.sequenceName);
    return tile;
  });
  return tiles;
}

Ref<Container> StyleFactory::newTiledTexturedImage(const TexturedImageParams& params) {
  ImageParams upright = params.image;
  upright.rotation = 0;
  const Ref<Image> first = newImage(upright);
  const double width = params.width.value_or(first->width()), height = params.height.value_or(first->height());
  const double tileWidth = params.tileWidth.value_or(first->width());
  const double tileHeight = params.tileHeight.value_or(first->height());
  check(tileWidth > 0 && tileHeight > 0, "ERROR : QVStyle : newTiledTexturedImage - a tile has no size");

  auto rectangle = make<Container>(width, height);
  const Ref<Group> texture = rectangle->insert(make<Group>());
  texture->rotation = params.image.rotation;
  const Bounds covered = texture->transform().inverse().apply(rectangle->localBounds());
  const auto beside = [](double length, double tile) { return static_cast<int>(std::ceil(length / tile / 2 - 0.5)); };
  const int columns = beside(covered.width(), tileWidth), rows = beside(covered.height(), tileHeight);
  for (int row = -rows; row <= rows; ++row) {
    for (int column = -columns; column <= columns; ++column) {
      const Ref<Image> tile = texture->insert(newImage(upright));
      tile->x = column * tileWidth;
      tile->y = row * tileHeight;
      tile->xScale = tileWidth / tile->width() * (params.mirrorHorizontally && column % 2 != 0 ? -1 : 1);
      tile->yScale = tileHeight / tile->height() * (params.mirrorVertically && row % 2 != 0 ? -1 : 1);
    }
  }
  return rectangle;
}

// --- backgrounds -----------------------------------------------------------------------------------------------------

Ref<Image> StyleFactory::newGradient(const StyleOf<GradientStyle>& wanted, const GradientParams& params) {
  const GradientStyle style = getStyle(wanted, &StyleSheet::gradient, "newGradient", params.styleSheet);
  const bool isUpright = style.orientation == GradientDirection::kUp || style.orientation == GradientDirection::kDown;
  const bool isBackwards = style.orientation == GradientDirection::kUp || style.orientation == GradientDirection::kLeft;
  const Colour& first = isBackwards ? style.finalColor : style.initialColor;
  const Colour& last = isBackwards ? style.initialColor : style.finalColor;

  constexpr int kSteps = 256;
  std::array<unsigned char, kSteps * 4> pixels;
  for (int i = 0; i < kSteps; ++i) {
    const double share = static_cast<double>(i) / (kSteps - 1);
    const double channels[] = {std::lerp(first.r, last.r, share), std::lerp(first.g, last.g, share),
                               std::lerp(first.b, last.b, share), std::lerp(first.a, last.a, share)};
    for (int c = 0; c < 4; ++c) {
      pixels[static_cast<std::size_t>(4 * i + c)] = static_cast<unsigned char>(std::lround(channels[c] * 255));
    }
  }
  const int across = isUpright ? 1 : kSteps, down = isUpright ? kSteps : 1;
  return Image::fromTexture(app().textures.fromPixels(pixels.data(), across, down, params.width, params.height));
}

Ref<DisplayObject> StyleFactory::newBackground(const StyleOf<BackgroundStyle>& wanted, const BackgroundParams& params) {
  const BackgroundStyle style = getStyle(wanted, &StyleSheet::background, "newBackground", params.styleSheet);
  const double width = params.width > 0 ? params.width : style.width;
  const double height = params.height > 0 ? params.height : style.height;
  if (style.tiled) {
    TiledImageParams tiles = *style.tiled;
    if (width > 0) tiles.width = width;
    if (height > 0) tiles.height = height;
    return newTiledImage(tiles);
  }
  if (style.image) return style.constrainScale ? newImage(*style.image) : newBackgroundImage(*style.image);
  if (!style.color || width <= 0 || height <= 0) return {};
  auto rectangle = make<Rect>(0, 0, width, height);
  rectangle->fill = *style.color;
  return rectangle;
}

Ref<QVParallax> StyleFactory::newParallax(const StyleOf<ParallaxStyle>& style, const SheetChoice& styleSheet) {
  return make<QVParallax>(getStyle(style, &StyleSheet::parallax, "newParallax", styleSheet));
}
