#pragma once

#include "framework/component.h"

namespace game {

/// On the turret's prefab: the mouths of the barrels, which fire in turn. Each is a direct child of the barrel.
class MuzzlePoints : public Behaviour, public IComponent {
 public:
  int CurrentIndex = 0;
  std::vector<Ref<Transform>> Points;
  std::vector<Ref<Transform>> SeenPoints;  // the same on the barrel that is seen, which lags behind; may be none
  FIELDS(Behaviour, CurrentIndex, Points, SeenPoints)

  const Ref<Transform>& Current() const { return At(Points, CurrentIndex); }
  const Ref<Transform>& CurrentSeen() const {  // for all that is only to be looked at
    return SeenPoints.empty() ? Current() : At(SeenPoints, CurrentIndex);
  }
};

}  // namespace game
