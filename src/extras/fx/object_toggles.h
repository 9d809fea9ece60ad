#pragma once

#include "framework/framework.h"

namespace game {

// Switch objects on and off when something else says so.

/// Lets an animation switch an object off.
class ObjectDeactivator : public Behaviour {
 public:
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)

  void Deactivate() { Object->SetActive(false); }
};

/// Two objects of which one shows.
struct ObjectPairToggle {
  Ref<Component> First;
  Ref<GameObject> Second;
  RECORD(First, Second)

  void ShowFirst() const { Show(true); }
  void ShowSecond() const { Show(false); }

 private:
  void Show(bool first) const;
};

}  // namespace game
