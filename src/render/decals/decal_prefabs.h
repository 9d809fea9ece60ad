#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Who leaves decals, and what takes them. For the build functions of prefabs and scenes.
struct DecalPrefabs {
  enum SurfaceKind : int { Earth, Stone };
  static const std::string SceneryShader;  // of what AddBoxLook makes

  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
  static Ref<MeshRenderer> AddBoxLook(GameObject& object, const Vector3& size, SurfaceKind kind);
  /// Makes the object a box of scenery that is seen, stops shots and takes their decals.
  static void AddSceneryBox(GameObject& object, const Vector3& size, SurfaceKind kind);
  static Ref<GameObject> ImpactMark();
};

}  // namespace game
