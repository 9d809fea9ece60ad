#pragma once

#include "framework/framework.h"

namespace platform {
class Mesh;
}

namespace game {

struct HullKind;

/// Adds the looks of a destroyed vehicle, except the explosion.
struct WreckLooks {
  static void AddToHull(GameObject& hull, const HullKind& kind, const Ref<platform::Mesh>& shape);
};

}  // namespace game
