#pragma once

#include "framework/framework.h"

namespace platform {
class Mesh;
}

namespace game {

struct HullKind;

/// What is seen of a vehicle that is destroyed, beside its explosion.
struct WreckLooks {
  static void AddToHull(GameObject& hull, const HullKind& kind, const Ref<platform::Mesh>& shape);
};

}  // namespace game
