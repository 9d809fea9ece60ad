/*
 * Applies the presets in list order to the animator on the same object, so a later preset can
 * override an earlier one.
 */
#include "extras/ui/animation/animator_preset.h"

#include "platform/animation/animator.h"

namespace game {

void AnimatorPresetApplier::ApplyAll() {
  auto animator = GetComponent<Animator>();
  for (auto& preset : Presets) preset->Apply(animator);
}

}  // namespace game
