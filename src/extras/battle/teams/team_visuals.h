#pragma once

#include "framework/component.h"

namespace game {

/// On the hull's prefab: objects in the colour of the vehicle's side. Index 0 is for side 1, index 1 for all other
/// sides.
class TeamVisualPrefabs : public Behaviour, public IComponent {
 public:
  std::array<Ref<GameObject>, 2> Main, Child;
  FIELDS(Behaviour, Main, Child)
};
/// On the hull's prefab: like TeamVisualPrefabs, but without a child object.
class TeamVisualPrefab : public Behaviour, public IComponent {
 public:
  std::array<Ref<GameObject>, 2> Main;
  FIELDS(Behaviour, Main)
};

struct TeamVisuals : PlainComponent {
  Ref<GameObject> Main, Child;
  FIELDS(PlainComponent, Main, Child)
};
struct TeamVisual : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

}  // namespace game
