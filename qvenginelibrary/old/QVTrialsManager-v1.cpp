#include "QVTrialsManager-v1.h"

#include <algorithm>

void TrialsManagerV1::init(const Params& params) {
  trials = make<QVTrialsManager>({.key = "kTrialsManagerKey",
                                  .trialsCredit = params.trialsCredit,
                                  .trialsForUpdate = params.trialsForUpdate,
                                  .maxTrials = params.maxTrials,
                                  .updateTime = params.updateTime});
  trials->init();
}

QVTrialsManager& TrialsManagerV1::counter() const {
  ::check(trials != nullptr, "ERROR : QVTrialsManager-v1 : init must come first");
  return *trials;
}

void TrialsManagerV1::check() {
  if (const std::int64_t periods = counter().takePeriods()) update(periods);
}

void TrialsManagerV1::update(std::int64_t multipleUpdates) {
  if (isMaxed()) return;
  counter().addCurrentTrials(std::min(missing(), counter().getTrialsForUpdate() * multipleUpdates));
}

double TrialsManagerV1::timeToFullTrials() const {
  return static_cast<double>(std::max<std::int64_t>(0, missing())) * counter().getUpdateTime();
}
