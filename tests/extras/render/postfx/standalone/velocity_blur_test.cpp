/*
 * Checks the passes of the velocity blur for its filters and the matrices from which it gets the
 * movement of the camera. It also covers the extra camera for excluded layers and what is
 * forgotten when the object is switched off.
 */
#include "extras/render/postfx/standalone/velocity_blur.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using testing::ElementsAre;
using VelocityBlurTest = FxScene;

TEST_F(VelocityBlurTest, EachFilterHasItsPasses) {
  Ref<VelocityBlurFx> blur = view->AddComponent<VelocityBlurFx>();
  SystemInfo::SupportsComputeShaders = false;
  const Ints passes[] = {{6}, {0, 5}, {0, 2, 3, 4}, {0, 2, 3, 4}, {0, 2, 3, 7}};
  for (int filter = 0; filter < 5; ++filter) {
    blur->FilterType = filter;
    blur->MaxVelocity = 20;
    Frame();
    EXPECT_EQ(Passes("VelocityBlur"), passes[filter]) << filter;
    EXPECT_EQ(LastDraw().Values.GetFloat("_MaxRadius"), filter < 2 ? 20 : 10) << filter;
  }
  SystemInfo::SupportsComputeShaders = true;
  blur->FilterType = VelocityBlurFx::TiledCompute;
  blur->ExcludedLayers = 1 << 9;
  Frame();
  EXPECT_EQ(Passes("VelocityBlurCompute"), (Ints{0, 1, 2}));
  const DrawRecord excluded = Records(DrawKind::Camera).back();
  EXPECT_EQ(excluded.Camera->CullingMask, 1 << 9);
  // The extra camera draws the excluded layers into the target of the first blur pass.
  EXPECT_EQ(excluded.Targets, Draw("VelocityBlur").Targets);
  blur->SetEnabled(false);
  // The extra camera belongs to the effect and goes when it is disabled.
  EXPECT_FALSE(excluded.Camera);
}

TEST_F(VelocityBlurTest, PassesTheMatrixOfTheLastFrame) {
  Ref<VelocityBlurFx> blur = view->AddComponent<VelocityBlurFx>();
  Frame();
  view->GetTransform()->SetPosition({1, 0, 0});
  Frame();
  // Returns where a point 10 units ahead of the camera was on the screen in the last frame. The
  // inverse is inverted again to get the current projection.
  auto shift = [] {
    const PropertyValues values = LastDraw().Values;
    const Vector3 ahead = values.GetMatrix("_InverseViewProjection")
                              .Inverse()
                              .MultiplyPoint(Camera::Main()->GetTransform()->TransformPoint({0, 0, 10}));
    return values.GetMatrix("_ToPrevious").MultiplyPoint(ahead).X;
  };
  // One unit to the side at a distance of 10, with a field of view of 60 degrees: 1 / (10 * tan 30
  // * 16 / 9) = 0.0974.
  EXPECT_NEAR(shift(), 0.0974f, 1e-3f);
  // Switching the object off and on drops the old matrix, so the jump to 5 causes no blur.
  view->SetActive(false);
  view->GetTransform()->SetPosition({5, 0, 0});
  view->SetActive(true);
  Frame();
  EXPECT_NEAR(shift(), 0, 1e-3f);

  blur->FilterType = VelocityBlurFx::CameraMotion;
  view->GetTransform()->SetEulerAngles({0, 6, 0});
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_BlurDirection"), IsWithin(Vector4(0, 144), 0.1f));
}
