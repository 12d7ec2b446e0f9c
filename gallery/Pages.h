#pragma once

#include <span>

#include "Gallery.h"

std::span<const GalleryPage> galleryPages();

Ref<LivingGroup> scrollViewPage();
