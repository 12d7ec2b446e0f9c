#pragma once

#include "LivingGroup.h"
#include "QVStyle.h"

/// How long it takes until the next life comes back by itself.
class NextLife : public LivingGroup {
 public:
  NextLife();

 protected:
  void onStart() override;

 private:
  void timeToUpdateCallback();

  const Ref<TextObject> heartsNextText;
};
