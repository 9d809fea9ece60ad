#pragma once

#include "framework/framework.h"

namespace game {

/// Asks the player to confirm another resolution.
class ResolutionConfirm : public Behaviour {
 public:
  FIELDS(Behaviour)
  static Ref<ResolutionConfirm> Instance() { return FindObjectOfType<ResolutionConfirm>(true); }
  virtual void Apply() { GetGameObject()->SetActive(false); }
};

}  // namespace game
