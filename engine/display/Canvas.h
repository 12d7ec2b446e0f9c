#pragma once

#include <memory>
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

  std::size_t bytes() const { return static_cast<std::size_t>(pixelWidth) * static_cast<std::size_t>(pixelHeight) * 4; }

 protected:
  ~Texture() override;
};

/// Gathers triangles and hands them to the GPU in as few calls as changes of texture, blend mode and clipping allow.
class Canvas {
 public:
  explicit Canvas(SDL_Renderer* renderer);
  ~Canvas();
  Canvas(const Canvas&) = delete;

  struct Vertex {
    Point place;     ///< in content units
    Colour colour;
    Point picture{}; ///< from 0 to 1 over the texture
  };

  /// Draws into the window, or into a texture that was made for it.
  void begin(const Transform& contentToPixels, double pixelsPerUnit, const Texture* target = nullptr);
  void end();

  /// The part of a texture between two points (0 to 1) over a box. What shows pixel for pixel is put on whole pixels,
  /// so that it stays crisp. Nothing beside the part is ever mixed in.
  void quad(const Texture& texture, const Bounds& part, const Bounds& box, const Transform& toContent, Colour colour,
            BlendMode blend);
  /// Triangles of three vertices each, in the space that `toContent` leads out of. Without a texture, plain colour.
  void triangles(const Texture* texture, std::span<const Vertex> vertices, const Transform& toContent, double alpha,
                 BlendMode blend);

  /// Nothing is drawn outside the box until `popClip`.
  void pushClip(const Bounds& contentBox);
  void popClip();
  /// What is drawn until `popLayer` shows only in a box, which may be turned; with a mask, as open as the mask is there.
  void pushLayer(const Bounds& box, const Transform& toContent);
  void popLayer(const Texture* mask = nullptr);

  /// Draws the outlines of everything in place of the thing itself.
  bool isWireframe = false;

  double pixelsPerUnit() const { return scale; }
  /// How many calls the last picture took.
  int drawCalls() const { return calls; }

 private:
  struct Layer;
  void flush();
  void use(SDL_Texture* texture, BlendMode blend);
  SDL_Vertex* add(int vertexCount, int indexCount, int*& firstIndex);
  void outline(std::span<const Point> pixels, Colour colour);
  void applyClip();

  SDL_Renderer* renderer;
  const Texture* target = nullptr;
  Transform toPixels;
  double scale = 1;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
  int usedVertices = 0, usedIndices = 0;
  SDL_Texture* currentTexture = nullptr;
  BlendMode currentBlend = BlendMode::kNormal;
  std::vector<SDL_Rect> clips;
  std::vector<Layer> layers;
  std::size_t openLayers = 0;
  int calls = 0;
};
