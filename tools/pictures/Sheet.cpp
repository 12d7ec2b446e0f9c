#include "Sheet.h"

#include <cmath>
#include <fstream>
#include <stdexcept>
#include <vector>

#include "Packing.h"
#include "Picture.h"

namespace {

constexpr int kFinest = kResolutions[std::size(kResolutions) - 1].scale;
constexpr int kMargin = kFinest / 2;  // of a trimmed frame; without it the edge is hard when the game turns the picture

/// A frame on its way into the sheet; all sizes in units.
struct PackedFrame {
  const Frame* frame;
  std::string svg;
  PackedItem item;
  int sourceX = 0, sourceY = 0;
  bool isTrimmed = false;
};

Rectangle scaled(const Rectangle& rectangle, int scale) {
  return {rectangle.x * scale, rectangle.y * scale, rectangle.width * scale, rectangle.height * scale};
}

/// What can be seen of the frame with a margin, in units: found at the finest resolution, so that it holds for all.
Rectangle visibleUnits(const PackedFrame& packed) {
  const Frame& frame = *packed.frame;
  const Rectangle pixels = Picture::render(packed.svg, frame.width, frame.height, kFinest).visible(kFinest, kMargin);
  if (pixels.width == 0) throw std::runtime_error(frame.name + ": nothing can be seen");
  return {pixels.x / kFinest, pixels.y / kFinest, pixels.width / kFinest, pixels.height / kFinest};
}

PackedFrame prepare(const Frame& frame, const Recipe& recipe, Drawings& drawings) {
  PackedFrame packed{&frame, drawings.document(frame.part, frame.width, frame.height, frame.names), {}};
  packed.isTrimmed = recipe.isTrimmed && !frame.isWhole;
  const Rectangle visible = visibleUnits(packed);
  Rectangle part{0, 0, static_cast<int>(std::ceil(frame.width)), static_cast<int>(std::ceil(frame.height))};
  if (packed.isTrimmed) part = visible;

  if (const auto fixed = recipe.fixed.find(frame.name); fixed != recipe.fixed.end()) {
    const FixedPlace& place = fixed->second;
    part = {place.sourceX, place.sourceY, place.width, place.height};
    if (!part.contains(visible)) {
      throw std::runtime_error(frame.name + ": its art covers " + std::to_string(visible.width) + "x" +
                               std::to_string(visible.height) + " at " + std::to_string(visible.x) + "," +
                               std::to_string(visible.y) + " and reaches out of its fixed place");
    }
    packed.item.isFixed = !place.isAnywhere;
    packed.item.place = {place.x, place.y, 0, 0};
  }
  packed.sourceX = part.x;
  packed.sourceY = part.y;
  packed.item.place.width = part.width;
  packed.item.place.height = part.height;
  return packed;
}

void findPlaces(std::vector<PackedFrame>& frames, const Recipe& recipe) {
  std::vector<PackedItem> items;
  long area = 0;
  for (const PackedFrame& frame : frames) {
    items.push_back(frame.item);
    area += long{frame.item.place.width + recipe.gap} * (frame.item.place.height + recipe.gap);
  }
  if (!pack(items, recipe.contentWidth, recipe.contentHeight, recipe.gap)) {
    throw std::runtime_error("the frames don't fit: they cover " +
                             std::to_string(area * 100 / (recipe.contentWidth * recipe.contentHeight)) + " %");
  }
  for (std::size_t i = 0; i < frames.size(); ++i) frames[i].item = items[i];
}

void writeDescriptor(const std::vector<PackedFrame>& frames, const Recipe& recipe, int scale,
                     const std::filesystem::path& file) {
  std::ofstream json(file);
  json << "{\"sheetContentWidth\":" << recipe.contentWidth * scale
       << ",\"sheetContentHeight\":" << recipe.contentHeight * scale << ",\"frames\":[";
  const char* separator = "\n";
  for (const PackedFrame& packed : frames) {
    const Rectangle place = scaled(packed.item.place, scale);
    json << separator << "{\"name\":\"" << packed.frame->name << "\",\"x\":" << place.x << ",\"y\":" << place.y
         << ",\"width\":" << place.width << ",\"height\":" << place.height;
    if (packed.isTrimmed) {
      json << ",\"sourceX\":" << packed.sourceX * scale << ",\"sourceY\":" << packed.sourceY * scale
           << ",\"sourceWidth\":" << std::ceil(packed.frame->width * scale)
           << ",\"sourceHeight\":" << std::ceil(packed.frame->height * scale);
    }
    json << '}';
    separator = ",\n";
  }
  json << "\n]}\n";
  if (!json.flush()) throw std::runtime_error(file.string() + " can't be written");
}

Picture renderSheet(const std::vector<PackedFrame>& frames, const Recipe& recipe, int scale) {
  Picture sheet(recipe.contentWidth * scale, recipe.contentHeight * scale);
  for (const PackedFrame& packed : frames) {
    const Rectangle place = scaled(packed.item.place, scale);
    const Picture art = Picture::render(packed.svg, packed.frame->width, packed.frame->height, scale);
    sheet.copy(art, {packed.sourceX * scale, packed.sourceY * scale, place.width, place.height}, place.x, place.y);
  }
  return sheet;
}

}  // namespace

void makeSheet(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& target) {
  std::vector<PackedFrame> frames;
  for (const Frame& frame : recipe.frames) frames.push_back(prepare(frame, recipe, drawings));
  findPlaces(frames, recipe);
  for (const Resolution& resolution : kResolutions) {
    const std::string path = target.string() + resolution.suffix;
    renderSheet(frames, recipe, resolution.scale).save(path + ".png");
    writeDescriptor(frames, recipe, resolution.scale, path + ".json");
  }
}

void makePictures(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& folder) {
  for (const Frame& frame : recipe.frames) {
    const std::string svg = drawings.document(frame.part, frame.width, frame.height, frame.names);
    const auto write = [&](const std::string& suffix, int scale) {
      Picture::render(svg, frame.width, frame.height, scale).save(folder / (frame.name + suffix + ".png"));
    };
    if (frame.pixelsPerUnit > 0) {
      write("", frame.pixelsPerUnit);
    } else {
      for (const Resolution& resolution : kResolutions) write(resolution.suffix, resolution.scale);
    }
  }
}
