#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "Geometry.h"
#include "Ref.h"
#include "Value.h"

class Texture;

/// Where one picture lies in a sheet, in content units. A trimmed one also says which part of the whole picture it is.
struct SheetFrame {
  double x = 0, y = 0, width = 0, height = 0;
  std::optional<double> sourceX{}, sourceY{}, sourceWidth{}, sourceHeight{};

  /// The size of the whole picture.
  double fullWidth() const { return sourceWidth.value_or(width); }
  double fullHeight() const { return sourceHeight.value_or(height); }
  bool isTrimmed() const { return sourceWidth || sourceHeight; }

  /// The box of the whole picture around its anchor point.
  Bounds box(double anchorX, double anchorY) const;
  /// The part of that box which is drawn.
  Bounds drawnBox(double anchorX, double anchorY) const;
};

/// Describes a sheet of packed pictures: their places by number from 1, their numbers by name.
class SheetInfo : public Counted {
 public:
  struct Sheet {
    std::vector<SheetFrame> frames;
    double sheetContentWidth = 0, sheetContentHeight = 0;
  };

  SheetInfo(Sheet frames, std::unordered_map<std::string, int> numbers);
  /// From a data file of the build; nothing when the document is no description of a sheet.
  static Ref<SheetInfo> fromDocument(const Value& document);

  const Sheet& getSheet() const { return sheet; }
  /// Where a frame lies in the picture file, from 0 to 1.
  Bounds partOf(const SheetFrame& frame) const;
  /// The number of the frame with exactly that name.
  std::optional<int> getFrameIndex(const std::string& name) const;
  /// The frame with that number; nullptr when there is none.
  const SheetFrame* frame(int number) const;
  std::string nameOf(int number) const;

 private:
  Sheet sheet;
  std::unordered_map<std::string, int> frameIndex;
  std::vector<std::string> names;
};

/// A loaded sheet: the picture file and the places in it.
class ImageSheet : public Counted {
 public:
  ImageSheet(std::string path, Ref<Texture> texture, Ref<SheetInfo> info);
  /// Nothing when the picture file is missing.
  static Ref<ImageSheet> load(const std::string& path, Ref<SheetInfo> info);

  const std::string path;
  const Ref<Texture> texture;
  const Ref<SheetInfo> info;
};
