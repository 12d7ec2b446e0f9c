#include "GameGoalInfo.h"

#include <vector>

#include "EnumNames.h"
#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kPictureX = -120, kNormalWidth = 320;  // for a screen of this width

struct Line {
  const char *text, *style;
  double x, y, width;
};
struct Info {
  const char* picture;
  std::vector<Line> lines;
};

const Info kInfos[] = {
    {"instruction_score", {{"FILL UP THE SCORE BAR.", "GameGoalText", 10, 0, 170}}},
    {"instruction_combine", {{"COMBINE THE REQUIRED NUMBER\nOF EACH COLOR.", "GameGoalText", 25, 0, 220}}},
    {"instruction_crystals", {{"BRING THE CRYSTALS\nTO THE BOTTOM.", "GameGoalText", 10, 0, 170}}},
    {"instruction_constellation",
     {{"DRAW CONSTELLATIONS AS SHOWN.", "GameGoalText", 35, -9, 250},
      {"ROTATED SHAPES ALSO COUNT.", "GameGoalText2", 35, 10, 250}}},
    {"instruction_score", {{"REMOVE THE OOZE.", "GameGoalText", 10, 0, 170}}},
};

}  // namespace

/// Pictures that the sheet lacks are left out.
GameGoalInfo::GameGoalInfo(GoalKind goalType) {
  const Info& info = entryFor(goalType, kInfos);
  if (const auto band = imageFromImageSheet(kGameSheet, "instrutcion_bg")) {
    band->xScale = screenWidth / band->width();
    insert(band);
  }
  const auto inner = insert(make<Group>());
  if (const auto picture = imageFromImageSheet(kGameSheet, info.picture)) {
    picture->x = kPictureX * screenWidth / kNormalWidth;
    inner->insert(picture);
  }
  for (const Line& line : info.lines) {
    inner->insert(
        QVStyle->newMultilineText(line.style, {.label = line.text, .x = line.x, .y = line.y, .width = line.width}));
  }
}
