#pragma once

#include <functional>
#include <optional>

#include "Content.h"

struct QVContentLoadingParams {
  double loadingTime = 5000;                             ///< milliseconds
  std::optional<double> loadingX{}, loadingY{};          ///< absent is below the middle of the screen
  std::function<Ref<DisplayObject>()> loadingBuilder{};  ///< makes what moves meanwhile; absent is the usual animation
  Callback<> callback{};                                 ///< when it has gone by itself
};

/// Bridges the time until something has loaded: the picture that the system shows at the start, and an animation.
class QVContentLoading : public Content {
 public:
  using Params = QVContentLoadingParams;
  QVContentLoading(QVContentStack& host, const Params& params);

 private:
  void appear() override {}
  void onStart() override;
  void disappear(Callback<> onGone) override { onGone(); }

  const Params params;
};
