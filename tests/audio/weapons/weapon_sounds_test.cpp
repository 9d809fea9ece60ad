/*
 * Checks the sounds that weapons and modules make: loops that last as long as a state, pairs of
 * loops of which one plays at a time, and single sounds that run to their end. The tests attach
 * sound prefabs to an entity as components, then change its states, send it events or delete it.
 * Some loops get 0.6 s to fall silent after their state ends, while the idle and firing loops must
 * swap at once.
 */
#include "audio/weapons/weapon_sounds.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "audio/sound_slots.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/sight.h"
#include "model/groups.h"
#include "model/vehicle/slot_use.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

TEST(WeaponSounds, LoopStartsAfterTheSpinUpSound) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  auto object = GameObject::Create("Slots");
  auto start = object->AddComponent<SpinUpSlot>();
  auto loop = object->AddComponent<SpinLoopSlot>();
  start->Prefab = SoundPrefab<SoundPlayer>({"SpinUp", 3});
  loop->Prefab = SoundPrefab<SoundPlayer>({"SpinLoop", 2, {}, true});
  tank.Weapon->AddComponent(start);
  tank.Weapon->AddComponent(loop);
  TriggerState::EnterFiring(*tank.Weapon);
  // The loop is scheduled ahead on the audio clock for the end of the 3 s spin-up clip, so the
  // latest recorded call must lie 3 s in the future.
  EXPECT_NEAR(SoundCalls().back().DspTime - AudioSettings::DspTime(), 3, 0.001);
  battle.Run(1);
  // Comes 1 s in, before the loop has begun. Both the sound that plays and the one that still
  // waits for its start have to be stopped.
  TriggerState::EnterIdle(*tank.Weapon);
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("SpinUp"));
  EXPECT_FALSE(IsHeard("SpinLoop"));
}

TEST_F(SoundSlots, LoopsPlayDuringTheStatesOfTheirWeapon) {
  Add<SightLoopSlot>("Sight");
  weapon.AddComponentOf<FirePressedState>();
  Add<HoldLoopSlot>("Hold");
  EXPECT_TRUE(IsHeard("Hold")) << "the state was there first";
  EXPECT_FALSE(IsHeard("Sight"));
  weapon.AddComponentOf<SightHoldingMarker>();
  EXPECT_TRUE(IsHeard("Sight"));
  weapon.RemoveComponentOf<SightHoldingMarker>();
  weapon.RemoveComponentOf<FirePressedState>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("Sight") || IsHeard("Hold"));
}

TEST_F(SoundSlots, OnlyOneOfTwoLoopsPlays) {
  weapon.JoinGroup<VehicleGroupComponent>(1);
  Add<IdleLoopSlot>("Idle");
  Add<FiringLoopSlot>("Firing");
  EXPECT_TRUE(IsHeard("Idle"));
  for (bool fires : {true, false}) {
    (fires ? TriggerState::EnterFiring : TriggerState::EnterIdle)(weapon);
    EXPECT_EQ(IsHeard("Firing"), fires);
    EXPECT_EQ(IsHeard("Idle"), !fires);
  }
}

TEST_F(SoundSlots, WeaponOfAWreckIsSilent) {
  IEntity& vehicle = *battle.Add({}).Vehicle;
  vehicle.AddComponentIfAbsent<HealthComponent>();
  weapon.JoinGroup<VehicleGroupComponent>(vehicle.Id());
  Add<IdleLoopSlot>("Idle");
  Add<FiringLoopSlot>("Firing");
  TriggerState::EnterFiring(weapon);
  // The weapon stays in its firing state here, so the silence comes from the state of its vehicle.
  // Going idle afterwards must not start the idle loop either; that loop begins once the vehicle
  // is no longer destroyed.
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_FALSE(IsHeard("Firing"));
  TriggerState::EnterIdle(weapon);  // another player's game says this later
  EXPECT_FALSE(IsHeard("Idle"));
  vehicle.RemoveComponentOf<DestroyedComponent>();
  EXPECT_TRUE(IsHeard("Idle"));
}

TEST_F(SoundSlots, HumPlaysWhileTheChargeIsFull) {
  IEntity& owner = battle.Engine().CreateEntity("Owner");
  Add<FullChargeSlot>("Full");
  // The marker for a full charge is put on the owner and not on the weapon, so the slot has to
  // follow this link to find it.
  weapon.AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = owner.Share(); });
  battle.Frame();
  EXPECT_FALSE(IsHeard("Full"));
  owner.AddComponentOf<ChargeFullMarker>();
  battle.Frame();
  EXPECT_TRUE(IsHeard("Full"));
  owner.RemoveComponentOf<ChargeFullMarker>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("Full"));
}

TEST_F(SoundSlots, SightHasFourSoundsThatPlayToTheirEnd) {
  auto settings = GameObject::Create("Settings")->AddComponent<QuartetSoundSettings>();
  settings->Prefabs = GameObject::Prefab("Quartet", [](GameObject& object) {
    QuartetSoundPrefabs& sounds = *object.AddComponent<QuartetSoundPrefabs>();
    sounds.Sound1 = SourcePrefab({"Up", 1})->GetGameObject();
    sounds.Sound2 = SourcePrefab({"There", 1})->GetGameObject();
    sounds.Sound3 = SourcePrefab({"Down", 1})->GetGameObject();
    sounds.Sound4 = SourcePrefab({"ShotInSight", 3})->GetGameObject();
  });
  weapon.AddComponent(settings);
  weapon.AddComponentOf<SightEnteringMarker>();
  EXPECT_TRUE(IsHeard("Up"));
  weapon.AddComponentOf<SightHoldingMarker>();
  EXPECT_TRUE(IsHeard("There"));
  FireEvent fire;
  weapon.ScheduleEvent(fire);
  EXPECT_TRUE(IsHeard("ShotInSight"));

  // The shot clip lasts 3 s and must outlive its weapon: it is still heard 2.5 s after the entity
  // is deleted, and its source is gone after 3.7 s.
  battle.Engine().DeleteEntity(weapon);
  battle.Run(2.5f);
  EXPECT_TRUE(IsHeard("ShotInSight"));
  battle.Run(1.2f);
  EXPECT_FALSE(SourceOf("ShotInSight")) << "half a second after its clip";
  EXPECT_FALSE(SourceOf("Up"));
}

TEST_F(SoundSlots, ModulePlaysASoundWhenItIsActivated) {
  auto settings = GameObject::Create("Module")->AddComponent<PooledSoundSettings>();
  settings->Prefab = SourcePrefab({"Blast", 1});
  weapon.AddComponent(settings);
  ActivationSignal signal;
  weapon.ScheduleEvent(signal);
  EXPECT_TRUE(IsHeard("Blast"));
  battle.Run(1.1f);
  EXPECT_FALSE(SourceOf("Blast"));
}

TEST(WeaponSounds, ModulePlaysItsSoundAtItsVehicle) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.Position = {20, 0, 30}});
  IEntity& slot = battle.Engine().CreateEntity("Slot");
  // The group is the slot's only link to the tank, so the position of the sound has to be found
  // through it.
  slot.JoinGroup<VehicleGroupComponent>(*tank.Vehicle);
  SlotUseRequest use;
  slot.ScheduleEvent(use);
  ASSERT_TRUE(IsHeard("ModuleActs"));
  EXPECT_LT(Vector3::Distance(SourceOf("ModuleActs")->GetTransform()->Position(), tank.Position()), 3);
  // The first sound is still playing, so hearing the clip would prove nothing about the second
  // request. The number of recorded calls does.
  const std::size_t calls = SoundCalls().size();
  slot.ScheduleEvent(use);
  EXPECT_EQ(SoundCalls().size(), calls) << "the server has not answered the first use";
}
