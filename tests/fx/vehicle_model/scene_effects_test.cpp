/*
 * Tries out the objects around a model: camera-facing signs, an auxiliary view, following
 * particles, timed sounds and effects, carried parts, static copies, maps, bounds and ground
 * samples. Some tests make a component and let frames pass; others put components on an entity and
 * read what the systems did, often with no frame between. The local fixture chooses those systems,
 * and ModelTest supplies the world and the builders. Where a result depends on time, the lengths
 * that are run lie shortly before and after the expected end.
 */
#include "audio/mixing/audio_fader.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/world/effects/effect_instance.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/motion/object_facing.h"
#include "fx/particles/particle_attraction.h"
#include "fx/screen/auxiliary_camera.h"
#include "fx/sounds/fading_sound.h"
#include "fx/timed_objects.h"
#include "fx/vehicle_model/carried_part.h"
#include "fx/vehicle_model/hierarchy_bounds.h"
#include "fx/vehicle_model/hub/hub_triggers.h"
#include "fx/vehicle_model/materials/image_material.h"
#include "fx/vehicle_model/model_world.h"
#include "fx/vehicle_model/persistent_model.h"
#include "fx/vehicle_model/world/ground_sampler.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/light.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/screen.h"
#include "platform/machine/testing.h"

using namespace test;

namespace {

// Local to the file through the unnamed namespace. model_parts_world.h has a class of this name in
// the namespace test, so including that header here would make the name ambiguous.
class SceneEffectsTest : public ModelTest {
 protected:
  SceneEffectsTest()
      : ModelTest({"PartMountSystem", "PartDropSystem", "PartLevelSystem", "PersistentSoundSystem",
                   "PersistentObjectSystem", "ModelSceneSystem", "PartRendererSystem", "ModelSlotSystem",
                   "AttachedObjectSystem"}) {}
};

}  // namespace

TEST_F(SceneEffectsTest, APivotTurnsItsObjectToTheCamera) {
  Ref<Transform> camera = MainCamera()->GetTransform();
  camera->SetEulerAngles({0, 90, 0});
  Ref<GameObject> parent = GameObject::Create("Parent");
  Ref<CameraFacingPivot> sign = parent->Child("Sign")->AddComponent<CameraFacingPivot>();
  world.Frame();
  ASSERT_TRUE(sign->Pivot);
  // The pivot is made by the component and hangs where the sign was created, below Parent.
  EXPECT_EQ(sign->Pivot->GetTransform()->Parent(), parent->GetTransform());
  // A yaw of 90 makes the camera look to the right, so a sign that faces it looks to the left.
  EXPECT_LT(Vector3::Distance(sign->GetTransform()->Forward(), Vector3::Left), 1e-5f);
}

TEST_F(SceneEffectsTest, TheAuxiliaryViewIsDrawnAsOftenAsStatedAlsoAfterSwitching) {
  Ref<Camera> main = MainCamera();
  Ref<AuxiliaryCameraTexture> view =
      Make<AuxiliaryCameraTexture>("View", [](auto& made) { made.ResolutionScale = 0.5f; });
  // Runs one second in 256 frames and counts those in which the camera is on. The frames are much
  // shorter than the time between two drawings, so the count is close to the rate.
  auto drawn = [&](bool moves) {
    int count = 0;
    for (int frame = 0; frame < 256; ++frame) {
      // Movement of the main camera doubles the rate: about 40 drawings a second against 20 at
      // rest.
      if (moves) main->GetTransform()->Translate({0.1f, 0, 0});
      world.Frame(1 / 256.0f);
      count += view->AuxCamera->Enabled();
    }
    return count;
  };
  EXPECT_NEAR(drawn(true), 40, 5);
  EXPECT_EQ(view->Texture->Width(), Mathf::RoundToInt(static_cast<float>(Screen::Width()) * 0.5f));
  // Switching off removes the camera and switching on brings one back. The rate must still be
  // about 40 afterwards, so nothing from the earlier rounds may add drawings of its own.
  for (int i = 0; i < 4; ++i) {
    view->SetEnabled(false);
    EXPECT_FALSE(view->AuxCamera);
    view->SetEnabled(true);
    world.Frame(1 / 256.0f);
  }
  EXPECT_NEAR(drawn(true), 40, 5);
  // This second is thrown away, so that the rate at rest is measured without what remains from the
  // movement.
  drawn(false);
  EXPECT_NEAR(drawn(false), 20, 3);
}

TEST_F(SceneEffectsTest, ParticlesFollowTheirTargetOneFrameLate) {
  Ref<Transform> target = GameObject::Create("Target")->GetTransform();
  Ref<ParticleFollow> smoke = Make<ParticleFollow>("Smoke", [&](ParticleFollow& made) {
    made.FollowTarget = target;
    // Without a speed of their own the particles move only through the target.
    made.GetGameObject()->AddComponent<ParticleSystem>()->Main.StartSpeed = 0;
  });
  world.Frame();
  smoke->Particles->Emit({.Position = Vector3(0, 1, 0), .Velocity = Vector3::Zero}, 1);
  std::vector<Particle> seen(1);
  target->SetPosition({3, 0, 0});
  // The target's step of 3 arrives in the second frame, and the third frame shows that it is added
  // once and not again.
  for (float x : {0.0f, 3.0f, 3.0f}) {
    world.Frame();
    smoke->Particles->GetParticles(seen);
    EXPECT_EQ(seen[0].Position.X, x);
  }
}

TEST_F(SceneEffectsTest, OnlyTheFirstThousandParticlesFollowAndNoneIsLost) {
  Ref<Transform> target = GameObject::Create("Target")->GetTransform();
  Ref<ParticleFollow> smoke = Make<ParticleFollow>("Smoke", [&](ParticleFollow& made) {
    made.FollowTarget = target;
    // Room for more than the 1500 that are emitted, so that the particle system's own limit does
    // not cut the number.
    made.GetGameObject()->AddComponent<ParticleSystem>()->Main.MaxParticles = 2000;
  });
  world.Frame();
  smoke->Particles->Emit({.Position = Vector3(0, 1, 0), .Velocity = Vector3::Zero}, 1500);
  target->SetPosition({3, 0, 0});
  // Two frames, because the target's step arrives one frame late.
  world.Frame();
  world.Frame();
  std::vector<Particle> seen(2000);
  ASSERT_EQ(smoke->Particles->GetParticles(seen), 1500);
  // Indices 0 to 999 are the thousand that follow; index 1000 is the first that stays.
  EXPECT_EQ(seen[999].Position.X, 3);
  EXPECT_EQ(seen[1000].Position.X, 0);
}

TEST_F(SceneEffectsTest, EffectsEndByThemselves) {
  Ref<GameObject> root = GameObject::Create("Root");
  // The component sits on the child, but with DestroyRoot the whole tree goes, which is why root
  // is checked.
  root->Child("Part")->AddComponent<TimedSelfDestroy>()->DestroyRoot = true;
  Ref<SoundInstance> sound = Make<SoundInstance>("Sound", [](SoundInstance& made) {
    made.Source = made.GetGameObject()->AddComponent<AudioSource>();
    made.Source->Clip = New<AudioClip>("Hum", 100.0f);
    made.FadeOutTime = 0.25f;
  });
  sound->PlayWithFade();
  Run(1.1f);
  // The fade of 0.25 s is over after the next run of 0.3 s, but the object outlives its sound for
  // a moment. It has to be gone about 0.67 s after this call.
  sound->FadeOutAndStop();
  Run(0.3f);
  EXPECT_FALSE(sound->IsPlaying());
  EXPECT_TRUE(sound);
  EXPECT_TRUE(root);
  // Run rounds up to whole steps, so root is still there at about 1.42 s and must be gone by 1.78
  // s.
  Run(0.35f);
  EXPECT_FALSE(sound);
  EXPECT_FALSE(root);
}

TEST_F(SceneEffectsTest, AnImageMirrorsAnotherWithAMaterialOfItsOwn) {
  Ref<Image> source = Make<Image>("Source"), target = Make<Image>("Target");
  source->SetType(ImageType::Filled);
  // Kept for comparison: the sync must give the target another material and not write into the one
  // it had.
  Ref<Material> before = target->Material();
  Ref<ImageMaterialSync> sync = Make<ImageMaterialSync>("Sync", [&](ImageMaterialSync& made) {
    made.TargetImage = target;
    made.SourceImage = source;
    made.Value = 0.5f;
  });
  world.Frame();
  EXPECT_EQ(target->Type(), ImageType::Filled);
  EXPECT_NE(target->Material(), before);
  EXPECT_EQ(target->Material()->GetFloat(ImageMaterialSync::ValueName), 0.5f);
  // A value above 1 is cut to 1, and reaching 1 ends the sync, so the 0.5 that is set afterwards
  // is not taken over.
  sync->Value = 1.5f;
  world.Frame();
  EXPECT_EQ(target->Material()->GetFloat(ImageMaterialSync::ValueName), 1);
  sync->Value = 0.5f;
  world.Frame();
  EXPECT_EQ(target->Material()->GetFloat(ImageMaterialSync::ValueName), 1) << "it has ended";

  Ref<GameObject> panel = GameObject::Create("Panel");
  panel->AddComponent<CanvasGroup>()->Alpha = 0.5f;
  Ref<GameObject> inner = panel->Child("Inner");
  inner->AddComponent<CanvasGroup>()->Alpha = 0.5f;
  inner->AddComponent<Image>();
  Ref<CanvasAlphaMaterial> faded = inner->AddComponent<CanvasAlphaMaterial>();
  world.Frame();
  // The alphas of nested groups multiply, 0.5 * 0.5 = 0.25, and the material gets what is missing
  // to 1, which is 0.75.
  EXPECT_EQ(faded->Material->GetFloat(CanvasAlphaMaterial::ValueName), 0.75f);
}

TEST_F(SceneEffectsTest, ACarriedPartTrailsBehindItsCarrierAndIsLaidDownUpright) {
  IEntity& tank = world.Engine().CreateEntity("Tank");
  tank.AddOwnGroup<VehicleGroupComponent>();
  Ref<Rigidbody> body = Make<Rigidbody>("Body");
  body->IsKinematic = true;
  // Far from the origin, so that the swing would turn if the jump to the carrier's place were
  // taken for a movement.
  body->GetTransform()->SetPosition({50, 0, 50});
  Ref<GameObject> mount = body->GetGameObject()->Child("Mount");
  tank.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
  tank.AddComponentOf<MountPointComponent>([&](auto& component) { component.Mount = mount->GetTransform(); });
  tank.AddComponentOf<PartOwnerLink>([&](auto& link) { link.Owner = tank.Share(); });

  Ref<GameObject> flag = GameObject::Create("Flag", [&](GameObject& object) {
    // The first child: GetChild(0) finds it below, raised to CarriedHeight.
    object.Child("Cloth");
    object.AddComponent<SwingCompanion>();
    object.AddComponent<PartMaterialHolder>()->Material = NewMaterial();
    object.AddComponent<TrailingPartSwing>()->PartObject = Ref<GameObject>(&object);
  });
  Ref<TrailingPartSwing> swing = flag->GetComponent<TrailingPartSwing>();
  IEntity& part = world.Engine().CreateEntity("Flag");
  part.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = flag; });
  part.AddComponentOf<PartOwnerLink>();
  part.AddComponent(Make<CarriedPartSettings>("Settings", [](auto& settings) { settings.CarriedHeight = 2; }));
  world.Frame();
  // Joining the tank's group is what mounts the flag. The parent, the positions and the level are
  // read with no frame between.
  part.JoinGroup<VehicleGroupComponent>(tank);
  EXPECT_EQ(flag->GetTransform()->Parent(), mount->GetTransform());
  EXPECT_EQ(flag->GetTransform()->LocalPosition(), Vector3(0.5f, 0, -1));
  EXPECT_EQ(flag->GetTransform()->GetChild(0)->LocalPosition(), Vector3(0, 2, 0));
  EXPECT_EQ(flag->GetComponent<PartMaterialHolder>()->Material->GetFloat("_Level"), 0.5f);
  Run(0.5f);
  EXPECT_EQ(swing->TargetYaw, 0) << "the carrier stands still, wherever it was mounted";
  EXPECT_EQ(swing->Yaw, 0);
  // One second along negative z, 6.4 units in all. The target yaw goes to the full half turn at
  // once, while the yaw itself follows slowly: 180 * (1 - 1/e) is about 114.
  for (int frame = 0; frame < 64; ++frame) {
    body->GetTransform()->Translate({0, 0, -0.1f});
    world.Frame(1 / 64.0f);
  }
  EXPECT_EQ(swing->TargetYaw, -180);
  // The inner fabs accepts a yaw that turned either way round.
  EXPECT_LT(std::fabs(std::fabs(swing->Yaw) - 113), 5) << "1 - 1/e of the way in a second";

  // Tilted first, so that standing upright after the drop is a result and not the state it already
  // had.
  flag->GetTransform()->SetEulerAngles({20, 30, 40});
  part.AddComponentOf<DropPointComponent>([](auto& place) { place.Position = {1, 2, 3}; });
  EXPECT_FALSE(flag->GetTransform()->Parent());
  EXPECT_EQ(flag->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_LT(Vector3::Distance(flag->GetTransform()->Up(), Vector3::Up), 1e-4f);
}

TEST_F(SceneEffectsTest, WhatAVehicleLeavesBehindStandsWhereItAppeared) {
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPose({1, 2, 3}, Quaternion::Euler(0, 90, 0));
  // The scale must not be passed on: the crater takes its position and direction from the model,
  // but its own scale stays one.
  model->GetTransform()->SetLocalScale({2, 2, 2});
  IEntity& tank = world.Engine().CreateEntity("Tank");
  tank.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  tank.AddComponent(Make<PersistentObjectPrefab>(
      "Prefab", [](auto& source) { source.Prefab = GameObject::Prefab("Crater", [](GameObject&) {}); }));
  tank.AddComponentOf<PartsShownMarker>();
  Ref<GameObject> crater = tank.GetComponentOf<PersistentObjectComponent>().Object;
  EXPECT_EQ(crater->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_LT(Vector3::Distance(crater->GetTransform()->Forward(), Vector3::Right), 1e-5f);
  EXPECT_EQ(crater->GetTransform()->LossyScale(), Vector3::One);
  tank.RemoveComponentOf<PartsShownMarker>();
  // A frame passes before the check, since destroying an object may wait for the end of the frame.
  world.Frame();
  EXPECT_FALSE(crater);
}

TEST_F(SceneEffectsTest, AStaticCopyHasOneMaterialInAllSlots) {
  Ref<SkinnedMeshRenderer> source = Make<SkinnedMeshRenderer>("Source", [&](SkinnedMeshRenderer& look) {
    look.SharedMesh = New<Mesh>();
    look.SetSharedMaterials({NewMaterial(), NewMaterial(), NewMaterial()});
  });
  Ref<StaticMeshCopy> copy =
      Make<StaticMeshCopy>("Copy", [&](StaticMeshCopy& made) { made.Shader = NewShader("Ice"); });
  copy->CopyFrom(source->GetGameObject());
  auto materials = copy->GetComponent<MeshRenderer>()->SharedMaterials();
  // The vector holds the first material three times: the copy needs as many slots as the source,
  // and they share one material instead of three.
  EXPECT_EQ(materials, std::vector(3, materials[0]));
  EXPECT_EQ(materials[0]->Shader(), NewShader("Ice"));
  EXPECT_FALSE(copy->ClearCompanionFlag());
}

TEST_F(SceneEffectsTest, AnEffectThatHidItselfGoesBackToItsPoolAndIsPlayedAgain) {
  Ref<GameObject> map = GameObject::Create("Map");
  IEntity& entity = world.Engine().CreateEntity("Map");
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = map; });
  entity.AddComponentOf<MapRootComponent>([&](auto& root) { root.Root = map; });
  Ref<GameObject> prefab = GameObject::Prefab("Cloud", [](GameObject& cloud) {
    cloud.AddComponent<EffectFadeHub>()->AutoStopMode = 0;
    cloud.Child("Trigger")->AddComponent<HubPlayTrigger>();
  });
  auto show = [&] {
    // The instance is written into the request while the event is handled, so the request has to
    // be a named object that can be read after the call.
    EffectInstanceRequest request;
    request.Prefab = prefab;
    request.Lifetime = prefab->GetComponent<EffectFadeHub>()->Lifetime;
    world.Engine().ScheduleEvent(request, entity);
    request.Instance->SetParent(nullptr);
    request.Instance->GetGameObject()->SetActive(true);
    return request.Instance;
  };
  Ref<Transform> first = show();
  // At 4.2 s the first cloud is hidden, but its lifetime still runs, so the next request gets
  // another instance. At 10.2 s the first is back in the pool and is handed out again.
  world.Run(4.2f);
  EXPECT_FALSE(first->GetGameObject()->ActiveSelf()) << "it has stopped by itself";
  EXPECT_NE(show(), first) << "its time is not over yet";
  world.Run(6);
  EXPECT_EQ(show(), first);
  // Played again, it has to last as long as the first time: still active after 3.9 s and hidden by
  // 4.2 s.
  world.Run(3.9f);
  EXPECT_TRUE(first->GetGameObject()->ActiveSelf());
  world.Run(0.3f);
  EXPECT_FALSE(first->GetGameObject()->ActiveSelf());
}

TEST_F(SceneEffectsTest, AMapFollowsTheOptionsAndTellsWhatIsSeenOfIt) {
  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings::Instance.Get()->DecorationShadows = false;
  Ref<GameObject> map = GameObject::Create("Map"), bird = GameObject::Create("Bird");
  bird->AddComponent<OptionalSceneObject>();
  Ref<Renderer> tree = map->Child("Tree")->AddComponent<MeshRenderer>();
  Ref<ShadowCasterPair> pair = tree->GetGameObject()->AddComponent<ShadowCasterPair>();
  pair->Renderer = tree;
  pair->ShadowObject = map->Child("Shadow")->GetTransform();
  map->AddComponent<TrackedObjectRoot>();
  Ref<GameObject> hidden = map->Child("Glass");
  hidden->AddComponent<MeshRenderer>();
  // Glass has a renderer just as the tree has, so it is this mark that keeps it out of the list.
  hidden->AddComponent<TrackingExclusion>();
  IEntity& entity = world.Engine().CreateEntity("Map");
  // Adding the root sets everything off, so the options, the marks and the children have to be
  // complete before this line.
  entity.AddComponentOf<MapRootComponent>([&](auto& root) { root.Root = map; });
  EXPECT_FALSE(tree->ReceiveShadows);
  EXPECT_FALSE(pair->ShadowObject->GetGameObject()->ActiveSelf());
  EXPECT_FALSE(bird->ActiveSelf());
  struct TrackedNode : Node {
    Has<TrackedObjectsComponent> Tracked;
  };
  auto tracked = IEngine::NodesOfType<TrackedNode>();
  ASSERT_EQ(tracked.size(), 1u);
  EXPECT_EQ(tracked[0].Tracked->Objects, std::vector<Ref<Renderer>>{tree});
  world.Engine().DeleteEntity(entity);
  EXPECT_TRUE(IEngine::NodesOfType<TrackedNode>().empty()) << "they go with their map";
}

TEST_F(SceneEffectsTest, WhatAModelsPrefabBringsStandsBelowItAndGoesWithIt) {
  struct PlaceNode : Node {
    Has<ModelSlotComponent> Place;
  };
  Ref<GameObject> model = GameObject::Create("Model");
  IEntity& entity = world.Engine().CreateEntity("Model");
  Ref<ModelSlotSource> source = model->AddComponent<ModelSlotSource>();
  source->Slot = model->Child("Slot")->GetTransform();
  Ref<AttachedObjectPrefab> extra = model->AddComponent<AttachedObjectPrefab>();
  // The prefab is held by its Light and not by its object, so the component is fetched once the
  // object has been built.
  extra->Prefab =
      GameObject::Prefab("Lamp", [](GameObject& lamp) { lamp.AddComponent<Light>(); })->GetComponent<Light>();
  entity.AddComponent(source);
  entity.AddComponent(extra);
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  auto places = IEngine::NodesOfType<PlaceNode>();
  ASSERT_EQ(places.size(), 1u);
  EXPECT_EQ(places[0].Place->Slot, source->Slot);
  Ref<Component> lamp = entity.GetComponentOf<AttachedObjectComponent>().Instance;
  EXPECT_TRUE(lamp->GetComponent<Light>());
  EXPECT_EQ(lamp->GetTransform()->Parent(), model->GetTransform());
  world.Engine().DeleteEntity(entity);
  EXPECT_TRUE(IEngine::NodesOfType<PlaceNode>().empty());
}

TEST_F(SceneEffectsTest, SoundsOfTheirPlaceFadeOutAfterTheVehicleHasGone) {
  Ref<PersistentSoundPrefab> source = Make<PersistentSoundPrefab>("Source", [](PersistentSoundPrefab& made) {
    made.Prefab = GameObject::Prefab("Hum", [](GameObject& hum) {
                    Ref<PersistentSoundGroup> group = hum.AddComponent<PersistentSoundGroup>();
                    hum.Child("Fader", [&](GameObject& child) {
                      Ref<DestroyingAudioFader> fader = child.AddComponent<DestroyingAudioFader>();
                      fader->Source = child.AddComponent<AudioSource>();
                      fader->Source->Clip = New<AudioClip>("Hum", 100.0f);
                      // The fader's target is the child, yet the group above it must disappear as
                      // well.
                      fader->Target = Ref<Object>(&child);
                      group->Faders = {fader};
                    });
                  })->GetComponent<PersistentSoundGroup>();
  });
  IEntity& tank = world.Engine().CreateEntity("Tank");
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({1, 2, 3});
  tank.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  tank.AddComponent(source);
  tank.AddComponentOf<PartsShownMarker>();
  Ref<PersistentSoundGroup> group = tank.GetComponentOf<PersistentSoundComponent>().Group;
  EXPECT_EQ(group->GetTransform()->Position(), Vector3(1, 2, 3));
  Run(1.1f);
  EXPECT_TRUE(group->Faders[0]->Source->IsPlaying());
  // The tank's entity stays and only the marker goes. The group must still exist 0.5 s later to
  // fade out, and be gone after about 1.2 s.
  tank.RemoveComponentOf<PartsShownMarker>();
  Run(0.5f);
  EXPECT_TRUE(group);
  Run(0.7f);
  EXPECT_FALSE(group);
}

TEST_F(SceneEffectsTest, AModelHasOneReferenceToItsOwner) {
  IEntity& owner = world.Engine().CreateEntity("Owner");
  IEntity& model = world.Engine().CreateEntity("Model");
  Ref<GameObject> object = GameObject::Create("Model");
  model.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
  // The old reference is taken off first, so the second link is a change of owner on the same
  // model. On the first call there is nothing to remove.
  auto link = [&](IEntity& to) {
    model.RemoveComponentIfPresent<OwnerRefComponent>();
    model.AddComponentOf<OwnerRefComponent>([&](auto& ref) { ref.Owner = to.Share(); });
  };
  link(owner);
  link(model);
  EXPECT_EQ(object->GetComponents<ModelEntityRef>().size(), 1u);
  EXPECT_EQ(model.GetComponentOf<ModelEntityRef>().Entity.get(), &model);
}

TEST_F(SceneEffectsTest, BoundsHoldWhatCanBeTouched) {
  Ref<GameObject> root = GameObject::Create("Root");
  root->AddComponent<MeshRenderer>();
  HierarchyBounds bounds;
  bounds.Gather({root});
  // A renderer alone gives no bounds, since these come from colliders, but it is still listed.
  EXPECT_EQ(bounds.Bounds(), Bounds());
  EXPECT_EQ(bounds.Renderers().size(), 1u);
  root->AddComponent<BoxCollider>()->Enabled = false;
  Ref<GameObject> child = root->Child("Child")->Child("Deep");
  child->GetTransform()->SetPosition({4, 0, 0});
  child->AddComponent<BoxCollider>();
  Ref<GameObject> other = GameObject::Create("Other");
  other->AddComponent<BoxCollider>()->Size = {2, 2, 2};
  bounds.Gather({root, other});
  // Deep reaches from 3.5 to 4.5 in x and Other from -1 to 1. Together that is -1 to 4.5, with the
  // centre at 1.75 and a size of 5.5; y and z keep the 2 of Other.
  EXPECT_EQ(bounds.Bounds(), Bounds({1.75f, 0, 0}, {5.5f, 2, 2}));
}

TEST_F(SceneEffectsTest, TheCellsOfAMaskLieOnTheFirstUncoveredGround) {
  auto ground = [&](const char* name, const Vector3& place, const Vector3& size, int lightmap) {
    return Make<BoxCollider>(name, [&](BoxCollider& box) {
      box.GetTransform()->SetPosition(place);
      box.Size = size;
      box.GetGameObject()->AddComponent<MeshRenderer>()->LightmapIndex = lightmap;
    });
  };
  Ref<Collider> low = ground("Low", {0, -1, 0}, {40, 2, 40}, 3);
  Ref<Collider> roof = ground("Roof", {-8, 1.5f, -8}, {2, 0.2f, 2}, -1);  // over the first cell
  Ref<Texture2D> picture = New<Texture2D>(4, 4);
  for (int x = 0; x < 4; ++x) {
    for (int y = 0; y < 4; ++y) picture->SetPixel(x, y, Color(x == 0 ? 0.5f : 1, 0, 0));
  }
  MaskCellSampler mask;
  // Read back from the picture, because a texture may store 0.5 as a slightly different number and
  // the comparison is right at the limit.
  float threshold = picture->GetPixel(0, 0).R;
  mask.Init(picture, threshold, false);
  EXPECT_EQ(mask.Cells.size(), 12u);
  // The flag turns the choice round: without it the 12 brighter pixels count, with it the 4 of the
  // column x = 0. The cells of the first call must not remain, or there would be 16.
  mask.Init(picture, threshold, true);
  ASSERT_EQ(mask.Cells.size(), 4u);
  EXPECT_EQ(mask.Cells[1], Vector2(0, 1));

  GroundSampler sampler;
  sampler.Init({{low, roof}, Bounds(Vector3::Zero, {16, 2, 16})}, mask);
  // A cell is 16 / 4 = 4 wide and 4 deep, so the 4 cells cover 4 * 16 = 64.
  EXPECT_EQ(sampler.CoveredArea(), 64);
  auto samples = sampler.SampleAll(mask.Cells);
  ASSERT_EQ(samples.size(), 4u);
  // Cell (0, 0) is sampled at the corner of the bounds, x = z = -8. The roof's top there is 1.5 +
  // 0.1 = 1.6, which is above the bounds' top of 1, so the search has to start higher than the
  // bounds.
  EXPECT_LT(Vector3::Distance(samples[0].Point, {-8, 1.6f, -8}), 1e-4f) << "the roof covers the ground";
  EXPECT_EQ(samples[0].LightmapIndex, -1);
  // Cell (0, 1) lies one cell of 4 further along z. The roof ends at z = -7, so here the low
  // ground is hit, whose top is at -1 + 1 = 0.
  EXPECT_LT(Vector3::Distance(samples[1].Point, {-8, 0, -4}), 1e-4f);
  EXPECT_EQ(samples[1].LightmapIndex, 3);
}
