#pragma once

#include "framework/framework.h"

namespace game {

// Components that activate and deactivate objects for animations and events.

/// Lets an animation deactivate an object.
class ObjectDeactivator : public Behaviour {
 public:
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)

  void Deactivate() { Object->SetActive(false); }
};

/// Two objects, of which only one is visible.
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
