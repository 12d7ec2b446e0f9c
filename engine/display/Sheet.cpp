#include "Sheet.h"
#include "Application.h"
#include "Canvas.h"
#include "Textures.h"
SheetInfo::SheetInfo(Sheet frames, std::unordered_map<std::string, int> numbers) : sheet(std::move(frames)), frameIndex(std::move(numbers)) {}
Ref<SheetInfo> SheetInfo::fromDocument(const Value&) { return {}; }
std::optional<int> SheetInfo::getFrameIndex(const std::string& name) const {
  const auto found = frameIndex.find(name);
  return found == frameIndex.end() ? std::nullopt : std::optional(found->second);
}
const SheetFrame* SheetInfo::frame(int number) const {
  return number >= 1 && number <= static_cast<int>(sheet.frames.size()) ? &sheet.frames[static_cast<std::size_t>(number - 1)] : nullptr;
}
std::string SheetInfo::nameOf(int) const { return {}; }
ImageSheet::ImageSheet(std::string file, Ref<Texture> picture, Ref<SheetInfo> described) : path(std::move(file)), texture(std::move(picture)), info(std::move(described)) {}
Ref<ImageSheet> ImageSheet::load(const std::string&, Ref<SheetInfo>) { return {}; }
