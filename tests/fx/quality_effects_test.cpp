/*
 * Checks what graphics quality changes in a scene: depth texture mode, post effects, render
 * scaling, particle emission and hidden objects. Each test sets the level before it creates the
 * objects, because they are configured as they start, and then compares the result with the values
 * expected for that level.
 */
#include "fx/quality_effects.h"

#include <gtest/gtest.h>

#include "fx/vehicle_model/object_modes.h"
#include "model/options/game_settings.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/light.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "render/camera/appearance_camera_hook.h"
#include "render/camera/render_scale_camera.h"
#include "render/postfx/post_fx_driver.h"

using namespace test;
using namespace game;

TEST(QualityEffects, DepthTextureSwitchAppliesToOneLevelOnly) {
  for (int level : {1, 2}) {
    Runtime runtime;
    QualitySettings::SetQualityLevel(level);
    Ref<Camera> camera = GameObject::Create("Camera", [](GameObject& object) {
                           object.Tag = "MainCamera";
                           object.AddComponent<Camera>();
                         })->GetComponent<Camera>();
    Ref<Light> light = GameObject::Create("Light")->AddComponent<Light>();
    // Starts disabled, so finding it enabled later proves that the switch did it.
    light->SetEnabled(false);
    auto change = GameObject::Create("Switch")->AddComponent<QualityDepthTextureSwitch>();
    change->QualityLevel = 2;
    change->DepthTextureMode = DepthTexture::DepthNormals;
    change->Behaviours = {light};
    runtime.Frame(0.1f);
    EXPECT_EQ(light->Enabled(), level == 2);
    EXPECT_EQ(camera->DepthTextureMode, level == 2 ? DepthTexture::DepthNormals : DepthTexture::None);
  }
}

using QualityEffectsTest = ObjectModesTest;

TEST_F(QualityEffectsTest, CameraEffectsDependOnTheQuality) {
  struct Case {
    int Level;
    std::vector<int> Models;
    int Method;
  };
  Ref<Camera> camera = MainCamera();
  // Each case lists the level, the numbers of the post effect models that must be on, and the
  // anti-aliasing method.
  for (const Case& each : {Case{0, {}, 0}, Case{3, {3, 10, 11, 12, 14}, 0}, Case{5, {3, 4, 10, 11, 12, 14}, 1}}) {
    QualitySettings::SetQualityLevel(each.Level);
    // The profile stands for an asset used by several cameras; the effects have to work on their
    // own copy, so its models must stay disabled throughout.
    Ref<PostFxProfile> shared = New<PostFxProfile>();
    Ref<QualityCameraEffects> effects = Make<QualityCameraEffects>("View", [&](QualityCameraEffects& made) {
      made.GetGameObject()->AddComponent<Camera>();
      made.GetGameObject()->AddComponent<PostFxDriver>()->Profile = shared;
      for (auto extra :
           {&QualityCameraEffects::BehaviourA, &QualityCameraEffects::BehaviourB, &QualityCameraEffects::BehaviourC}) {
        made.*extra = made.GetGameObject()->AddComponent<AppearanceCameraHook>();
      }
    });
    world.Frame();
    std::vector<int> on;
    for (int model = 1; model <= PostFxProfile::Count; ++model) {
      if (effects->Profile->Model(model).Enabled()) on.push_back(model);
      EXPECT_FALSE(shared->Model(model).Enabled());
    }
    EXPECT_EQ(on, each.Models) << "level " << each.Level;
    // The cast relies on model 3 being the anti-aliasing model. Its method is checked even at
    // level 0, where the model is off.
    EXPECT_EQ(static_cast<AntiAliasFxModel&>(effects->Profile->Model(3)).Settings.Method, each.Method);
    // The main camera outlives the loop, so the component it gets at level 0 must be gone again at
    // level 3.
    EXPECT_EQ(static_cast<bool>(camera->GetComponent<RenderScaleCamera>()), each.Level == 0);
    Object::DestroyImmediate(effects->GetGameObject());
  }

  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings::Instance.Get()->ParticleQuality = 1;
  Ref<ParticleQualityScaler> scaler = Make<ParticleQualityScaler>("Smoke", [](ParticleQualityScaler& made) {
    made.Scales = {0.25f, 0.5f};
    ParticleEmission& emission = made.GetGameObject()->AddComponent<ParticleSystem>()->Emission;
    emission.RateOverTimeMultiplier = 13;
    emission.RateOverDistanceMultiplier = 0.5f;
    emission.Bursts = {{0, 1, 9}};
  });
  world.Frame();
  const ParticleEmission& emission = scaler->GetComponent<ParticleSystem>()->Emission;
  // Quality 1 selects the scale 0.5, and fractions are dropped: 13 becomes 6 and the burst maximum
  // 9 becomes 4. The burst minimum stays at 1 instead of falling to 0, and the rate over distance
  // keeps its 0.5.
  EXPECT_EQ(emission.RateOverTimeMultiplier, 6);
  EXPECT_EQ(emission.RateOverDistanceMultiplier, 0.5f);
  EXPECT_EQ(emission.Bursts[0].MinCount, 1);
  EXPECT_EQ(emission.Bursts[0].MaxCount, 4);
}

// Counts how often instances are enabled. The counter is static and survives a Runtime, so the
// test resets it for each level.
struct WakefulBehaviour : Behaviour {
  FIELDS(Behaviour)
  static inline int Woken = 0;
  void OnEnable() override { ++Woken; }
};

TEST(QualityEffects, HiddenObjectsDoNotStartTheirBehaviours) {
  for (int level : {1, 2}) {
    Runtime runtime;
    QualitySettings::SetQualityLevel(level);
    WakefulBehaviour::Woken = 0;
    // Both components are added while the object is being created, so it can be hidden before the
    // second one is ever enabled.
    GameObject::Create("Stones", [](GameObject& stones) {
      stones.AddComponent<QualityLevelObject>()->HideAtOrBelow = 1;
      stones.AddComponent<WakefulBehaviour>();
    });
    // Level 1 is at the limit and hides the object, giving 0 calls; level 2 shows it, giving 1.
    EXPECT_EQ(WakefulBehaviour::Woken, level - 1);
  }
}
