#pragma once

#include <span>
#include <string>
#include <vector>

#include <SDL.h>

#include "Geometry.h"
#include "Ref.h"

/// A picture in the memory of the GPU, its colours multiplied by their alpha.
class Texture : public Counted {
 public:
  Texture(SDL_Texture* picture, int pixelWidth, int pixelHeight, double unitWidth, double unitHeight);

  SDL_Texture* const handle;
  const int pixelWidth, pixelHeight;
  const double unitWidth, unitHeight;  ///< its size in content units

 protected:
  ~Texture() override;
};

/// Gathers triangles and hands them to the GPU in as few calls as changes of texture, blend mode and clipping allow.
class Canvas {
 public:
  explicit Canvas(SDL_Renderer* renderer);
  ~Canvas();

  struct Vertex {
    Point place;   ///< in content units
    Colour colour;
    Point picture; ///< from 0 to 1 over the texture
  };

  void begin(const Transform& contentToPixels, double pixelsPerUnit);
  void end();

  /// The part of a texture between two points (0 to 1) over a box.
  void quad(const Texture& texture, const Bounds& part, const Bounds& box, const Transform& toContent, Colour colour,
            BlendMode blend);
  /// Triangles of three vertices each, in the space that `toContent` leads out of. Without a texture, plain colour.
  void triangles(const Texture* texture, std::span<const Vertex> vertices, const Transform& toContent, double alpha,
                 BlendMode blend);

  /// Nothing is drawn outside the box until `popClip`.
  void pushClip(const Bounds& contentBox);
  void popClip();

  double pixelsPerUnit() const { return scale; }
  int drawCalls() const { return calls; }

 private:
  struct Batch;
  void flush();

  SDL_Renderer* renderer;
  SDL_Texture* white = nullptr;
  Transform toPixels;
  double scale = 1;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
  SDL_Texture* currentTexture = nullptr;
  BlendMode currentBlend = BlendMode::kNormal;
  std::vector<SDL_Rect> clips;
  int calls = 0;
};
