#pragma once

#include "framework/component.h"

namespace game {

/// Four prepared objects below an entity's model. Other code can show them. Shortly after a hit, they are hidden again.
class EffectObjectSetSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second, Third, Fourth;  // prefabs
  FIELDS(Behaviour, First, Second, Third, Fourth)
};
struct EffectObjectSet : PlainComponent {
  Ref<GameObject> First, Second, Third, Fourth;
  FIELDS(PlainComponent, First, Second, Third, Fourth)
};

}  // namespace game
