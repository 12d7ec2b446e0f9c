#pragma once

#include <SDL.h>

#include <array>
#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "Colour.h"
#include "Geometry.h"
#include "Ref.h"

/// A picture in the memory of the GPU, its colours multiplied by their alpha.
class Texture : public Counted {
 public:
  Texture(SDL_Texture* picture, int pixelWidth, int pixelHeight, double unitWidth, double unitHeight,
          std::shared_ptr<std::size_t> bytesInUse);

  SDL_Texture* const handle;
  const int pixelWidth, pixelHeight;
  const double unitWidth, unitHeight;  ///< its size in content units

  std::size_t bytes() const { return static_cast<std::size_t>(pixelWidth) * static_cast<std::size_t>(pixelHeight) * 4; }

 protected:
  ~Texture() override;

 private:
  const std::shared_ptr<std::size_t> bytesInUse;  ///< of all textures
};

/// A part of a texture, between two points from 0 to 1, and the box that it fills.
struct Piece {
  const Texture* texture;
  Bounds part, box;
};

/// Gathers triangles and hands them to the GPU in as few calls as changes of texture, blend mode and clipping allow. A
/// picture that the window shows already is not drawn again.
/// All boxes and corners are in the space that `toContent` leads out of.
class Canvas {
 public:
  explicit Canvas(SDL_Renderer* renderer);
  ~Canvas();
  Canvas(const Canvas&) = delete;

  /// Draws a new picture into the window, or into a texture that was made for it.
  void begin(const Transform& contentToPixels, const Texture* target = nullptr);
  /// Ends the picture; that of the window is shown.
  void end();
  /// The window may have lost its picture, or a texture has other contents: the next picture is drawn in any case.
  void forgetShown() { isShown = false; }

  /// Parts of textures. Nothing beside a part is ever mixed in. What shows pixel for pixel is put on whole pixels, so
  /// that it stays crisp.
  void draw(std::span<const Piece> pieces, const Transform& toContent, Colour colour, BlendMode blend);
  void draw(const Piece& piece, const Transform& toContent, Colour colour, BlendMode blend) {
    draw(std::span(&piece, 1), toContent, colour, blend);
  }
  /// The inside of a convex outline. Upright boxes end on whole pixels, all other edges are smooth.
  void fill(std::span<const Point> outline, const Transform& toContent, Colour colour, BlendMode blend);
  /// A line along an outline, its width in pixels.
  void stroke(std::span<const Point> outline, const Transform& toContent, double pixels, Colour colour,
              BlendMode blend);

  /// Nothing is drawn outside the box, in content units, until `popClip`.
  void pushClip(const Bounds& contentBox);
  void popClip();
  /// What is drawn until `popLayer` shows only inside a box, which may be turned.
  void pushLayer();
  /// With a mask it shows as much as the mask's picture is opaque there.
  void popLayer(const Bounds& box, const Transform& toContent, const Texture* mask = nullptr);

  /// Whatever lies under a picture is multiplied by what the picture lets through, and gets its light added. Both can
  /// be drawn apart: the light over black, what passes through over white.
  enum class Part { kLight, kPassage };
  /// What is drawn until `popTexture` goes into a texture that was made for it.
  void pushTexture(const Texture& into, const Transform& contentToPixels, Part part);
  void popTexture();
  /// Both parts of a picture over whatever lies under them. Where it is opaque, its light is all that shows.
  void drawParts(const Texture& passage, const Texture& light, const Bounds& box, const Bounds& opaque,
                 const Transform& toContent, double alpha);
  /// Changes when the machine has lost what was drawn into textures.
  int losses() const { return lost; }
  void loseTextures() { ++lost, isShown = false; }

  /// Draws the outlines of things in place of the things.
  bool isWireframe = false;

  double pixelsPerUnit() const { return target.toPixels.a; }
  /// Whether any of what lies between these corners, in pixels, is neither clipped away nor beyond the edges.
  bool canBeSeen(const std::array<Point, 4>& corners) const;
  const Transform& contentToPixels() const { return target.toPixels; }
  /// How many calls the last picture took.
  int drawCalls() const { return calls; }
  /// How many pictures the window was given; none for a frame in which nothing has changed.
  int numShown() const { return shownPictures; }
  /// How often the picture in the window has painted each pixel, on average. What it drew into textures counts too.
  double timesPainted() const;

 private:
  struct Corner {
    Point place;
    Point outwards;  ///< leads to where the outline lies when it is a pixel wider
  };

  /// Where drawing goes.
  struct Target {
    SDL_Texture* texture = nullptr;  ///< none is the window
    Transform toPixels;
    int width = 0, height = 0;
    Part part = Part::kLight;
    std::size_t firstClip = 0;  ///< those of the targets outside do not count
  };

  /// Triangles that go to the GPU together. The next run begins where they end.
  struct Run {
    SDL_Texture* target;
    bool isEmptied = false;  ///< in place of triangles, the ground fills all of the target
    SDL_Color ground{};
    SDL_Texture* texture = nullptr;
    SDL_BlendMode blend = SDL_BLENDMODE_NONE;
    SDL_Rect clip{};
    std::size_t vertexEnd, indexEnd;
    bool operator==(const Run& other) const;
  };
  /// All that a picture is made of.
  struct Picture {
    std::vector<Run> runs;
    std::vector<SDL_Vertex> vertices = std::vector<SDL_Vertex>(1024);
    std::vector<int> indices = std::vector<int>(1536);  ///< counted from the first vertex of the run
    std::size_t usedVertices = 0, usedIndices = 0;
    int width = 0, height = 0;
    bool operator==(const Picture& other) const;
    void clear();
  };

  void use(SDL_Texture* texture, SDL_BlendMode blend);
  void flush();
  void submit();
  int nextVertex() const;
  SDL_Vertex* addVertices(int count);
  int* addIndices(int count);
  SDL_BlendMode composed(BlendMode mode) const;
  void addPiece(const Piece& piece, const Transform& toPixels, SDL_Color colour, SDL_BlendMode blend);
  void addQuad(const std::array<Point, 4>& corners, const Bounds& part, SDL_Color colour);

  /// Turns an outline into pixels; false when it has no corners or no size.
  bool follow(std::span<const Point> outline, const Transform& toContent);
  bool isUprightBox() const;
  void addBox(const Bounds& box, SDL_Color colour);
  void addFanIndices(int first, int count);
  void addFan(double offset, SDL_Color colour);
  void addRing(double innerOffset, SDL_Color inner, double outerOffset, SDL_Color outer);

  void enter(const Target& next, SDL_Color ground);
  void leave();
  const SDL_Rect* clip() const { return clips.size() > target.firstClip ? &clips.back() : nullptr; }
  void measureSeen();

  SDL_Renderer* renderer;
  Target target;
  std::vector<Target> outerTargets;

  Picture drawn, shown;
  bool isShown = false;  ///< the window still shows `shown`
  SDL_Texture* currentTexture = nullptr;
  SDL_BlendMode currentBlend = SDL_BLENDMODE_NONE;
  int calls = 0;
  int shownPictures = 0;
  int lost = 0;

  std::vector<Corner> corners;
  std::vector<SDL_Rect> clips;
  Bounds seen;  ///< what is not clipped away, in pixels

  struct Layer {
    SDL_Texture* texture;
    int width, height;
  };
  std::vector<Layer> layers;           ///< kept for the next picture
  std::vector<SDL_Texture*> outgrown;  ///< layers that this picture may still need
};
