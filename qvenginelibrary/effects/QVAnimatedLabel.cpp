#include "QVAnimatedLabel.h"

#include "QVTransitionImproved.h"

namespace {
constexpr double kRiseTime = 500, kRiseHeight = 20, kLastScale = 1.2;
}

QVAnimatedLabel::QVAnimatedLabel(const Params& params) {
  x = params.x;
  y = params.y;
  if (params.shadowStyle) {
    const auto& [shadowX, shadowY] = params.shadowOffset;
    text->insert(QVStyle->newText(*params.shadowStyle, {.label = params.label, .x = shadowX, .y = shadowY}));
  }
  text->insert(QVStyle->newText(params.defaultStyle, {.label = params.label}));
}

void QVAnimatedLabel::play(Callback<> onComplete) {
  callback = std::move(onComplete);
  if (!rise || rise->hasEnded()) {
    text->y = 0;
    text->xScale = text->yScale = text->alpha = 1;
  }
  rise = QVTransitionImproved->to(*text, {.y = text->y - kRiseHeight,
                                          .xScale = kLastScale,
                                          .yScale = kLastScale,
                                          .alpha = 0,
                                          .time = kRiseTime,
                                          .transition = Easing::kInQuad,
                                          .onComplete = [this] { onCompleteAnimation(); }});
  startTransition(rise);
}

void QVAnimatedLabel::stop() {
  const Ref<Counted> alive(this);
  cancelAllTransitions();
  onCompleteAnimation();
}

void QVAnimatedLabel::onCompleteAnimation() { std::exchange(callback, {})(); }
