#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Callback.h"
#include "Image.h"
#include "Sheet.h"
#include "Sprite.h"

// From the description of a packed sheet to something on the screen:
//
//     const auto sheet = newImageSheet("assets/General/General-sheet.png", "assets.General.General-sheet");
//     group->insert(imageFromImageSheet(sheet, "bt_play_notpressed"));

/// The description of a sheet by its dotted name; nothing when there is none.
Ref<SheetInfo> scaledImageSheet(const std::string& name);

/// A description, or the dotted name of one.
class SheetDescription {
 public:
  SheetDescription(const char* name) : info(scaledImageSheet(name)) {}
  SheetDescription(const std::string& name) : info(scaledImageSheet(name)) {}
  SheetDescription(Ref<SheetInfo> found) : info(std::move(found)) {}
  const Ref<SheetInfo> info;
};

/// The same sheet again as long as somebody holds it. Raises an error when the file or the description is missing.
Ref<ImageSheet> newImageSheet(const std::string& path, const SheetDescription& description);

/// A frame by its name or number; nothing when the sheet has none such. A trimmed one measures as the whole picture
/// would, unless `useEngineMetatable` is set.
Ref<Image> imageFromImageSheet(const Ref<ImageSheet>& sheet, const Key& frame, bool useEngineMetatable = false);

struct ImageSize {
  double width = 0, height = 0;
};
/// How large the whole picture of a frame is.
ImageSize imageFromImageSheetSize(const SheetDescription& description, const std::string& frame);

/// The scale at which the inner size just fits into the outer one.
double fitProportion(double width, double height, double innerWidth, double innerHeight);
/// The scale at which the inner size just covers the outer one.
double fillProportion(double width, double height, double innerWidth, double innerHeight);

/// A frame scaled to cover the screen. Its place is left to the caller.
Ref<Image> bgImageFromImageSheet(const Ref<ImageSheet>& sheet, const Key& frame);
/// A picture file that covers the screen, in its middle; nothing when it is missing.
Ref<Image> bgImageFromImageName(const std::string& name);

/// The numbers of the frames with these names, without those that there are not.
std::vector<int> frameIndexesFromImageSheetByName(const SheetInfo& info, const std::vector<std::string>& names);
std::vector<int> frameIndexesFromImageSheetByName(const SheetInfo& info, const std::string& name);
/// "blaster%02d" from 1 to 3 is "blaster01", "blaster02" and "blaster03".
std::vector<std::string> numberedImageNames(std::string_view format, int first, int last, int step = 1);
std::vector<int> frameIndexesFromImageSheetByFormat(const SheetInfo& info, std::string_view format, int first, int last,
                                                    int step = 1);

inline Ref<Sprite> newSprite(const Ref<ImageSheet>& sheet, std::vector<SpriteSequence> sequences) {
  return make<Sprite>(sheet, std::move(sequences));
}
/// Destroys the sprite when it comes to a phase of its animation. The callback hears every phase.
void addSelfRemoveToSprite(Sprite& sprite, const std::string& phase = "loop", Callback<> callback = {});
inline void addSelfRemoveToSprite(Sprite& sprite, Callback<> callback) {
  addSelfRemoveToSprite(sprite, "loop", std::move(callback));
}
