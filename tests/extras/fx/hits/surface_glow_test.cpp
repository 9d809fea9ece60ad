/*
 * Steps a colour fader frame by frame and reads the result back from the material of a child's
 * renderer.
 */
#include "extras/fx/hits/surface_glow.h"

#include <gtest/gtest.h>

#include "fx/effect_world.h"
#include "fx/screen/screen_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/runtime/runtime.h"

using namespace game;
using namespace test;

TEST(SurfaceGlow, TheColourApproachesItsTargetInEachFrame) {
  Runtime runtime;
  Ref<GameObject> object = GameObject::Create("Lamp");
  Ref<MeshRenderer> renderer = object->Child("Look")->AddComponent<MeshRenderer>();
  renderer->SetMaterial(New<Material>(ScreenTestShader()));
  auto fader = object->AddComponent<MaterialColorFader>();
  fader->BaseColor = {1, 0.5f, 0, 1};
  fader->Intensity = 2;
  fader->On = true;
  runtime.Frame(0.05f);
  auto color = [&] { return renderer->Material()->GetColor(MaterialColorFader::ColorProperty); };
  // The target is base colour times intensity, (2, 1, 0, 2). A frame of 0.05 s closes half of the
  // gap, so the colour goes from zero to (1, 0.5, 0, 1) and then to (1.5, 0.75, 0, 1.5).
  EXPECT_EQ(color(), Color(1, 0.5f, 0, 1));
  runtime.Frame(0.05f);
  EXPECT_EQ(color(), Color(1.5f, 0.75f, 0, 1.5f));
  fader->On = false;
  // A frame this long covers the whole gap in one step, with no overshoot.
  runtime.Frame(0.2f);
  EXPECT_EQ(color(), Color::Black);
}
