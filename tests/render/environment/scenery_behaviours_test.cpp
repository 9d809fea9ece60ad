/*
 * Checks small scene behaviours one by one: a flickering lamp, a sign, a sound, a timer, shadow
 * twins, and a camera pass with a view switch. Several are set up in the callback of Create(), so
 * their fields are in place when the object comes alive. The tests then run frames and read the
 * objects back, or the list of drawn passes.
 */
#include "render/environment/scenery_behaviours.h"

#include "render/environment/map_graphics.h"
#include "render/postfx/fx_scene.h"
#include "services/pools/timed_deactivation.h"

using namespace test;
using Scenery = FxScene;

TEST_F(Scenery, ALampFlickersInBursts) {
  Ref<LightFlicker> lamp;
  GameObject::Create("Lamp", [&](GameObject& object) {
    object.AddComponent<Light>()->Intensity = 50;
    lamp = object.AddComponent<LightFlicker>();
    // The two ends of each range are equal, so the random draws cannot change the times.
    lamp->PauseRange = {3.5f, 3.5f};
    lamp->BurstRange = {2.5f, 2.5f};
    lamp->ShortRange = {0.5f, 0.5f};
    lamp->LongDimRange = {1.5f, 1.5f};
    lamp->LongDimChance = 1;
  });
  // Lets a frame last the full second that is asked for below.
  Clocks().MaximumDelta = 1;
  std::string seen;
  for (int second = 0; second < 12; ++second) {
    runtime.Frame(1);
    seen += lamp->Light->Intensity == 50 ? '#' : lamp->Light->Intensity == 2 ? '.' : '?';
  }
  // A wait ends at the first frame after it: the opening pause of 3.5 s at the fourth frame, the
  // one begun at the eighth at the twelfth.
  EXPECT_EQ(seen, "###.#..####.");
  // The last frame was a dim one, so the full intensity has to be restored here.
  lamp->SetEnabled(false);
  EXPECT_EQ(lamp->Light->Intensity, 50);
}

TEST_F(Scenery, ASignTurnsToTheCamera) {
  view->GetTransform()->SetPosition({3, 4, 0});
  Ref<LookAtCamera> sign = GameObject::Create("Sign")->AddComponent<LookAtCamera>();
  Frame();
  // The camera is 5 away, hence 3/5 and 4/5. With yaw alone the height is dropped and (1, 0)
  // remains.
  EXPECT_THAT(sign->GetTransform()->Forward(), IsAbout(0.6f, 0.8f));
  sign->YawOnly = true;
  Frame();
  EXPECT_THAT(sign->GetTransform()->Forward(), IsAbout(1, 0));
}

TEST_F(Scenery, ASoundStartsAtItsEntryUnlessItPlays) {
  for (bool isLate : {false, true}) {
    Ref<AudioSource> source;
    GameObject::Create("Sound", [&](GameObject& object) {
      source = object.AddComponent<AudioSource>();
      source->Clip = New<AudioClip>("Wind", 10.0f);
      Ref<AudioStartOnce> starter = object.AddComponent<AudioStartOnce>();
      starter->Source = source;
      starter->UseSecondEntry = isLate;
    });
    // The first entry already plays during creation, the second not before the next frame.
    EXPECT_EQ(source->IsPlaying(), !isLate);
    Frame();
    EXPECT_TRUE(source->IsPlaying());
  }
}

TEST_F(Scenery, EachActivationStartsANewDelay) {
  Ref<GameObject> flash =
      GameObject::Create("Flash", [](GameObject& o) { o.AddComponent<TimedDeactivation>()->Delay = 0.11f; });
  Frame(3);
  // The delay outlasts three frames but not four. If the time already counted were kept, the next
  // three frames would use it up.
  flash->SetActive(false);
  flash->SetActive(true);
  Frame(3);
  EXPECT_TRUE(flash->ActiveSelf());
  Frame();
  EXPECT_FALSE(flash->ActiveSelf());

  flash->SetActive(true);
  flash->GetComponent<TimedDeactivation>()->SetEnabled(false);
  Frame(8);
  EXPECT_TRUE(flash->ActiveSelf());
}

TEST_F(Scenery, TaggedMeshesGetOneShadowTwinEach) {
  auto addMesh = [](GameObject& object) {
    object.Tag = TaggedShadowCasters::CasterTag;
    object.GetTransform()->SetLocalPosition({1, 2, 3});
    object.AddComponent<MeshFilter>()->SetSharedMesh(New<Mesh>());
    object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(FxShader("Copy")));
  };
  Ref<GameObject> house = GameObject::Create("House", addMesh), roof = house->Child("Roof", addMesh);
  Ref<GameObject> ruin = GameObject::Create("Ruin", addMesh);
  ruin->GetComponent<Renderer>()->Enabled = false;
  view->AddComponent<TaggedShadowCasters>();
  Frame();
  EXPECT_EQ(ruin->GetTransform()->ChildCount(), 0);
  ASSERT_EQ(roof->GetTransform()->ChildCount(), 1);
  const Ref<Transform> twin = roof->GetTransform()->GetChild(0);
  // House and roof each sit at (1, 2, 3) in their parent, which puts the roof at (2, 4, 6); the
  // twin adds no offset.
  EXPECT_EQ(twin->Position(), Vector3(2, 4, 6));
  EXPECT_EQ(twin->GetComponent<Renderer>()->ShadowCastingMode, ShadowCasting::ShadowsOnly);
  EXPECT_EQ(twin->GetComponent<MeshFilter>()->SharedMesh(), roof->GetComponent<MeshFilter>()->SharedMesh());

  // The level is read before each tap, so L is seen to switch from 500 to 100 and back.
  for (int lod : {500, 100, 500}) {
    EXPECT_EQ(*Shader::GlobalMaximumLod, lod);
    Tap(KeyCode::L);
    Frame(2);
  }
}

TEST_F(Scenery, APassTakesThePictureThroughItsShaderAndAPairShowsOneSide) {
  Ref<GameObject> other = GameObject::Create("Other view", [](GameObject& object) {
    object.AddComponent<Camera>();
    object.AddComponent<MaterialPassEffect>()->Shader = FxShader("Sepia");
  });
  const ObjectPairToggle views{camera, other};
  views.ShowSecond();
  Frame();
  EXPECT_EQ(Story(), "Sepia screen");
  EXPECT_FALSE(view->ActiveSelf());
  views.ShowFirst();
  EXPECT_TRUE(view->ActiveSelf() && !other->ActiveSelf());
}
