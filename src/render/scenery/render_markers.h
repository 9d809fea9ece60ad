#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// On objects of a map or model that settings of the graphics act on.
struct RenderMarker : Behaviour {
  Ref<Behaviour> Target;
  FIELDS(Behaviour, Target)
};
/// On the root above them.
struct RenderMarkerSettings : Behaviour {
  int Value = 0;
  FIELDS(Behaviour, Value)
};

/// Acts on the marked objects at and below a root.
struct RenderMarkerUtil {
  static constexpr int MarkedQueue = 2451;  // right after what has holes

  static void DisableMarked(const Ref<Component>& root);
  static void SetMarkedRenderQueue(const Ref<Component>& root);  // those without a look are passed over
  static void SetMarkerValue(const Ref<Component>& root, int value);
};

}  // namespace game
