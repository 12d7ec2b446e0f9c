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

/// Gathers triangles and hands them to the GPU in as few calls as changes of texture, blend mode and clipping allow.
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

  /// The part of a texture between two points (0 to 1) over a box. Nothing beside the part is ever mixed in. What shows
  /// pixel for pixel is put on whole pixels, so that it stays crisp.
  void quad(const Texture& texture, const Bounds& part, const Bounds& box, const Transform& toContent, Colour colour,
            BlendMode blend);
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

  /// Draws the outlines of things in place of the things.
  bool isWireframe = false;

  double pixelsPerUnit() const { return toPixels.a; }
  /// How many calls the last picture took.
  int drawCalls() const { return calls; }

 private:
  struct Corner {
    Point place;
    Point outwards;  ///< leads to where the outline lies when it is a pixel wider
  };

  void use(SDL_Texture* texture, SDL_BlendMode blend);
  void flush();
  SDL_Vertex* addVertices(int count);
  int* addIndices(int count);
  bool canBeSeen(const std::array<Point, 4>& corners) const;
  void addQuad(const std::array<Point, 4>& corners, const Bounds& part, SDL_Color colour);

  /// Turns an outline into pixels; false when it has no corners or no size.
  bool follow(std::span<const Point> outline, const Transform& toContent);
  bool isUprightBox() const;
  void addBox(const Bounds& box, SDL_Color colour);
  void addFanIndices(int first, int count);
  void addFan(double offset, SDL_Color colour);
  void addRing(double innerOffset, SDL_Color inner, double outerOffset, SDL_Color outer);

  void setTarget(SDL_Texture* target);
  void applyClip();

  SDL_Renderer* renderer;
  SDL_Texture* target = nullptr;
  Transform toPixels;
  int pixelWidth = 0, pixelHeight = 0;

  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
  std::size_t usedVertices = 0, usedIndices = 0;
  SDL_Texture* currentTexture = nullptr;
  SDL_BlendMode currentBlend = SDL_BLENDMODE_NONE;
  int calls = 0;

  std::vector<Corner> corners;
  std::vector<SDL_Rect> clips;
  Bounds seen;  ///< what is not clipped away, in pixels

  struct Layer {
    SDL_Texture* texture;
    int width, height;
  };
  std::vector<Layer> layers;  ///< kept for the next picture
  std::vector<SDL_Texture*> outerTargets;
};
