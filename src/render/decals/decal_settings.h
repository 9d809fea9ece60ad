#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "render/decals/decal_request.h"

namespace game {

/// How one kind of decal looks; on the prefabs that leave it.
class DecalSettings : public Behaviour, public IComponent {
 public:
  Ref<platform::Material> Material;
  Color Tint{0.5f, 0.5f, 0.5f, 0.5f};
  bool RegisterRenderer = false;  // impact marks: among those of their owner
  float Lifetime = 20;            // seconds
  float BaseSize = 1;             // half the width, in metres
  float SizeVariation = 0.1f;     // grows by up to this share
  bool RandomUp = true;           // turned by any angle
  int AtlasColumns = 1, AtlasRows = 1;
  float MaxDistance = 100;
  std::array<int, 5> SurfaceTiles{};  // of the atlas, by the kind of the surface
  FIELDS(Behaviour, Material, Tint, RegisterRenderer, Lifetime, BaseSize, SizeVariation, RandomUp, AtlasColumns,
         AtlasRows, MaxDistance, SurfaceTiles)

  float RandomSize() const { return BaseSize + Random::Range(0.0f, BaseSize * SizeVariation); }
  Vector3 RandomJitter() const { return RandomUp ? Random::InsideUnitSphere() : Vector3::Up; }

  /// A decal of this kind along a ray. Without `up` it is turned as this kind wants.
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

/// On weapons that spray pellets.
class ExtendedDecalSettings : public DecalSettings {
 public:
  float ExtraValue = 5;  // metres around the middle of the shot within which pellets leave decals
  FIELDS(DecalSettings, ExtraValue)
};

}  // namespace game
