#pragma once

#include <string>
#include <vector>

#include "Group.h"
#include "Sprite.h"

/// One picture again and again. Its anchor refers to all of it.
class TiledImage : public Group {
 public:
  TiledImage() { anchorChildren = true; }
  void setFillColor(const Colour& colour) {
    for (const Ref<Tinted>& tile : images) tile->fill = colour;
  }

  std::vector<Ref<Tinted>> images;  ///< every tile, in the order in which they were made
};

/// One sprite again and again. All of them play together.
class TiledSprite : public TiledImage {
 public:
  void play() {
    for (const Ref<Tinted>& tile : images) tile.as<Sprite>()->play();
  }
  void pause() {
    for (const Ref<Tinted>& tile : images) tile.as<Sprite>()->pause();
  }
  void setSequence(const std::string& name) {
    for (const Ref<Tinted>& tile : images) tile.as<Sprite>()->setSequence(name);
  }
};
