#pragma once

#include "framework/component.h"

namespace game {

/// On the hull's prefab: what it wears in the colour of its side, that of side 1 and that of all others.
class TeamVisualPrefabs : public Behaviour, public IComponent {
 public:
  std::array<Ref<GameObject>, 2> Main, Child;
  FIELDS(Behaviour, Main, Child)
};
/// The same in one piece.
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
