#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"

namespace game {

/// How one kind of decal looks; on the prefabs that leave it.
class DecalSettings : public Behaviour {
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
};

/// With a value for the effects that spray.
class ExtendedDecalSettings : public DecalSettings {
 public:
  float ExtraValue = 5;
  FIELDS(DecalSettings, ExtraValue)
};

}  // namespace game
