/*
 * Follows a box from the sky to the ground and checks its position, tilt, canopy, effect and
 * countdown at known times. Drop builds the entity from its components, and the state of the fall
 * is there as soon as it returns; the tests then let time pass and compare with values worked out
 * from the settings. The place of the box depends on the time since its start, so backdating the
 * start puts it further along. Effects are pooled only once AddMap has run, which therefore comes
 * before Drop where reuse matters.
 */
#include "battle/world/boxes/dropped_box.h"

#include <gtest/gtest.h>

#include "battle/world/objects/prefab_instance.h"
#include "framework/framework_test.h"
#include "framework/system.h"
#include "model/battle/value_components.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/renderer.h"
#include "platform/physics/collider.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"

using namespace game;
using test::BattleWorld;

namespace {

struct EntityNode : Node {
  Has<EntityRegisteredComponent> IsRegistered;
};

/// A box of 2 m, dropped from 20 m at 5 m/s, under a canopy of 6 m.
class DroppedBoxTest : public testing::Test {
 protected:
  // With the defaults the fall takes 20 / 5 = 4 s. A secondsAgo of 4.8 gives a box that has
  // already landed, and a height of 5 shortens the fall to 1 s.
  IEntity& Drop(float secondsAgo = 0, float height = 20) {
    IEntity& box = world.Engine().CreateEntity("Box");
    box.AddComponentOf<BoxDropSettings>([](BoxDropSettings& settings) {
      settings.FallSpeed = 5;
      settings.SpinRate = 20;
      settings.SwingFrequency = 2;
      settings.SwingAmplitude = 15;
      settings.AlignSpeed = 10;
    });
    box.AddComponentOf<BoxDropTimeComponent>([&](auto& drop) { drop.StartTime = GameTime::Now() - secondsAgo; });
    box.AddComponentOf<BoxPositionComponent>([&](auto& place) { place.Position = {3, height, 0}; });
    box.AddComponentOf<BoxRotationComponent>();
    box.AddComponentOf<BoxLifetimeComponent>([](auto& life) { life.Lifetime = 10; });
    box.AddComponentOf<BoxAppearTimeComponent>([](BoxAppearTimeComponent& appearance) {
      appearance.StartTime = GameTime::Now();
      appearance.Duration = 2;
    });
    Ref<GameObject> looks = GameObject::Create("Looks");
    Ref<BoxCanopySource> canopy = looks->AddComponent<BoxCanopySource>();
    canopy->Canopy = canopyPrefab;
    Ref<BoxEffectSource> effect = looks->AddComponent<BoxEffectSource>();
    effect->Effect = smokePrefab;
    box.AddComponent(canopy);
    box.AddComponent(effect);
    box.AddComponentOf<PrefabAssetComponent>([](auto& prefab) {
      prefab.Asset = GameObject::Prefab(
          "Box", [](GameObject& object) { object.AddComponent<BoxCollider>()->Size = Vector3(2, 2, 2); });
    });
    return box;
  }

  /// The canopy is inactive, like all effects from a pool.
  static Ref<GameObject> CanopyPrefab() {
    return GameObject::Prefab("Canopy", [](GameObject& canopy) {
      canopy.SetActive(false);
      Ref<Mesh> mesh = New<Mesh>();
      // One triangle is enough: its corners reach from 0 to 6 in y, which makes the mesh 6 m high.
      mesh->SetVertices({{-1, 0, 0}, {1, 6, 0}, {1, 0, 1}});
      mesh->SetTriangles({0, 1, 2});
      canopy.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
      canopy.AddComponent<MeshRenderer>();
    });
  }
  static Ref<GameObject> SmokePrefab() {
    return GameObject::Prefab("Smoke", [](GameObject& smoke) {
      // Position and scale differ from the usual 0 and 1, so that a test can tell whether a reused
      // effect got back those of its prefab.
      smoke.GetTransform()->SetLocalPosition({0, 1, 0});
      smoke.GetTransform()->SetLocalScale({2, 2, 2});
    });
  }
  /// Adds a map. From then on, effects come from pools.
  void AddMap() {
    IEntity& map = world.Engine().CreateEntity("Map");
    map.AddComponentOf<SceneObjectComponent>([](auto& scene) { scene.GameObject = GameObject::Create("Map"); });
    map.AddComponentOf<MapRootComponent>();
  }
  static std::vector<Ref<GameObject>> ActiveCanopies() {
    std::vector<Ref<GameObject>> active;
    for (const Ref<MeshRenderer>& look : Object::FindObjectsOfType<MeshRenderer>()) {
      if (look->GetGameObject()->Name().starts_with("Canopy")) active.push_back(look->GetGameObject());
    }
    return active;
  }
  static Transform& Place(IEntity& box) {
    return *box.GetComponentOf<PrefabInstanceComponent>().Instance->GetTransform();
  }

  BattleWorld world{[](IEngineService& engine) { test::InstallChosen(engine, {"RegisterBoxTemplate"}); }};
  // Declared after world, so they are made when it exists and released before it is gone.
  Ref<GameObject> canopyPrefab = CanopyPrefab(), smokePrefab = SmokePrefab();
};

}  // namespace

TEST_F(DroppedBoxTest, SwingsUnderItsCanopyAndLandsUpright) {
  world.LevelGround();
  IEntity& box = Drop();
  const BoxFallState& fall = box.GetComponentOf<BoxFallState>();
  EXPECT_FLOAT_EQ(fall.FallDuration, 4);
  EXPECT_EQ(fall.TiltDuration, 0);
  EXPECT_FLOAT_EQ(fall.HangDistance, 3 + 2) << "half the canopy and the box, measured while it was inactive";
  Ref<GameObject> canopy = box.GetComponentOf<CanopyComponent>().Canopy;
  EXPECT_TRUE(canopy->ActiveSelf());

  float widest = 0;
  for (int i = 0; i < 20; ++i) {
    world.Run(0.1f);
    widest = std::max(widest, std::fabs(Place(box).Position().Z));
  }
  // Takes the time from the clock instead of assuming 2 s, since the height must match to 1 mm. It
  // comes to about 20 - 5 * 2 = 10 m, whatever the swing.
  float time = GameTime::Now() - box.GetComponentOf<BoxDropTimeComponent>().StartTime;
  EXPECT_NEAR(Place(box).Position().Y, 20 - 5 * time, 0.001f);
  // The box hangs 5 m below its pivot, so at 15 degrees it is 5 * sin 15 = 1.29 m to the side.
  // Samples 0.1 s apart can miss the peak a little, hence the wide tolerance.
  EXPECT_NEAR(widest, 5 * std::sin(15 * Mathf::Deg2Rad), 0.1f);
  EXPECT_FALSE(box.HasComponentOf<FallDoneMarker>());

  // Brings the box to about 4.1 s, just past its landing. With a TiltDuration of 0 the tilt is
  // done by then too.
  world.Run(2.1f);
  EXPECT_TRUE(box.HasComponentOf<TiltDoneMarker>());
  EXPECT_LT(canopy->GetTransform()->LocalScale().Y, 1) << "it folds";
  EXPECT_LT(Vector3::Distance(Place(box).Position(), {3, 0, 0}), 0.01f);
  EXPECT_NEAR(Place(box).EulerAngles().Y, 80, 0.01f) << "4 s at 20 degrees/s";
  EXPECT_NEAR(Place(box).Up().Y, 1, 0.0001f);
  world.Run(0.7f);
  EXPECT_FALSE(canopy) << "it is not needed any more";
}

TEST_F(DroppedBoxTest, FallsSmoothlyAfterDaysOfPlaying) {
  world.LevelGround();
  Clocks().Real += 100 * 3600.0;  // as a float, the clock now has steps of 1/32 s
  IEntity& box = Drop();
  world.Frame();
  for (int frame = 0; frame < 100; ++frame) {
    const float before = Place(box).Position().Y;
    world.Frame();
    // A frame of 1/60 s is shorter than a clock step of 1/32 s. A fall computed from a float clock
    // would stand still in some frames and drop 0.16 m in others, instead of 0.083 m in each.
    EXPECT_NEAR(before - Place(box).Position().Y, 5 / 60.0f, 0.001f) << frame;
  }
}

TEST_F(DroppedBoxTest, TiltsOntoASlopeAlsoWhenFramesAreLong) {
  world.Ground({0, 0, 0}, {80, 2, 80}, {0, 0, 20});
  // One second after the landing the tilt is half done, at 10 degrees, with 1 s to go. The 80
  // short frames allow 1.33 s for that, while a single frame of 1.5 s goes past the end and must
  // still stop at 20 degrees.
  for (float frame : {1 / 60.0f, 1.5f}) {
    IEntity& box = Drop();
    const BoxFallState& fall = box.GetComponentOf<BoxFallState>();
    EXPECT_NEAR(fall.TiltDuration, 2, 0.001f) << "20 degrees at 10 degrees/s";
    EXPECT_GT(fall.RestPosition.Y, fall.LandingPoint.Y);
    world.Run(fall.FallDuration + 1);
    EXPECT_TRUE(box.HasComponentOf<LandedMarker>());
    EXPECT_NEAR(Vector3::Angle(Place(box).Up(), Vector3::Up), 10, 1);
    for (int i = 0; i < 80 && !box.HasComponentOf<TiltDoneMarker>(); ++i) world.Frame(frame);
    EXPECT_LT(Vector3::Angle(Place(box).Up(), fall.LandingNormal), 6);
    EXPECT_NEAR(Vector3::Angle(Place(box).Up(), Vector3::Up), 20, 0.5f);
    world.Engine().DeleteEntity(box);
  }
}

TEST_F(DroppedBoxTest, ReusedCanopiesAndSmokeLookLikeNew) {
  AddMap();
  world.Ground({0, 0, 0}, {80, 2, 80}, {0, 0, 20});
  // It fell for 4 s and tilts until 6 s, so at 4.8 s it is on the ground but not yet at rest.
  IEntity& tilting = Drop(4.8f);
  EXPECT_TRUE(tilting.HasComponentOf<LandedMarker>());
  EXPECT_TRUE(ActiveCanopies().empty()) << "it landed before the player joined";

  Ref<GameObject> used;
  for (int i = 0; i < 3; ++i) {
    IEntity& box = Drop();
    Ref<GameObject> smoke = box.GetComponentOf<BoxEffectComponent>().Effect;
    // The first pass has nothing to compare with. Later ones get the same object back, so its
    // place and scale must be restored and its one link turned to the new box, without a second
    // link beside it.
    EXPECT_TRUE(i == 0 || smoke == used);
    used = smoke;
    EXPECT_EQ(smoke->GetTransform()->LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(smoke->GetTransform()->LocalPosition(), Vector3(0, 1, 0));
    ASSERT_EQ(smoke->GetComponents<EffectEntityLink>().size(), 1);
    EXPECT_EQ(smoke->GetComponent<EffectEntityLink>()->Entity.get(), &box);
    EXPECT_EQ(ActiveCanopies().size(), 1);
    // Long enough for 4 s of falling and 2 s of tilting.
    world.Run(6);
    EXPECT_TRUE(ActiveCanopies().empty());
    EXPECT_FALSE(smoke->ActiveSelf());
    world.Engine().DeleteEntity(box);
    world.Frame();
  }
}

TEST_F(DroppedBoxTest, LandsImmediatelyUnderARoofOrWhenThePlayerJoinsLate) {
  world.LevelGround();
  IEntity& late = Drop(10);
  EXPECT_TRUE(late.HasComponentOf<DescentSkippedMarker>());
  EXPECT_FALSE(late.HasComponentOf<CanopyComponent>());
  world.Run(0.1f);
  EXPECT_EQ(Place(late).Position(), Vector3(3, 0, 0));

  GameObject::Create("Roof", [](GameObject& roof) {
    roof.Layer = 23;
    // The roof hangs 20 m above the drop point, not between the box and the ground, and the box
    // skips its descent all the same.
    roof.GetTransform()->SetPosition({3, 40, 0});
    roof.AddComponent<BoxCollider>()->Size = Vector3(10, 1, 10);
  });
  IEntity& covered = Drop();
  world.Run(0.1f);
  EXPECT_TRUE(covered.HasComponentOf<DescentSkippedMarker>());
  EXPECT_EQ(Place(covered).Position(), Vector3(3, 0, 0));
}

TEST_F(DroppedBoxTest, FallsEvenWithoutACanopyOrCollider) {
  world.LevelGround();
  auto drop = [&](const std::function<void(GameObject&)>& buildModel) -> IEntity& {
    IEntity& box = world.Engine().CreateEntity("Box");
    box.AddComponentOf<BoxDropSettings>([](auto& settings) { settings.FallSpeed = 10; });
    box.AddComponentOf<BoxDropTimeComponent>([](auto& drop) { drop.StartTime = GameTime::Now(); });
    box.AddComponentOf<BoxPositionComponent>([](auto& place) { place.Position = {3, 10, 0}; });
    box.AddComponentOf<BoxRotationComponent>();
    box.AddComponentOf<PrefabAssetComponent>(
        [&](auto& prefab) { prefab.Asset = GameObject::Prefab("Model", buildModel); });
    return box;
  };
  // Each box falls 10 m at 10 m/s and so lands after 1 s. One has no collider, one gets its canopy
  // source in mid-air, and one has a source that names no canopy.
  IEntity& shapeless = drop([](GameObject&) {});
  IEntity& late = drop([](GameObject& box) { box.AddComponent<BoxCollider>(); });
  IEntity& bare = drop([](GameObject& box) { box.AddComponent<BoxCollider>(); });
  bare.AddComponent(GameObject::Create("Kind")->AddComponent<BoxCanopySource>());
  world.Run(0.5f);
  Ref<BoxCanopySource> look = GameObject::Create("Late kind")->AddComponent<BoxCanopySource>();
  look->Canopy = canopyPrefab;
  late.AddComponent(look);
  EXPECT_TRUE(late.HasComponentOf<CanopyComponent>());

  // Without a position the canopy goes as well. The start time stays as it was, so at 1.2 s this
  // box is down together with the others.
  late.RemoveComponentOf<BoxPositionComponent>();
  EXPECT_FALSE(late.HasComponentOf<CanopyComponent>());
  late.AddComponentOf<BoxPositionComponent>([](auto& place) { place.Position = {6, 10, 0}; });
  EXPECT_TRUE(late.HasComponentOf<CanopyComponent>()) << "the server has sent the position again";
  world.Run(0.7f);
  for (IEntity* box : {&shapeless, &late, &bare}) {
    EXPECT_TRUE(box->HasComponentOf<FallDoneMarker>());
    EXPECT_NEAR(Place(*box).Position().Y, 0, 0.01f);
  }
  world.Run(0.7f);
  EXPECT_TRUE(ActiveCanopies().empty());
}

TEST_F(DroppedBoxTest, StaysWhereItWasDroppedWithoutGround) {
  IEntity& box = Drop();
  // With nothing to land on the fall lasts 0 s, which leaves the box at its drop height.
  EXPECT_EQ(box.GetComponentOf<BoxFallState>().FallDuration, 0);
  world.Run(0.2f);
  EXPECT_EQ(Place(box).Position(), Vector3(3, 20, 0));
  EXPECT_EQ(Place(box).Up(), Vector3::Up);
}

TEST_F(DroppedBoxTest, CanStillChangeWhenItsBattleIsOver) {
  IEntity& box = Drop();
  box.RemoveComponentOf<BoxRotationComponent>();
  // The object in the scene goes while its entity lives on, so the rotation added below finds no
  // transform to turn and must cope with that.
  Object::Destroy(Place(box).GetGameObject());
  world.Run(0.1f);
  EXPECT_NO_THROW(box.AddComponentOf<BoxRotationComponent>());
}

TEST_F(DroppedBoxTest, GrowsAndCountsDownAndLeavesItsEffectBehind) {
  world.LevelGround();
  IEntity& box = Drop(0, 5);  // lands after one second
  EXPECT_FLOAT_EQ(Place(box).LocalScale().X, 1);
  Ref<GameObject> effect = box.GetComponentOf<BoxEffectComponent>().Effect;
  EXPECT_EQ(effect->GetComponent<EffectEntityLink>()->Entity.get(), &box);
  world.Run(0.9f);
  float time = GameTime::Now() - box.GetComponentOf<BoxDropTimeComponent>().StartTime;
  // The box grows from 0.5 to 1 over the 2 s of Duration, a quarter per second: after 0.9 s its
  // scale is 0.5 + 0.9 / 4 = 0.725.
  EXPECT_NEAR(Place(box).LocalScale().X, 0.5f + time / 4, 0.001f);
  EXPECT_NEAR(box.GetComponentOf<FloatValueComponent>().Value, 10 - time, 0.001f);
  EXPECT_FALSE(box.GetComponentOf<BoxEffectComponent>().Detached);

  world.Run(0.6f);
  EXPECT_TRUE(box.GetComponentOf<BoxEffectComponent>().Detached);
  world.Engine().DeleteEntity(box);
  world.Frame();
  ASSERT_TRUE(effect) << "it belongs to an entity of its own by now";
  EXPECT_NEAR(effect->GetTransform()->LocalScale().X, 0.5f, 0.1f);
  world.Run(0.7f);
  // No map was added, so there is no pool to go back to and the effect is destroyed instead of
  // being switched off.
  EXPECT_FALSE(effect);
}

TEST_F(DroppedBoxTest, TheTemplateIsLoadedForABattleWithBoxes) {
  auto document = HandMadeNode::Of({});
  static_cast<HandMadeConfig&>(*Injected<IConfigProvider>()).Documents.Add("battle/dropped_box", document);
  std::size_t before = IEngine::Select<EntityNode>().size();
  world.Engine().CreateEntity("Battle").AddComponentOf<BoxesAnnouncedComponent>();
  // One new entity is the battle itself, the other the template, which is there at once without a
  // frame.
  EXPECT_EQ(IEngine::Select<EntityNode>().size(), before + 2);
}
