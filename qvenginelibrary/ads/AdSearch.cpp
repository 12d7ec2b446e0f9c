#include "AdSearch.h"

bool AdSearch::askNext() {
  if (numAsked == params.networks.size()) return false;
  const auto attempt = make<Attempt>();
  attempt->network = params.networks[numAsked++];
  const Ref<AdSearch> self(this);
  attempt->nextTimer = delayedCall(params.timeToTryNext, [self, attempt] { attempt->hasLedOn = self->askNext(); });
  attempt->limitTimer = delayedCall(params.prepareTimeLimit, [self, attempt] { self->take(attempt, nullptr); });
  delayedCall(0, [self, attempt] { self->ask(attempt); });
  return true;
}

/// Networks keep the answer for long; it must not keep the search.
void AdSearch::ask(const Ref<Attempt>& attempt) {
  params.prepare(*attempt->network, [search = Weak<AdSearch>(this), asked = Weak<Attempt>(attempt)](const auto& ad) {
    const Ref<AdSearch> self = search.lock();
    if (const Ref<Attempt> open = asked.lock(); self && open) self->take(open, ad);
  });
}

void AdSearch::take(const Ref<Attempt>& attempt, const Ref<PreparedAd>& ad) {
  const bool isForOther = ad && !params.screen.empty() && !ad->screen.empty() && ad->screen != params.screen;
  if (attempt->isAnswered || isForOther) return;
  attempt->isAnswered = true;
  for (const auto& timer : {attempt->nextTimer, attempt->limitTimer}) {
    if (timer) timer->cancel();
  }
  if (ad) {
    ad->network = attempt->network;
    tell(ad);
  } else if (!attempt->hasLedOn && !askNext()) {
    tell(nullptr);
  }
}
