/*
 * Leads from names of files and frames to images, frame numbers and scales. Images of frames go
 * through newImageSheet, which prefers a loaded sheet, then one that QVUtil still holds for the
 * path, and only then looks up the description and asks for the sheet anew. Names of frames are
 * resolved by the sheet's description. The two background functions share fillProportion to cover
 * the screen.
 */
#include "ImageSheets.h"

#include <algorithm>

#include "Format.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"
#include "QVUtil.h"

Ref<SheetInfo> scaledImageSheet(const std::string& name) {
  static_cast<void>(*QVUtil);  // it finds them
  return QVRequire->require(name).get(Ref<SheetInfo>());
}

std::string SheetSource::sheetInfo() const {
  if (!ownDescription.empty()) return ownDescription;
  // The ending is cut before slashes become dots. The other way round, "sheets/hero" would lose
  // "hero"; as it is, a path without any dot stays whole.
  std::string name = path.substr(0, path.rfind('.'));
  std::ranges::replace(name, '/', '.');
  return name;
}

Ref<ImageSheet> newImageSheet(const SheetSource& sheet) {
  if (sheet.loaded) return sheet.loaded;
  // Asked first because the call below turns the dotted name into a SheetDescription, which looks
  // the description up. A held sheet spares that.
  const Ref<ImageSheet> held = QVUtil->heldSheet(sheet.path);
  return held ? held : newImageSheet(sheet, sheet.sheetInfo());
}

Ref<ImageSheet> newImageSheet(const SheetSource& sheet, const SheetDescription& description) {
  // Checked even for a loaded sheet, which therefore cannot be passed here with an empty
  // description.
  check(description.info != nullptr, "ERROR : QVUtil : newImageSheet - sheetInfo could not be created");
  Ref<ImageSheet> made = sheet.loaded ? sheet.loaded : QVUtil->imageSheet(sheet.path, description.info);
  check(made != nullptr, "ERROR : QVUtil : newImageSheet - imageSheet could not be created");
  return made;
}

Ref<Image> imageFromImageSheet(const SheetSource& source, const Key& frame, bool useEngineMetatable) {
  check(static_cast<bool>(source), "ERROR : QVUtil : imageFromImageSheet - missing input ");
  const Ref<ImageSheet> sheet = newImageSheet(source);
  // Numbers lose their fraction. A name that the description does not know becomes 0, and
  // Image::fromSheet decides what comes of it.
  const int number =
      frame.isNumber() ? static_cast<int>(frame.number()) : sheet->info->getFrameIndex(frame.text()).value_or(0);
  return Image::fromSheet(*sheet, number, useEngineMetatable);
}

ImageSize imageFromImageSheetSize(const SheetDescription& description, const std::string& frame) {
  const Ref<SheetInfo>& info = description.info;
  // A missing description leaves this null as well, so it ends in the same error as a missing
  // frame.
  const SheetFrame* found = info ? info->frame(info->getFrameIndex(frame).value_or(0)) : nullptr;
  check(found, "ERROR : QVUtil : imageFromImageSheetSize - there is no frame " + frame);
  return {found->fullWidth(), found->fullHeight()};
}

double fitProportion(double width, double height, double innerWidth, double innerHeight) {
  // The tighter axis decides: 100 by 100 in 320 by 480 gives the smaller of 3.2 and 4.8, so 3.2.
  // The inner sizes must not be 0.
  return std::min(width / innerWidth, height / innerHeight);
}

double fillProportion(double width, double height, double innerWidth, double innerHeight) {
  // The looser axis decides: 100 by 100 over 320 by 480 gives 4.8, and the width of 480 sticks out
  // beyond 320.
  return std::max(width / innerWidth, height / innerHeight);
}

Ref<Image> bgImageFromImageSheet(const SheetSource& sheet, const Key& frame) {
  const Ref<Image> image = imageFromImageSheet(sheet, frame);
  if (image) image->xScale = image->yScale = fillProportion(screenWidth, screenHeight, image->width(), image->height());
  return image;
}

Ref<Image> bgImageFromImageName(const std::string& name) {
  const double width = app().settings.bgWidth, height = app().settings.bgHeight;
  // The size comes from the settings, not from the file. With 400 by 500 there and a screen of 320
  // by 480, the scale is 0.96 and the picture is made 384 by 480.
  const double scale = fillProportion(screenWidth, screenHeight, width, height);
  const Ref<Image> image = Image::fromFile(name, width * scale, height * scale);
  if (image) image->x = centerX, image->y = centerY;
  return image;
}

std::vector<int> frameIndexesFromImageSheetByName(const SheetInfo& info, const std::vector<std::string>& names) {
  std::vector<int> numbers;
  for (const std::string& name : names) {
    // Unknown names leave no placeholder, so the answer may be shorter than the list and places in
    // the two need not match.
    if (const auto number = info.getFrameIndex(name)) numbers.push_back(*number);
  }
  return numbers;
}

std::vector<int> frameIndexesFromImageSheetByName(const SheetInfo& info, const std::string& name) {
  return frameIndexesFromImageSheetByName(info, std::vector{name});
}

std::vector<std::string> numberedImageNames(std::string_view format, int first, int last, int step) {
  check(step != 0, "numberedImageNames: a step of 0 leads nowhere");
  std::vector<std::string> names;
  // The sign of the step chooses the comparison: 3 to 1 by -1 gives three names, 1 to 3 by -1
  // gives none.
  for (int number = first; step > 0 ? number <= last : number >= last; number += step) {
    names.push_back(formatText(format, number));
  }
  return names;
}

std::vector<int> frameIndexesFromImageSheetByFormat(const SheetInfo& info, std::string_view format, int first, int last,
                                                    int step) {
  return frameIndexesFromImageSheetByName(info, numberedImageNames(format, first, last, step));
}

void addSelfRemoveToSprite(Sprite& sprite, const std::string& phase, Callback<> callback) {
  // The callback runs before the phase is compared, so it hears the last phase while the sprite is
  // still there.
  sprite.addListener("sprite", sprite, [phase, callback = std::move(callback)](SpriteEvent& event) {
    callback();
    if (event.phase == phase) event.target.destroy();
  });
}
