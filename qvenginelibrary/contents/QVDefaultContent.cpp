#include "QVDefaultContent.h"

#include "QVScreenDimensions.h"
#include "QVText.h"
#include "Shapes.h"
#include "Touches.h"

void insertPlaceholder(Group& group, double x, double y) {
  group.insert(make<Rect>(x, y, 100, 100))->fill = {0.75, 0.25, 1, 0.75};
  group.insert(QVText->newText({.text = "ContentStack\nDefault Content",
                                .x = x,
                                .y = y,
                                .width = 100,
                                .font = "Helvetica",
                                .fontSize = 10,
                                .align = Alignment::kCentre}));
}

QVDefaultContent::QVDefaultContent(QVContentStack& host, Params) : Content(host) {
  insertPlaceholder(*this, centerX, centerY);
  addListener("touch", [this](const TouchEvent& touch) {
    if (touch.phase == TouchPhase::kBegan) finish();
    return true;
  });
}
