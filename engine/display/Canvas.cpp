/*
 * Gathers pictures, filled outlines and strokes as triangles and hands them to SDL in one go.
 * Between begin and end the drawing calls turn shapes into pixels of the current target and add
 * vertices and indices to drawn; a change of texture, blending, clip or target closes a run
 * through flush. Clips, textures and layers nest, and a push needs its pop before end. For the
 * window, end compares the gathered picture with the one last shown and leaves the screen alone
 * when they are equal. Colours are multiplied by their alpha, which blending, soft edges and masks
 * rely on.
 */
#include "Canvas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

namespace {

SDL_BlendMode blending(SDL_BlendFactor sourceColour, SDL_BlendFactor targetColour, SDL_BlendFactor sourceAlpha,
                       SDL_BlendFactor targetAlpha) {
  return SDL_ComposeCustomBlendMode(sourceColour, targetColour, SDL_BLENDOPERATION_ADD, sourceAlpha, targetAlpha,
                                    SDL_BLENDOPERATION_ADD);
}

/// For colours that are multiplied by their alpha. Only normal pictures make a transparent target more opaque: light
/// and shadow in a layer go on to what lies under it.
SDL_BlendMode blendingWhole(BlendMode mode) {
  switch (mode) {
    case BlendMode::kAdd:
      // The alpha factors zero and one leave the alpha of the target as it is.
      return blending(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE);
    case BlendMode::kMultiply:
      // The target is scaled by source colour plus one minus source alpha. Mid grey at half
      // opacity arrives as colour 0.25 and alpha 0.5 and leaves 0.75 of the target; a transparent
      // source leaves all of it.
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

/// The same without the light that the source adds.
SDL_BlendMode blendingPassage(BlendMode mode) {
  constexpr auto kZero = SDL_BLENDFACTOR_ZERO, kOne = SDL_BLENDFACTOR_ONE;
  switch (mode) {
    case BlendMode::kAdd:
      return blending(kZero, kOne, kZero, kOne);
    case BlendMode::kMultiply:
      // Multiplying adds no light of its own: both of its terms are shares of the target, so the
      // same factors serve here.
      return blendingWhole(mode);
    case BlendMode::kScreen:
      return blending(kZero, SDL_BLENDFACTOR_ONE_MINUS_SRC_COLOR, kZero, kOne);
    case BlendMode::kNormal:
      break;
  }
  // Each normal picture leaves one minus its alpha of what was let through before. Two at half
  // opacity bring white down to a quarter, while the alpha of the target stays 1.
  return blending(kZero, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, kZero, kOne);
}

/// Of a picture whose passage has been drawn already.
SDL_BlendMode addingLight() {
  return blending(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
}

/// Keeps of the target as much as the source is opaque.
SDL_BlendMode masking() {
  // Colour and alpha shrink by the same factor, or the colours would no longer be multiplied by
  // their alpha.
  return blending(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
}

constexpr Bounds kWhole{0, 0, 1, 1};
constexpr SDL_Color kOpaque{255, 255, 255, 255};
constexpr SDL_Color kTransparent{0, 0, 0, 0};
constexpr SDL_Color kBlack{0, 0, 0, 255};
// A negative width marks a run without a clip. An empty clip has width 0 and stays distinct from
// it.
constexpr SDL_Rect kNoClip{0, 0, -1, -1};

/// A box this close to the size of its picture, in pixels, shows it pixel for pixel.
constexpr double kSameSize = 0.02;
/// Corners sharper than this are cut off instead of reaching far out.
constexpr double kSharpestCorner = 0.25;

// Expects a part from 0 to 1. Adding a half rounds to the nearest byte, so 0.5 becomes 128.
Uint8 toByte(double part) { return static_cast<Uint8>(part * 255 + 0.5); }

SDL_Color multiplied(const Colour& colour) {
  return {toByte(colour.r * colour.a), toByte(colour.g * colour.a), toByte(colour.b * colour.a), toByte(colour.a)};
}

/// To the nearest whole pixel; places that differ only by a rounding error go to the same one. A number as large as the
/// one that is added and taken away has no fractions.
double wholePixel(double place) {
  constexpr double kWithoutFractions = 0x1.8p52;
  // Doubles of this size lie 1 apart, so the sum itself rounds. 2.4995 and 2.5 both become 3. The
  // order of the operations matters: a build that lets the compiler rearrange sums would cancel
  // the rounding out.
  return place + 0.001 + kWithoutFractions - kWithoutFractions;
}

/// Moves what is not put on whole pixels, so that an edge in the middle of a pixel ends where `wholePixel` puts it. The
/// GPU alone would take the other side. It counts in steps of 1/256.
constexpr double kPastTheMiddle = 1.0 / 256;

/// A box that may have lost corners at the edges of the screen.
struct Outline {
  // Four corners, and each of the four cuts of a convex shape adds at most one more.
  std::array<Point, 8> places;
  int count = 0;

  void add(Point place) { places[static_cast<std::size_t>(count++)] = place; }
  std::span<const Point> corners() const { return std::span(places).first(static_cast<std::size_t>(count)); }

  /// Cuts away what lies at a negative distance.
  template <class F>
  void keep(F distance) {
    // Works from a copy, because add overwrites the places from the start.
    const Outline whole = *this;
    count = 0;
    for (int i = 0; i < whole.count; ++i) {
      const Point from = whole.places[static_cast<std::size_t>(i)];
      const Point to = whole.places[static_cast<std::size_t>((i + 1) % whole.count)];
      const double here = distance(from), there = distance(to);
      if (here >= 0) add(from);
      if ((here < 0) == (there < 0)) continue;
      // The signs differ here, so the divisor is not zero. Distances of -2 and 6 give 0.25, a
      // quarter of the way from the first corner to the second.
      const double part = here / (here - there);
      add({from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
    }
  }
  void keepInside(const Bounds& box) {
    keep([&](Point p) { return p.x - box.xMin; });
    keep([&](Point p) { return p.y - box.yMin; });
    keep([&](Point p) { return box.xMax - p.x; });
    keep([&](Point p) { return box.yMax - p.y; });
  }

  double area() const {
    double twice = 0;
    for (int i = 0; i < count; ++i) {
      const Point from = places[static_cast<std::size_t>(i)], to = places[static_cast<std::size_t>((i + 1) % count)];
      twice += from.x * to.y - to.x * from.y;
    }
    // The sum is negative for corners that run the other way round, as in mirrored shapes.
    return std::abs(twice) / 2;
  }
};

/// Where a piece lies in one direction of the screen.
struct Ends {
  // With a negative scale, from is the larger of the two. The order of the fields matters: isExact
  // is initialised from the other two.
  double from, to;
  bool isExact;  ///< each texel has a pixel

  Ends(double scale, double offset, double start, double end, double texels)
      : from(scale * start + offset), to(scale * end + offset), isExact(isSame(std::abs(to - from), texels)) {}
  static bool isSame(double pixels, double texels) { return std::abs(pixels - texels) < kSameSize; }

  void align() {
    const double start = wholePixel(from);
    // Must come before from changes. Rounding both ends could alter the size: 0.49 to 10.5 would
    // become 0 to 11, though the picture has 10 texels. Keeping the length gives 0 to 10.01.
    to = isExact ? start + to - from : wholePixel(to);
    from = start;
  }
  void move(double by) { from += by, to += by; }
};

// Says in which direction of the picture, not of the screen, texels meet pixels; addPiece decides
// by it where to cut half texels.
struct PlacedPiece {
  std::array<Point, 4> corners;
  bool isExactAcross = false, isExactDown = false;
};

/// What shows pixel for pixel is put on whole pixels, or the colours of two texels would mix. A piece that is stretched
/// in the other direction ends on whole pixels there, as the pieces that lie beside it do.
PlacedPiece placed(const Bounds& box, const Transform& toPixels, double texelsWide, double texelsHigh) {
  const auto& [a, b, c, d, x, y] = toPixels;
  const bool isUpright = b == 0 && c == 0, isOnItsSide = a == 0 && d == 0;
  if (!isUpright && !isOnItsSide) {
    Transform moved = toPixels;
    moved.x += kPastTheMiddle, moved.y += kPastTheMiddle;
    return {moved.apply(box.corners())};
  }
  // For a picture on its side, b carries its width to the vertical of the screen and c its height
  // to the horizontal. across and down keep to the directions of the picture, so that they can be
  // compared with its texels.
  Ends across(isUpright ? a : b, isUpright ? x : y, box.xMin, box.xMax, texelsWide);
  Ends down(isUpright ? d : c, isUpright ? y : x, box.yMin, box.yMax, texelsHigh);
  if (across.isExact || down.isExact) {
    across.align();
    down.align();
  } else {
    across.move(kPastTheMiddle);
    down.move(kPastTheMiddle);
  }
  PlacedPiece piece{{}, across.isExact, down.isExact};
  if (isUpright) {
    piece.corners = Bounds{across.from, down.from, across.to, down.to}.corners();
  } else {
    // The same round of corners as for an upright box, from the left top of the picture to its
    // right top and on, with the two directions swapped. addQuad pairs the corners with the
    // picture by this order.
    piece.corners = {{{down.from, across.from}, {down.from, across.to}, {down.to, across.to}, {down.to, across.from}}};
  }
  return piece;
}

void cutHalfTexels(double& from, double& to, int texels) {
  // A part narrower than one texel shrinks to its middle instead of turning inside out. In a sheet
  // 100 texels wide, 0.2 to 0.3 becomes 0.205 to 0.295.
  const double half = std::min(0.5 / texels, (to - from) / 2);
  from += half;
  to -= half;
}

/// The box between two corners, wider by a margin. Even the thinnest one covers a pixel.
Bounds onWholePixels(Point one, Point other, double margin) {
  // A box from 3.1 to 3.3 has both ends rounded to 3 and is then widened to end at 4.
  const double left = wholePixel(std::min(one.x, other.x) - margin);
  const double top = wholePixel(std::min(one.y, other.y) - margin);
  return {left, top, std::max(wholePixel(std::max(one.x, other.x) + margin), left + 1),
          std::max(wholePixel(std::max(one.y, other.y) + margin), top + 1)};
}

}  // namespace

// Takes over the SDL texture. The counter is shared, so it lives at least as long as the last
// texture that has to subtract from it.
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

Canvas::Canvas(SDL_Renderer* drawer) : renderer(drawer) {}

// Must run while the renderer still exists, since destroying a renderer frees its textures too.
Canvas::~Canvas() {
  for (const Layer& layer : layers) SDL_DestroyTexture(layer.texture);
}

void Canvas::begin(const Transform& contentToPixels, const Texture* into) {
  clips.clear();
  outerTargets.clear();
  drawn.clear();
  calls = 0;
  Target whole{.toPixels = contentToPixels};
  if (into) {
    whole.texture = into->handle;
    whole.width = into->pixelWidth;
    whole.height = into->pixelHeight;
    // A texture keeps its handle when its pixels change, and the comparison in end sees only
    // handles.
    forgetShown();
  } else {
    SDL_GetRendererOutputSize(renderer, &whole.width, &whole.height);
  }
  drawn.width = whole.width;
  drawn.height = whole.height;
  // Puts the first run in place; flush, nextVertex and end ask for the last or first run and need
  // one to be there.
  enter(whole, into ? kTransparent : kBlack);
}

void Canvas::end() {
  flush();
  const bool isForWindow = !drawn.runs.front().target;
  // A picture for a texture is handed over each time; only one for the window can be skipped.
  if (!isForWindow || !isShown || !(drawn == shown)) {
    submit();
    if (isForWindow) {
      SDL_RenderPresent(renderer);
      // Swapping keeps the memory of both pictures in use, and begin clears the older one for the
      // next round.
      std::swap(drawn, shown);
      isShown = true;
      ++shownPictures;
    }
  }
  // Only now, as runs gathered before a layer grew may still have named the old texture until
  // submit was done.
  for (SDL_Texture* layer : outgrown) SDL_DestroyTexture(layer);
  outgrown.clear();
}

// --- gathering -----------------------------------------------------------------------------------------------------

bool Canvas::Run::operator==(const Run& other) const {
  const auto isSame = [](SDL_Color a, SDL_Color b) { return a.r == b.r && a.g == b.g && a.b == b.b && a.a == b.a; };
  return target == other.target && texture == other.texture && blend == other.blend &&
         SDL_RectEquals(&clip, &other.clip) && vertexEnd == other.vertexEnd && indexEnd == other.indexEnd &&
         isEmptied == other.isEmptied && isSame(ground, other.ground);
}

bool Canvas::Picture::operator==(const Picture& other) const {
  // The runs are compared first. After flush the last run ends at the used counts, so equal runs
  // mean that both pictures hold as many vertices and indices as memcmp reads.
  return width == other.width && height == other.height && runs == other.runs &&
         std::memcmp(vertices.data(), other.vertices.data(), usedVertices * sizeof(SDL_Vertex)) == 0 &&
         std::memcmp(indices.data(), other.indices.data(), usedIndices * sizeof(int)) == 0;
}

void Canvas::Picture::clear() {
  runs.clear();
  // The vectors keep their size; only the counts say how much of them is valid.
  usedVertices = usedIndices = 0;
}

void Canvas::use(SDL_Texture* texture, SDL_BlendMode blend) {
  // Drawings in a row that share texture and blending stay in one run and cost one call. Callers
  // must come here before they add vertices, or these would end up in the wrong run.
  if (texture == currentTexture && blend == currentBlend) return;
  flush();
  currentTexture = texture;
  currentBlend = blend;
}

void Canvas::flush() {
  // Nothing new since the last run, so flush can be called at any time without leaving empty runs.
  // It reads the current texture, blending, clip and target, and must therefore come before any of
  // them changes.
  if (drawn.usedIndices == drawn.runs.back().indexEnd) return;
  drawn.runs.push_back({.target = target.texture,
                        .texture = currentTexture,
                        .blend = currentBlend,
                        .clip = clip() ? *clip() : kNoClip,
                        .vertexEnd = drawn.usedVertices,
                        .indexEnd = drawn.usedIndices});
  ++calls;
}

/// Hands over all that has been gathered.
void Canvas::submit() {
  std::size_t vertex = 0, index = 0;
  // Holds at the start because the last line of this method sets the window as target again.
  SDL_Texture* current = nullptr;
  for (const Run& run : drawn.runs) {
    if (run.target != current) SDL_SetRenderTarget(renderer, current = run.target);
    if (run.isEmptied) {
      SDL_SetRenderDrawColor(renderer, run.ground.r, run.ground.g, run.ground.b, run.ground.a);
      SDL_RenderClear(renderer);
      // An emptying run carries the ends of the run before it, so vertex and index stay where they
      // are.
      continue;
    }
    SDL_RenderSetClipRect(renderer, run.clip.w < 0 ? nullptr : &run.clip);
    if (run.texture) {
      // For triangles without a texture SDL takes the blending of the renderer instead.
      SDL_SetTextureBlendMode(run.texture, run.blend);
    } else {
      SDL_SetRenderDrawBlendMode(renderer, run.blend);
    }
    // The indices of a run count from its own first vertex, so the vertices are passed from there.
    SDL_RenderGeometry(renderer, run.texture, &drawn.vertices[vertex], static_cast<int>(run.vertexEnd - vertex),
                       &drawn.indices[index], static_cast<int>(run.indexEnd - index));
    vertex = run.vertexEnd;
    index = run.indexEnd;
  }
  SDL_SetRenderTarget(renderer, nullptr);
}

double Canvas::timesPainted() const {
  const Picture& picture = shown;
  const SDL_Rect window{0, 0, picture.width, picture.height};
  double painted = 0;
  std::size_t vertex = 0, index = 0;
  for (const Run& run : picture.runs) {
    const SDL_Rect& open = run.clip.w < 0 ? window : run.clip;
    // Emptying runs add no indices and so count as nothing. A box over the whole window and one
    // over a quarter of it add up to 1.25.
    for (; index < run.indexEnd; index += 3) {
      Outline triangle;
      for (std::size_t corner = index; corner < index + 3; ++corner) {
        const SDL_FPoint place = picture.vertices[vertex + static_cast<std::size_t>(picture.indices[corner])].position;
        triangle.add({place.x, place.y});
      }
      triangle.keepInside({1.0 * open.x, 1.0 * open.y, 1.0 * open.x + open.w, 1.0 * open.y + open.h});
      painted += triangle.area();
    }
    vertex = run.vertexEnd;
  }
  return painted / window.w / window.h;
}

/// As the indices of the current run count it.
int Canvas::nextVertex() const { return static_cast<int>(drawn.usedVertices - drawn.runs.back().vertexEnd); }

SDL_BlendMode Canvas::composed(BlendMode mode) const {
  // In a passage only what a drawing lets through is kept, so its own light is left out.
  return target.part == Part::kPassage ? blendingPassage(mode) : blendingWhole(mode);
}

SDL_Vertex* Canvas::addVertices(int count) {
  const std::size_t first = drawn.usedVertices;
  drawn.usedVertices += static_cast<std::size_t>(count);
  // May move the vertices: a pointer from an earlier call is good only until the next one. Growing
  // to twice the need keeps this rare.
  if (drawn.usedVertices > drawn.vertices.size()) drawn.vertices.resize(2 * drawn.usedVertices);
  return &drawn.vertices[first];
}

int* Canvas::addIndices(int count) {
  const std::size_t first = drawn.usedIndices;
  drawn.usedIndices += static_cast<std::size_t>(count);
  if (drawn.usedIndices > drawn.indices.size()) drawn.indices.resize(2 * drawn.usedIndices);
  return &drawn.indices[first];
}

/// Most of a map lies outside the window onto it.
bool Canvas::canBeSeen(const std::array<Point, 4>& places) const {
  const auto [a, b, c, d] = places;
  const double left = std::min(std::min(a.x, b.x), std::min(c.x, d.x));
  const double right = std::max(std::max(a.x, b.x), std::max(c.x, d.x));
  const double top = std::min(std::min(a.y, b.y), std::min(c.y, d.y));
  const double bottom = std::max(std::max(a.y, b.y), std::max(c.y, d.y));
  // Compares the upright box around the corners, so a turned piece just outside may still pass;
  // the clip then cuts it. A piece that merely touches the edge is left out.
  return right > seen.xMin && left < seen.xMax && bottom > seen.yMin && top < seen.yMax;
}

void Canvas::addQuad(const std::array<Point, 4>& places, const Bounds& part, SDL_Color colour) {
  // Asked before the vertices are added, as it counts those that are there already.
  const int first = nextVertex();
  const auto left = static_cast<float>(part.xMin), right = static_cast<float>(part.xMax);
  const auto top = static_cast<float>(part.yMin), bottom = static_cast<float>(part.yMax);
  const SDL_FPoint pictures[4] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  SDL_Vertex* vertex = addVertices(4);
  for (int i = 0; i < 4; ++i) {
    const Point place = places[static_cast<std::size_t>(i)];
    vertex[i] = {{static_cast<float>(place.x), static_cast<float>(place.y)}, colour, pictures[i]};
  }
  int* index = addIndices(6);
  // Two triangles along the diagonal: a first vertex of 8 gives 8, 9, 10 and 8, 10, 11.
  index[0] = first, index[1] = first + 1, index[2] = first + 2;
  index[3] = first, index[4] = first + 2, index[5] = first + 3;
}

// --- pictures ------------------------------------------------------------------------------------------------------

void Canvas::draw(std::span<const Piece> pieces, const Transform& toContent, Colour colour, BlendMode blend) {
  if (isWireframe) {
    // One pixel wide and in normal blending, whatever the caller asked for, so that every piece
    // shows its edges.
    for (const Piece& piece : pieces) stroke(piece.box.corners(), toContent, 1, colour, BlendMode::kNormal);
    return;
  }
  const Transform whole = target.toPixels * toContent;
  const SDL_Color shade = multiplied(colour);
  const SDL_BlendMode mode = composed(blend);
  for (const Piece& piece : pieces) addPiece(piece, whole, shade, mode);
}

void Canvas::addPiece(const Piece& piece, const Transform& toPixels, SDL_Color colour, SDL_BlendMode blend) {
  const auto& [texture, part, box] = piece;
  const auto [places, isExactAcross, isExactDown] =
      placed(box, toPixels, part.width() * texture->pixelWidth, part.height() * texture->pixelHeight);
  // Left out before use, so that an unseen piece does not end the current run.
  if (!canBeSeen(places)) return;
  // Elsewhere the outermost half of a texel would show a little of its neighbours. All frames of a sheet lose it at
  // both ends, those at its edge too, so that the lines of pictures that lie side by side go on into each other.
  Bounds taken = part;
  // A part as wide as the texture has no neighbours in this direction.
  if (!isExactAcross && part.width() < 1) cutHalfTexels(taken.xMin, taken.xMax, texture->pixelWidth);
  if (!isExactDown && part.height() < 1) cutHalfTexels(taken.yMin, taken.yMax, texture->pixelHeight);
  use(texture->handle, blend);
  addQuad(places, taken, colour);
}

// --- outlines ------------------------------------------------------------------------------------------------------

bool Canvas::follow(std::span<const Point> outline, const Transform& toContent) {
  const Transform whole = target.toPixels * toContent;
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
    // Adds up twice the area; its sign tells which way round the corners run.
    area += last.x * corner.place.y - corner.place.x * last.y;
    last = corner.place;
  }
  const double side = area < 0 ? -1 : 1;  // a mirrored outline runs the other way round

  const std::size_t count = corners.size();
  auto normal = [&](std::size_t from, std::size_t to) {
    const Point a = corners[from].place, b = corners[to].place;
    const double length = std::max(std::hypot(b.x - a.x, b.y - a.y), 1e-9);
    // The edge turned by a quarter. For a box that runs from (0, 0) to (10, 0) to (10, 10) the
    // area is positive, and its top edge gets (0, -1), which points out of it.
    return Point{side * (b.y - a.y) / length, side * (a.x - b.x) / length};
  };
  Point before = normal(count - 1, 0);
  for (std::size_t i = 0; i < count; ++i) {
    const Point after = normal(i, (i + 1) % count);
    // Makes the corner move so far that both of its edges shift by the same offset. At a right
    // angle the divisor is 1 and the direction (-1, -1); on a straight line it is 2 and the plain
    // normal remains. The lower limit keeps the direction shorter than about 2.83.
    const double stretch = std::max(1 + before.x * after.x + before.y * after.y, kSharpestCorner);
    corners[i].outwards = {(before.x + after.x) / stretch, (before.y + after.y) / stretch};
    before = after;
  }
  return true;
}

// A negative offset shrinks the outline. The triangles all start at the first corner, so the
// outline must be wholly visible from there, as a convex one is.
void Canvas::addFan(double offset, SDL_Color colour) {
  const int first = nextVertex(), count = static_cast<int>(corners.size());
  SDL_Vertex* vertex = addVertices(count);
  for (const auto& [place, outwards] : corners) {
    *vertex++ = {{static_cast<float>(place.x + offset * outwards.x), static_cast<float>(place.y + offset * outwards.y)},
                 colour,
                 {}};
  }
  addFanIndices(first, count);
}

void Canvas::addFanIndices(int first, int count) {
  // Needs at least three corners. Four corners from 10 on give 10, 11, 12 and 10, 12, 13.
  int* index = addIndices(3 * (count - 2));
  for (int i = 2; i < count; ++i) {
    *index++ = first;
    *index++ = first + i - 1;
    *index++ = first + i;
  }
}

// Each corner gets an inner and an outer vertex in turn, and the GPU blends the two colours across
// the width. With kTransparent on one side this makes a soft edge.
void Canvas::addRing(double innerOffset, SDL_Color inner, double outerOffset, SDL_Color outer) {
  const int first = nextVertex(), count = static_cast<int>(corners.size());
  SDL_Vertex* vertex = addVertices(2 * count);
  for (const auto& [place, outwards] : corners) {
    for (const auto& [offset, colour] : {std::pair(innerOffset, inner), std::pair(outerOffset, outer)}) {
      const Point moved{place.x + offset * outwards.x, place.y + offset * outwards.y};
      *vertex++ = {{static_cast<float>(moved.x), static_cast<float>(moved.y)}, colour, {}};
    }
  }
  int* index = addIndices(6 * count);
  for (int i = 0; i < count; ++i) {
    // The last corner joins the first again: with four corners and i at 3, here is first + 6 and
    // next is first.
    const int here = first + 2 * i, next = first + 2 * ((i + 1) % count);
    for (const int corner : {here, here + 1, next + 1, here, next + 1, next}) *index++ = corner;
  }
}

bool Canvas::isUprightBox() const {
  if (corners.size() != 4) return false;
  const Point a = corners[0].place, b = corners[1].place, c = corners[2].place, d = corners[3].place;
  // Compares exactly, for outlines that start with a level or with a vertical edge, mirrored ones
  // included. The slightest turn makes it a general outline with soft edges.
  return (a.y == b.y && b.x == c.x && c.y == d.y && d.x == a.x) ||
         (a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y);
}

void Canvas::addBox(const Bounds& box, SDL_Color colour) { addQuad(box.corners(), kWhole, colour); }

void Canvas::fill(std::span<const Point> outline, const Transform& toContent, Colour colour, BlendMode blend) {
  if (isWireframe) return stroke(outline, toContent, 1, colour, BlendMode::kNormal);
  if (!follow(outline, toContent)) return;
  use(nullptr, composed(blend));
  const SDL_Color full = multiplied(colour);

  // Upright boxes end sharply on whole pixels and need no soft edge.
  if (isUprightBox()) return addBox(onWholePixels(corners[0].place, corners[2].place, 0), full);
  // The fan stops half a pixel inside and the ring fades out over one pixel around the true edge.
  // Both must meet at the same offset, or a gap or a doubly painted seam would show in transparent
  // colours.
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
    // For a box from 10 to 20 and a width of 1 the outer edges round to 10 and 21, so the line
    // fills the pixels 10 and 20.
    const Bounds outer = onWholePixels(corners[0].place, corners[2].place, width / 2);
    addBox({outer.xMin, outer.yMin, outer.xMax, outer.yMin + width}, full);
    addBox({outer.xMin, outer.yMax - width, outer.xMax, outer.yMax}, full);
    // The sides lie between the top and the bottom strip, as corners painted twice would show in
    // transparent colours.
    addBox({outer.xMin, outer.yMin + width, outer.xMin + width, outer.yMax - width}, full);
    addBox({outer.xMax - width, outer.yMin + width, outer.xMax, outer.yMax - width}, full);
    return;
  }
  const double half = std::max(pixels, 1.0) / 2;
  // The soft edges reach half a pixel to either side of the line. Three pixels give a fade from -2
  // to -1, full colour from -1 to 1 and a fade from 1 to 2. One pixel has no full middle, so that
  // ring is left out.
  addRing(-half - 0.5, kTransparent, -half + 0.5, full);
  if (half > 0.5) addRing(-half + 0.5, full, half - 0.5, full);
  addRing(half - 0.5, full, half + 0.5, kTransparent);
}

// --- clipping and layers -------------------------------------------------------------------------------------------

void Canvas::pushClip(const Bounds& contentBox) {
  const Bounds box = target.toPixels.apply(contentBox);
  const SDL_Rect outer = clip() ? *clip() : SDL_Rect{0, 0, target.width, target.height};
  auto within = [](double place, int from, int length) {
    // Limits the place to the outer clip, so an inner clip can only make it smaller, and one that
    // lies outside gets width 0. The limit comes before the cast, which a huge number would
    // overflow.
    return static_cast<int>(std::min(std::max(1.0 * from, wholePixel(place)), 1.0 * from + length));
  };
  const int left = within(box.xMin, outer.x, outer.w), right = within(box.xMax, outer.x, outer.w);
  const int top = within(box.yMin, outer.y, outer.h), bottom = within(box.yMax, outer.y, outer.h);
  // What has been gathered so far still belongs to the outer clip.
  flush();
  clips.push_back({left, top, right - left, bottom - top});
  measureSeen();
}

void Canvas::popClip() {
  flush();
  clips.pop_back();
  measureSeen();
}

// Has to follow each change of clip or target, or canBeSeen would judge by the old area.
void Canvas::measureSeen() {
  const SDL_Rect open = clip() ? *clip() : SDL_Rect{0, 0, target.width, target.height};
  seen = {1.0 * open.x, 1.0 * open.y, 1.0 * open.x + open.w, 1.0 * open.y + open.h};
}

/// From now on into another target, which is emptied first.
void Canvas::enter(const Target& next, SDL_Color ground) {
  target = next;
  // Starts and ends where the gathered triangles end, so callers that switch in the middle of a
  // picture must flush first.
  drawn.runs.push_back({.target = target.texture,
                        .isEmptied = true,
                        .ground = ground,
                        .vertexEnd = drawn.usedVertices,
                        .indexEnd = drawn.usedIndices});
  measureSeen();
}

void Canvas::leave() {
  // Flush notes the current target in the run, so it must come before the outer one returns. That
  // one is not emptied again, and drawing goes on over what it holds.
  flush();
  target = outerTargets.back();
  outerTargets.pop_back();
  measureSeen();
}

void Canvas::pushTexture(const Texture& into, const Transform& contentToPixels, Part part) {
  flush();
  forgetShown();
  outerTargets.push_back(target);
  // Outer clips are in the pixels of another target; firstClip marks where the clips of this one
  // begin. A passage starts opaque white, which lets everything through, and drawings multiply it
  // down.
  enter({.texture = into.handle,
         .toPixels = contentToPixels,
         .width = into.pixelWidth,
         .height = into.pixelHeight,
         .part = part,
         .firstClip = clips.size()},
        part == Part::kPassage ? kOpaque : kTransparent);
}

void Canvas::popTexture() { leave(); }

// Draws a picture kept in two textures: the passage scales what lies beneath, then the light is
// added. Inside the opaque box nothing shows through, so the light alone is drawn there.
void Canvas::drawParts(const Texture& passage, const Texture& light, const Bounds& box, const Bounds& opaque,
                       const Transform& toContent, double alpha) {
  const Transform whole = target.toPixels * toContent;
  // Also fades the passage towards letting all through: 0.4 at an alpha of 0.5 leaves 0.2 plus
  // 0.5, thus 0.7 of the target.
  const SDL_Color shade = multiplied({1, alpha});
  if (target.part == Part::kPassage) {
    return addPiece({&passage, kWhole, box}, whole, shade, blendingWhole(BlendMode::kMultiply));
  }
  // Cut between two texels, so that each piece shows pixel for pixel.
  const auto cut = [](double place, double from, double to, int texels) {
    // With a box from 0 to 200 and 100 texels, a place of 31 lies at 15.5, rounds to texel 16 and
    // gives 0.16. An opaque box that reaches beyond the picture ends at its edge.
    return std::clamp(std::round((place - from) / (to - from) * texels) / texels, 0.0, 1.0);
  };
  const double left = cut(opaque.xMin, box.xMin, box.xMax, light.pixelWidth);
  const double right = cut(opaque.xMax, box.xMin, box.xMax, light.pixelWidth);
  const double top = cut(opaque.yMin, box.yMin, box.yMax, light.pixelHeight);
  const double bottom = cut(opaque.yMax, box.yMin, box.yMax, light.pixelHeight);
  const auto add = [&](const Texture& texture, const Bounds& part, SDL_BlendMode blend) {
    if (part.width() <= 0 || part.height() <= 0) return;
    const auto place = [](double share, double from, double to) { return from + share * (to - from); };
    const Bounds filled = {place(part.xMin, box.xMin, box.xMax), place(part.yMin, box.yMin, box.yMax),
                           place(part.xMax, box.xMin, box.xMax), place(part.yMax, box.yMin, box.yMax)};
    addPiece({&texture, part, filled}, whole, shade, blend);
  };
  // Strips of full width above and below, and the sides between them, so that no place is covered
  // twice.
  const std::array<Bounds, 4> around = {
      {{0, 0, 1, top}, {0, bottom, 1, 1}, {0, top, left, bottom}, {right, top, 1, bottom}}};
  // All of the passage comes before any light, or it would darken light that was just added.
  // Separate loops also keep the pieces of one texture in one run.
  for (const Bounds& part : around) add(passage, part, blendingWhole(BlendMode::kMultiply));
  for (const Bounds& part : around) add(light, part, addingLight());
  add(light, {left, top, right, bottom}, blendingWhole(BlendMode::kNormal));
}

void Canvas::pushLayer() {
  // Each depth has its own texture, kept for later pictures, so nested layers do not draw over
  // each other.
  const std::size_t depth = outerTargets.size();
  if (depth >= layers.size()) layers.resize(depth + 1);
  Layer& layer = layers[depth];
  if (layer.width < target.width || layer.height < target.height) {
    // Gathered runs may still name it, so end destroys it after they are handed over.
    if (layer.texture) outgrown.push_back(layer.texture);
    layer = {SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, target.width, target.height),
             target.width, target.height};
    forgetShown();
  }
  flush();
  outerTargets.push_back(target);
  // The layer keeps the transform, size and clips of its target, so drawings fall on the same
  // pixels in both.
  Target next = target;
  next.texture = layer.texture;
  // Within a passage too, a layer gathers its own colours and alpha; popLayer then draws it with
  // the blending that the outer target needs.
  next.part = Part::kLight;
  enter(next, kTransparent);
}

void Canvas::popLayer(const Bounds& box, const Transform& toContent, const Texture* mask) {
  const Transform whole = target.toPixels * toContent;
  const std::array<Point, 4> places = whole.apply(box.corners());
  // The mask must be drawn while the layer is still the target. It changes only what lies under
  // the box, which is all that gets drawn afterwards.
  if (mask) {
    use(mask->handle, masking());
    addQuad(places, kWhole, kOpaque);
  }
  const int width = target.width, height = target.height;
  Outline visible;
  for (const Point place : places) visible.add(place);
  visible.keepInside({0, 0, 1.0 * width, 1.0 * height});
  leave();
  // After leave the count of outer targets is again the depth that pushLayer used.
  const Layer layer = layers[outerTargets.size()];

  // The box lies wholly outside the target.
  if (visible.count < 3) return;
  use(layer.texture, composed(BlendMode::kNormal));
  const int first = nextVertex();
  SDL_Vertex* vertex = addVertices(visible.count);
  for (const Point place : visible.corners()) {
    // Cutting can miss the edge by a rounding error, which would reach beyond what was drawn. The
    // shares refer to the layer, which may be larger than the target: 300 in a layer 600 wide
    // gives 0.5.
    const double x = std::clamp<double>(place.x, 0, width), y = std::clamp<double>(place.y, 0, height);
    *vertex++ = {{static_cast<float>(x), static_cast<float>(y)},
                 kOpaque,
                 {static_cast<float>(x / layer.width), static_cast<float>(y / layer.height)}};
  }
  addFanIndices(first, visible.count);
}
