#pragma once

#include "platform/core/color.h"
#include "platform/core/game_object.h"
#include "platform/graphics/mesh.h"

namespace game {

/// Adds the visible parts of vehicles to their prefabs, with paint, effects, sounds and animations.
struct VehicleLooks {
  static void AddHull(platform::GameObject& look, const platform::Ref<platform::Mesh>& shape);
  static void AddTurret(platform::GameObject& view, const platform::Ref<platform::Mesh>& shape);
  // The functions below change models that have an entity: the hull of a vehicle, or the turret of a weapon.
  static void AddCamouflage(platform::GameObject& paint);  // patches in the colour of the paint
  static void AddAppearEffect(platform::GameObject& model);
  // Adds an effect that the server can switch on for the whole vehicle.
  static void AddFrost(platform::GameObject& model);
  static void AddTurretPaint(platform::GameObject& model);  // the turret uses the paint of the hull
  static void AddShotAnimation(platform::GameObject& turret);
  static void CycleColours(platform::GameObject& paint);  // changes the paint's colour slowly and continuously
  // Changes the colour of the paint and of a light at the stern.
  static void AddColourChange(platform::GameObject& hull);
  static void AddAerial(platform::GameObject& hull);     // has a pennant at good quality
  static platform::Ref<platform::GameObject> Star();     // on a pole at the stern, for the leader of a battle
  static void AddVanishing(platform::GameObject& hull);  // the look of a vehicle that fades out
  static void AddSweep(platform::GameObject& hull);      // a light that moves over the vehicle
  static void AddBreechSound(platform::GameObject& turret, const platform::Ref<platform::Transform>& place);
};

}  // namespace game
