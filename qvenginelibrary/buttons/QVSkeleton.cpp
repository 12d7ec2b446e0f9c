#include "QVSkeleton.h"

QVSkeleton::QVSkeleton(Params params)
    : sprite(insert(QVStyle->newSprite({.imageSheet = params.imageSheet, .sequences = params.animations}))),
      onAnimationStart(params.onAnimationStart) {
  sprite->addListener("sprite", *this, [this](SpriteEvent& event) {
    if (event.phase == "loop") endRun();
  });
}

void QVSkeleton::setAnimationByName(const std::string& name, bool loop) {
  queue.clear();
  start({name, loop});
}

void QVSkeleton::addAnimationByName(const std::string& name, bool loop) {
  if (isMoving) {
    queue.push_back({name, loop});
  } else {
    start({name, loop});
  }
}

void QVSkeleton::start(const Queued& next) {
  isLooping = next.isLooping;
  isMoving = true;
  sprite->setSequence(next.name);
  if (gameObject_state() == GameObjectState::kStateAlive) sprite->play();
  onAnimationStart(*this, next.name);
}

void QVSkeleton::endRun() {
  if (!queue.empty()) {
    const Queued next = queue.front();
    queue.pop_front();
    start(next);
  } else if (!isLooping) {
    isMoving = false;
    sprite->pause();
    sprite->setFrame(sprite->numFrames());
  }
}
