#include "Pages.h"

namespace {

constexpr GalleryPage kPages[] = {
    {"Scroll view", scrollViewPage},
};

}  // namespace

std::span<const GalleryPage> galleryPages() { return kPages; }
