#pragma once

#include <string>

#include "DisplayObject.h"
#include "Files.h"
#include "Sheet.h"

class Texture;

/// A picture: a whole file, or one frame of a sheet.
class Image : public Tinted {
 public:
  /// A file, at its own size or the given one; nothing when it is missing.
  static Ref<Image> fromFile(const std::string& name, Directory directory = Directory::kResource);
  static Ref<Image> fromFile(const std::string& name, double width, double height,
                             Directory directory = Directory::kResource);
  /// A frame of a sheet by its number; nothing when there is none. The image of a trimmed frame measures as the whole
  /// picture would, unless `isPlain`.
  static Ref<Image> fromSheet(const ImageSheet& sheet, int frame, bool isPlain = false);

  /// A trimmed frame reads the size of the whole picture and sets that of the drawn part.
  double width() const override;
  double height() const override;
  void setWidth(double width) override;
  void setHeight(double height) override;
  double trimWidth() const { return drawnWidth; }
  double trimHeight() const { return drawnHeight; }
  const SheetFrame& frame() const { return source; }

  /// Of a trimmed frame they leave out what its groups scale and turn.
  Bounds contentBounds() const override;
  const char* kindName() const override { return "image"; }
  std::string label() const override { return name; }
  Bounds localBounds() const override;
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 protected:
  Image(std::string label, Ref<Texture> picture, SheetFrame frame, double sheetWidth, double sheetHeight);
  template <class T, class... A>
  friend Ref<T> make(A&&...);

  std::string name;
  Ref<Texture> texture;
  SheetFrame source;
  double sheetWidth, sheetHeight;
  double drawnWidth, drawnHeight;
  bool isPlain = false;
};
