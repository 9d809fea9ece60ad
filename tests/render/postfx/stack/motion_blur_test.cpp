/*
 * Checks motion blur by its recorded passes and global shader values. The first frame just passes
 * the picture on; later frames go through velocity tiles, frame blending or both, depending on the
 * shutter angle and the blending strength.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using MotionBlurTest = StackScene;

TEST_F(MotionBlurTest, SkipsTheFirstFrameThenWorksInTiles) {
  On<MotionBlurFxModel>().Settings.SampleCount = 200;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  Frame();
  EXPECT_EQ(Story("MotionBlur"),
            "MotionBlur:0 1920x1080, MotionBlur:1 960x540, MotionBlur:2 480x270, MotionBlur:2 240x135, MotionBlur:3 "
            "34x19, MotionBlur:4 34x19, MotionBlur:5 screen");
  // The radius of 54 rounds up to tiles of 56 pixels, or 7 steps of 8: 1920x1080 / 56 gives 34x19,
  // and the offset is -(7 - 1) / 2 = -3.
  EXPECT_EQ(Shader::GetGlobalFloat("_MaxRadius"), 54);
  EXPECT_EQ(Shader::GetGlobalFloat("_TileLoops"), 7);
  EXPECT_THAT(Shader::GetGlobalVector("_TileOffset"), IsAbout(-3, -3));
  EXPECT_EQ(Shader::GetGlobalFloat("_SampleLoops"), 64);
  EXPECT_EQ(camera->DepthTextures(), 5);
}

TEST_F(MotionBlurTest, BlendsTheLastFramesByTheirAge) {
  auto& settings = On<MotionBlurFxModel>().Settings;
  settings = {.ShutterAngle = 0, .FrameBlending = 1};
  Frame(3);
  const Ref<RenderTexture> last = Draw("MotionBlur", 1).Targets[0];
  Frame();
  EXPECT_EQ(Passes("MotionBlur"), (Ints{7, 6}));
  EXPECT_EQ(Shader::GetGlobalTexture("_Luma1"), last);
  EXPECT_NEAR(Shader::GetGlobalFloat("_Weight1"), std::exp(-16 / 30.0f), 1e-4f);
  EXPECT_NEAR(Shader::GetGlobalFloat("_Weight2"), std::exp(-32 / 30.0f), 1e-4f);
  // Of the three earlier frames the first stored nothing, so there is no third frame to weigh.
  EXPECT_EQ(Shader::GetGlobalFloat("_Weight3"), 0);
  camera->Render();
  EXPECT_EQ(Passes("MotionBlur"), (Ints{7, 6, 7}));

  Lacks(RenderTextureFormat::R8);
  driver->ResetTemporalEffects();
  settings.ShutterAngle = 90;
  Frame();
  EXPECT_EQ(Passes("MotionBlur"), (Ints{0, 1, 2, 2, 3, 4, 5, 8}));
  EXPECT_EQ(OpenTemporaries(), 1);
}
