#include "QVContentLoading.h"

#include "QVLoadingScreen.h"
#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "QVTouchLocker.h"

namespace {

constexpr double kTouchMargin = 8;
constexpr double kBelowCentre = 100;

constexpr char kSheet[] = "qvenginelibrary/QVAssets/QVContentLoading/QVContentLoading-sheet.png";
const FrameSequence kLoop = {
    .name = "loop", .frames = {"loading1", "loading2", "loading3", "loading4", "loading4"}, .time = 700};

/// Plays as long as it lives.
struct LoadingSprite final : LivingGroup {
  const Ref<Sprite> sprite = insert(QVStyle->newSprite({.imageSheet = kSheet, .sequences = {kLoop}}));
  void onStart() override { sprite->play(); }
};

}  // namespace

QVContentLoading::QVContentLoading(QVContentStack& host, const Params& params) : Content(host), params(params) {
  alpha = 1;
  isVisible = true;
  lockGlobalTouch(*this, kTouchMargin);
  if (const Ref<Image> image = launchImage(true)) insert(image);
  const auto indicator =
      insert(params.loadingBuilder ? params.loadingBuilder() : Ref<DisplayObject>(make<LoadingSprite>()));
  indicator->x = params.loadingX.value_or(centerX);
  indicator->y = params.loadingY.value_or(centerY + kBelowCentre);
}

void QVContentLoading::onStart() {
  startTimer("loading", params.loadingTime, [this] { finish(params.callback); });
}
