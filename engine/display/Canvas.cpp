#include "Canvas.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

SDL_BlendMode blending(SDL_BlendFactor sourceColour, SDL_BlendFactor targetColour, SDL_BlendFactor sourceAlpha,
                       SDL_BlendFactor targetAlpha) {
  return SDL_ComposeCustomBlendMode(sourceColour, targetColour, SDL_BLENDOPERATION_ADD, sourceAlpha, targetAlpha,
                                    SDL_BLENDOPERATION_ADD);
}

/// For colours that are multiplied by their alpha. Only normal pictures make a transparent target more opaque: light
/// and shadow in a layer go on to what lies under it.
SDL_BlendMode composed(BlendMode mode) {
  switch (mode) {
    case BlendMode::kAdd:
      return blending(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE);
    case BlendMode::kMultiply:
      return blending(SDL_BLENDFACTOR_DST_COLOR, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDFACTOR_ZERO,
                      SDL_BLENDFACTOR_ONE);
    case BlendMode::kScreen:
      return blending(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_COLOR, SDL_BLENDFACTOR_ZERO,
                      SDL_BLENDFACTOR_ONE);
    case BlendMode::kNormal:
      break;
  }
  return blending(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDFACTOR_ONE,
                  SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
}

/// Keeps of the target as much as the source is opaque.
SDL_BlendMode masking() {
  return blending(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
}

constexpr Bounds kWhole{0, 0, 1, 1};
constexpr SDL_Color kOpaque{255, 255, 255, 255};
constexpr SDL_Color kTransparent{0, 0, 0, 0};

/// A box this close to the size of its picture, in pixels, shows it pixel for pixel.
constexpr double kSameSize = 0.02;
/// Corners sharper than this are cut off instead of reaching far out.
constexpr double kSharpestCorner = 0.25;

Uint8 toByte(double part) { return static_cast<Uint8>(part * 255 + 0.5); }

SDL_Color multiplied(const Colour& colour) {
  return {toByte(colour.r * colour.a), toByte(colour.g * colour.a), toByte(colour.b * colour.a), toByte(colour.a)};
}

/// To the nearest whole pixel; places that differ only by a rounding error go to the same one.
double wholePixel(double place) { return std::floor(place + 0.501); }

/// Moves what is not put on whole pixels, so that an edge in the middle of a pixel ends where `wholePixel` puts it. The
/// GPU alone would take the other side. It counts in steps of 1/256.
constexpr double kPastTheMiddle = 1.0 / 256;

/// A box that may have lost corners at the edges of the screen.
struct Outline {
  std::array<Point, 8> places;
  int count = 0;

  void add(Point place) { places[static_cast<std::size_t>(count++)] = place; }
  std::span<const Point> corners() const { return std::span(places).first(static_cast<std::size_t>(count)); }

  /// Cuts away what lies at a negative distance.
  template <class F>
  void keep(F distance) {
    const Outline whole = *this;
    count = 0;
    for (int i = 0; i < whole.count; ++i) {
      const Point from = whole.places[static_cast<std::size_t>(i)];
      const Point to = whole.places[static_cast<std::size_t>((i + 1) % whole.count)];
      const double here = distance(from), there = distance(to);
      if (here >= 0) add(from);
      if ((here < 0) == (there < 0)) continue;
      const double part = here / (here - there);
      add({from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
    }
  }
};

/// Moves the transform of one direction so that `from` lies on a whole pixel, and `to` as well unless the length has to
/// stay.
void alignDirection(double& scale, double& offset, double from, double to, bool keepsLength) {
  if (from == to) return;
  const double start = wholePixel(scale * from + offset);
  if (!keepsLength) scale = (wholePixel(scale * to + offset) - start) / (to - from);
  offset = start - scale * from;
}

/// Which sides of a picture have a pixel for each texel.
struct Exactness {
  bool across, down;
};

/// What shows pixel for pixel is put on whole pixels, or the colours of two texels would mix. A piece that is stretched
/// in the other direction ends on whole pixels there, as the pieces that lie beside it do.
Exactness alignToPixels(Transform& toPixels, const Bounds& box, double texelsWide, double texelsHigh) {
  auto& [a, b, c, d, x, y] = toPixels;
  const bool isUpright = b == 0 && c == 0, isOnItsSide = a == 0 && d == 0;
  if (!isUpright && !isOnItsSide) return {false, false};
  double &across = isUpright ? a : b, &down = isUpright ? d : c;
  const bool isExactAcross = std::abs(std::abs(across) * box.width() - texelsWide) < kSameSize;
  const bool isExactDown = std::abs(std::abs(down) * box.height() - texelsHigh) < kSameSize;
  if (isExactAcross || isExactDown) {
    alignDirection(across, isUpright ? x : y, box.xMin, box.xMax, isExactAcross);
    alignDirection(down, isUpright ? y : x, box.yMin, box.yMax, isExactDown);
  }
  return {isExactAcross, isExactDown};
}

void cutHalfTexels(double& from, double& to, int texels) {
  const double half = std::min(0.5 / texels, (to - from) / 2);
  from += half;
  to -= half;
}

/// The box between two corners, wider by a margin. Even the thinnest one covers a pixel.
Bounds onWholePixels(Point one, Point other, double margin) {
  const double left = wholePixel(std::min(one.x, other.x) - margin);
  const double top = wholePixel(std::min(one.y, other.y) - margin);
  return {left, top, std::max(wholePixel(std::max(one.x, other.x) + margin), left + 1),
          std::max(wholePixel(std::max(one.y, other.y) + margin), top + 1)};
}

}  // namespace

Texture::Texture(SDL_Texture* picture, int widthInPixels, int heightInPixels, double width, double height,
                 std::shared_ptr<std::size_t> counted)
    : handle(picture),
      pixelWidth(widthInPixels),
      pixelHeight(heightInPixels),
      unitWidth(width),
      unitHeight(height),
      bytesInUse(std::move(counted)) {
  *bytesInUse += bytes();
}

Texture::~Texture() {
  *bytesInUse -= bytes();
  SDL_DestroyTexture(handle);
}

Canvas::Canvas(SDL_Renderer* drawer) : renderer(drawer), vertices(1024), indices(1536) {}

Canvas::~Canvas() {
  for (const Layer& layer : layers) SDL_DestroyTexture(layer.texture);
}

void Canvas::begin(const Transform& contentToPixels, const Texture* into) {
  toPixels = contentToPixels;
  clips.clear();
  outerTargets.clear();
  calls = 0;
  setTarget(into ? into->handle : nullptr);
  SDL_GetRendererOutputSize(renderer, &pixelWidth, &pixelHeight);  // of the target
  applyClip();
  SDL_SetRenderDrawColor(renderer, 0, 0, 0, into ? 0 : 255);
  SDL_RenderClear(renderer);
}

void Canvas::end() {
  flush();
  if (target) {
    setTarget(nullptr);
  } else {
    SDL_RenderPresent(renderer);
  }
}

// --- gathering -----------------------------------------------------------------------------------------------------

void Canvas::use(SDL_Texture* texture, SDL_BlendMode blend) {
  if (texture == currentTexture && blend == currentBlend) return;
  flush();
  currentTexture = texture;
  currentBlend = blend;
}

void Canvas::flush() {
  if (usedIndices == 0) return;
  if (currentTexture) {
    SDL_SetTextureBlendMode(currentTexture, currentBlend);
  } else {
    SDL_SetRenderDrawBlendMode(renderer, currentBlend);
  }
  SDL_RenderGeometry(renderer, currentTexture, vertices.data(), static_cast<int>(usedVertices), indices.data(),
                     static_cast<int>(usedIndices));
  usedVertices = usedIndices = 0;
  ++calls;
}

SDL_Vertex* Canvas::addVertices(int count) {
  const std::size_t first = usedVertices;
  usedVertices += static_cast<std::size_t>(count);
  if (usedVertices > vertices.size()) vertices.resize(2 * usedVertices);
  return &vertices[first];
}

int* Canvas::addIndices(int count) {
  const std::size_t first = usedIndices;
  usedIndices += static_cast<std::size_t>(count);
  if (usedIndices > indices.size()) indices.resize(2 * usedIndices);
  return &indices[first];
}

/// Most of a map lies outside the window onto it.
bool Canvas::canBeSeen(const std::array<Point, 4>& places) const {
  const auto [left, right] = std::minmax({places[0].x, places[1].x, places[2].x, places[3].x});
  const auto [top, bottom] = std::minmax({places[0].y, places[1].y, places[2].y, places[3].y});
  return right > seen.xMin && left < seen.xMax && bottom > seen.yMin && top < seen.yMax;
}

void Canvas::addQuad(const std::array<Point, 4>& places, const Bounds& part, SDL_Color colour) {
  const int first = static_cast<int>(usedVertices);
  const auto left = static_cast<float>(part.xMin), right = static_cast<float>(part.xMax);
  const auto top = static_cast<float>(part.yMin), bottom = static_cast<float>(part.yMax);
  const SDL_FPoint pictures[4] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  SDL_Vertex* vertex = addVertices(4);
  for (int i = 0; i < 4; ++i) {
    const Point place = places[static_cast<std::size_t>(i)];
    vertex[i] = {{static_cast<float>(place.x), static_cast<float>(place.y)}, colour, pictures[i]};
  }
  int* index = addIndices(6);
  index[0] = first, index[1] = first + 1, index[2] = first + 2;
  index[3] = first, index[4] = first + 2, index[5] = first + 3;
}

// --- pictures ------------------------------------------------------------------------------------------------------

void Canvas::quad(const Texture& texture, const Bounds& part, const Bounds& box, const Transform& toContent,
                  Colour colour, BlendMode blend) {
  if (isWireframe) return stroke(box.corners(), toContent, 1, colour, BlendMode::kNormal);
  Transform whole = toPixels * toContent;
  const auto [isExactAcross, isExactDown] =
      alignToPixels(whole, box, part.width() * texture.pixelWidth, part.height() * texture.pixelHeight);
  if (!isExactAcross && !isExactDown) whole.x += kPastTheMiddle, whole.y += kPastTheMiddle;
  // Elsewhere the outermost half of a texel would show a little of its neighbours. All frames of a sheet lose it at
  // both ends, those at its edge too, so that the lines of pictures that lie side by side go on into each other.
  Bounds taken = part;
  if (!isExactAcross && part.width() < 1) cutHalfTexels(taken.xMin, taken.xMax, texture.pixelWidth);
  if (!isExactDown && part.height() < 1) cutHalfTexels(taken.yMin, taken.yMax, texture.pixelHeight);

  const std::array<Point, 4> places = whole.apply(box.corners());
  if (!canBeSeen(places)) return;
  use(texture.handle, composed(blend));
  addQuad(places, taken, multiplied(colour));
}

// --- outlines ------------------------------------------------------------------------------------------------------

bool Canvas::follow(std::span<const Point> outline, const Transform& toContent) {
  const Transform whole = toPixels * toContent;
  auto isSame = [](Point a, Point b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) < 1e-6; };
  corners.clear();
  for (const Point point : outline) {
    const Point place = whole.apply(point);
    if (corners.empty() || !isSame(place, corners.back().place)) corners.push_back({place, {}});
  }
  while (corners.size() > 1 && isSame(corners.front().place, corners.back().place)) corners.pop_back();
  if (corners.size() < 3) return false;

  double area = 0;
  Point last = corners.back().place;
  for (const Corner& corner : corners) {
    area += last.x * corner.place.y - corner.place.x * last.y;
    last = corner.place;
  }
  const double side = area < 0 ? -1 : 1;  // a mirrored outline runs the other way round

  const std::size_t count = corners.size();
  auto normal = [&](std::size_t from, std::size_t to) {
    const Point a = corners[from].place, b = corners[to].place;
    const double length = std::max(std::hypot(b.x - a.x, b.y - a.y), 1e-9);
    return Point{side * (b.y - a.y) / length, side * (a.x - b.x) / length};
  };
  Point before = normal(count - 1, 0);
  for (std::size_t i = 0; i < count; ++i) {
    const Point after = normal(i, (i + 1) % count);
    const double stretch = std::max(1 + before.x * after.x + before.y * after.y, kSharpestCorner);
    corners[i].outwards = {(before.x + after.x) / stretch, (before.y + after.y) / stretch};
    before = after;
  }
  return true;
}

void Canvas::addFan(double offset, SDL_Color colour) {
  const int first = static_cast<int>(usedVertices), count = static_cast<int>(corners.size());
  SDL_Vertex* vertex = addVertices(count);
  for (const auto& [place, outwards] : corners) {
    *vertex++ = {{static_cast<float>(place.x + offset * outwards.x), static_cast<float>(place.y + offset * outwards.y)},
                 colour,
                 {}};
  }
  addFanIndices(first, count);
}

void Canvas::addFanIndices(int first, int count) {
  int* index = addIndices(3 * (count - 2));
  for (int i = 2; i < count; ++i) {
    *index++ = first;
    *index++ = first + i - 1;
    *index++ = first + i;
  }
}

void Canvas::addRing(double innerOffset, SDL_Color inner, double outerOffset, SDL_Color outer) {
  const int first = static_cast<int>(usedVertices), count = static_cast<int>(corners.size());
  SDL_Vertex* vertex = addVertices(2 * count);
  for (const auto& [place, outwards] : corners) {
    for (const auto& [offset, colour] : {std::pair(innerOffset, inner), std::pair(outerOffset, outer)}) {
      const Point moved{place.x + offset * outwards.x, place.y + offset * outwards.y};
      *vertex++ = {{static_cast<float>(moved.x), static_cast<float>(moved.y)}, colour, {}};
    }
  }
  int* index = addIndices(6 * count);
  for (int i = 0; i < count; ++i) {
    const int here = first + 2 * i, next = first + 2 * ((i + 1) % count);
    for (const int corner : {here, here + 1, next + 1, here, next + 1, next}) *index++ = corner;
  }
}

bool Canvas::isUprightBox() const {
  if (corners.size() != 4) return false;
  const Point a = corners[0].place, b = corners[1].place, c = corners[2].place, d = corners[3].place;
  return (a.y == b.y && b.x == c.x && c.y == d.y && d.x == a.x) ||
         (a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y);
}

void Canvas::addBox(const Bounds& box, SDL_Color colour) { addQuad(box.corners(), kWhole, colour); }

void Canvas::fill(std::span<const Point> outline, const Transform& toContent, Colour colour, BlendMode blend) {
  if (isWireframe) return stroke(outline, toContent, 1, colour, BlendMode::kNormal);
  if (!follow(outline, toContent)) return;
  use(nullptr, composed(blend));
  const SDL_Color full = multiplied(colour);

  if (isUprightBox()) return addBox(onWholePixels(corners[0].place, corners[2].place, 0), full);
  addFan(-0.5, full);
  addRing(-0.5, full, 0.5, kTransparent);
}

void Canvas::stroke(std::span<const Point> outline, const Transform& toContent, double pixels, Colour colour,
                    BlendMode blend) {
  if (!follow(outline, toContent)) return;
  use(nullptr, composed(blend));
  // A line thinner than a pixel is a paler one of a whole pixel.
  colour.a *= std::min(pixels, 1.0);
  const SDL_Color full = multiplied(colour);
  if (isUprightBox()) {
    const double width = std::max(std::round(pixels), 1.0);
    const Bounds outer = onWholePixels(corners[0].place, corners[2].place, width / 2);
    addBox({outer.xMin, outer.yMin, outer.xMax, outer.yMin + width}, full);
    addBox({outer.xMin, outer.yMax - width, outer.xMax, outer.yMax}, full);
    addBox({outer.xMin, outer.yMin + width, outer.xMin + width, outer.yMax - width}, full);
    addBox({outer.xMax - width, outer.yMin + width, outer.xMax, outer.yMax - width}, full);
    return;
  }
  const double half = std::max(pixels, 1.0) / 2;
  addRing(-half - 0.5, kTransparent, -half + 0.5, full);
  if (half > 0.5) addRing(-half + 0.5, full, half - 0.5, full);
  addRing(half - 0.5, full, half + 0.5, kTransparent);
}

// --- clipping and layers -------------------------------------------------------------------------------------------

void Canvas::pushClip(const Bounds& contentBox) {
  const Bounds box = toPixels.apply(contentBox);
  const SDL_Rect outer = clips.empty() ? SDL_Rect{0, 0, pixelWidth, pixelHeight} : clips.back();
  auto within = [](double place, int from, int length) {
    return static_cast<int>(std::min(std::max(1.0 * from, wholePixel(place)), 1.0 * from + length));
  };
  const int left = within(box.xMin, outer.x, outer.w), right = within(box.xMax, outer.x, outer.w);
  const int top = within(box.yMin, outer.y, outer.h), bottom = within(box.yMax, outer.y, outer.h);
  clips.push_back({left, top, right - left, bottom - top});
  applyClip();
}

void Canvas::popClip() {
  clips.pop_back();
  applyClip();
}

void Canvas::applyClip() {
  flush();
  SDL_RenderSetClipRect(renderer, clips.empty() ? nullptr : &clips.back());
  const SDL_Rect open = clips.empty() ? SDL_Rect{0, 0, pixelWidth, pixelHeight} : clips.back();
  seen = {1.0 * open.x, 1.0 * open.y, 1.0 * open.x + open.w, 1.0 * open.y + open.h};
}

void Canvas::setTarget(SDL_Texture* into) {
  flush();
  target = into;
  SDL_SetRenderTarget(renderer, into);
  applyClip();
}

void Canvas::pushLayer() {
  const std::size_t depth = outerTargets.size();
  if (depth == layers.size()) layers.push_back({nullptr, 0, 0});
  Layer& layer = layers[depth];
  if (layer.width < pixelWidth || layer.height < pixelHeight) {
    if (layer.texture) SDL_DestroyTexture(layer.texture);
    layer = {SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, pixelWidth, pixelHeight),
             pixelWidth, pixelHeight};
  }
  outerTargets.push_back(target);
  setTarget(layer.texture);
  SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
  SDL_RenderClear(renderer);
}

void Canvas::popLayer(const Bounds& box, const Transform& toContent, const Texture* mask) {
  const Transform whole = toPixels * toContent;
  const std::array<Point, 4> places = whole.apply(box.corners());
  if (mask) {
    use(mask->handle, masking());
    addQuad(places, kWhole, kOpaque);
  }
  Outline shown;
  for (const Point place : places) shown.add(place);
  shown.keep([](Point p) { return p.x; });
  shown.keep([](Point p) { return p.y; });
  shown.keep([this](Point p) { return pixelWidth - p.x; });
  shown.keep([this](Point p) { return pixelHeight - p.y; });
  const Layer layer = layers[outerTargets.size() - 1];
  setTarget(outerTargets.back());
  outerTargets.pop_back();

  if (shown.count < 3) return;
  use(layer.texture, composed(BlendMode::kNormal));
  const int first = static_cast<int>(usedVertices);
  SDL_Vertex* vertex = addVertices(shown.count);
  for (const Point place : shown.corners()) {
    const double x = std::clamp<double>(place.x, 0, pixelWidth), y = std::clamp<double>(place.y, 0, pixelHeight);
    *vertex++ = {{static_cast<float>(x), static_cast<float>(y)},
                 kOpaque,
                 {static_cast<float>(x / layer.width), static_cast<float>(y / layer.height)}};
  }
  addFanIndices(first, shown.count);
  flush();  // the layer may be needed again at once
}
