#pragma once

#include <optional>
#include <vector>

#include "ContentStylesheet.h"
#include "ScrollPages.h"

/// How the wheel looks. Places are those from its middle.
struct YearWheelStyle {
  ImageParams background{}, top{};  ///< under and over the rows
  std::string mask{};               ///< of the window that shows them, four pixels a unit
  double maxLimitedSize = 80;       ///< the room for a row
  double minScrollableSize = -60, maxScrollableSize = 70;
  double scrollSize = 120;  ///< the height of what can be touched; the arrows stand above and below it
  Point touchAreaOffset{0, -57};
  Point cellTextOffset{};
};

/// The last hundred years, one above the other, which are turned by a finger or by two arrows. It opens on a row that
/// is none of them.
class YearWheel : public LivingGroup {
 public:
  /// The sheet has the styles "Years" and "ArrowButton". The row without a year stands before that of somebody of the
  /// given age.
  YearWheel(const ContentStylesheet& sheet, const YearWheelStyle& style, int targetAge);

  /// The year in the middle; nothing on the row without one, and as long as a finger or its swing turns the wheel.
  std::optional<int> getYear() const;

 private:
  void insertArrow(const ContentStylesheet& sheet, double height, bool isUp);
  void insertRows(const TextStyle& text, Point place);

  const std::vector<std::optional<int>> years;
  Ref<ScrollPages<LineMosaicSnapScroll>> ageScroll;
};
