#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"
#include "platform/physics/collider.h"

namespace game {

struct RendererSwitch {
  static void Hide(const Ref<Renderer>& renderer) { renderer->Enabled = false; }
};

struct ColliderRefresh {
  /// Enables a disabled collider for a moment, so that the physics updates its cached data about the collider.
  static void Toggle(const Ref<Collider>& collider) {
    if (collider->Enabled) return;
    collider->Enabled = true;
    collider->Enabled = false;
  }
};

}  // namespace game
