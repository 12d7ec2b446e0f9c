#include "QVContentFeedbackStylesheet.h"

namespace {

constexpr char kSheet[] = "qvenginelibrary/QVAssets/QVContentFeedback/QVContentFeedback-sheet.png";
const Colour kBlack(0), kPaleBlack(0, 0, 0, 0.75);

ButtonStyle button(const char* released, const char* pressed, const Colour& pressedLabel) {
  return {.imageSheet = kSheet,
          .defaultImage = released,
          .overImage = pressed,
          .fontSize = 15,
          .labelColor = {kBlack, pressedLabel}};
}

}  // namespace

ContentStylesheet feedbackStylesheet() {
  ContentStylesheet sheet;
  sheet.text = {{"Title", {.size = 12, .color = kBlack}}, {"Stars", {.size = 15, .color = kBlack}}};
  sheet.buttons = {
      {"Later", button("bt_qarvelshort_notpressed", "bt_qarvelshort_pressed", kPaleBlack)},
      {"ConfirmEnabled", button("bt_qarvellong_notpressed", "bt_qarvellong_pressed", kPaleBlack)},
      {"ConfirmDisabled", button("bt_qarvellong_pressed", "bt_qarvellong_pressed", kBlack)},
  };
  sheet.images = {{"BoxImage", {.name = "box_rating", .imageSheet = kSheet}},
                  {"StarOn", {.name = "ratingstar_on", .imageSheet = kSheet}},
                  {"StarOff", {.name = "ratingstar_off", .imageSheet = kSheet}}};
  sheet.positions = {{"Title", {0, -60}},
                     {"Stars", {0, -15}},
                     {"StarsText", {0, 17}},
                     {"LaterButton", {-65, 53}},
                     {"ConfirmButton", {65, 53}}};
  sheet.offsets = {{"Stars", {40, 0}}};
  return sheet;
}
