/*
 * Checks that a gun is attached to the platform of another entity in the same vehicle group. The
 * platform is cloned from a prefab, but is held by its entity and gets the gun only after a delay.
 * Leaving the group or losing the component undoes this, and coming back starts the delay again
 * with a new clone. Prefabs without an attach point and assets of a wrong type are covered at the
 * end.
 */
#include "extras/battle/world/objects/attached_prefab.h"

#include <gtest/gtest.h>

#include "battle/world/objects/object_test.h"
#include "framework/scene/entity_behaviour.h"
#include "model/groups.h"
#include "platform/audio/audio_source.h"

using namespace game;

namespace {

using AttachedPrefabTest = BattleObjectsTest;

}  // namespace

TEST_F(AttachedPrefabTest, AnotherObjectIsAttachedAfterAShortDelay) {
  IEntity& carried = Make("Carried");
  carried.AddOwnGroup<VehicleGroupComponent>();
  carried.AddComponentOf<PrefabAssetComponent>(
      [](auto& prefab) { prefab.Asset = GameObject::Prefab("Gun", [](auto&) {}); });
  Ref<GameObject> gun = carried.GetComponentOf<PrefabInstanceComponent>().Instance;
  EXPECT_TRUE(gun->ActiveSelf());

  IEntity& carrier = Make("Carrier");
  // The shared group is the link by which the carrier finds the gun.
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
  // Nothing is attached after 0.25 s, but it is after 0.35 s, so the delay ends between the two.
  world.Run(0.25f);
  EXPECT_FALSE(carrier.HasComponentOf<InstanceHolderComponent>());
  world.Run(0.1f);
  Ref<GameObject> platform = carrier.GetComponentOf<InstanceHolderComponent>().Instance;
  EXPECT_FALSE(platform->ActiveSelf()) << "its point was found although it is inactive";
  // The platform is at the origin, so the gun takes the local position of the point, 5 m up.
  EXPECT_EQ(gun->GetTransform()->Position(), Vector3(0, 5, 0));
  EXPECT_EQ(gun->Layer, 2);
  EXPECT_EQ(platform->GetComponent<EntityBehaviour>()->Entity.get(), &carrier);
  EXPECT_TRUE(carrier.HasComponentOf<InstanceAttachedMarker>());

  const EntityId vehicle = carried.Id();
  // Both changes end with the carrier in the group and with its component, but with the delay
  // begun anew. The second one also interrupts a clone that has waited for 0.2 s, and that clone
  // must not be attached later.
  const std::vector<std::function<void()>> changes{
      [&] {
        carrier.RemoveComponentOf<AttachedPrefabComponent>();
        world.Run(0.2f);
        carrier.AddComponentOf<AttachedPrefabComponent>();
      },
      [&] {
        carrier.RemoveComponentOf<VehicleGroupComponent>();
        carrier.JoinGroup<VehicleGroupComponent>(vehicle);
        world.Run(0.2f);
        carrier.RemoveComponentOf<VehicleGroupComponent>();  // before its new clone is ready
        carrier.JoinGroup<VehicleGroupComponent>(vehicle);
      }};
  for (const auto& change : changes) {
    change();
    EXPECT_FALSE(carrier.HasComponentOf<InstanceAttachedMarker>());
    world.Run(0.4f);
    // The variable still refers to the platform from before the change, which must be destroyed
    // and not used again.
    EXPECT_FALSE(platform);
    platform = carrier.GetComponentOf<InstanceHolderComponent>().Instance;
    // The gun hangs below the platform, so it has to be taken off before the old one is destroyed,
    // or it would be destroyed too.
    ASSERT_TRUE(gun && platform);
    EXPECT_TRUE(gun->GetTransform()->IsChildOf(platform->GetTransform()));
    EXPECT_TRUE(carrier.HasComponentOf<InstanceAttachedMarker>());
  }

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
  // The clone exists at once and is kept in the component during the delay. Deleting the entity in
  // that time must destroy it, as no other entity holds it yet.
  Ref<GameObject> clone = brief.GetComponentOf<AttachedPrefabComponent>().Clone;
  EXPECT_TRUE(clone);
  world.Engine().DeleteEntity(brief);
  // Longer than the delay, so a missing marker on the plain entity means that it had no point, not
  // that it is still waiting.
  world.Run(0.5f);
  EXPECT_FALSE(clone);
  EXPECT_FALSE(plain.HasComponentOf<InstanceAttachedMarker>());

  IEntity& wrong = Make("Wrong");
  // A sound is not a prefab, and the error is thrown while the component is added.
  EXPECT_THROW(wrong.AddComponentOf<PrefabAssetComponent>([](auto& prefab) { prefab.Asset = New<AudioClip>(); }),
               InvalidCastError);
}
