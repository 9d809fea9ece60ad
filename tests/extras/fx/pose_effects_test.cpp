/*
 * Checks prefab copies whose life is tied to components and events of an entity. A pose and a
 * prefab component together show a copy, and removing the prefab component hides it again. A kind
 * component can choose the prefab from a table, which then feeds the same path. A separate event
 * path shows a copy at the position of a released shot for a limited time.
 */
#include "extras/fx/pose_effects.h"

#include "battle/weapons/firing/fire_events.h"
#include "extras/fx/motion/child_pose_snapshot.h"
#include "fx/effect_world.h"
#include "platform/animation/legacy_animation.h"
#include "platform/audio/testing.h"

using namespace game;
using test::EffectWorld;
using test::Named;

TEST(PoseEffects, ExistAsLongAsTheirComponent) {
  EffectWorld world;
  world.AddMap();
  IEntity& entity = world.Engine().CreateEntity("Marker");
  Ref<GameObject> flag = GameObject::Prefab("Flag", [](GameObject& object) {
    // Remembers the local poses of the children, so that a copy used again starts as the prefab
    // does.
    object.AddComponent<ChildPoseSnapshot>();
    object.Child("Cloth");
  });
  entity.AddComponentOf<EffectPoseComponent>([](EffectPoseComponent& pose) {
    pose.Position = {1, 2, 3};
    pose.EulerAngles = {0, 90, 0};
  });
  entity.AddComponentOf<PosePrefabComponent>([&](auto& effect) { effect.Prefab = flag; });
  Ref<GameObject> shown = Named("Flag (copy)").at(0);
  // A turn of 90 degrees about Y takes forward to right.
  EXPECT_EQ(shown->GetTransform()->Forward(), Vector3::Right);
  Ref<Transform> cloth = shown->GetTransform()->GetChild(0);
  // Moved out of place on purpose, to see whether the next use restores it.
  cloth->SetLocalPosition({5, 5, 5});
  entity.RemoveComponentOf<PosePrefabComponent>();
  // The copy is switched off and not destroyed; adding the component again below brings the same
  // object back.
  EXPECT_FALSE(shown->ActiveSelf());
  entity.AddComponentOf<PosePrefabComponent>([&](auto& effect) { effect.Prefab = flag; });
  EXPECT_TRUE(shown->ActiveSelf());
  EXPECT_EQ(cloth->LocalPosition(), Vector3::Zero);  // the position in the prefab

  IEntity& arrow = world.Engine().CreateEntity("Arrow");
  EffectAimPoseComponent& pose = arrow.AddComponentOf<EffectAimPoseComponent>();
  pose.Direction = Vector3::Forward;
  Ref<OrientedPrefabComponent> look = GameObject::Create("Part")->AddComponent<OrientedPrefabComponent>();
  look->Prefab = GameObject::Prefab("Arrow", [](GameObject&) {});
  // Here an existing component is attached, whose prefab is already set when the entity receives
  // it. The copy therefore appears at once.
  arrow.AddComponent(look);
  Ref<GameObject> oriented = Named("Arrow (copy)").at(0);
  // The pose changes after the copy was made. The copy picks up position and direction with the
  // next frame.
  pose.Position = {4, 0, 0};
  pose.Direction = Vector3::Right;
  world.Frame();
  EXPECT_EQ(oriented->GetTransform()->Position(), Vector3(4, 0, 0));
  EXPECT_EQ(oriented->GetTransform()->Forward(), Vector3::Right);
  // Deleting the whole entity hides the copy just as removing its component does.
  world.Engine().DeleteEntity(arrow);
  EXPECT_FALSE(oriented->ActiveSelf());
}

TEST(PoseEffects, ReleasedShotShowsItsTargetPosition) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon();
  auto& effect = world.AddBehaviour<PointEffectComponent>(weapon);
  effect.Prefab = GameObject::Prefab("Target", [](GameObject&) {});
  effect.Lifetime = 1;
  FireReleasedEvent shot;
  shot.Position = {7, 0, 9};
  world.Engine().ScheduleEvent(shot, weapon);
  // The copy is there as soon as the event has been scheduled, without a frame in between.
  Ref<GameObject> target = Named("Target (copy)").at(0);
  EXPECT_EQ(target->GetTransform()->Position(), Vector3(7, 0, 9));
  // Just past the lifetime of 1 s.
  world.Run(1.1f);
  EXPECT_FALSE(target->ActiveSelf());
}

TEST(PoseEffects, KindSelectsThePrefab) {
  EffectWorld world;
  auto& table = world.AddBehaviour<KindPrefabsComponent>(world.Engine().CreateEntity("Table"));
  std::array prefabs{&table.PrefabA, &table.PrefabB, &table.PrefabC, &table.PrefabD,
                     &table.PrefabE, &table.PrefabF, &table.PrefabG};
  // The prefabs share a name, so that one search counts the copies of all of them, while each
  // remains a distinct object for the comparisons.
  for (Ref<GameObject>* prefab : prefabs) *prefab = GameObject::Create("Prefab");
  struct Case {
    int Kind, SubKind;
    // A reference to the table's slot, so a case always compares with what the table holds.
    Ref<GameObject>& Prefab;
  };
  // The numbers do not follow the letters: kinds 0, 1 and 2 select C, B and A. Kind 4 is split
  // further by its sub-kind, 1 for E and 2 for F.
  for (const Case& c :
       {Case{0, 0, table.PrefabC}, Case{1, 0, table.PrefabB}, Case{2, 0, table.PrefabA}, Case{3, 0, table.PrefabD},
        Case{4, 1, table.PrefabE}, Case{4, 2, table.PrefabF}, Case{6, 2, table.PrefabG}}) {
    IEntity& entity = world.Engine().CreateEntity("Entity");
    entity.AddComponentOf<EffectKindComponent>([&](EffectKindComponent& kind) {
      kind.Kind = static_cast<std::uint8_t>(c.Kind);
      kind.SubKind = static_cast<std::uint8_t>(c.SubKind);
    });
    // The choice is made when the kind is added, before the entity has a pose. The pose added next
    // completes what a copy needs.
    EXPECT_EQ(entity.GetComponentOf<SelectedPrefabComponent>().Prefab, c.Prefab) << c.Kind;
    entity.AddComponentOf<EffectPoseComponent>([](auto& pose) { pose.Position = {1, 2, 3}; });
  }
  EXPECT_EQ(Named("Prefab (copy)").size(), 7u) << "each stands at its place";
  IEntity& changing = world.Engine().CreateEntity("Entity");
  // The pose comes first this time, so the order of the two components does not matter.
  changing.AddComponentOf<EffectPoseComponent>();
  for (auto [kind, prefab] : {std::pair(0, table.PrefabC), {1, table.PrefabB}}) {
    changing.AddComponentOf<EffectKindComponent>([&](auto& its) { its.Kind = static_cast<std::uint8_t>(kind); });
    EXPECT_EQ(changing.GetComponentOf<PosePrefabComponent>().Prefab, prefab);
    changing.RemoveComponentOf<EffectKindComponent>();
    world.Frame();
    // The seven copies from the cases above remain; the one for this entity no longer counts.
    EXPECT_EQ(Named("Prefab (copy)").size(), 7u) << "it goes with its kind";
  }
  IEntity& unknown = world.Engine().CreateEntity("Entity");
  unknown.AddComponentOf<EffectKindComponent>([](auto& kind) { kind.Kind = 5; });
  // Kind 5 has no entry, and then no prefab component is added at all, not even an empty one.
  EXPECT_FALSE(unknown.HasComponentOf<SelectedPrefabComponent>());
}
