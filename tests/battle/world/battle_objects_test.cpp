/*
 * Tests the objects that stand in a battle, from mines and beacons to companions, extra parts and
 * guns, by adding components to entities and looking at the scene objects that appear. The fixture
 * fills a prefab library and puts it on an entity, where the systems find it. Where an object is
 * made from a PrefabKeyComponent, that component is added last, after the variant, style, position
 * or radius that shape the result. Several tests keep a Ref to a scene object and delete its
 * entity, because the Ref turns false once the object is destroyed.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/world/objects/ability_activation.h"
#include "battle/world/objects/companion.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/prefab_instance.h"
#include "battle/world/trigger_contacts.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/audio/audio_source.h"
#include "platform/physics/collider.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

// Notes which entities were activated. The engine creates the system itself, so the list is static
// for the tests to reach it. It therefore outlives each test, and the fixture has to empty it.
struct ActivationLogSystem : EntityLookup {
  ActivationLogSystem() { On<&ActivationLogSystem::Note>(); }
  void Note(ActivationSignal&, Node& node) { Activated.push_back(node.Entity->Id()); }
  static inline std::vector<EntityId> Activated;
};

Ref<GameObject> ObjectPrefab(std::string_view key) {
  return GameObject::Prefab(std::string(key), [](GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    object.Child("Area", [](GameObject& area) {
      // Three different sizes show which axes the radius sets: in the test on the slope, 2 and 7
      // both become 6, while the height of 3 stays.
      area.GetTransform()->SetLocalScale({2, 3, 7});
      area.AddComponent<AreaMarker>();
      area.AddComponent<AreaMarkerVisual>();
    });
    // The box reaches 1 m to each side. As a trigger it reports a vehicle that overlaps it without
    // pushing it away.
    object.Child("Trigger", [](GameObject& trigger) {
      trigger.Layer = 14;
      Ref<BoxCollider> box = trigger.AddComponent<BoxCollider>();
      box->Size = Vector3(2, 2, 2);
      box->IsTrigger = true;
      trigger.AddComponent<AbilityContactRelay>();
    });
  });
}

class BattleObjectsTest : public testing::Test {
 protected:
  BattleObjectsTest() {
    ActivationLogSystem::Activated.clear();
    map = GameObject::Create("Map")->AddComponent<PrefabLibraryComponent>();
    for (std::string_view key : {PrefabKeys::Mine, PrefabKeys::MineVariant, PrefabKeys::MineStyle, PrefabKeys::Beacon,
                                 PrefabKeys::BeaconVariant}) {
      map->Prefabs.Add(std::string(key), ObjectPrefab(key));
    }
    // The same component thus belongs to the scene object and to an entity, and a test can still
    // change the library through map.
    Make("Map").AddComponent(map);
  }

  IEntity& Make(std::string_view name) { return world.Engine().CreateEntity(name); }
  static Ref<GameObject> RootOf(IEntity& entity) { return entity.GetComponentOf<SpawnedRootComponent>().Root; }

  // Declared before map, so the world is made first and is still there when the reference to the
  // library is released.
  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<ActivationLogSystem>(); }};
  Ref<PrefabLibraryComponent> map;
};

// Makes a function that writes the text into one field of a component. It holds just a view of the
// text, so the characters must last until AddComponentOf has called it.
template <class T>
auto Text(std::string T::*field, std::string_view text) {
  return [=](T& component) { component.*field = text; };
}

}  // namespace

TEST_F(BattleObjectsTest, LookAsTheirVariantOrStyleSays) {
  struct Case {
    std::string_view Key, Variant, Style, Expected;
  };
  // A variant comes before a style. If the library lacks the variant, the style is tried, and then
  // the plain key: "Winter" with a capital letter is not found, so the mine turns gold, and a
  // beacon without a golden form stays plain.
  for (const Case& now : {Case{"mine", "", "", "mine"}, Case{"mine", "winter", "gold", "mine_winter"},
                          Case{"mine", "", "gold", "mine_gold"}, Case{"mine", "Winter", "gold", "mine_gold"},
                          Case{"beacon", "winter", "", "beacon_winter"}, Case{"beacon", "", "gold", "beacon"}}) {
    IEntity& object = Make("Object");
    if (!now.Variant.empty())
      object.AddComponentOf<PrefabVariantComponent>(Text(&PrefabVariantComponent::Variant, now.Variant));
    object.AddComponentOf<PrefabStyleComponent>([&](auto& look) { look.Style.Name = now.Style; });
    object.AddComponentOf<PrefabKeyComponent>(Text(&PrefabKeyComponent::Key, now.Key));
    world.Frame();
    EXPECT_EQ(RootOf(object)->Name(), std::string(now.Expected) + " (copy)");
    EXPECT_EQ(RootOf(object)->GetComponent<EntityBehaviour>()->Entity.get(), &object);
  }
  // Two ways to be missing are covered: "gone" is in the library with an empty prefab, and "mines"
  // is not in it at all.
  map->Prefabs["gone"] = {};
  for (std::string_view key : {"mines", "gone"}) {
    IEntity& object = Make("Invisible");
    object.AddComponentOf<PrefabKeyComponent>(Text(&PrefabKeyComponent::Key, key));
    EXPECT_NO_THROW(world.Frame()) << "the server can name what this map does not have";
    EXPECT_TRUE(object.HasComponentOf<PrefabMissingMarker>());
  }
}

TEST_F(BattleObjectsTest, StandOnTheGroundAndGoOffUnderAVehicle) {
  world.Ground({0, 0, 0}, {60, 2, 60}, {0, 0, 20});  // a slope
  BattleVehicle owner = world.Add({.Position = {0, 1.1f, -10}});
  IEntity& mine = Make("Mine");
  mine.JoinGroup<VehicleGroupComponent>(*owner.Vehicle);
  // The mine starts 4 m up, above the slope, and has to be brought down to it.
  mine.AddComponentOf<ObjectPositionComponent>([](auto& place) { place.Position = {0, 4, 5}; });
  mine.AddComponentOf<ObjectRadiusComponent>([](auto& area) { area.Radius = 1; });
  mine.AddComponentOf<PrefabKeyComponent>(Text(&PrefabKeyComponent::Key, "mine"));
  world.Frame();

  Ref<Transform> place = RootOf(mine)->GetTransform();
  // The top of the ground lies 1 m from its centre, measured along the tilted normal. Straight
  // above the centre that makes 1 / cos(20°), about 1.064 m, and the slope keeps this height along
  // Z, where the mine stands.
  EXPECT_NEAR(place->Position().Y, 1 / std::cos(20 * Mathf::Deg2Rad), 0.001f);
  EXPECT_NEAR(Vector3::Angle(place->Up(), Vector3::Up), 20, 0.01f);
  Ref<AreaMarkerLink> link = RootOf(mine)->GetComponentInChildren<AreaMarkerLink>();
  EXPECT_EQ(link->Entity.get(), &mine);
  EXPECT_EQ(link->GetTransform()->LocalScale(), Vector3(6, 3, 6)) << "(1 + 0.5) * 2 * 2 wide and deep";

  // If this request were obeyed, the hit point would move to an X of 20.
  GroundPointRequest again({20, 0, 0});
  mine.ScheduleEvent(again);
  EXPECT_NEAR(mine.GetComponentOf<GroundPointComponent>().Hit.Point.X, 0, 0.001f) << "the first request counts";

  EXPECT_TRUE(ActivationLogSystem::Activated.empty());
  // The vehicle of another side is set down at the X and Z of the mine, while the owner stays 15 m
  // away from it.
  world.Add({.Position = {0, 1.1f, 5}, .Side = 2});
  world.Run(0.1f);
  // The test must end here if the list is empty, as front would then have no element to return.
  ASSERT_FALSE(ActivationLogSystem::Activated.empty());
  EXPECT_EQ(ActivationLogSystem::Activated.front(), mine.Id());

  // The root is read from the entity, so it has to be fetched before the entity is deleted.
  Ref<GameObject> root = RootOf(mine);
  world.Engine().DeleteEntity(mine);
  world.Frame();
  EXPECT_FALSE(root) << "it does not stay behind";
}

TEST_F(BattleObjectsTest, StayInTheAirWithoutGround) {
  IEntity& beacon = Make("Beacon");
  beacon.AddComponentOf<ObjectPositionComponent>([](auto& place) { place.Position = {1, 2, 3}; });
  beacon.AddComponentOf<PrefabKeyComponent>(Text(&PrefabKeyComponent::Key, "beacon"));
  world.Frame();
  // Without a hit the given position is kept exactly, and the GroundPointComponent is there all
  // the same to say that nothing was found.
  EXPECT_EQ(RootOf(beacon)->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_FALSE(beacon.GetComponentOf<GroundPointComponent>().HasHit);
}

TEST_F(BattleObjectsTest, TakeAnotherObjectOnTheirAttachPointAfterAMoment) {
  IEntity& carried = Make("Carried");
  // The carried object owns the group and the carrier joins it, which is how the two find each
  // other.
  carried.AddOwnGroup<VehicleGroupComponent>();
  carried.AddComponentOf<PrefabAssetComponent>(
      [](auto& prefab) { prefab.Asset = GameObject::Prefab("Gun", [](auto&) {}); });
  // No frame has run yet: the instance is there as soon as the PrefabAssetComponent has been
  // added.
  Ref<GameObject> gun = carried.GetComponentOf<PrefabInstanceComponent>().Instance;
  EXPECT_TRUE(gun->ActiveSelf());

  IEntity& carrier = Make("Carrier");
  carrier.JoinGroup<VehicleGroupComponent>(carried);
  carrier.AddComponentOf<AttachedPrefabComponent>();
  carrier.AddComponentOf<PrefabAssetComponent>([](auto& prefab) {
    prefab.Asset = GameObject::Prefab("Platform", [](GameObject& platform) {
      platform.AddComponent<EntityBehaviour>();
      platform.Child("Point", [](GameObject& point) {
        point.AddComponent<AttachPoint>();
        point.GetTransform()->SetLocalPosition({0, 5, 0});
      });
    });
  });
  // A carrier has to wait for its instance: 0.25 s is too short, and 0.25 + 0.1 = 0.35 s is
  // enough.
  world.Run(0.25f);
  EXPECT_FALSE(carrier.HasComponentOf<InstanceHolderComponent>());
  world.Run(0.1f);
  Ref<GameObject> platform = carrier.GetComponentOf<InstanceHolderComponent>().Instance;
  EXPECT_FALSE(platform->ActiveSelf()) << "its point was found although it is inactive";
  // The platform stands at the origin with its point 5 m above it, so this is where the gun must
  // be.
  EXPECT_EQ(gun->GetTransform()->Position(), Vector3(0, 5, 0));
  EXPECT_EQ(gun->Layer, 2);
  EXPECT_EQ(platform->GetComponent<EntityBehaviour>()->Entity.get(), &carrier);
  EXPECT_TRUE(carrier.HasComponentOf<InstanceAttachedMarker>());

  // Makes a carrier in the same group whose prefab has neither an AttachPoint nor an
  // EntityBehaviour.
  auto addPlain = [&](const char* name) -> IEntity& {
    IEntity& entity = Make(name);
    entity.JoinGroup<VehicleGroupComponent>(carried);
    entity.AddComponentOf<AttachedPrefabComponent>();
    entity.AddComponentOf<PrefabAssetComponent>(
        [](auto& prefab) { prefab.Asset = GameObject::Prefab("Plain", [](GameObject&) {}); });
    return entity;
  };
  IEntity& plain = addPlain("Nothing can be attached to it");
  IEntity& brief = addPlain("Gone before its clone has settled");
  // The clone exists from the start, before the wait is over. An entity deleted in that time must
  // therefore take its clone along.
  Ref<GameObject> clone = brief.GetComponentOf<AttachedPrefabComponent>().Clone;
  EXPECT_TRUE(clone);
  world.Engine().DeleteEntity(brief);
  // Half a second is longer than the wait, so the plain carrier has had its chance and still must
  // not count as attached.
  world.Run(0.5f);
  EXPECT_FALSE(clone);
  EXPECT_FALSE(plain.HasComponentOf<InstanceAttachedMarker>());

  IEntity& wrong = Make("Wrong");
  // An asset that is no GameObject is refused while the component is being added, and the caller
  // gets the error.
  EXPECT_THROW(wrong.AddComponentOf<PrefabAssetComponent>([](auto& prefab) { prefab.Asset = New<AudioClip>(); }),
               InvalidCastError);
}

TEST_F(BattleObjectsTest, CompanionsFollowTheirOwnerUntilHeIsGone) {
  map->Prefabs.Add(std::string(PrefabKeys::Companion), GameObject::Prefab("Drone", [](GameObject& drone) {
                     drone.AddComponent<EntityBehaviour>();
                     Ref<Rigidbody> body = drone.AddComponent<Rigidbody>();
                     body->UseGravity = false;
                     body->LinearDamping = body->AngularDamping = 2;
                     drone.AddComponent<SphereCollider>();
                     // The drone begins about 40 m from the place it should keep above its owner.
                     drone.GetTransform()->SetPosition({0, 8, -40});
                   }));
  world.LevelGround();
  BattleVehicle owner = world.Add({});
  IEntity& companion = Make("Companion");
  companion.AddComponentOf<CompanionSettings>([](CompanionSettings& settings) {
    settings.Offset = {0, 4, 0};
    settings.MaxPullForce = 10;
    settings.PullGain = 1;
  });
  companion.AddComponentOf<OwnerReferenceComponent>(
      [&](auto& reference) { reference.OwnerEntity = owner.Vehicle->Share(); });
  // The rigid body comes with the instance of the prefab, so a frame has to pass before it is
  // read.
  world.Frame();
  Rigidbody& body = *companion.GetComponentOf<RigidbodyComponent>().Rigidbody;
  world.Run(20);
  EXPECT_LT(Vector3::Distance(body.Position(), owner.Position() + Vector3(0, 4, 0)), 2);
  // An upward part of more than 0.7 means a tilt of less than about 46 degrees.
  EXPECT_GT(body.GetTransform()->Up().Y, 0.7f);
  EXPECT_TRUE(companion.HasComponentOf<CompanionActiveMarker>());

  world.Engine().DeleteEntity(*owner.Vehicle);
  // The release is expected after one frame and one physics step, and the active marker must then
  // have given way to the released one.
  world.Frame();
  world.FixedStep();
  EXPECT_TRUE(companion.HasComponentOf<CompanionReleasedMarker>());
  EXPECT_FALSE(companion.HasComponentOf<CompanionActiveMarker>());
}

TEST_F(BattleObjectsTest, ExtraPartsRideOnTheirVehicle) {
  world.LevelGround();
  BattleVehicle vehicle = world.Add({});
  std::vector<Ref<GameObject>> parts;
  for (int i = 0; i < 2; ++i) {
    IEntity& part = Make("Extra part");
    part.JoinGroup<VehicleGroupComponent>(*vehicle.Vehicle);
    part.AddComponentOf<ExtraPartComponent>(Text(&ExtraPartComponent::Name, "PracticeTurretView"));
    parts.push_back(part.GetComponentOf<PartInstanceComponent>().Instance);
    EXPECT_EQ(parts[i]->GetTransform()->Parent(), vehicle.Body().GetTransform());
    // The second part loses its entity while the vehicle lives on, so its instance must vanish
    // alone and leave the first one in place.
    if (i == 1) world.Engine().DeleteEntity(part);
  }
  world.Frame();
  EXPECT_TRUE(parts[0]);
  EXPECT_FALSE(parts[1]);
}

TEST_F(BattleObjectsTest, AllGunsOfAVehicleStandOnItWhenItAppears) {
  world.LevelGround();
  // Extras is called with the vehicle's entity while it is being built, so the second gun belongs
  // to it before the vehicle appears.
  BattleVehicle vehicle = world.Add({.Extras = [&](IEntity& made) { world.AddGun(made); }});
  ASSERT_TRUE(vehicle.Vehicle->HasComponentOf<PartsShownMarker>());
  // This gun arrives when the parts are already shown and has to be mounted afterwards.
  world.AddGun(*vehicle.Vehicle);  // and a third one
  world.Run(0.5f);
  std::vector<IEntity*> members = vehicle.Vehicle->GetComponentOf<VehicleGroupComponent>().Members.ToList();
  int guns = 0;
  for (IEntity* member : members) {
    // The group has members besides the guns, and those are passed over.
    if (!member->HasComponentOf<WeaponPartsComponent>()) continue;
    Ref<GameObject> gun = member->GetComponentOf<SceneObjectComponent>().GameObject;
    EXPECT_TRUE(gun->ActiveInHierarchy());
    // Comparing the address proves that the gun hangs on this very vehicle and not just on some
    // body.
    EXPECT_EQ(gun->GetComponentInParent<Rigidbody>().Pointer(), &vehicle.Body());
    ++guns;
  }
  // One gun comes with the vehicle, one from Extras and one was added later.
  EXPECT_EQ(guns, 3);
}
