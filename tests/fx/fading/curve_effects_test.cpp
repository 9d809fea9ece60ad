/*
 * Checks effects whose values follow a curve over time, by advancing a small runtime in known
 * steps and comparing volume, scale, light and material values. The first test covers curves that
 * end and start again on activation. The second covers a looping curve on a material, which is
 * either changed directly or left alone in favour of the object's own copy.
 */
#include "fx/fading/curve_effects.h"

#include <gtest/gtest.h>

#include "platform/graphics/camera.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/machine/quality.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

const std::string GlowShader =
    Shader::Define({.Name = "CurveTest", .Properties = {{"Strength", PropertyKind::Float, 0.25}}});

}  // namespace

TEST(CurveEffects, RestartAtEachActivation) {
  Runtime runtime;
  Ref<GameObject> object = GameObject::Create("Effect", [](GameObject& object) {
    object.AddComponent<AudioSource>()->SetVolume(0.8f);
    object.AddComponent<AudioVolumeCurve>();
    object.AddComponent<Light>();
    object.AddComponent<ShadowedLightIntensityCurve>()->CastShadows = true;
    object.AddComponent<ScaleCurve>()->Scale = 3;
    object.AddComponent<Projector>();
    object.GetTransform()->SetLocalScale({1, 2, 1});
  });
  Ref<AudioSource> sound = object->GetComponent<AudioSource>();
  Ref<Light> light = object->GetComponent<Light>();
  object->GetComponent<ShadowedLightIntensityCurve>()->Duration = 2;
  EXPECT_EQ(sound->Volume(), 0);
  EXPECT_EQ(object->GetTransform()->LocalScale(), Vector3::Zero);
  // Half of the curve has passed: the volume is 0.5 * 0.8 = 0.4, the height 0.5 * 2 * 3 = 3 and
  // the projector's size 0.5 * 3 = 1.5.
  runtime.Advance(0.5f, 0.125f);
  EXPECT_NEAR(sound->Volume(), 0.4f, 1e-5f);
  EXPECT_NEAR(object->GetTransform()->LocalScale().Y, 3, 1e-4f);
  EXPECT_NEAR(object->GetComponent<Projector>()->OrthographicSize, 1.5f, 1e-4f);
  runtime.Advance(0.5f, 0.125f);
  // One second of the light's two has passed, hence half its intensity.
  EXPECT_NEAR(light->Intensity, 0.5f, 1e-5f);
  EXPECT_EQ(light->Shadows, LightShadows::Soft);
  runtime.Advance(2, 0.125f);
  EXPECT_NEAR(sound->Volume(), 0.8f, 1e-5f);
  sound->SetVolume(0.3f);  // the curve is over and no longer changes the volume
  runtime.Frame(0.125f);
  EXPECT_NEAR(sound->Volume(), 0.3f, 1e-5f);

  object->SetActive(false);
  object->SetActive(true);
  EXPECT_EQ(object->GetTransform()->LocalScale(), Vector3::Zero);
  runtime.Frame(0.5f);
  // The volume heads for the initial 0.8 again, not for the 0.3 set meanwhile, which would give
  // 0.15 here.
  EXPECT_NEAR(sound->Volume(), 0.4f, 1e-5f);
}

TEST(CurveEffects, SharedMaterialGetsItsOriginalValueBack) {
  for (bool isShared : {true, false}) {
    Runtime runtime;
    Ref<Material> material = New<Material>(Shader::Find(GlowShader));
    Ref<GameObject> object = GameObject::Create("Effect", [&](GameObject& object) {
      object.AddComponent<Projector>()->Material = material;
      auto curve = object.AddComponent<MaterialFloatCurve>();
      curve->UseSharedMaterial = isShared;
      curve->Loop = true;
    });
    runtime.Frame(0.5f);
    EXPECT_NEAR(object->GetComponent<Projector>()->Material->GetFloat("Strength"), 0.5f, 1e-5f);
    // A curve on the object's own copy leaves the given material at its default of 0.25.
    EXPECT_NEAR(material->GetFloat("Strength"), isShared ? 0.5f : 0.25f, 1e-5f);
    runtime.Frame(0.5f);
    runtime.Frame(0.25f);  // the curve has restarted
    // After 1.25 seconds the loop is at t = 0.25, where 3t² - 2t³ gives 0.1875 - 0.03125 =
    // 0.15625.
    EXPECT_NEAR(object->GetComponent<Projector>()->Material->GetFloat("Strength"), 0.15625f, 1e-5f);
    object->SetActive(false);
    EXPECT_NEAR(material->GetFloat("Strength"), 0.25f, 1e-5f);
  }
}
