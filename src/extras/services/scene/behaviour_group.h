#pragma once

#include "framework/framework.h"

namespace game {

/// Enables and disables several behaviours together.
class BehaviourGroup : public Behaviour {
 public:
  std::vector<Ref<Behaviour>> Members;
  FIELDS(Behaviour, Members)

  void SetEnabled(bool value) {
    for (const Ref<Behaviour>& member : Members) member->SetEnabled(value);
    Behaviour::SetEnabled(value);
  }
};

}  // namespace game
