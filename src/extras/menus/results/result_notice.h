#pragma once

#include "framework/component.h"

namespace game {

/// Shows `First` while the user has a result, and also `Second` if the battle earned nothing.
class ResultNotice : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)
};

}  // namespace game
