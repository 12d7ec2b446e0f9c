#pragma once

#include "Popup.h"

struct PopupGateParams {
  int gatePrice = 0;        ///< in coins
  Callback<> unlockGate{};  ///< shows it on the map; perhaps when the popup has gone
};

/// Opens the gate before the last level that was reached, for coins or for a share.
class PopupGate : public Popup {
 public:
  using Params = PopupGateParams;
  PopupGate(ContentStack& host, Params params);

 private:
  void insertShareRow();
  void insertCoinsRow();
  void buy();
  void share();

  const Params gate;
  const int level;                   ///< behind it
  bool facebookShareLocked = false;  ///< one is under way
};
