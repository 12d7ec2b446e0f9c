/*
 * Plays the sequences of a sheet against the clock and draws the frame at hand. `play` hands the
 * sprite to the stage, `update` turns the time since `lastUpdate` into single steps, and each step
 * sends an event. Listeners run in the middle of this and may pause or rewind the sprite, so its
 * state is set before an event goes out. The size is kept as factors on the frame shown.
 */
#include "Sprite.h"

#include <algorithm>

#include "Application.h"
#include "Canvas.h"
#include "Clock.h"
#include "Group.h"

namespace {
constexpr SheetFrame kNoFrame;
constexpr double kRounding = 1e-6;  // of summed milliseconds
}  // namespace

Sprite::Sprite(Ref<ImageSheet> frames, std::vector<SpriteSequence> runs)
    : sheet(std::move(frames)), sequences(std::move(runs)) {
  check(sheet && !sequences.empty(), "a sprite needs a sheet and a sequence");
  for (const SpriteSequence& sequence : sequences) {
    check(!sequence.frames.empty(), "the sequence '" + sequence.name + "' has no frames");
  }
}

Sprite::~Sprite() = default;

bool Sprite::isFrameOver() const { return elapsed >= frameTime() - kRounding; }

// Even runs of a bouncing sequence go backwards. The position stays as it is between two runs, so
// three frames show as 1 2 3, 3 2 1, 1 2 3.
int Sprite::nextPosition() const {
  const bool isBackwards = current().loopDirection == LoopDirection::kBounce && run % 2 == 0;
  return position + (isBackwards ? -1 : 1);
}

void Sprite::play() {
  // Without a positive time a frame would be over at once, and the loop in `update` might not end.
  if (playing || isDestroyed() || current().time <= 0) return;
  // The last step leaves position, run and `elapsed` untouched, which is how the end is known
  // here. After a pause `elapsed` is kept, so the frame only shows for the rest of its time.
  if (isLastRun() && isRunOver() && isFrameOver()) rewind();
  playing = true;
  lastUpdate = app().clock.now();
  app().stage.addPlaying(*this);
}

void Sprite::pause() { playing = false; }

void Sprite::setSequence(const std::string& name) {
  if (!name.empty()) {
    const auto found = std::ranges::find(sequences, name, &SpriteSequence::name);
    // An unknown name changes nothing: what plays goes on playing.
    if (found == sequences.end()) return;
    currentSequence = static_cast<std::size_t>(found - sequences.begin());
  }
  playing = false;
  rewind();
  widthFactor = heightFactor = 1;
}

void Sprite::rewind() {
  hasBegun = false;
  position = run = 1;
  elapsed = 0;
}

void Sprite::setFrame(int wanted) {
  position = std::clamp(wanted, 1, numFrames());
  elapsed = 0;
}

void Sprite::update(double now) {
  // What was started in this frame begins in the next one, after its maker has put everything in its place.
  if (!isPlaying() || now <= lastUpdate) return;
  elapsed += (now - lastUpdate) * timeScale;
  lastUpdate = now;
  if (!hasBegun) {
    hasBegun = true;
    send("began");
  }
  while (isPlaying() && isFrameOver()) step();
}

/// One frame on, however late it is: listeners wait for certain frames.
void Sprite::step() {
  // What is left over counts for the next frame: at 100 ms a frame, 250 ms make two steps and
  // leave 50.
  if (!isRunOver()) {
    elapsed -= frameTime();
    position = nextPosition();
    send("next");
  } else if (isLastRun()) {
    playing = false;
    send("ended");
  } else {
    elapsed -= frameTime();
    ++run;
    if (current().loopDirection == LoopDirection::kForward) position = 1;
    send("loop");
  }
}

void Sprite::send(const char* phase) {
  SpriteEvent event(phase, *this);
  dispatch(event);
}

const SheetFrame& Sprite::shownFrame() const {
  const SheetFrame* frame = sheet->info->frame(numberInSheet());
  return frame ? *frame : kNoFrame;
}

std::string Sprite::label() const { return sheet->info->nameOf(numberInSheet()); }

double Sprite::width() const { return shownFrame().fullWidth() * widthFactor; }
double Sprite::height() const { return shownFrame().fullHeight() * heightFactor; }
void Sprite::setWidth(double width) {
  // A frame without width keeps the old factor, as there is nothing to divide by.
  if (shownFrame().fullWidth() > 0) widthFactor = width / shownFrame().fullWidth();
}
void Sprite::setHeight(double height) {
  if (shownFrame().fullHeight() > 0) heightFactor = height / shownFrame().fullHeight();
}

Bounds Sprite::localBounds() const { return shownFrame().box(anchorX, anchorY).scaledBy(widthFactor, heightFactor); }

void Sprite::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const SheetFrame& frame = shownFrame();
  const Bounds box = frame.drawnBox(anchorX, anchorY).scaledBy(widthFactor, heightFactor);
  canvas.draw({sheet->texture.get(), sheet->info->partOf(frame), box}, toContent, shownFill(shownAlpha), blendMode);
}
