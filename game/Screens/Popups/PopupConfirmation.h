#pragma once

#include "Popup.h"

struct PopupConfirmationParams {
  Callback<> onConfirm{};
};

/// Asks whether to leave a level that has cost a life.
class PopupConfirmation : public Popup {
 public:
  using Params = PopupConfirmationParams;
  PopupConfirmation(ContentStack& host, Params params);
};
