#include "StyleSheet.h"

#include <algorithm>

#include "ImageSheets.h"
#include "QVI18n.h"

std::string SheetSource::sheetInfo() const {
  std::string name = path.substr(0, path.rfind('.'));
  std::ranges::replace(name, '/', '.');
  return name;
}

Ref<ImageSheet> SheetSource::load() const { return loaded ? loaded : newImageSheet(path, sheetInfo()); }

ImageParams lt(ImageParams image) {
  image.imageSheet.path = QVI18n->ls({image.name}, image.imageSheet.path);
  return image;
}

ButtonStyle lt(ButtonStyle style) {
  std::vector<std::string> frames{style.defaultImage};
  if (!style.overImage.empty()) frames.push_back(style.overImage);
  style.imageSheet.path = QVI18n->ls(frames, style.imageSheet.path);
  return style;
}

namespace {
template <class... Style>
void addMissing(StyleSheet& sheet, const StyleSheet& other, StyleSection<Style> StyleSheet::*... section) {
  ((sheet.*section).insert((other.*section).begin(), (other.*section).end()), ...);
}
}  // namespace

StyleSheet localizeStylesheet(const std::string& module) {
  std::vector<std::string> names = QVI18n->variantsOf(module);
  names.push_back(module);
  StyleSheet sheet;
  for (std::string& name : names) {
    std::ranges::replace(name, '/', '.');
    if (name != module && !app().modules.isKnown(name)) continue;
    const Value loaded = app().modules.require(name);
    const StyleSheet* found = loaded.peek<StyleSheet>();
    if (!found) continue;
    addMissing(sheet, *found, &StyleSheet::text, &StyleSheet::gradient, &StyleSheet::background, &StyleSheet::border,
               &StyleSheet::buttons, &StyleSheet::header, &StyleSheet::box, &StyleSheet::holder,
               &StyleSheet::pageMarker);
    if (sheet.tutorial.empty()) sheet.tutorial = found->tutorial;
  }
  return sheet;
}
