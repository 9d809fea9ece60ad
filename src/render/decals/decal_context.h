#pragma once

#include "framework/component.h"

namespace game {

class DecalSettings;

/// On whatever has decals of its own.
struct DecalContext : PlainComponent {
  bool Enabled = false;
  /// Throws a decal from there in this direction; nothing without a surface.
  std::function<void(const DecalSettings& settings, const Vector3& origin, const Vector3& direction)> Spawn;
};

}  // namespace game
