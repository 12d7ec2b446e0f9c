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
  /// A whole picture that is loaded already.
  static Ref<Image> fromTexture(Ref<Texture> texture);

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
  Image(std::string label, Ref<Texture> picture, const Bounds& partOfPicture, SheetFrame frame, bool isPlain);
  ~Image() override;
  template <class T, class... A>
  friend Ref<T> make(A&&...);

 private:
  bool measuresWhole() const { return source.isTrimmed() && !isPlain; }
  double horizontalFactor() const { return source.width > 0 ? drawnWidth / source.width : 1; }
  double verticalFactor() const { return source.height > 0 ? drawnHeight / source.height : 1; }

  std::string name;
  Ref<Texture> texture;
  Bounds part;  ///< of the texture, from 0 to 1
  SheetFrame source;
  double drawnWidth, drawnHeight;
  bool isPlain;
};
