#pragma once

#include "framework/component.h"

namespace game {

/// On the turret's prefab: the muzzles, which fire in turn. Each muzzle is a direct child of its barrel.
class MuzzlePoints : public Behaviour, public IComponent {
 public:
  int CurrentIndex = 0;
  std::vector<Ref<Transform>> Points;
  std::vector<Ref<Transform>> SeenPoints;  // muzzles of the visible turret, which lags behind; can be empty
  FIELDS(Behaviour, CurrentIndex, Points, SeenPoints)

  const Ref<Transform>& Current() const { return At(Points, CurrentIndex); }
  const Ref<Transform>& CurrentSeen() const {  // for visible effects
    return SeenPoints.empty() ? Current() : At(SeenPoints, CurrentIndex);
  }
};

}  // namespace game
