/*
 * Checks the light shafts through the logged draws of two frames, first with the default settings
 * and then with a light behind the camera, no depth texture and the lowest quality.
 */
#include "render/postfx/standalone/light_shafts.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using LightShaftsTest = FxScene;

TEST_F(LightShaftsTest, ShaftsGrowInEachStepAndNeedALightInFrontOfTheCamera) {
  Ref<LightShaftsFx> shafts = view->AddComponent<LightShaftsFx>();
  Frame();
  // Draw 0 is another step, so ++i starts at draw 1. The offsets there are 2.5 / 768 times 1, 6,
  // 12 and 18.
  for (int i = 0; float steps : {1, 6, 12, 18}) {
    EXPECT_FLOAT_EQ(Draw("LightShafts", ++i).Values.GetVector(BlurOffsetsId).X, 2.5f * steps / 768);
  }
  EXPECT_THAT(LastDraw().Values.GetVector("_LightColor"), IsAbout(1.15f, 1.15f, 1.15f, 1.15f));

  shafts->LightTransform = GameObject::Create("Sun")->GetTransform();
  shafts->LightTransform->SetPosition({0, 0, -5});
  shafts->UseDepthTexture = false;
  shafts->Resolution = shafts->RadialBlurIterations = 0;
  shafts->BlendMode = 1;
  Frame();
  EXPECT_EQ(Story("LightShafts"),
            "LightShafts:3 480x270, LightShafts:1 480x270, LightShafts:1 480x270, LightShafts:4 screen");
  EXPECT_EQ(Records(DrawKind::Clear)[0].Targets[0], Draw("LightShafts").Values.GetTexture("_Sky"));
  // The draws still take place, but a light behind the camera adds no colour.
  EXPECT_EQ(LastDraw().Values.GetColor("_LightColor"), Color::Clear);
}
