#include "DefaultContent.h"

#include "Shapes.h"
#include "Text.h"

DefaultContent::DefaultContent(ContentStack& host, Params) : Popup(host) {
  insert(make<Rect>(0, 0, 100, 100))->fill = {0.75, 0.25, 1, 0.75};
  insert(make<Text>(Text::Params{.text = "ContentStack\nDefault Content",
                                 .width = 100,
                                 .font = "Helvetica",
                                 .fontSize = 10,
                                 .align = Alignment::kCentre}));
}
