#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "render/decals/decal_request.h"

namespace game {

/// The look of one kind of decals. On the prefab of the weapon or mark that leaves them.
class DecalSettings : public Behaviour, public IComponent {
 public:
  Ref<platform::Material> Material;
  Color Tint{0.5f, 0.5f, 0.5f, 0.5f};
  bool RegisterRenderer = false;  // for marks on walls: adds the decal to the renderers of its owner
  float Lifetime = 20;            // seconds
  float BaseSize = 1;             // half the width, in metres
  float SizeVariation = 0.1f;     // increases the size by up to this share
  bool RandomUp = true;           // rotates the decal by a random angle
  int AtlasColumns = 1, AtlasRows = 1;
  float MaxDistance = 100;
  std::array<int, 5> SurfaceTiles{};  // first tile in the atlas for each kind of surface
  FIELDS(Behaviour, Material, Tint, RegisterRenderer, Lifetime, BaseSize, SizeVariation, RandomUp, AtlasColumns,
         AtlasRows, MaxDistance, SurfaceTiles)

  float RandomSize() const { return BaseSize + Random::Range(0.0f, BaseSize * SizeVariation); }
  Vector3 RandomJitter() const { return RandomUp ? Random::InsideUnitSphere() : Vector3::Up; }

  /// Returns the request for a decal along a ray. Without `up`, the settings decide its rotation.
  DecalRequest RequestFor(const Vector3& origin, const Vector3& direction, std::optional<Vector3> up = {}) const {
    return {.Position = origin,
            .Direction = direction.Normalized(),
            .Size = RandomSize(),
            .Up = up ? *up : RandomJitter(),
            .MaxDistance = MaxDistance,
            .AtlasColumns = AtlasColumns,
            .AtlasRows = AtlasRows,
            .SurfaceTiles = SurfaceTiles};
  }
};

/// On weapons that fire pellets.
class ExtendedDecalSettings : public DecalSettings {
 public:
  float ExtraValue = 5;  // metres around the middle of the shot; only pellets in this area leave decals
  FIELDS(DecalSettings, ExtraValue)
};

}  // namespace game
