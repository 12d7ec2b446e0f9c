#include "Mask.h"
#include "Canvas.h"
MaskPicture::MaskPicture(Ref<Texture> picture, std::vector<unsigned char> open) : texture(std::move(picture)), shown(std::move(open)) {}
Ref<MaskPicture> MaskPicture::load(const std::string&, Directory) { return {}; }
int MaskPicture::shownAt(double, double) const { return 255; }
Transform Mask::transform() const { return {}; }
bool Mask::showsAt(Point) const { return true; }
