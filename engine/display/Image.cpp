#include "Image.h"
#include "Canvas.h"
Ref<Image> Image::fromFile(const std::string&, Directory) { return {}; }
Ref<Image> Image::fromFile(const std::string&, double, double, Directory) { return {}; }
Ref<Image> Image::fromSheet(const ImageSheet&, int, bool) { return {}; }
Image::Image(std::string l, Ref<Texture> p, SheetFrame f, double w, double h) : name(std::move(l)), texture(std::move(p)), source(f), sheetWidth(w), sheetHeight(h), drawnWidth(f.width), drawnHeight(f.height) {}
double Image::width() const { return drawnWidth; }
double Image::height() const { return drawnHeight; }
void Image::setWidth(double w) { drawnWidth = w; }
void Image::setHeight(double h) { drawnHeight = h; }
Bounds Image::contentBounds() const { return DisplayObject::contentBounds(); }
Bounds Image::localBounds() const { return {}; }
void Image::draw(Canvas&, const Transform&, double) {}
