#pragma once

#include "Group.h"
#include "QVGameObject.h"

/// What stands on a screen and lives there: a counter, a popup, the board. What is inserted into it, and has a life
/// too, starts, pauses and stops with it. Taken off the display for good it stops, whoever still holds it.
///
///     class MovesCounter : public LivingGroup {
///      public:
///       MovesCounter() : label(insert(QVStyle->newUpdatableText("hudMoves"))) {}
///
///      protected:
///       void onStart() override { listen(kMovesChangedNotification, &MovesCounter::show); }
///
///      private:
///       void show(const MovesChange& change) { label->setValue(change.moves); }
///       const Ref<UpdatableText> label;
///     };
///
/// A plain `Group` passes no life on to what is in it.
class LivingGroup : public Group, public GameObject {
 public:
  explicit LivingGroup(GameObjectNotifications signals = {}) : GameObject(std::move(signals)) {}

  /// Puts the child on top, or at a position from 1 (the bottom), and gives it back.
  template <class T>
  Ref<T> insert(Ref<T> child) {
    Group::insert(child);
    shareLife(*child);
    return child;
  }
  template <class T>
  Ref<T> insert(std::size_t position, Ref<T> child) {
    Group::insert(position, child);
    shareLife(*child);
    return child;
  }
  /// On top, with a life of its own: neither started nor paused with the rest.
  template <class T>
  Ref<T> insertApart(Ref<T> child) {
    return Group::insert(child);
  }

 protected:
  void onDestroy() final {
    gameObject_stop();
    if (gameObject_parent()) gameObject_removeSelf();
  }

 private:
  void shareLife(DisplayObject& child) {
    if (auto* living = dynamic_cast<GameObject*>(&child)) gameObject_insert(*living);
  }
};
