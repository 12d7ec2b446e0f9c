/*
 * Describes where the pictures of a packed sheet lie and joins that description to the loaded
 * texture. fromDocument reads the frames and numbers them from 1; lookups go from name to number
 * and from number to frame, and partOf turns a frame into the fractions that textures are drawn
 * by. SheetFrame works out the boxes around an anchor, for the whole picture and for its trimmed
 * part.
 */
#include "Sheet.h"

#include "Application.h"
#include "Canvas.h"
#include "Textures.h"

Bounds SheetFrame::box(double anchorX, double anchorY) const {
  return {-anchorX * fullWidth(), -anchorY * fullHeight(), (1 - anchorX) * fullWidth(), (1 - anchorY) * fullHeight()};
}

Bounds SheetFrame::drawnBox(double anchorX, double anchorY) const {
  // The trimmed part is set off from the corner of the whole box: 100 units wide in full, sourceX
  // 10, width 60 and anchor 0.5 give -40 to 20.
  const double left = sourceX.value_or(0) - anchorX * fullWidth(), top = sourceY.value_or(0) - anchorY * fullHeight();
  return {left, top, left + width, top + height};
}

SheetInfo::SheetInfo(Sheet frames, std::unordered_map<std::string, int> numbers)
    : sheet(std::move(frames)), frameIndex(std::move(numbers)), names(sheet.frames.size()) {
  for (const auto& [name, number] : frameIndex) {
    // A number without a frame is passed over, and a frame without an entry keeps an empty name.
    if (frame(number)) names[static_cast<std::size_t>(number) - 1] = name;
  }
}

Ref<SheetInfo> SheetInfo::fromDocument(const Value& document) {
  const auto frames = document["frames"].as<Record>();
  Sheet sheet{.frames = {},
              .sheetContentWidth = document["sheetContentWidth"].get(0.0),
              .sheetContentHeight = document["sheetContentHeight"].get(0.0)};
  // partOf divides by both sizes.
  if (!frames || sheet.sheetContentWidth <= 0 || sheet.sheetContentHeight <= 0) return {};

  std::unordered_map<std::string, int> numbers;
  for (const Value& frame : frames->items()) {
    sheet.frames.push_back({.x = frame["x"].get(0.0),
                            .y = frame["y"].get(0.0),
                            .width = frame["width"].get(0.0),
                            .height = frame["height"].get(0.0),
                            .sourceX = frame["sourceX"].as<double>(),
                            .sourceY = frame["sourceY"].as<double>(),
                            .sourceWidth = frame["sourceWidth"].as<double>(),
                            .sourceHeight = frame["sourceHeight"].as<double>()});
    // Taken after the frame is added, so the first gets 1. Of several frames with the same name
    // the first keeps it; the others are found by number only.
    numbers.emplace(frame["name"].get(""), static_cast<int>(sheet.frames.size()));
  }
  return make<SheetInfo>(std::move(sheet), std::move(numbers));
}

Bounds SheetInfo::partOf(const SheetFrame& frame) const {
  const double width = sheet.sheetContentWidth, height = sheet.sheetContentHeight;
  // In a sheet 512 wide, a frame at 128 with a width of 64 reaches from 0.25 to 0.375.
  return {frame.x / width, frame.y / height, (frame.x + frame.width) / width, (frame.y + frame.height) / height};
}

std::optional<int> SheetInfo::getFrameIndex(const std::string& name) const {
  const auto found = frameIndex.find(name);
  return found == frameIndex.end() ? std::nullopt : std::optional(found->second);
}

const SheetFrame* SheetInfo::frame(int number) const {
  const bool isThere = number >= 1 && static_cast<std::size_t>(number) <= sheet.frames.size();
  // Points into this object's own list, so it is valid only as long as the SheetInfo lives.
  return isThere ? &sheet.frames[static_cast<std::size_t>(number) - 1] : nullptr;
}

std::string SheetInfo::nameOf(int number) const {
  return frame(number) ? names[static_cast<std::size_t>(number) - 1] : std::string();
}

ImageSheet::ImageSheet(std::string file, Ref<Texture> picture, Ref<SheetInfo> description)
    : path(std::move(file)), texture(std::move(picture)), info(std::move(description)) {}

Ref<ImageSheet> ImageSheet::load(const std::string& path, Ref<SheetInfo> info) {
  Ref<Texture> texture = app().textures.load(path);
  // A missing description, too, gives no sheet, so one that load returns has both.
  if (!texture || !info) return {};
  return make<ImageSheet>(path, std::move(texture), std::move(info));
}
