
/*
 * Runs the blur capture, the screen overlay and the colour fader for a few frames and reads the
 * results from global textures, the draw log and the material. The last test links a behaviour to
 * its entity without running a frame. The effects share one shader with two passes, which is
 * defined during static initialisation and later found by its name.
 */
#include <gtest/gtest.h>

#include "fx/effect_world.h"
#include "fx/hits/surface_glow.h"
#include "fx/screen/screen_blur.h"
#include "fx/screen/screen_effect_entity.h"
#include "fx/screen/screen_overlay.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/testing.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

const std::string ScreenShader = Shader::Define({.Name = "ScreenTest", .Passes = 2});
Ref<Shader> ScreenTestShader() { return Shader::Find(ScreenShader); }

}  // namespace

TEST(ScreenBlur, KeepsItsTexturesWhileTheScreenKeepsItsShape) {
  Runtime runtime;
  GameObject::Create("Capture", [](GameObject& object) {
    object.AddComponent<Camera>();
    auto blur = object.AddComponent<ScreenBlurCapture>();
    blur->BlurSpread = 2;
    blur->ReplacementShader = blur->BlurShader = ScreenTestShader();
  });
  runtime.Frame(0.1f);
  Ref<RenderTexture> first = *ScreenBlurCapture::CaptureTexture;
  EXPECT_EQ(first->Width(), 1920);
  EXPECT_EQ((*ScreenBlurCapture::BlurTexture)->Height(), 540);
  EXPECT_EQ(Shader::GetGlobalTexture(ScreenBlurCapture::CaptureProperty), first);
  // 1280 by 720 has fewer pixels but the same 16:9 shape, so the texture of the first frame has to
  // stay in use.
  ScreenData().Width = 1280;
  ScreenData().Height = 720;
  runtime.Frame(0.1f);
  EXPECT_EQ(*ScreenBlurCapture::CaptureTexture, first);
  // 1280 by 1024 is 5:4, another shape, so this frame must make a new texture and destroy the old
  // one. The Ref named first turns false because its object is gone, not merely unused.
  ScreenData().Height = 1024;
  runtime.Frame(0.1f);
  EXPECT_EQ((*ScreenBlurCapture::CaptureTexture)->Height(), 1024);
  EXPECT_FALSE(first);  // freed
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST(ScreenOverlay, IsOnlyForGoodQuality) {
  // At level 1 the target ends up inactive and the last draw has a strength of 0. At level 2 the
  // target stays active and the draw uses the full 0.75.
  for (int level : {1, 2}) {
    Runtime runtime;
    QualitySettings::SetQualityLevel(level);
    Ref<GameObject> target = GameObject::Create("Target");
    GameObject::Create("Camera", [&](GameObject& object) {
      object.AddComponent<Camera>();
      auto effect = object.AddComponent<ScreenOverlayEffect>();
      effect->OverlayShader = ScreenTestShader();
      effect->Strength = 0.75f;
      effect->Target = target->GetTransform();
    });
    runtime.Frame(0.1f);
    EXPECT_EQ(target->ActiveSelf(), level == 2);
    ASSERT_FALSE(DrawLog::Records().empty());
    EXPECT_EQ(DrawLog::Records().back().Values.GetFloat(ScreenOverlayEffect::StrengthProperty), level == 2 ? 0.75f : 0);
  }
}

TEST(MaterialColorFader, ComesNearerWithEachFrame) {
  Runtime runtime;
  Ref<GameObject> object = GameObject::Create("Lamp");
  Ref<MeshRenderer> renderer = object->Child("Look")->AddComponent<MeshRenderer>();
  renderer->SetMaterial(New<Material>(ScreenTestShader()));
  auto fader = object->AddComponent<MaterialColorFader>();
  fader->BaseColor = {1, 0.5f, 0, 1};
  fader->Intensity = 2;
  fader->On = true;
  // The goal is the base colour times the intensity, so 2 for red. The first frame covers half the
  // way from 0 to 2 and gives 1; the second covers half of the rest and gives 1.5.
  runtime.Frame(0.05f);
  auto color = [&] { return renderer->Material()->GetColor(MaterialColorFader::ColorProperty); };
  EXPECT_EQ(color(), Color(1, 0.5f, 0, 1));
  runtime.Frame(0.05f);
  EXPECT_EQ(color(), Color(1.5f, 0.75f, 0, 1.5f));
  fader->On = false;
  // One long frame has to land exactly on black, without going past it.
  runtime.Frame(0.2f);
  EXPECT_EQ(color(), Color::Black);
}

TEST(ScreenEffects, BecomePartOfTheirEntity) {
  test::EffectWorld world;
  Ref<GameObject> object = GameObject::Create("Effect");
  Ref<ScreenEffectBehaviour> binding = object->AddComponent<ScreenEffectBehaviour>();
  IEntity& entity = world.Engine().CreateEntity("Effect");
  entity.AddComponentOf<ScreenEffectMarker>();
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
  EXPECT_EQ(binding->Entity.get(), &entity);
}
