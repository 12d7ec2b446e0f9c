#pragma once

#include <span>

#include "Page.h"

/// One control, alive. The page is built anew whenever it is opened.
struct GalleryPage {
  const char *subject, *name;
  Ref<LivingGroup> (*build)();
};

/// All of them, subject by subject. Each subject is a file.
std::span<const GalleryPage> galleryPages();

// Bars.cpp
Ref<LivingGroup> levelBarPage();
Ref<LivingGroup> levelIndicatorPage();
Ref<LivingGroup> lifeBarPage();
Ref<LivingGroup> loadingBarPage();
Ref<LivingGroup> powerBarPage();

// Bodies.cpp
Ref<LivingGroup> latchesPage();
Ref<LivingGroup> physicsPage();

// Buttons.cpp
Ref<LivingGroup> figureButtonPage();
Ref<LivingGroup> plainButtonsPage();
Ref<LivingGroup> radioButtonsPage();
Ref<LivingGroup> tabViewPage();
Ref<LivingGroup> timedButtonPage();

// Dialogues.cpp
Ref<LivingGroup> contentsPage();
Ref<LivingGroup> popUpPage();
Ref<LivingGroup> textFieldsPage();

// Effects.cpp
Ref<LivingGroup> coloursPage();
Ref<LivingGroup> curvesPage();
Ref<LivingGroup> entitiesPage();
Ref<LivingGroup> risingLabelPage();
Ref<LivingGroup> stripsPage();

// Gestures.cpp
Ref<LivingGroup> drawingPage();
Ref<LivingGroup> swipingPage();

// Lists.cpp
Ref<LivingGroup> cardListPage();
Ref<LivingGroup> mapPage();
Ref<LivingGroup> scrollViewPage();
Ref<LivingGroup> sectionListPage();
Ref<LivingGroup> tableViewPage();
Ref<LivingGroup> wheelListPage();

// Steering.cpp
Ref<LivingGroup> padPage();
Ref<LivingGroup> tiltPage();
