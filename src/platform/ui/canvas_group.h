#pragma once

#include "platform/core/behaviour.h"

namespace platform {

/// Fades and locks everything below its object.
class CanvasGroup : public EngineBehaviour {
 public:
  float Alpha = 1;  // not clamped
  bool Interactable = true;
  bool BlocksRaycasts = true;  // off: the pointer passes through
  bool IgnoreParentGroups = false;
  FIELDS(EngineBehaviour, Alpha, Interactable, BlocksRaycasts, IgnoreParentGroups)

  /// What the groups at and above an object say together, up to the first one that ignores its parents.
  static bool IsInteractable(const GameObject& object);
  static bool LetsPointerHit(const GameObject& object);

 protected:
  bool IsSingle() const override { return true; }
};

}  // namespace platform
