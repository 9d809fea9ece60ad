/*
 * Checks the effects that darken corners or blur the picture: occlusion, plain blurs, velocity
 * blur and depth of field. The suites are aliases of one fixture. A test sets up an effect, draws
 * frames and reads the log, where the order of the passes shows which path the effect took for its
 * settings and the abilities of the machine. Settings out of range and missing shaders are tried
 * as well, and some tests hold references to see that an effect destroys what it made.
 */
#include "render/postfx/fx_scene.h"
#include "render/postfx/standalone/ambient_occlusion.h"
#include "render/postfx/standalone/blurs.h"
#include "render/postfx/standalone/depth_of_field.h"
#include "render/postfx/standalone/disk_kernel.h"
#include "render/postfx/standalone/unsharp_contrast.h"
#include "render/postfx/standalone/velocity_blur.h"

using namespace test;
using testing::ElementsAre;
using Shading = FxScene;
using Blurs = FxScene;
using VelocityBlur = FxScene;
using DepthOfField = FxScene;

TEST_F(Shading, ObscuranceOfASmallerSizeIsEnlargedFirst) {
  Ref<ObscuranceFx> effect = view->AddComponent<ObscuranceFx>();
  effect->Downsample = 1;
  effect->BlurIterations = 0;
  Frame();
  EXPECT_EQ(Story(), "Obscurance:0 960x540, Obscurance:4 1920x1080, Obscurance:2 screen");
  EXPECT_EQ(LastDraw().Values.GetTexture("_Obscurance"), Draw("Obscurance", 1).Targets[0]);
  // Z and W are the tangents of half the view: tan 30° = 0.57735, and 16 / 9 of that is 1.0264
  // sideways. X and Y are minus twice these, divided by 1920 and 1080 pixels.
  EXPECT_THAT(LastDraw().Values.GetVector("_ProjectionInfo"), IsAbout(-0.00107f, -0.00107f, 1.0264f, 0.57735f));
}

TEST_F(Shading, TheOlderOcclusionClampsItsSettingsAndNeverLeavesABlackFrame) {
  Ref<LegacyOcclusionFx> effect = view->AddComponent<LegacyOcclusionFx>();
  effect->Downsampling = 9;
  effect->Blur = -1;
  effect->RandomTexture = Picture(4, 4);
  Frame();
  // Downsampling is limited to 6, as 1920 / 6 = 320, and a negative Blur means no blur passes. The
  // noise of 4x4 repeats 320 / 4 = 80 and 180 / 4 = 45 times.
  EXPECT_EQ(Story(), "LegacyOcclusion:1 320x180, LegacyOcclusion:4 screen");
  EXPECT_TRUE(Draw("LegacyOcclusion").Source);
  EXPECT_THAT(LastDraw().Values.GetVector("_NoiseScale"), IsAbout(80, 45));
  effect->Shader->IsSupported = false;
  Frame();
  // The frame in which the effect finds its shader unsupported is still copied to the screen. Only
  // later frames go without the effect.
  EXPECT_EQ(Story(), "copy screen");
  EXPECT_FALSE(effect->Enabled());

  view->AddComponent<LegacyOcclusionFx>()->Shader = FxShader("Barrel");  // not five passes
  // The first component is still disabled, so an empty story means that the new one doesn't draw
  // either.
  Frame();
  EXPECT_EQ(Story(), "");
}

TEST_F(Shading, ByDepthAndNormalsChoosesItsPasses) {
  Ref<DepthNormalsScreenEffect> effect = view->AddComponent<DepthNormalsScreenEffect>();
  effect->HalfResolution = effect->AlternateComposite = effect->SmallPattern = camera->Orthographic = true;
  effect->ColorBleed = 0;
  effect->FadeLength = -1;
  Frame();
  EXPECT_EQ(Passes("DepthNormalsShading"), (Ints{1, 6, 6, 6, 6, 5}));
  // The blur starts from the half-size term, but the composite below reads one of full width: the
  // picture is enlarged on the way.
  EXPECT_EQ(Draw("DepthNormalsShading", 1).Source->Width(), 960);
  EXPECT_THAT(Draw("DepthNormalsShading", 4).Values.GetVector(BlurOffsetsId), IsAbout(0, 2));
  const PropertyValues values = LastDraw().Values;
  EXPECT_EQ(values.GetTexture("_Term")->Width(), 1920);
  EXPECT_EQ(values.GetTexture("_Pattern")->Width(), 3);
  EXPECT_EQ(values.GetFloat("_Far"), 1000);
  // A negative length is raised to a small positive one.
  EXPECT_EQ(values.GetFloat("_FadeLength"), 0.001f);
  Shader::Remove(FxShaderName("DepthNormalsShading"));
  // Makes the effect look for its shader again, now that it is gone. It then passes the picture on
  // unchanged.
  effect->Initialise();
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}

TEST_F(Blurs, SpreadFartherInEachRound) {
  // The three effects run in the same frame. Their draws can be told apart because Passes and Draw
  // filter by shader.
  view->AddComponent<SeparableBlurFx>()->BlurType = 1;
  view->AddComponent<ConeTapBlurFx>();
  view->AddComponent<UnsharpContrastFx>();
  Frame();
  EXPECT_EQ(Passes("QuickBlur"), (Ints{0, 3, 4, 3, 4}));
  EXPECT_THAT(Draw("QuickBlur", 4).Values.GetVector("_Settings"), IsAbout(2.5f, -2.5f));
  EXPECT_THAT(Draw("ConeTap", 3).Points,
              ElementsAre(Vector3(-1.7f, -1.7f), Vector3(-1.7f, 1.7f), Vector3(1.7f, 1.7f), Vector3(1.7f, -1.7f)));
  // One texel of a quarter-size picture, 480x270: first a vertical step, then a horizontal one.
  EXPECT_FLOAT_EQ(Draw("SeparableBlur", 0).Values.GetVector(BlurOffsetsId).Y, 1 / 270.0f);
  EXPECT_FLOAT_EQ(Draw("SeparableBlur", 1).Values.GetVector(BlurOffsetsId).X, 1 / 480.0f);
}

TEST_F(Blurs, OfAnAreaCanWorkAtASmallerSize) {
  Ref<AreaBlurFx> blur = view->AddComponent<AreaBlurFx>();
  blur->Quality = 2;
  blur->Mode = blur->Downsample = 1;
  blur->MaxBlurSize = -3;
  Frame();
  EXPECT_EQ(Story(), "AreaBlur:5 960x540, AreaBlur:6 screen");
  // A negative size is raised to 0.
  EXPECT_EQ(LastDraw().Values.GetFloat("_BlurSize"), 0);
}

TEST_F(Blurs, AccumulationStartsAnewWithAnotherSize) {
  Ref<AccumulationBlurFx> blur = view->AddComponent<AccumulationBlurFx>();
  blur->BlurAmount = 1;
  // The second frame is the one of interest, since the first has no earlier picture to mix with.
  Frame(2);
  EXPECT_EQ(Story(), "Accumulation 1920x1080, copy screen");
  // Even the full BlurAmount leaves the new picture a share of 0.08. With a share of 0 the screen
  // would stand still.
  EXPECT_NEAR(Draw("Accumulation").Values.GetFloat("_NewShare"), 0.08f, 1e-6f);
  const Ref<Texture> first = LastDraw().Source;
  ScreenData().Width = 800;
  blur->ExtraBlur = true;
  Frame();
  // The first copy fills the new accumulation texture. The next two are the extra blur, down to a
  // quarter and back up. The texture of the old size has been destroyed, so its reference tests
  // false.
  EXPECT_EQ(Story(), "copy 800x1080, copy 200x270, copy 800x1080, Accumulation 800x1080, copy screen");
  EXPECT_FALSE(first);
}

TEST_F(Blurs, TheDiskKernelDrivesTheBlurBesideIt) {
  EXPECT_THAT(DiskKernelEffect::BuildKernel(),
              ElementsAre(IsAbout(0, 0, 2, 0.089f), IsAbout(0, 0.2857f, 1.9166f, 0.1751f),
                          IsAbout(0.4949f, 0.2857f, 1.6413f, 0.1702f), IsAbout(0.7423f, -0.4286f, 1.0302f, 0.1102f)));
  EXPECT_EQ(DiskKernelEffect::NearestSample(4, 4, 4, {{-1, 0}, {1, 0}}), 0);
  // 0.707 is both the cosine and the sine of 45 degrees. The tolerance is a little more than one
  // step of a byte, 1 / 255.
  EXPECT_THAT(DiskKernelEffect::MakeRotationTexture()->GetPixel(1, 0), IsWithin(Vector4(0.707f, 0.707f, 0, 1), 0.005f));

  view->AddComponent<DiskKernelEffect>();
  // The test never adds this blur itself: it comes with the kernel effect. Without iterations,
  // only its first, shrinking pass is left.
  view->GetComponent<SeparableBlurFx>()->BlurIterations = 0;
  Frame();
  EXPECT_EQ(Story(), "DiskKernel:0 1920x1080, QuickBlur:0 960x540, copy 1920x1080, DiskKernel:1 screen");
  // The inverse of the horizontal tangent of half the view, 1 / (0.57735 * 16 / 9).
  EXPECT_NEAR(LastDraw().Values.GetFloat("_ScreenScale"), 0.97428f, 1e-4f);
  EXPECT_NEAR(LastDraw().Values.GetVector("_Sample3").W, 0.1102f, 1e-4f);
}

TEST_F(VelocityBlur, EachFilterHasItsPasses) {
  Ref<VelocityBlurFx> blur = view->AddComponent<VelocityBlurFx>();
  SystemInfo::SupportsComputeShaders = false;
  // One row for each filter. Without compute shaders, filters 2 and 3 draw the same passes.
  const Ints passes[] = {{6}, {0, 5}, {0, 2, 3, 4}, {0, 2, 3, 4}, {0, 2, 3, 7}};
  for (int filter = 0; filter < 5; ++filter) {
    blur->FilterType = filter;
    blur->MaxVelocity = 20;
    Frame();
    EXPECT_EQ(Passes("VelocityBlur"), passes[filter]) << filter;
    // The same MaxVelocity of 20 gives a radius of only 10 from filter 2 on.
    EXPECT_EQ(LastDraw().Values.GetFloat("_MaxRadius"), filter < 2 ? 20 : 10) << filter;
  }
  SystemInfo::SupportsComputeShaders = true;
  blur->FilterType = VelocityBlurFx::TiledCompute;
  blur->ExcludedLayers = 1 << 9;
  Frame();
  EXPECT_EQ(Passes("VelocityBlurCompute"), (Ints{0, 1, 2}));
  // A camera of the effect's own draws just the excluded layer, into the same targets as the blur.
  // It is destroyed when the effect is disabled.
  const DrawRecord excluded = Records(DrawKind::Camera).back();
  EXPECT_EQ(excluded.Camera->CullingMask, 1 << 9);
  EXPECT_EQ(excluded.Targets, Draw("VelocityBlur").Targets);
  blur->SetEnabled(false);
  EXPECT_FALSE(excluded.Camera);
}

TEST_F(VelocityBlur, KnowsWhereAPointWasInTheLastFrame) {
  Ref<VelocityBlurFx> blur = view->AddComponent<VelocityBlurFx>();
  Frame();
  view->GetTransform()->SetPosition({1, 0, 0});
  Frame();
  // Takes a point 10 in front of the camera, projects it with the present matrices and returns
  // where _ToPrevious puts it in the last frame. The matrix in the log is the inverse one, so it
  // is inverted back first.
  auto shift = [] {
    const PropertyValues values = LastDraw().Values;
    const Vector3 ahead = values.GetMatrix("_InverseViewProjection")
                              .Inverse()
                              .MultiplyPoint(Camera::Main()->GetTransform()->TransformPoint({0, 0, 10}));
    return values.GetMatrix("_ToPrevious").MultiplyPoint(ahead).X;
  };
  // The camera moved 1 to the right, so the point was 1 to the right of the old view: 1 / (10 *
  // 1.0264) = 0.0974.
  EXPECT_NEAR(shift(), 0.0974f, 1e-3f);
  view->SetActive(false);
  view->GetTransform()->SetPosition({5, 0, 0});
  // Switching the object off and on forgets the last frame. Otherwise the jump from 1 to 5 would
  // count as motion.
  view->SetActive(true);
  Frame();
  EXPECT_NEAR(shift(), 0, 1e-3f);

  blur->FilterType = VelocityBlurFx::CameraMotion;
  view->GetTransform()->SetEulerAngles({0, 6, 0});
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_BlurDirection"), IsWithin(Vector4(0, 144), 0.1f));
}

TEST_F(DepthOfField, ScattersBokehWhereTheMachineCan) {
  Ref<ScatterDofFx> effect = view->AddComponent<ScatterDofFx>();
  effect->BlurType = ScatterDofFx::ScatteredBokeh;
  effect->NearBlur = true;
  SystemInfo::GraphicsShaderLevel = 30;
  Frame();
  // At this shader level the scattered bokeh isn't available, and the effect takes other passes
  // although BlurType still asks for it.
  EXPECT_EQ(Passes("ScatterDof"), (Ints{4, 2, 2, 13, 6, 17, 18}));

  SystemInfo::GraphicsShaderLevel = 50;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{0, 6, 15, 19, 19, 4, 2, 2, 3, 5, 5, 9}));
  EXPECT_EQ(Story("ScatterBokeh"), "ScatterBokeh:0 960x540, ScatterBokeh:1 960x540");
  EXPECT_EQ(Draw("ScatterBokeh").RandomWriteTargets.at(1)->Count(), 90000);
  // The buffer must not stay bound after the scatter draws.
  EXPECT_TRUE(LastDraw().RandomWriteTargets.empty());
  EXPECT_THAT(LastDraw().Values.GetVector(BlurOffsetsId), IsAbout(4, 4, 4, 4));

  effect->HighResolution = true;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{0, 15, 19, 19, 4, 2, 2, 3, 20, 5, 21}));
  EXPECT_EQ(LastDraw().Source, Draw("ScatterBokeh", 1).Targets[0]);
}

TEST_F(DepthOfField, FocusesOnADistanceOrAnObject) {
  Ref<ScatterDofFx> effect = view->AddComponent<ScatterDofFx>();
  camera->NearClipPlane = 2;
  camera->FarClipPlane = 42;
  effect->VisualizeFocus = true;
  effect->FocalSize = 3;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{0, 16}));
  // FocalSize is cut from 3 to 2 in Y. W is the focus between the clip planes: a depth of 10 gives
  // (10 - 2) / (42 - 2) = 0.2.
  EXPECT_THAT(LastDraw().Values.GetVector("_Curve"), IsAbout(1, 2, 1.15f, 0.2f));
  effect->FocusObject = GameObject::Create("Target")->GetTransform();
  effect->FocusObject->SetPosition({3, 0, 21});
  Frame();
  // For an object, its depth is divided by the far plane: 21 / 42. The 3 to the side don't count,
  // as the full distance of 21.2 would give 0.505.
  EXPECT_NEAR(LastDraw().Values.GetVector("_Curve").W, 0.5f, 1e-6f);
}

TEST_F(DepthOfField, InTiersBlursTheForegroundAndDrawsSpritesOnRequest) {
  // The small screen keeps the sprites few: a quarter of each side is 160 * 90 = 14400.
  ScreenData().Width = 640;
  ScreenData().Height = 360;
  Ref<QuadBokehDofFx> effect = view->AddComponent<QuadBokehDofFx>();
  effect->Bokeh = true;
  Frame();
  EXPECT_EQ(Story("TieredDof"), "TieredDof:3 640x360, TieredDof:6 320x180, TieredDof:6 160x90, TieredDof:0 screen");
  EXPECT_EQ(Passes("TieredBlur"), (Ints{4, 4, 0, 0, 0, 0, 3}));
  // X is 1.75 * 360 / 640, which makes up for the shape of the screen.
  EXPECT_THAT(Draw("TieredBlur", 5).Values.GetVector(BlurOffsetsId) * 512, IsAbout(0.984375f, -1.75f));

  effect->Quality = effect->BokehDestination = 2;
  effect->Blurriness = 1;
  Frame();
  EXPECT_EQ(Passes("TieredDof"), (Ints{3, 6, 11, 8, 0, 5, 6, 11, 4, 8}));
  EXPECT_EQ(Passes("TieredBlur"), (Ints{4, 4, 0, 0, 3, 2, 2, 1, 1}));
  EXPECT_EQ(Draws("QuadBokeh").size(), 4u);  // twice 14400 sprites
  const Ref<Mesh> sprites = Draw("QuadBokeh").Mesh;
  effect->FocalPoint = 0.3f;
  Frame();
  // With the focus this near, the foreground steps that followed pass 0 in the last list drop out.
  EXPECT_EQ(Passes("TieredDof"), (Ints{3, 6, 11, 8, 0}));
  effect->SetEnabled(false);
  EXPECT_FALSE(sprites);
}
