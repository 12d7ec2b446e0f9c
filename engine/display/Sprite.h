#pragma once

#include <string>
#include <vector>

#include "DisplayObject.h"
#include "Loops.h"
#include "Sheet.h"

/// A run of frames that a sprite can play.
struct SpriteSequence {
  std::string name;
  std::vector<int> frames;  ///< numbers in the sheet, repeats allowed
  double time = 0;          ///< of the whole run in milliseconds; 0 is a still picture
  int loopCount = 0;        ///< runs in all; 0 is `kForever` too
  LoopDirection loopDirection = LoopDirection::kForward;
};

class Sprite;

/// Of phase "began", "next", "loop" or "ended". None is sent from inside `play`.
struct SpriteEvent : Event {
  SpriteEvent(std::string phase, Sprite& sprite) : Event("sprite"), phase(std::move(phase)), target(sprite) {}
  std::string phase;
  Sprite& target;
};

/// An animated picture over a sheet. It shows the first frame of its first sequence until it is played.
class Sprite : public Tinted {
 public:
  Sprite(Ref<ImageSheet> sheet, std::vector<SpriteSequence> sequences);

  /// Goes on after `pause`, and starts anew after the end.
  void play();
  void pause();
  /// Stands on the first frame of the sequence without playing it. Without a name, of the current one.
  void setSequence(const std::string& name = {});
  /// By position in the sequence, from 1.
  void setFrame(int position);

  double timeScale = 1;
  const std::string& sequence() const { return current().name; }
  int frame() const { return position; }
  int numFrames() const { return static_cast<int>(current().frames.size()); }
  bool isPlaying() const { return playing && !isDestroyed(); }

  /// Of a trimmed frame, that of the whole picture. The size follows the frames.
  double width() const override;
  double height() const override;
  void setWidth(double width) override;
  void setHeight(double height) override;
  const char* kindName() const override { return "sprite"; }
  std::string label() const override;
  Bounds localBounds() const override;
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

  // --- for the engine ---
  /// Moves the animation on, in every frame in which the sprite plays.
  void update(double now);

 protected:
  ~Sprite() override;

 private:
  const SpriteSequence& current() const { return sequences[currentSequence]; }
  int numberInSheet() const { return current().frames[static_cast<std::size_t>(position) - 1]; }
  const SheetFrame& shownFrame() const;
  double frameTime() const { return current().time / numFrames(); }
  bool isFrameOver() const;
  /// The position that follows in this run; 0, or one beyond the last, at its end.
  int nextPosition() const;
  bool isRunOver() const { return nextPosition() < 1 || nextPosition() > numFrames(); }
  bool isLastRun() const { return current().loopCount > 0 && run >= current().loopCount; }
  void rewind();
  void step();
  void send(const char* phase);

  Ref<ImageSheet> sheet;
  std::vector<SpriteSequence> sequences;
  std::size_t currentSequence = 0;
  int position = 1;
  double widthFactor = 1, heightFactor = 1;
  bool playing = false;
  bool hasBegun = false;
  double elapsed = 0;  ///< since the frame shown came up
  double lastUpdate = 0;
  int run = 1;
};
