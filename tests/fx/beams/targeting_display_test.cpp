/*
 * Tests the player's aiming display in a battle world with the HUD systems installed: target
 * markers, beam sights and the aim marker. The fixture makes a camera, level ground, a map and the
 * player's vehicle on side 1, whose control is still off. A test usually adds settings to the
 * weapon, calls Drive() to switch control on, and then changes the world or passes hits straight
 * to the marker pool. Guns, targets and the map are also added and removed during driving, to
 * check that displays come and go with them.
 */
#include "fx/beams/targeting_display.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/aim_marker.h"
#include "battle/hud/markers/target_markers.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/engine/engine.h"
#include "framework/engine/iengine.h"
#include "framework/entity.h"
#include "framework/framework_test.h"
#include "framework/injected.h"
#include "framework/install.h"
#include "framework/needs/config.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/camera_facing_quad.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_parts.h"
#include "model/vehicle/weapon_state.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"
#include "ui/text/localization.h"

namespace game {
namespace {

/// Real vehicles and the targeting display. The player's weapon points along the z axis.
class Targeting : public testing::Test {
 protected:
  Targeting() {
    // The cast to a reference throws if the injected provider is of another type.
    auto& config = dynamic_cast<HandMadeConfig&>(*Injected<IConfigProvider>());
    config.Documents.Add(std::string(Localization::TableName), std::make_shared<HandMadeNode>());
    GameObject::Create("Camera", [](GameObject& object) {
      object.Tag = "MainCamera";
      object.GetTransform()->SetPosition({0, 1.9f, -10});
      object.AddComponent<Camera>();
    });
    world.LevelGround();
    world.Engine().CreateEntity("Map").AddComponentOf<MapRootComponent>(
        [](auto& map) { map.Root = GameObject::Create("Map"); });
    IEntity& player = world.Engine().CreateEntity("Player");
    player.JoinGroup<TeamGroupComponent>(1);
    player.AddComponentOf<LocalPlayerComponent>();
    // The vehicle starts without control, so a test can prepare its weapon before Drive() switches
    // the display on.
    own = world.Add({.IsOwn = true, .IsEnabled = false});
    own.Vehicle->AddComponentOf<TeamComponent>().Team = 1;
    Load(*own.Weapon);
  }

  static void Load(IEntity& gun) {
    gun.AddComponentOf<BarrelShotSettings>([](auto& shot) { shot.Range = 300; });
    gun.AddComponentOf<TwoSidedFanSettings>([](auto& fan) {
      // Both sides of the fan are alike, so aiming does not favour one of them.
      fan.FirstAngle = fan.SecondAngle = 6;
      fan.FirstCount = fan.SecondCount = 9;
    });
  }

  void Drive() {
    own.Vehicle->AddComponentOf<ControlEnabledComponent>();
    // Half a second gives the systems time to find targets and fill the markers before a test
    // reads them.
    world.Run(0.5f);
  }
  // Takes the first pool without checking that there is one, so it may be called only while a gun
  // with target markers is in use.
  TargetMarkerPool& Pool() { return *IEngine::NodesOfType<NodeWith<TargetMarkerPool>>()[0].Its; }

  // Declared before the vehicle, which comes from this world.
  test::BattleWorld world{[](IEngineService& engine) { Installers::Run("HudInstaller.RegisterSystems", engine); }};
  test::BattleVehicle own;
};

TEST_F(Targeting, MarkerDistinguishesEnemiesFromFriendsAndIgnoresWrecks) {
  own.Weapon->AddComponentOf<TargetMarkerSettings>();
  auto enemy = world.Add({.Position = {0, 0, 30}, .Side = 2});
  Drive();
  TargetMarkerView& view = *Pool().Views.at(0);
  EXPECT_EQ(view.State, TargetMarkerState::Primary);
  EXPECT_NEAR(view.WorldPoint.Z, 30, 0.5);
  EXPECT_FALSE(own.Weapon->GetComponentOf<AimPointComponent>().HasNoTarget);

  // Making side 2 the pool's own turns the same vehicle from an enemy into a friend, without any
  // change to the vehicle.
  Pool().GroupKey = 2;
  world.Frame();
  EXPECT_EQ(view.State, TargetMarkerState::Secondary);
  enemy.Vehicle->AddComponentOf<DestroyedComponent>();
  world.Frame();
  EXPECT_EQ(view.State, TargetMarkerState::None);

  // The handle is copied because the view may go together with the weapon. It turns false once the
  // object is destroyed.
  auto instance = view.Instance;
  world.Engine().DeleteEntity(*own.Weapon);
  world.Frame();
  EXPECT_FALSE(instance);
}

TEST_F(Targeting, InvisibleVehicleHasNoMarkerBehindOthers) {
  own.Weapon->AddComponentOf<TargetMarkerSettings>();
  TargetHit hits[2];
  // The two vehicles stand one behind the other on the weapon's axis, at 30 m and 45 m, and the
  // nearer one becomes the ghost.
  for (int i = 0; i < 2; ++i)
    hits[i].Entity = world.Add({.Position = {0, 0, 30.0f + 15 * i}, .Side = 2}).Vehicle->Share();
  hits[0].Entity->AddComponentOf<GhostComponent>();
  Drive();
  TargetMarkerPool& pool = Pool();
  for (bool isMulti : {false, true}) {
    pool.MultiTarget = isMulti;
    for (float seen : {0.5f, 0.0f}) {
      // The component is there from the second pass on, so it is replaced to start each pass
      // afresh.
      hits[1].Entity->RemoveComponentIfPresent<VanishingComponent>();
      hits[1].Entity->AddComponentOf<VanishingComponent>().Seen = seen;
      pool.Update({&hits[0], &hits[1]});
      // The result depends on the farther vehicle alone: the ghost in front takes no marker, and
      // at Seen = 0 the other gets none either.
      EXPECT_EQ(pool.Views.at(0)->State == TargetMarkerState::Primary, seen > 0);
    }
  }
}

TEST_F(Targeting, TwoGunsShareMarkersButHaveSeparateBeams) {
  // The fixture's vehicle has a single weapon, so it makes room for one with two guns.
  world.Engine().DeleteEntity(*own.Weapon);
  world.Engine().DeleteEntity(*own.Vehicle);
  std::vector<IEntity*> guns;
  // The guns are added and set up inside the callback, while the vehicle is being put together.
  // Control is not switched off here, so the aim markers are expected to be active without
  // Drive().
  own = world.Add({.IsOwn = true, .Extras = [&](IEntity& vehicle) {
                     vehicle.AddComponentOf<TeamComponent>().Team = 1;
                     for (int i = 0; i < 2; ++i) {
                       IEntity& gun = *guns.emplace_back(&world.AddGun(vehicle));
                       Load(gun);
                       gun.AddComponentOf<TargetMarkerSettings>();
                       gun.AddComponentOf<BeamSightSettings>().Range = 100;
                       gun.AddComponentOf<WeaponReadiness>();
                     }
                   }});
  for (IEntity* gun : guns) {
    EXPECT_TRUE(gun->GetComponentOf<AimMarkerComponent>().Instance->ActiveSelf());
    EXPECT_EQ(gun->GetComponentOf<BeamSightComponent>().Beams.size(), 1u);
  }
  world.Add({.Position = {0, 0, 30}, .Side = 2});
  world.Run(0.5f);
  // The pool read here serves both guns, while the aim marker and the beam were checked for each
  // gun.
  EXPECT_EQ(Pool().Views.at(0)->State, TargetMarkerState::Primary);
}

TEST_F(Targeting, GunsCanBeAddedAndRemovedWhileTheVehicleDrives) {
  // The vehicle starts to drive without any weapon, so everything has to be set up for guns that
  // arrive later.
  world.Engine().DeleteEntity(*own.Weapon);
  Drive();
  world.Add({.Position = {0, 0, 30}, .Side = 2});
  const auto addGun = [&]() -> IEntity& {
    IEntity& gun = world.AddGun(*own.Vehicle);
    Load(gun);
    gun.AddComponentOf<TargetMarkerSettings>();
    gun.AddComponentOf<BeamSightSettings>().Range = 100;
    gun.AddComponentOf<ShotCooldownSettings>().Seconds = 100;
    world.Run(0.5f);
    return gun;
  };
  const auto isMarked = [&] {
    world.Run(0.5f);
    const auto pools = IEngine::NodesOfType<NodeWith<TargetMarkerPool>>();
    // Two guns must still share exactly one pool. The conditions are in this order so that nothing
    // is indexed when there is no pool or no view.
    return pools.size() == 1 && !pools[0].Its->Views.empty() &&
           pools[0].Its->Views[0]->State == TargetMarkerState::Primary;
  };
  // The elements of a braced list are evaluated from left to right, so guns[0] is the gun that was
  // added first.
  std::vector<IEntity*> guns{&addGun(), &addGun()};
  for (IEntity* gun : guns) {
    // With 75 of 100 seconds left, a quarter of the reload is done, which gives the opacity 0.25.
    gun->GetComponentOf<ShotCooldown>().Value = 75;
    world.Frame();
    const auto& marker = gun->GetComponentOf<AimMarkerComponent>();
    EXPECT_TRUE(marker.Instance->ActiveSelf());
    EXPECT_NEAR(marker.CanvasGroup->Alpha, 0.25f, 0.01f) << "it shows the reloading";
    EXPECT_EQ(gun->GetComponentOf<BeamSightComponent>().Beams.size(), 1u);
  }
  EXPECT_TRUE(isMarked());
  world.Engine().DeleteEntity(*guns[1]);
  EXPECT_TRUE(isMarked()) << "the other one still aims";
  // The pool may go only with the last gun; a gun added afterwards has to bring the marker back.
  world.Engine().DeleteEntity(*guns[0]);
  EXPECT_FALSE(isMarked());
  addGun();
  EXPECT_TRUE(isMarked());
}

TEST_F(Targeting, AimMarkerIsRestoredOnAnotherMapWhileDriving) {
  Drive();
  // The map is removed while the vehicle keeps its control, so the display gets no new start of
  // driving to react to.
  world.Engine().DeleteEntity(*IEngine::NodesOfType<NodeWith<MapRootComponent>>()[0].Entity);
  world.Run(0.1f);
  world.Engine().CreateEntity("Map").AddComponentOf<MapRootComponent>(
      [](auto& map) { map.Root = GameObject::Create("Map"); });
  world.Run(0.5f);
  ASSERT_TRUE(own.Weapon->HasComponentOf<AimMarkerComponent>());
  // Being active in the hierarchy also needs active parents, so a marker left under a switched-off
  // parent would fail here.
  EXPECT_TRUE(own.Weapon->GetComponentOf<AimMarkerComponent>().Instance->ActiveInHierarchy());
}

TEST_F(Targeting, TargetsKeepTheirMarkersAndFreeMarkersAreReused) {
  own.Weapon->AddComponentOf<TargetMarkerSettings>();
  TargetHit hits[4];
  // The vehicles stand 20 m and more to the side of the weapon's axis, so the hits come from the
  // calls below and not from the weapon's aim.
  for (int i = 0; i < 3; ++i)
    hits[i].Entity = world.Add({.Position = {20.0f + 10 * i, 0, 30}, .Side = 2}).Vehicle->Share();
  // A second hit on the first vehicle, to check that one target does not take two markers.
  hits[3].Entity = hits[0].Entity;
  Drive();
  own.Weapon->AddComponentOf<MultiTargetMarker>();  // the server can send it late
  TargetMarkerPool& pool = Pool();
  pool.Update({&hits[0], &hits[1], &hits[3], &hits[2]});
  // Four hits on three vehicles make three views.
  ASSERT_EQ(pool.Views.size(), 3u);
  pool.Update({&hits[1]});
  // A target that is no longer hit loses its marker but keeps its view for a while, so the second
  // target stays in the second view instead of moving up.
  EXPECT_EQ(pool.Views[0]->State, TargetMarkerState::None);
  EXPECT_EQ(pool.Views[1]->State, TargetMarkerState::Primary);
  EXPECT_TRUE(pool.Views[0]->Key);

  // Long enough for the views to give up their targets, so they can be used again.
  world.Run(1.2f);
  hits[0].IsValid = false;  // also makes the second hit on this target invalid
  pool.Update({&hits[0], &hits[3], &hits[2]});
  EXPECT_EQ(pool.Views.size(), 3u);
  // The vehicle that had the third view now gets the first free one, and no fourth view is made.
  EXPECT_EQ(pool.Views[0]->Key, hits[2].Entity);
  EXPECT_FALSE(pool.Views[1]->Key);
}

TEST_F(Targeting, BeamEndsAtTheFirstObstacleOrAtItsRange) {
  own.Weapon->AddComponentOf<BeamSightSettings>().Range = 100;
  Drive();
  auto beam = own.Weapon->GetComponentOf<BeamSightComponent>().Beams.at(0);
  EXPECT_NEAR(beam->EndSpot->GetTransform()->Position().Z, 100, 0.5);
  // The box is centred at 41 and is 2 m thick, so its near face is at 40.
  world.Ground({0, 5, 41}, {20, 10, 2});
  world.Run(0.1f);
  EXPECT_NEAR(beam->EndSpot->GetTransform()->Position().Z, 40, 0.01);

  // Side 0 means no side. The beam is only switched off for it and comes back with the same handle
  // when the side is set again.
  own.Vehicle->GetComponentOf<TeamComponent>().Team = 0;
  world.Run(0.1f);
  EXPECT_FALSE(beam->EndSpot->Enabled() || beam->BodyLines[0]->Enabled) << "of no side";
  own.Vehicle->GetComponentOf<TeamComponent>().Team = 1;
  world.Run(0.1f);
  EXPECT_TRUE(beam->BodyLines[0]->Enabled);

  own.Weapon->RemoveComponentOf<BeamSightSettings>();
  world.Run(1);
  // The beam may be destroyed or just inactive by now, so the handle is tested before it is used.
  EXPECT_FALSE(beam && beam->IsActiveAndEnabled());
  own.Weapon->AddComponentOf<BeamSightSettings>();
  // The beam has to be fetched anew, as the earlier one may be gone. Adding the settings during
  // driving makes it available at once.
  beam = own.Weapon->GetComponentOf<BeamSightComponent>().Beams.at(0);
  // Losing control must end the beam even though its settings stay on the weapon.
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  world.Run(1);
  EXPECT_FALSE(beam && beam->IsActiveAndEnabled());
}

TEST_F(Targeting, AimMarkerShowsBarrelReloadAndDistanceWhileDriving) {
  auto& marker = own.Weapon->GetComponentOf<AimMarkerComponent>();
  EXPECT_FALSE(marker.Instance->ActiveSelf());
  Drive();
  EXPECT_TRUE(marker.Instance->ActiveSelf());
  EXPECT_NEAR(marker.Pointer->LocalPosition().X, 0, 1);
  EXPECT_EQ(marker.ScaledElement->Target->LocalScale().X, 8);  // largest scale, because there is no target

  auto& aim = own.Weapon->GetComponentOf<AimPointComponent>();
  // The aim point is written by hand and only one frame is run, so that the marker shows this
  // distance.
  aim.HasNoTarget = false;
  aim.Point = {0, 2, 2525};
  // Moving the camera instead of the weapon shifts the aim point on the screen, so the pointer
  // goes to the right.
  Camera::Main()->GetTransform()->Translate({-2, 0, 0});
  world.Frame();
  EXPECT_NEAR(marker.ScaledElement->Target->LocalScale().X, 4.5, 0.01);
  EXPECT_NEAR(marker.Pointer->LocalPosition().X, 134, 3);  // 2 m to the side at a distance of 14 m
  Resize(1620, 1080);
  world.Frame();
  EXPECT_NEAR(marker.Pointer->LocalPosition().X, 134, 3) << "in a window of the same height";

  own.Weapon->AddComponentOf<ShotCooldownSettings>().Seconds = 100;
  // Holding the sight and letting it go again must not stop the marker from showing the reload.
  own.Weapon->AddComponentOf<SightHoldingMarker>();
  own.Weapon->RemoveComponentOf<SightHoldingMarker>();
  own.Weapon->GetComponentOf<ShotCooldown>().Value = 75;
  world.Frame();
  EXPECT_NEAR(marker.CanvasGroup->Alpha, 0.25, 0.01);
}

}  // namespace
}  // namespace game
