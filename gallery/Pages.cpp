#include "Pages.h"

namespace {

constexpr GalleryPage kPages[] = {
    {"Buttons", "Plain buttons", plainButtonsPage},
    {"Buttons", "Figure button", figureButtonPage},
    {"Buttons", "Timed button", timedButtonPage},
    {"Buttons", "Radio buttons", radioButtonsPage},
    {"Buttons", "Tab view", tabViewPage},

    {"Bars", "Level bar", levelBarPage},
    {"Bars", "Level indicator", levelIndicatorPage},
    {"Bars", "Life bar", lifeBarPage},
    {"Bars", "Loading bar", loadingBarPage},
    {"Bars", "Power bar", powerBarPage},

    {"Lists", "Scroll view", scrollViewPage},
    {"Lists", "Card list", cardListPage},
    {"Lists", "Wheel list", wheelListPage},
    {"Lists", "Section list", sectionListPage},
    {"Lists", "Table view", tableViewPage},
    {"Lists", "Map", mapPage},

    {"Dialogues", "Contents", contentsPage},
    {"Dialogues", "Pop-up", popUpPage},
    {"Dialogues", "Text fields", textFieldsPage},

    {"Gestures", "Drawing", drawingPage},
    {"Gestures", "Swiping", swipingPage},

    {"Steering", "Direction pad", padPage},
    {"Steering", "Tilting", tiltPage},

    {"Bodies", "Latches", latchesPage},
    {"Bodies", "Physics", physicsPage},

    {"Effects", "Rising label", risingLabelPage},
    {"Effects", "Colours", coloursPage},
    {"Effects", "Curves", curvesPage},
    {"Effects", "Endless strips", stripsPage},
    {"Effects", "Entities", entitiesPage},
};

}  // namespace

std::span<const GalleryPage> galleryPages() { return kPages; }
