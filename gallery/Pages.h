#pragma once

#include <span>

#include "Gallery.h"

std::span<const GalleryPage> galleryPages();

Ref<LivingGroup> dialoguesPage();
Ref<LivingGroup> levelBarPage();
Ref<LivingGroup> levelIndicatorPage();
Ref<LivingGroup> lifeBarPage();
Ref<LivingGroup> loadingBarPage();
Ref<LivingGroup> popUpPage();
Ref<LivingGroup> powerBarPage();
Ref<LivingGroup> mapScrollPage();
Ref<LivingGroup> scrollViewPage();
Ref<LivingGroup> cardListPage();
Ref<LivingGroup> wheelListPage();
Ref<LivingGroup> sectionListPage();
Ref<LivingGroup> tableViewPage();
Ref<LivingGroup> textFieldsPage();
Ref<LivingGroup> gesturesPage();
Ref<LivingGroup> swipePage();
Ref<LivingGroup> padPage();
Ref<LivingGroup> tiltPage();
Ref<LivingGroup> latchesPage();
Ref<LivingGroup> physicsPage();
Ref<LivingGroup> plainButtonsPage();
Ref<LivingGroup> radioButtonsPage();
Ref<LivingGroup> tabViewPage();
Ref<LivingGroup> timedButtonPage();
Ref<LivingGroup> risingLabelPage();
Ref<LivingGroup> coloursPage();
Ref<LivingGroup> stripsPage();
Ref<LivingGroup> curvesPage();
Ref<LivingGroup> entitiesPage();
Ref<LivingGroup> figureButtonPage();
