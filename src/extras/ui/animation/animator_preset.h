#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}

namespace game {

/// Parameters that are set on an animator when it is shown.
struct AnimatorPreset : Described {
  virtual void Apply(const Ref<Animator>& animator) = 0;
};
class AnimatorPresetApplier : public Behaviour {
 public:
  std::vector<std::shared_ptr<AnimatorPreset>> Presets;
  FIELDS(Behaviour, Presets)
  void ApplyAll();
  void OnEnable() override { ApplyAll(); }
};

}  // namespace game
