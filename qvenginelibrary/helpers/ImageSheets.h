#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Callback.h"
#include "Image.h"
#include "Sheet.h"
#include "Sprite.h"

// From a packed sheet to something on the screen. A picture is named by the file of its sheet and by its frame:
//
//     group->insert(imageFromImageSheet(kGeneralSheet, "bt_play_notpressed"));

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

/// A sheet wherever one is asked for: the picture file, or one that is loaded. The description lies beside the file and
/// has its name, unless another one is given.
class SheetSource {
 public:
  SheetSource() = default;
  SheetSource(const char* imageSheet) : path(imageSheet) {}
  SheetSource(std::string imageSheet, std::string description = {})
      : path(std::move(imageSheet)), ownDescription(std::move(description)) {}
  SheetSource(Ref<ImageSheet> sheet) : loaded(std::move(sheet)) {}

  explicit operator bool() const { return loaded || !path.empty(); }
  /// The dotted name of the description: "assets.General.General-sheet" of "assets/General/General-sheet.png".
  std::string sheetInfo() const;

  std::string path{}, ownDescription{};
  Ref<ImageSheet> loaded{};
};

/// Loads a sheet, unless somebody still holds it. Raises an error when the file or the description is missing.
Ref<ImageSheet> newImageSheet(const SheetSource& sheet);
Ref<ImageSheet> newImageSheet(const SheetSource& sheet, const SheetDescription& description);

/// A frame by its name or number; nothing when the sheet has none such. A trimmed one measures as the whole picture
/// would, unless `useEngineMetatable` is set.
Ref<Image> imageFromImageSheet(const SheetSource& sheet, const Key& frame, bool useEngineMetatable = false);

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
Ref<Image> bgImageFromImageSheet(const SheetSource& sheet, const Key& frame);
/// A picture file that covers the screen, in its middle; nothing when it is missing.
Ref<Image> bgImageFromImageName(const std::string& name);

// Numbers of frames are for the engine's sprites; `QVStyle->newSprite` takes names.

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
