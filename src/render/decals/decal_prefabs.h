#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Adds decals to weapons and scenery. For the build functions of prefabs and scenes.
struct DecalPrefabs {
  enum SurfaceKind : int { Earth, Stone };
  static const std::string SceneryShader;  // shader of the materials that AddBoxLook creates

  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
  static Ref<MeshRenderer> AddBoxLook(GameObject& object, const Vector3& size, SurfaceKind kind);
  /// Turns the object into a visible box that stops shots and shows their decals.
  static void AddSceneryBox(GameObject& object, const Vector3& size, SurfaceKind kind);
  static Ref<GameObject> ImpactMark();
};

}  // namespace game
