#pragma once

#include "framework/component.h"

namespace game {

/// Four prepared objects below an entity's model. Whoever shows them needs not hide them: a hit does.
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
