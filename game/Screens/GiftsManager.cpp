#include "GiftsManager.h"

#include "Constants.h"
#include "QVCredits.h"

namespace {

constexpr double kTick = 300;
constexpr bool kIsCancelledWithAll = false;  // lives come back as long as the program runs

}  // namespace

LivesManager::LivesManager()
    : trials(make<QVTrialsManager>(QVTrialsManager::Params{
          .trialsCredit = kCreditGifts, .maxTrials = kMaxGifts, .updateTime = kReplenishGiftTime})),
      ticking(delayedCall(
          kTick, [this] { tick(); }, 0, kIsCancelledWithAll)) {
  trials->init();
}
LivesManager::~LivesManager() { ticking->cancel(); }

void LivesManager::tick() {
  trials->check();
  QVNotification->notify(kTimeToUpdateGiftNotification, timeToUpdate());
  QVNotification->notify(kNumberOfGiftsNotification, numberOfGifts());
}

int LivesManager::numberOfGifts() const { return static_cast<int>(QVCredits->getCredits(kCreditGifts)); }

bool LivesManager::consumeAGift() {
  if (numberOfGifts() <= 0) return false;
  QVCredits->removeCredits(kCreditGifts);
  QVNotification->notify(kNumberOfGiftsNotification, numberOfGifts());
  return true;
}

void LivesManager::addAGift() {
  QVCredits->addCredits(kCreditGifts);
  QVNotification->notify(kNumberOfGiftsNotification, numberOfGifts());
}
