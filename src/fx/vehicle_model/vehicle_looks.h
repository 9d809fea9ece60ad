#pragma once

#include "platform/core/color.h"
#include "platform/core/game_object.h"
#include "platform/graphics/mesh.h"

namespace game {

/// What a vehicle's prefabs are seen by, with their paint, effects, sounds and animations.
struct VehicleLooks {
  static void AddHull(platform::GameObject& look, const platform::Ref<platform::Mesh>& shape);
  static void AddTurret(platform::GameObject& view, const platform::Ref<platform::Mesh>& shape);
  // To the models that come with the entities of vehicle and weapon.
  static void AddCamouflage(platform::GameObject& paint);  // patches in its colour
  static void AddAppearEffect(platform::GameObject& model);
  static void AddFrost(platform::GameObject& model);        // the look that the server can give the whole vehicle
  static void AddTurretPaint(platform::GameObject& model);  // that of the hull
  static void AddShotAnimation(platform::GameObject& turret);
  static void CycleColours(platform::GameObject& paint);    // it changes its colour slowly, for ever
  static void AddColourChange(platform::GameObject& hull);  // of its paint, and of a light at the stern
  static void AddAerial(platform::GameObject& hull);        // with a pennant in good graphics
  static void AddVanishing(platform::GameObject& hull);     // how it looks while it fades
  static void AddSweep(platform::GameObject& hull);         // how it looks while a light runs over it
  static void AddBreechSound(platform::GameObject& turret, const platform::Ref<platform::Transform>& place);
};

}  // namespace game
