#pragma once

#include <gtest/gtest.h>

#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_test.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/entity.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"

namespace game {

/// The player's weapon, the display, and helpers that read the weapon's gauge.
class AmmunitionGauges : public HudTest {
 protected:
  void Enter() {
    vehicle = &OwnVehicle();
    vehicle->RemoveComponentOf<PartsShownMarker>();
    weapon.JoinGroup<VehicleGroupComponent>(*vehicle);
    vehicle->AddComponentOf<PartsShownMarker>();
    vehicle->AddComponentOf<ControlEnabledComponent>();
  }
  void ExchangeMap() {
    World().DeleteEntity(*Map);
    Frame();
    EnterMap();
    Frame();
  }
  float Shown() { return Widget<BattleHudPanel>().SegmentValue(); }
  /// Returns the animations of the gauge since the last call: "+" is ready, "-" is not ready.
  std::string States() {
    std::string states;
    const auto& writes = Widget<BattleHudPanel>().SegmentGauge->GetComponent<Animator>()->Writes();
    for (; seen < writes.size(); ++seen) {
      if (writes[seen].Name == HudGauge::ReadyFlag) states += writes[seen].Value != 0 ? '+' : '-';
    }
    return states;
  }

  std::size_t seen = 0;
  IEntity& weapon = Entity<ShotCooldown>();
  IEntity* vehicle = nullptr;
};

}  // namespace game
