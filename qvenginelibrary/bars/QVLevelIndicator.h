#pragma once

#include <optional>
#include <vector>

#include "Group.h"
#include "StyleSheet.h"

/// A row of markers of which as many are full as the level says: two stars out of three.
///
///     insert(make<QVLevelIndicator>({.levels = {kStar, kStar, kStar}, .offset = {.width = 90}, .initialLevel = 2}));
class QVLevelIndicator : public Group {
 public:
  struct Level {
    ImageParams emptyImage{}, fullImage{};
  };
  /// From one marker to the next, or from the first to the last.
  struct Offset {
    double x = 0, y = 0;
    std::optional<double> width{}, height{};
  };
  struct Params {
    std::vector<Level> levels{};
    Offset offset{};
    int initialLevel = 1;
  };

  class Marker : public Group {
   public:
    explicit Marker(const Level& level);
    void setFull(bool isFull);

   private:
    const Ref<Image> emptyImage, fullImage;
  };

  explicit QVLevelIndicator(const Params& params);

  void setLevel(int level);

  std::vector<Ref<Marker>> markers;
};
