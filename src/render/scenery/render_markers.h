#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// On objects of a map or model that graphics settings can change.
struct RenderMarker : Behaviour {
  Ref<Behaviour> Target;
  FIELDS(Behaviour, Target)
};
/// On the root of the marked objects.
struct RenderMarkerSettings : Behaviour {
  int Value = 0;
  FIELDS(Behaviour, Value)
};

/// Changes the marked objects on a root and below it.
struct RenderMarkerUtil {
  static constexpr int MarkedQueue = 2451;  // drawn directly after materials with transparent holes

  static void DisableMarked(const Ref<Component>& root);
  static void SetMarkedRenderQueue(const Ref<Component>& root);  // skips objects without a renderer
  static void SetMarkerValue(const Ref<Component>& root, int value);
};

}  // namespace game
