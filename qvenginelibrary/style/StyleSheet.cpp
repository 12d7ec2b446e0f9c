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
  style.imageSheet.path = QVI18n->ls({style.defaultImage, style.overImage}, style.imageSheet.path);
  return style;
}
