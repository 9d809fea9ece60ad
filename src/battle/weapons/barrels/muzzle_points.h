#pragma once

#include "framework/component.h"

namespace game {

/// On the turret's prefab: the mouths of the barrels, which fire in turn. Each is a direct child of the barrel.
class MuzzlePoints : public Behaviour, public IComponent {
 public:
  int CurrentIndex = 0;
  std::vector<Ref<Transform>> Points;
  FIELDS(Behaviour, CurrentIndex, Points)

  const Ref<Transform>& Current() const { return At(Points, CurrentIndex); }
};

}  // namespace game
