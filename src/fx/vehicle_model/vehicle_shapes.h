#pragma once

#include "platform/graphics/mesh.h"

namespace game {

/// What vehicles look like, in metres. What they bump into and are hit at has shapes of its own.
struct VehicleShapes {
  static Ref<Mesh> Hull();    // stands on y = 0; its parts: painted, tracks, in the colour of its side
  static Ref<Mesh> Turret();  // stands on its mount; its parts: painted, in the colour of its side
};

}  // namespace game
