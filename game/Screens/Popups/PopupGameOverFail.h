#pragma once

#include "PopupGameOver.h"

/// Closes a play that was lost: it shows the life that is gone, and offers another try or the map.
class PopupGameOverFail : public PopupGameOver {
 public:
  PopupGameOverFail(ContentStack& host, const Params& params);

 protected:
  void onStart() override;
  void onShown() override;
  void onStop() override;

 private:
  void insertLostLife();
  void retry();
  void openMap();

  Ref<Image> lifeLostMinusMark;
};
