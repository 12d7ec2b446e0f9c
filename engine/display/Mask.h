#pragma once

#include <string>
#include <vector>

#include "Files.h"
#include "Geometry.h"
#include "Ref.h"

class Texture;

/// A picture that masks are made of: white shows, black hides. One pixel is one unit.
class MaskPicture : public Counted {
 public:
  /// The file as it is named; nothing when it is missing.
  static Ref<MaskPicture> load(const std::string& name, Directory directory = Directory::kResource);

  MaskPicture(Ref<Texture> texture, std::vector<unsigned char> shown);
  ~MaskPicture() override;

  const Ref<Texture> texture;  ///< white, as opaque as the mask is open
  /// How much shows at a pixel, from 0 to 255; nothing beyond the edges.
  int shownAt(double x, double y) const;

 private:
  std::vector<unsigned char> shown;
};

/// Hides what its picture is black at, and all that lies beside the picture. It lies in the group's own space, by the
/// centre of the picture, and moves with the group.
struct Mask {
  Ref<MaskPicture> picture{};  ///< absent hides nothing
  double x = 0, y = 0;
  double xScale = 1, yScale = 1;
  double rotation = 0;

  /// The picture around its centre, and how it lies in the group.
  Bounds box() const;
  Transform transform() const;
  /// Whether touches pass there: it must show at least half of what is under it.
  bool showsAt(Point point) const;
};
