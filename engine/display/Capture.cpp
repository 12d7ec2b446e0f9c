#include "Capture.h"
Ref<Image> captureBounds(const Bounds&) { return {}; }
Ref<Image> captureObject(DisplayObject&) { return {}; }
void saveScreen(const std::string&) {}
void saveScreen(const std::string&, const Bounds&) {}
