/*
 * Runs the decal systems in a small battle world with one vehicle and one wall, and checks which
 * decals appear, where they lie and when they go. Shots arrive as events scheduled on the weapon
 * or a projectile; marks arrive through a key press or a placement component. Both end up in the
 * vehicle's DecalContext, whose entries are the state that Count and Newest read. A test must call
 * Start before it uses these, because they reach the context through the vehicle that Start adds.
 */
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "content/assets/asset_request.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/shown_vehicle.h"
#include "platform/machine/testing.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_prefabs.h"
#include "render/decals/decal_settings.h"
#include "render/decals/impact_mark.h"
#include "render/scenery.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"

using namespace test;

namespace {

/// A vehicle at the origin. Its muzzle is at z = 3 and points at a wall.
class BattleDecals : public testing::Test {
 protected:
  void Start(bool isOwn = true) {
    world.LevelGround();
    tank = world.Add({.IsOwn = isOwn});
    wall = Wall({0, 3, 12});
    world.Run(1);
  }
  DecalContext& Context() { return tank.Vehicle->GetComponentOf<DecalContext>(); }
  // Needs at least one entry, since the last element of an empty list is undefined.
  Ref<Mesh> Newest() { return Context().Entries.back().Object->GetComponent<MeshFilter>()->SharedMesh(); }
  std::size_t Count() { return Context().Entries.size(); }

  // The decal settings are not added here but read right after the loaded asset is added, so the
  // asset must come first. Without variation, a test can compare the size with an exact number.
  IEntity& AddMark(int type = 2) {
    IEntity& mark = world.Engine().CreateEntity("Mark");
    mark.JoinGroup<VehicleGroupComponent>(*tank.Vehicle);
    mark.AddComponentOf<MarkLookComponent>([&](auto& look) { look.Type = type; });
    mark.AddComponentOf<LoadedAssetComponent>([](auto& loaded) { loaded.Asset = DecalPrefabs::ImpactMark(); });
    mark.GetComponentOf<DecalSettings>().SizeVariation = 0;
    return mark;
  }
  /// Places a mark, as the server would.
  static void Place(IEntity& mark, float x) {
    // Removing an earlier placement turns each call into a fresh add, also for a mark that already
    // has one.
    mark.RemoveComponentIfPresent<ImpactMarkPlacement>();
    mark.AddComponentOf<ImpactMarkPlacement>([&](auto& placement) {
      placement.Origin = {x, 3, 5};
      placement.Direction = Vector3::Forward;
      placement.Up = Vector3::Up;
    });
  }
  void PressMarkKey() {
    Tap(KeyCode::G);
    world.Run(0.1f);
  }

  BattleWorld world{[](IEngineService& engine) {
    InstallChosen(engine, {"DecalSpawnSystem", "ImpactMarkSystem", "SpreadDecalSystem"});
  }};
  BattleVehicle tank;
  Ref<MeshRenderer> wall;
};

}  // namespace

TEST_F(BattleDecals, StayWhereTheShotEndedWhileTheVehicleDrivesOff) {
  Start();
  HitListEvent hit({}, StaticHit{{1, 4, 12}, Vector3::Back}), intoTheSky;
  world.Engine().ScheduleEvent(intoTheSky, *tank.Weapon);
  EXPECT_EQ(Count(), 0u);
  world.Engine().ScheduleEvent(hit, *tank.Weapon);
  ASSERT_EQ(Count(), 1u);
  Press(KeyCode::S);
  world.Run(2);
  EXPECT_LT(tank.Position().Z, -3);
  EXPECT_CLOSE(Context().Entries.back().Object->GetComponent<Renderer>()->Bounds().Center, Vector3(1, 4, 12));

  Context().Enabled = false;
  world.Engine().ScheduleEvent(hit, *tank.Weapon);
  EXPECT_EQ(Count(), 1u);
}

TEST_F(BattleDecals, AppearForProjectilesToo) {
  Start();
  IEntity& projectile = world.Engine().CreateEntity("Projectile");
  projectile.JoinGroup<VehicleGroupComponent>(*tank.Vehicle);
  IEntity& secondGun = world.Engine().CreateEntity("Second gun");
  secondGun.JoinGroup<VehicleGroupComponent>(*tank.Vehicle);
  // The second gun shares the very same settings and muzzle objects, so two entities of the group
  // could answer the bounce. The count below must still be 1, not 2.
  secondGun.AddComponent(Ref(&tank.Weapon->GetComponentOf<DecalSettings>()));
  secondGun.AddComponent(Ref(&tank.Weapon->GetComponentOf<MuzzlePoints>()));
  ProjectileBounceEvent bounce;
  bounce.Point = {-2, 5, 12};
  world.Engine().ScheduleEvent(bounce, projectile);
  ASSERT_EQ(Count(), 1u);
  EXPECT_CLOSE(Newest()->Bounds().Center, bounce.Point);
  ProjectileTargetEvent target;  // a vehicle is in front of the wall
  target.Point = {2, 5, 6};
  world.Engine().ScheduleEvent(target, projectile);
  EXPECT_EQ(Count(), 1u);
}

TEST_F(BattleDecals, PelletsOfOneShotShareOneObject) {
  Start();
  Ref<ExtendedDecalSettings> settings = tank.Turret()->AddComponent<ExtendedDecalSettings>();
  settings->Material = PlainMaterial();
  settings->BaseSize = 0.1f;
  settings->SizeVariation = 0;
  tank.Weapon->AddComponent(settings);
  tank.Weapon->AddComponentOf<SpreadPattern>([](auto& pattern) {
    pattern.SpreadX = pattern.SpreadY = 10;
    pattern.Count = 8;
  });
  // The limit is lower than the 8 pellets, so the mesh holds 3 marks. A base size of 0.1 gives
  // squares with sides of 0.2 and an area of 0.04 each, together 0.12.
  tank.Vehicle->GetComponentOf<DecalLimits>().MaxSprayDecals = 3;
  // The frame number acts as the seed of the spread: 7 gives the same pattern twice, 8 a different
  // one.
  auto shoot = [&](int seed, const Vector3& direction = Vector3::Forward) {
    StampedDirectionEvent shot;
    shot.Direction = direction;
    shot.Frame = seed;
    world.Engine().ScheduleEvent(shot, *tank.Weapon);
    return Newest()->Bounds().Center;
  };
  const Vector3 first = shoot(7);
  EXPECT_NEAR(AreaSeenFrom(Vector3::Back, Newest()->Vertices(), Newest()->Triangles()), 3 * 0.04f, 1e-3);
  EXPECT_GT(Vector3::Distance(shoot(8), first), 0.1f);
  EXPECT_LT(Vector3::Distance(shoot(7), first), 0.05f);  // not exactly equal, because each mark is rotated at random
  // This shot hits nothing, so the three shots before it remain the only entries.
  shoot(7, Vector3::Up);
  EXPECT_EQ(Count(), 3u);
}

TEST_F(BattleDecals, MarkNeedsANearbyWallAndWaitsForItsCooldown) {
  Start();
  IEntity& mark = AddMark();
  // With the muzzle at z = 3, the wall is 12 m away here, which is too far, and 9 m away once it
  // is moved back.
  wall->GetTransform()->SetPosition({0, 3, 15});
  PressMarkKey();
  EXPECT_EQ(Count(), 0u);

  wall->GetTransform()->SetPosition({0, 3, 12});
  PressMarkKey();
  ASSERT_EQ(Count(), 1u);
  Ref<GameObject> first = mark.GetComponentOf<MarkRecord>().DecalObject;
  EXPECT_NEAR(Newest()->Bounds().Size().X, 3, 0.02);  // upright, like the gun
  Ref<MarkMarker> icon = Object::FindObjectOfType<MarkMarker>();
  EXPECT_EQ((std::array{icon->Frame1->ActiveSelf(), icon->Frame2->ActiveSelf(), icon->Frame3->ActiveSelf()}),
            (std::array{false, true, false}));
  // Sources with no clip or with another clip are skipped, so the sum counts just the spray sounds
  // that are playing.
  int sprays = 0;
  for (const Ref<AudioSource>& sound : Object::FindObjectsOfType<AudioSource>()) {
    if (!sound->Clip || sound->Clip->Name() != "MarkSpray") continue;
    sprays += sound->IsPlaying();
    EXPECT_CLOSE(sound->GetTransform()->Position(), mark.GetComponentOf<ImpactMarkPlacement>().Origin);
  }
  EXPECT_EQ(sprays, 1);

  // The cooldown lasts about 5 seconds. The second press comes 0.1 + 4.8 = 4.9 s after the first
  // and changes nothing. The third comes at 4.9 + 0.1 + 0.3 = 5.3 s and replaces the old decal, so
  // the count stays 1.
  world.Run(4.8f);
  PressMarkKey();
  EXPECT_TRUE(first);
  world.Run(0.3f);
  PressMarkKey();
  EXPECT_FALSE(first);
  EXPECT_EQ(Count(), 1u);
}

TEST_F(BattleDecals, DeletedMarkRemovesItsDecalAndObject) {
  Start();
  Ref<RendererRegistry> registry =
      tank.Vehicle->GetComponentOf<SceneObjectComponent>().GameObject->AddComponent<RendererRegistry>();
  IEntity& mark = AddMark();
  // With this flag the renderer is entered in the vehicle's registry, so deleting the mark must
  // also take it out again.
  mark.GetComponentOf<DecalSettings>().RegisterRenderer = true;
  PressMarkKey();
  Ref<GameObject> object = mark.GetComponentOf<SceneObjectComponent>().GameObject,
                  decal = mark.GetComponentOf<MarkRecord>().DecalObject;
  EXPECT_EQ(registry->Renderers, std::vector{decal->GetComponent<Renderer>()});
  world.Engine().DeleteEntity(mark);
  world.Frame();
  EXPECT_FALSE(object);
  EXPECT_FALSE(decal);
  EXPECT_TRUE(registry->Renderers.empty());
}

TEST_F(BattleDecals, MarkHasTheSameColourInEveryGame) {
  Start(false);
  IEntity& mark = AddMark();
  const Color colour = mark.GetComponentOf<DecalSettings>().Tint;
  for (int seed = 1; seed <= 5; ++seed) {
    // Adding the asset again gives the mark a new chance to choose its tint. The seed is set in
    // between, because afterwards it could no longer influence the choice.
    mark.RemoveComponentOf<LoadedAssetComponent>();
    Random::SetSeed(seed);
    mark.AddComponentOf<LoadedAssetComponent>([](auto& loaded) { loaded.Asset = DecalPrefabs::ImpactMark(); });
    EXPECT_EQ(mark.GetComponentOf<DecalSettings>().Tint, colour);
  }
}

TEST_F(BattleDecals, RandomColourIsAnyOfTheList) {
  const RandomColorList& list = *DecalPrefabs::ImpactMark()->GetComponent<RandomColorList>();
  Random::Script({0, 0.999});
  EXPECT_EQ(list.Pick(), list.Colors.front());
  EXPECT_EQ(list.Pick(), list.Colors.back());
}

TEST_F(BattleDecals, MarkOfAnotherPlayerWaitsForTheirVehicle) {
  Start(false);
  // The reference keeps hold of the settings while they are off the vehicle, so that the same
  // object can be added back.
  const Ref<MarkOwnerSettings> settings = &tank.Vehicle->GetComponentOf<MarkOwnerSettings>();
  tank.Vehicle->RemoveComponentOf<MarkOwnerSettings>();
  Place(AddMark(), 0);
  EXPECT_EQ(Count(), 0u);
  tank.Vehicle->AddComponent(settings);
  EXPECT_EQ(Count(), 1u);
}

TEST_F(BattleDecals, PlayersMarkReappearsWithTheVehicle) {
  Start();
  IEntity& mark = AddMark();
  PressMarkKey();
  ASSERT_EQ(Count(), 1u);
  const Ref<MarkOwnerSettings> settings = &tank.Vehicle->GetComponentOf<MarkOwnerSettings>();
  // The record now refers to a dead object. Adding the owner settings again must create a new
  // decal without another key press.
  Object::DestroyImmediate(mark.GetComponentOf<MarkRecord>().DecalObject);
  tank.Vehicle->RemoveComponentOf<MarkOwnerSettings>();
  tank.Vehicle->AddComponent(settings);
  EXPECT_TRUE(mark.GetComponentOf<MarkRecord>().DecalObject);
}

TEST_F(BattleDecals, PlayersMarkStaysIfTheServerPlacesItAgain) {
  Start();
  IEntity& mark = AddMark();
  PressMarkKey();
  Place(mark, 1);
  world.Frame();
  EXPECT_TRUE(mark.GetComponentOf<MarkRecord>().DecalObject);
  EXPECT_EQ(Count(), 1u);
}

TEST_F(BattleDecals, MarksOfOtherPlayersAppearAtMostEveryTwoSeconds) {
  Start(false);
  IEntity& mark = AddMark();
  auto relay = [&](float x) { Place(mark, x); };
  // Each placement has its own x, so the rounded centre tells which one is shown. The result is -1
  // unless there is exactly one decal.
  auto shownAt = [&] { return Count() == 1 ? std::round(Newest()->Bounds().Center.X) : -1; };
  PressMarkKey();
  EXPECT_EQ(Count(), 0u);
  // Placement 1 is shown at once. Placement 2 comes after 0.5 s and has to wait; placement 3 takes
  // over its turn at 1.5 s. At 1.9 s the old mark is gone and nothing is shown. At 2.1 s the wait
  // of 2 s is over and 3 appears, while 2 is never seen.
  relay(1);
  EXPECT_EQ(shownAt(), 1);
  world.Run(0.5f);
  relay(2);
  world.Run(1);
  relay(3);
  world.Run(0.4f);
  EXPECT_EQ(Count(), 0u);
  world.Run(0.2f);
  EXPECT_EQ(shownAt(), 3);
  world.Run(2);
  relay(0);
  EXPECT_EQ(shownAt(), 0);
  world.Run(0.5f);
  relay(2);
  mark.RemoveComponentOf<ImpactMarkPlacement>();
  world.Run(2);
  EXPECT_EQ(Count(), 0u) << "it was taken back while it waited";
}
