#include "BoostSlot.h"

#include "QVStyle.h"
#include "Sheets.h"

Ref<Group> newBoostSlot(const BoostPlace& boost) {
  auto slot = make<Group>();
  slot->x = boost.x;
  slot->y = kBoostsY;
  for (const char* picture : {"back_boost", boost.picture}) {
    slot->insert(QVStyle->newImage({.name = picture, .imageSheet = kPopupSheet}));
  }
  return slot;
}
