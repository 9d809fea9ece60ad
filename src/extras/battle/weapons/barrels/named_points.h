#pragma once

#include "framework/component.h"

namespace game {

/// On a model: its muzzles are the object itself and its direct children, if they are named `PointName`.
class NamedPointRoot : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view PointName = "Muzzle";
};

/// The muzzles that were found, and the index of the current one.
struct NamedPoints : PlainComponent {
  int Index = 0;
  std::vector<Ref<Transform>> Points;
  FIELDS(PlainComponent, Index, Points)
};

}  // namespace game
