/*
 * Gathers the layers of four vehicle parts and the state of the main collider into one comparable
 * value, so that a test can check them together. The stream operator prints both sides when such a
 * comparison fails.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_colliders.h"
#include "support/battle_world.h"

namespace game {

/// The layers of a vehicle's parts.
struct PartLayers {
  int Main, Named, Ground, Zone;
  bool IsMainEnabled;
  bool operator==(const PartLayers&) const = default;
};
// Takes the first named part and the first group part, so neither list may be empty.
inline PartLayers LayersOf(const test::BattleVehicle& vehicle) {
  auto& colliders = vehicle.Vehicle->GetComponentOf<BodyCollidersComponent>();
  return {colliders.MainPartCollider->GetGameObject()->Layer, colliders.NamedPartObjects[0]->Layer,
          colliders.GroupParts[0]->GetGameObject()->Layer, colliders.SecondPartCollider->GetGameObject()->Layer,
          colliders.MainPartCollider->Enabled};
}
inline std::ostream& operator<<(std::ostream& out, const PartLayers& l) {
  return out << l.Main << ' ' << l.Named << ' ' << l.Ground << ' ' << l.Zone << ' ' << l.IsMainEnabled;
}

}  // namespace game
