#pragma once

#include "Popup.h"

/// Stands where a popup could not be found. Touches go through it.
class DefaultContent : public Popup {
 public:
  struct Params {};
  explicit DefaultContent(ContentStack& host, Params = {});
};
