/*
 * Writes the events of weapons and modules as letters into one string, so that tests can compare
 * what was sent and in which order. TriggerLogSystem adds a letter in each handler; FireInputTest
 * registers it in a battle world with the player's vehicle and reads the log frame by frame. The
 * log is static and outlives a test, so the fixture clears it first.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"
#include "support/battle_world.h"

namespace game {

/// Keeps a letter for each event that weapons and modules receive.
struct TriggerLogSystem : EntityLookup {
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  struct VehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct ModuleNode : Node {
    Has<ActivationDelay> Settings;
  };
  // A new handler needs its own line here, or its letter never reaches the log.
  TriggerLogSystem() {
    On<&TriggerLogSystem::Fire>();
    On<&TriggerLogSystem::Follow>();
    On<&TriggerLogSystem::Push>();
    On<&TriggerLogSystem::Sustain>();
    On<&TriggerLogSystem::Activate>();
    On<&TriggerLogSystem::Act>();
    On<&TriggerLogSystem::ActLater>();
  }
  void Fire(FireEvent&, WeaponNode&) { Log += 'F'; }
  void Follow(FireFollowEvent&, WeaponNode&) { Log += 'f'; }
  void Push(ShotStrengthEvent&, WeaponNode&) { Log += 'p'; }
  void Sustain(FireSustainEvent&, WeaponNode&) { Log += 's'; }
  void Activate(ActivationSignal&, ModuleNode&) { Log += 'A'; }
  void Act(ActionPairSignal&, VehicleNode&, ModuleNode&) { Log += 'P'; }
  void ActLater(DelayedActionSignal&, VehicleNode&, ModuleNode&) { Log += 'D'; }
  static inline std::string Log;
  // Empties the log as it returns it, so no letter is read twice.
  static std::string Take() { return std::exchange(Log, {}); }
};

/// The player's vehicle, with a log of the events that its weapon and its modules receive.
class FireInputTest : public testing::Test {
 protected:
  FireInputTest() {
    TriggerLogSystem::Log.clear();
    world.LevelGround();
    own = world.Add({.IsOwn = true});
    world.Frame();
  }
  void AddPause() {
    own.Weapon->AddComponentOf<ShotCooldownSettings>([](auto& pause) { pause.Seconds = 0.5f; });
  }
  ShotCooldown& Cooldown() { return own.Weapon->GetComponentOf<ShotCooldown>(); }
  template <class T>
  void AddValue(float value) {
    own.Weapon->AddComponentOf<T>([=](T& component) { component.Value = value; });
  }
  std::string LogOfFrame() {
    // Drops what was logged before, such as events that a test sent by hand, so the result covers
    // just this frame.
    TriggerLogSystem::Take();
    world.Frame();
    return TriggerLogSystem::Take();
  }

  // Must stay above the vehicle: members are built in this order and destroyed in reverse, so the
  // world outlives it.
  test::BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<TriggerLogSystem>(); }};
  test::BattleVehicle own;
};

}  // namespace game
