/*
 * Checks things that are made beside a vehicle's model: an object placed where the vehicle stands,
 * a mesh copy with a single material, and a group of sounds. The placed object and the sounds
 * appear once the entity has PartsShownMarker, at the position of the model. Taking the marker
 * away ends them, the object by the next frame and the sounds after a fade. The mesh copy is made
 * by a direct call.
 */
#include "extras/fx/vehicle_model/persistent_model.h"

#include "audio/mixing/audio_fader.h"
#include "battle/vehicle/body/combined_parts.h"
#include "fx/vehicle_model/model_parts_world.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/testing.h"

using namespace test;
using PersistentModelTest = SceneEffectsTest;

TEST_F(PersistentModelTest, PersistentObjectStaysWhereTheVehicleAppeared) {
  Ref<GameObject> model = GameObject::Create("Model");
  // The turn of 90 degrees makes forward point along Right. The scale of 2 would show up in the
  // crater if it were copied or inherited from the model.
  model->GetTransform()->SetPose({1, 2, 3}, Quaternion::Euler(0, 90, 0));
  model->GetTransform()->SetLocalScale({2, 2, 2});
  IEntity& tank = world.Engine().CreateEntity("Tank");
  tank.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  tank.AddComponent(Make<PersistentObjectPrefab>(
      "Prefab", [](auto& source) { source.Prefab = GameObject::Prefab("Crater", [](GameObject&) {}); }));
  // The scene object and the prefab are added first, so the pose and the source of the copy are
  // known when the marker arrives.
  tank.AddComponentOf<PartsShownMarker>();
  Ref<GameObject> crater = tank.GetComponentOf<PersistentObjectComponent>().Object;
  EXPECT_EQ(crater->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_LT(Vector3::Distance(crater->GetTransform()->Forward(), Vector3::Right), 1e-5f);
  EXPECT_EQ(crater->GetTransform()->LossyScale(), Vector3::One);
  tank.RemoveComponentOf<PartsShownMarker>();
  world.Frame();
  // A Ref to a destroyed object tests as false.
  EXPECT_FALSE(crater);
}

TEST_F(PersistentModelTest, StaticCopyUsesOneMaterialInAllSlots) {
  Ref<SkinnedMeshRenderer> source = Make<SkinnedMeshRenderer>("Source", [&](SkinnedMeshRenderer& look) {
    look.SharedMesh = New<Mesh>();
    look.SetSharedMaterials({NewMaterial(), NewMaterial(), NewMaterial()});
  });
  Ref<StaticMeshCopy> copy =
      Make<StaticMeshCopy>("Copy", [&](StaticMeshCopy& made) { made.Shader = NewShader("Ice"); });
  copy->CopyFrom(source->GetGameObject());
  auto materials = copy->GetComponent<MeshRenderer>()->SharedMaterials();
  EXPECT_EQ(materials, std::vector(3, materials[0]));
  // The comparison relies on NewShader giving the same shader for the same name.
  EXPECT_EQ(materials[0]->Shader(), NewShader("Ice"));
  EXPECT_FALSE(copy->ClearCompanionFlag());
}

TEST_F(PersistentModelTest, SoundsFadeOutAfterTheVehicleIsRemoved) {
  Ref<PersistentSoundPrefab> source = Make<PersistentSoundPrefab>("Source", [](PersistentSoundPrefab& made) {
    made.Prefab = GameObject::Prefab("Hum", [](GameObject& hum) {
                    Ref<PersistentSoundGroup> group = hum.AddComponent<PersistentSoundGroup>();
                    hum.Child("Fader", [&](GameObject& child) {
                      Ref<DestroyingAudioFader> fader = child.AddComponent<DestroyingAudioFader>();
                      fader->Source = child.AddComponent<AudioSource>();
                      // A clip of 100 seconds can't run out during the test, so the silence at the
                      // end has to come from the fade.
                      fader->Source->Clip = New<AudioClip>("Hum", 100.0f);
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
  tank.RemoveComponentOf<PartsShownMarker>();
  Run(0.5f);
  // After 0.5 seconds the fade is still running. By 1.2 seconds it is over and the whole group is
  // gone, although the fader's target is the child.
  EXPECT_TRUE(group);
  Run(0.7f);
  EXPECT_FALSE(group);
}
