#include "Canvas.h"
struct Canvas::Layer {};
Texture::Texture(SDL_Texture* picture, int w, int h, double uw, double uh) : handle(picture), pixelWidth(w), pixelHeight(h), unitWidth(uw), unitHeight(uh) {}
Texture::~Texture() { SDL_DestroyTexture(handle); }
Canvas::Canvas(SDL_Renderer* r) : renderer(r) {}
Canvas::~Canvas() = default;
void Canvas::begin(const Transform&, double, const Texture*) {}
void Canvas::end() {}
void Canvas::quad(const Texture&, const Bounds&, const Bounds&, const Transform&, Colour, BlendMode) {}
void Canvas::triangles(const Texture*, std::span<const Vertex>, const Transform&, double, BlendMode) {}
void Canvas::pushClip(const Bounds&) {}
void Canvas::popClip() {}
void Canvas::pushLayer(const Bounds&, const Transform&) {}
void Canvas::popLayer(const Texture*) {}
