/*
 * Checks the tables of the disk kernel effect and then a frame in which it works together with the
 * separable blur on the same object.
 */
#include "extras/render/postfx/standalone/disk_kernel.h"

#include "extras/render/postfx/standalone/blurs.h"
#include "render/postfx/fx_scene.h"

using namespace test;
using testing::ElementsAre;
using DiskKernelTest = FxScene;

TEST_F(DiskKernelTest, TheDiskKernelControlsTheBlurOnTheSameObject) {
  EXPECT_THAT(DiskKernelEffect::BuildKernel(),
              ElementsAre(IsAbout(0, 0, 2, 0.089f), IsAbout(0, 0.2857f, 1.9166f, 0.1751f),
                          IsAbout(0.4949f, 0.2857f, 1.6413f, 0.1702f), IsAbout(0.7423f, -0.4286f, 1.0302f, 0.1102f)));
  EXPECT_EQ(DiskKernelEffect::NearestSample(4, 4, 4, {{-1, 0}, {1, 0}}), 0);
  const Ref<Texture2D> rotation = DiskKernelEffect::MakeRotationTexture();
  // The texels hold the cosine and sine of an angle: 45 degrees here, and -78.75 degrees in the
  // next check.
  EXPECT_THAT(rotation->GetPixel(1, 0), IsWithin(Vector4(0.707f, 0.707f, 0, 1), 0.005f));
  EXPECT_THAT(rotation->GetPixel(3, 3), IsWithin(Vector4(0.195f, -0.981f, 0, 1), 0.005f));

  view->AddComponent<DiskKernelEffect>();
  // Adding the kernel effect also brought this blur. Without iterations, just its pass to half
  // size remains.
  view->GetComponent<SeparableBlurFx>()->BlurIterations = 0;
  Frame();
  EXPECT_EQ(Story(), "DiskKernel:0 1920x1080, QuickBlur:0 960x540, copy 1920x1080, DiskKernel:1 screen");
  EXPECT_NEAR(LastDraw().Values.GetFloat("_ScreenScale"), 0.97428f, 1e-4f);
  // The same weight as in the fourth entry of the kernel above.
  EXPECT_NEAR(LastDraw().Values.GetVector("_Sample3").W, 0.1102f, 1e-4f);
}
