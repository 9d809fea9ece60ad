#pragma once

#include "framework/component.h"

namespace game {

/// What a vehicle wears in the colour of its side: that of side 1, and that of all others.
struct TeamVisualPrefabs : PlainComponent {
  std::array<Ref<GameObject>, 2> Main, Child;
};
/// The same in one piece.
struct TeamVisualPrefab : PlainComponent {
  std::array<Ref<GameObject>, 2> Main;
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
