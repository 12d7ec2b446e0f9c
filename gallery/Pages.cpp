#include "Pages.h"

namespace {

constexpr GalleryPage kPages[] = {
    {"Dialogues", dialoguesPage},
    {"Level bar", levelBarPage},
    {"Level indicator", levelIndicatorPage},
    {"Life bar", lifeBarPage},
    {"Loading bar", loadingBarPage},
    {"Map", mapScrollPage},
    {"Pop-up", popUpPage},
    {"Power bar", powerBarPage},
    {"Scroll view", scrollViewPage},
    {"Card list", cardListPage},
    {"Wheel list", wheelListPage},
    {"Section list", sectionListPage},
    {"Table view", tableViewPage},
    {"Text fields", textFieldsPage},
    {"Gestures", gesturesPage},
    {"Swiping", swipePage},
    {"Direction pad", padPage},
    {"Tilting", tiltPage},
    {"Latches", latchesPage},
    {"Physics", physicsPage},
    {"Plain buttons", plainButtonsPage},
    {"Radio buttons", radioButtonsPage},
    {"Tab view", tabViewPage},
    {"Timed button", timedButtonPage},
    {"Rising label", risingLabelPage},
    {"Colours", coloursPage},
    {"Endless strips", stripsPage},
    {"Curves", curvesPage},
    {"Entities", entitiesPage},
    {"Figure button", figureButtonPage},
};

}  // namespace

std::span<const GalleryPage> galleryPages() { return kPages; }
