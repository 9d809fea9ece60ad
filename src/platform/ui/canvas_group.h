#pragma once

#include "platform/core/behaviour.h"

namespace platform {

/// Controls the transparency and the input of everything below its object.
class CanvasGroup : public EngineBehaviour {
 public:
  float Alpha = 1;  // not limited to 0..1
  bool Interactable = true;
  bool BlocksRaycasts = true;  // false: the objects ignore the pointer
  bool IgnoreParentGroups = false;
  FIELDS(EngineBehaviour, Alpha, Interactable, BlocksRaycasts, IgnoreParentGroups)

  /// Combine the groups on an object and above it, up to the first group that ignores its parents.
  static bool IsInteractable(const GameObject& object);
  static bool LetsPointerHit(const GameObject& object);

 protected:
  bool IsSingle() const override { return true; }
};

}  // namespace platform
