/*
 * Checks that sounds attached to a weapon or another battle object follow its state. The
 * `SoundSlots` fixture gives each test a fresh battle with one weapon; the tests add slots or
 * settings to it, change its markers or send it events, and ask which clips are heard. Several
 * tests delete the weapon or wait past the end of a clip, to show that a sound may outlive its
 * object but is cleaned up in the end.
 */
#include <gtest/gtest.h>

#include "audio/battle/object_sounds.h"
#include "audio/sound_prefabs.h"
#include "audio/surroundings/sound_zones.h"
#include "audio/surroundings/sounds_by_object.h"
#include "audio/weapons/weapon_sounds.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/sight.h"
#include "battle/world/objects/ability_activation.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/prefab_instance.h"
#include "battle/world/objects/ready_light.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/ui/ui.h"
#include "sound_battle.h"
#include "ui/looks/material_tint.h"

using namespace game;
using test::IsHeard;
using test::SourceOf;

namespace {

struct SoundSlots : testing::Test {
  SoundSlots() {
    // Members are initialised before this body runs, so `weapon` can be used here although it is
    // declared further down.
    weapon.AddComponentOf<SceneObjectComponent>([&](auto& model) { model.GameObject = GameObject::Create("Gun"); });
  }
  /// A component of the weapon, as a prefab brings it.
  template <class Slot>
  Ref<Slot> Add(const char* clip) {
    Ref<Slot> slot = GameObject::Create(clip)->AddComponent<Slot>();
    SoundRecipe recipe{clip, 2, {}, true};
    // The choice is made at compile time because `Prefab` has a different type in the two families
    // of slots. The branch that does not fit is not compiled for that slot.
    if constexpr (std::is_base_of_v<PlayerSlot, Slot>) {
      slot->Prefab = SoundPrefab<SoundPlayer>(recipe);
    } else {
      slot->Prefab = SourcePrefab(recipe)->GetGameObject();
    }
    // The slot joins the weapon with its prefab already set, since it may have to play at once, as
    // "Hold" does below.
    weapon.AddComponent(slot);
    return slot;
  }

  // Has to stand before `weapon`, which is created by its engine: members are initialised in the
  // order of their declaration.
  test::SoundBattle battle;
  IEntity& weapon = battle.Engine().CreateEntity("Weapon");
};

TEST_F(SoundSlots, LoopsFollowTheStatesOfTheirWeapon) {
  Add<SightLoopSlot>("Sight");
  weapon.AddComponentOf<FirePressedState>();
  // This slot comes after its state and "Sight" comes before it. Both orders have to work, because
  // the slot and the state can arrive in either one.
  Add<HoldLoopSlot>("Hold");
  EXPECT_TRUE(IsHeard("Hold")) << "the state was there first";
  EXPECT_FALSE(IsHeard("Sight"));
  weapon.AddComponentOf<SightHoldingMarker>();
  EXPECT_TRUE(IsHeard("Sight"));
  weapon.RemoveComponentOf<SightHoldingMarker>();
  weapon.RemoveComponentOf<FirePressedState>();
  // The loops fade out after their state has gone, so silence is checked after 0.6 s and not at
  // once.
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("Sight") || IsHeard("Hold"));
}

TEST_F(SoundSlots, OneOfTwoLoopsPlays) {
  Add<IdleLoopSlot>("Idle");
  Add<FiringLoopSlot>("Firing");
  EXPECT_TRUE(IsHeard("Idle"));
  for (bool fires : {true, false}) {
    (fires ? TriggerState::EnterFiring : TriggerState::EnterIdle)(weapon);
    // Both loops have changed over by the time the state has been entered; no frame runs in
    // between.
    EXPECT_EQ(IsHeard("Firing"), fires);
    EXPECT_EQ(IsHeard("Idle"), !fires);
  }
}

TEST_F(SoundSlots, AFullChargeHums) {
  IEntity& owner = battle.Engine().CreateEntity("Owner");
  Add<FullChargeSlot>("Full");
  // The marker for a full charge sits on the owner and not on the weapon, so the slot has to look
  // it up through this component.
  weapon.AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = owner.Share(); });
  battle.Frame();
  EXPECT_FALSE(IsHeard("Full"));
  owner.AddComponentOf<ChargeFullMarker>();
  // The check follows a frame, unlike the loops above, which answer to their state at once.
  battle.Frame();
  EXPECT_TRUE(IsHeard("Full"));
  owner.RemoveComponentOf<ChargeFullMarker>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("Full"));
}

TEST_F(SoundSlots, ASightHasFourSoundsThatOutliveIt) {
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
  // The shot is heard because the weapon is being held in the sight when the event arrives.
  weapon.ScheduleEvent(fire);
  EXPECT_TRUE(IsHeard("ShotInSight"));

  battle.Engine().DeleteEntity(weapon);
  battle.Run(2.5f);
  EXPECT_TRUE(IsHeard("ShotInSight"));
  // 3.7 s have passed since the shot. Its clip of 3 s and the half second after it ended at 3.5 s,
  // although the weapon was deleted long before.
  battle.Run(1.2f);
  EXPECT_FALSE(SourceOf("ShotInSight")) << "half a second after its clip";
  EXPECT_FALSE(SourceOf("Up"));
}

TEST_F(SoundSlots, AnAbilityIsHeardWhenItActs) {
  auto settings = GameObject::Create("Ability")->AddComponent<PooledSoundSettings>();
  settings->Prefab = SourcePrefab({"Blast", 1});
  weapon.AddComponent(settings);
  ActivationSignal signal;
  weapon.ScheduleEvent(signal);
  EXPECT_TRUE(IsHeard("Blast"));
  battle.Run(1.1f);
  // `SourceOf` also finds a silent source that still has the clip, so this asks for more than the
  // end of the sound.
  EXPECT_FALSE(SourceOf("Blast"));
}

TEST_F(SoundSlots, ABattleObjectHumsAndHasASecondSoundThatEndsByItself) {
  weapon.AddComponentOf<PrefabAssetComponent>([](auto& prefab) {
    prefab.Asset = GameObject::Prefab("Mine", [](GameObject& mine) {
      AddSound(mine, {"First", 1});
      mine.AddComponent<HeldSoundSettings>()->Prefab = SourcePrefab({"Second", 2});
      mine.AddComponent<AttachedFaderPrefab>()->Prefab =
          SoundPrefab<SimpleAudioFader>({"Hum", 3, {}, true})->GetComponent<SimpleAudioFader>();
    });
  });
  HitListEvent hit;
  weapon.ScheduleEvent(hit);
  EXPECT_TRUE(IsHeard("First"));
  battle.Run(1);
  EXPECT_NEAR(SourceOf("Hum")->Volume(), 1, 0.001f);
  // Deletes the object 1 s into the test, with the hum at full volume. The hum then fades over
  // about a second, which gives 0.5 after half of it.
  battle.Engine().DeleteEntity(weapon);
  battle.Run(0.5f);
  EXPECT_NEAR(SourceOf("Hum")->Volume(), 0.5f, 0.05f) << "although its object has gone";
  battle.Run(1.4f);
  EXPECT_FALSE(SourceOf("Hum"));
  // "Second" lasts 2 s: it is still there 1.9 s after the deletion and gone after 2.1 s.
  EXPECT_TRUE(SourceOf("Second"));
  battle.Run(0.2f);
  EXPECT_FALSE(SourceOf("Second"));
}

TEST_F(SoundSlots, ALightShowsThatEnoughIsInStore) {
  IEntity& map = battle.Engine().CreateEntity("Map");
  auto library = GameObject::Create("Library")->AddComponent<PrefabLibraryComponent>();
  library->Prefabs["ready_light"] = GameObject::Prefab("Light", [](GameObject&) {});
  map.AddComponent(library);
  IEntity& vehicle = battle.Engine().CreateEntity("Vehicle");
  vehicle.AddOwnGroup<VehicleGroupComponent>();
  weapon.JoinGroup<VehicleGroupComponent>(vehicle);
  vehicle.AddComponentOf<ControlEnabledComponent>();
  ChargePool& store = weapon.AddComponentOf<ChargePool>([](auto& pool) { pool.Max = 10; });
  // The cost is added last. The light is mounted right after it, as the next line reads its
  // instance without a frame in between.
  weapon.AddComponentOf<AbilityChargeCost>([](auto& cost) { cost.Cost = 4; });
  // This refers to the field inside the component, so it may not be used once
  // `MountedObjectComponent` is removed below.
  const Ref<GameObject>& light = weapon.GetComponentOf<MountedObjectComponent>().Instance;
  // The store has to exceed the cost of 4: exactly 4 leaves the light off and 4.1 turns it on.
  for (auto [amount, shows] : {std::pair{4.0f, false}, {4.1f, true}, {0.0f, false}, {10.0f, true}}) {
    store.Current = amount;
    battle.Frame();
    EXPECT_EQ(light->ActiveSelf(), shows) << amount;
  }
  // The store is still full at 10, so it is the missing control of the vehicle that turns the
  // light off.
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  battle.Frame();
  EXPECT_FALSE(light->ActiveSelf());

  library->Prefabs.clear();
  // The old light and cost are removed so that adding the cost again has to look for the prefab,
  // which the library no longer holds.
  weapon.RemoveComponentOf<MountedObjectComponent>();
  weapon.RemoveComponentOf<AbilityChargeCost>();
  EXPECT_NO_THROW(weapon.AddComponentOf<AbilityChargeCost>()) << "a map need not have it";
}

TEST(PairedList, FindsWhatBelongsToAnObject) {
  Runtime runtime;
  Ref<PairedList> list = GameObject::Create("List")->AddComponent<PairedList>();
  const Ref<Object> first = GameObject::Create("First"), second = GameObject::Create("Second");
  list->Add(first, second);
  // The first argument is the key and the second its partner. The list itself is not a key, so
  // `Contains` denies it and `Get` throws instead of giving null.
  list->Add(second, first);
  EXPECT_EQ(list->Get(second), first);
  EXPECT_FALSE(list->Contains(list));
  EXPECT_THROW(list->Get(list), KeyNotFoundError);
}

// The shader is defined once, before the tests run, and the returned name is kept for
// `Shader::Find`.
const std::string TintShader =
    Shader::Define({.Name = "Tint", .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}}});

TEST(MaterialTint, HasItsGraphicsColourAlone) {
  Runtime runtime;
  Ref<Material> shared = New<Material>(Shader::Find(TintShader));
  Ref<Image> image;
  GameObject::Create("Icon", [&](GameObject& object) {
    image = object.AddComponent<Image>();
    image->SetMaterial(shared);
    object.AddComponent<MaterialTint>();
  });
  image->SetColor(Color(1, 0, 0, 1));
  // The tint passes the image's colour on in a frame. It has to go to a material of the image's
  // own: a red `shared` would colour everything else that uses it.
  runtime.Frame(0.1f);
  EXPECT_EQ(image->Material()->Color(), Color(1, 0, 0, 1));
  EXPECT_EQ(shared->Color(), Color(1, 1, 1, 1));
}

}  // namespace
