/*
 * Checks the effects that work from scene data: occlusion, reflections, fog, motion blur and the
 * debug views. Tests change a setting, render and compare the passes, targets and shader values of
 * that frame, so later steps rely on the state left by earlier ones. Temporaries still open after
 * a frame are counted too, because textures kept for the next frame must be released when the size
 * or the settings change.
 */
#include "render/postfx/stack/depth_normals_renderer.h"
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Occlusion = StackScene;
using Reflections = StackScene;
using Fog = StackScene;
using MotionBlur = StackScene;
using DebugViews = StackScene;

TEST_F(Occlusion, ReadsTheGBufferAndComposesOverACopy) {
  On<OcclusionFxModel>();
  Frame();
  EXPECT_EQ(Story(),
            "Occlusion:2 960x540, Occlusion:4 1920x1080, Occlusion:5 1920x1080, Copy:0 1920x1080, Occlusion:6 screen, "
            "copy screen");
  // The G-buffer supplies the input, so the camera is not asked for a depth texture.
  EXPECT_EQ(camera->DepthTextures(), 0);
  EXPECT_EQ(Draw("Occlusion").Values.GetFloat("_Downsample"), 0.5f);
}

TEST_F(Occlusion, OfAForwardCameraGetsDepthAndNormalsFromAHiddenOne) {
  camera->RenderingPath = CameraPath::Forward;
  auto& settings = On<OcclusionFxModel>().Settings;
  settings.UseDepthTexture = true;
  Frame();
  EXPECT_EQ(Passes("Occlusion"), (Ints{0, 3, 5, 6}));
  EXPECT_EQ(camera->DepthTextures(), DepthTexture::Depth);
  const DrawRecord hidden = Records(DrawKind::Camera).front();
  EXPECT_EQ(ShaderOf(hidden), "DepthNormals");
  EXPECT_EQ(hidden.Targets[0], Shader::GetGlobalTexture(DepthNormalsRenderer::TextureId));
  EXPECT_THAT(hidden.Color, IsWithin(Vector4(0.734f, 0.734f, 1, 1), 0.002f));

  ScreenData().Width = 1280;
  Frame();
  EXPECT_EQ(Shader::GetGlobalTexture(DepthNormalsRenderer::TextureId)->Width(), 1280);
  EXPECT_EQ(OpenTemporaries(), 1);
  settings.Strength = 0;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  // Zero strength switches the effect off, which also gives back the texture of the hidden camera.
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(Occlusion, MovesItsBufferWhenItCanWriteTheAmbientLight) {
  On<OcclusionFxModel>().Settings.AmbientOnly = true;
  camera->AllowHdr = false;
  Frame();
  EXPECT_EQ(Passes("Occlusion"), (Ints{2, 4, 5, 6}));
  camera->AllowHdr = true;
  Frame();
  EXPECT_EQ(Passes("Occlusion"), (Ints{2, 4, 5, 7}));
  // Draw 3 is pass 7, which has the ambient light as its target; without HDR, pass 6 composes over
  // the picture instead.
  EXPECT_EQ(Draw("Occlusion", 3).Targets[0]->Name(), "GBuffer0");

  On<VignetteFxModel>();
  Show(DebugViewFxSettings::Occlusion);
  Frame();
  EXPECT_EQ(Passes("Occlusion"), (Ints{2, 4, 5, 8}));
  EXPECT_EQ(Story("Composite"), "");
}

TEST_F(Reflections, AreTracedAndBlurredLevelByLevel) {
  On<ReflectionFxModel>();
  camera->FarClipPlane = 100;
  Frame();
  EXPECT_EQ(Passes("Reflection"), (Ints{6, 0, 5, 8, 2, 2, 2, 2, 2, 2, 2, 2, 3, 1}));
  // Draws 4 to 11 are the blur, in pairs over four levels, down to 1920 / 32 = 60 by 1080 / 32 =
  // 33.
  EXPECT_EQ(FxSize::Of(Draw("Reflection", 11).Targets[0]), (FxSize{60, 33}));
  const PropertyValues values = Draw("Reflection").Values;
  EXPECT_NEAR(values.GetFloat("_PixelsPerUnit"), -1662.77f, 0.01f);
  EXPECT_THAT(values.GetVector("_ClipInfo"), IsAbout(30, -99.7f, 100));
  EXPECT_THAT(Vector3(Vector2(values.GetMatrix("_ToPixels").MultiplyPoint({0, 0, -10}))), IsAbout(960, 540));

  profile->Get<ReflectionFxModel>().Settings.Quality = 0;
  camera->AllowHdr = false;
  Frame();
  EXPECT_EQ(Draw("Reflection", 1).Targets[0]->Width(), 1920);
  // Without HDR the target of pass 5 drops to ARGB32, but that of pass 0 stays ARGBHalf.
  EXPECT_EQ(Draw("Reflection", 1).Targets[0]->Format(), RenderTextureFormat::ARGBHalf);
  EXPECT_EQ(Draw("Reflection", 2).Targets[0]->Format(), RenderTextureFormat::ARGB32);
  camera->RenderingPath = CameraPath::Forward;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}

TEST_F(Fog, FollowsThatOfTheScene) {
  On<FogFxModel>();
  RenderSettings::Fog = true;
  RenderSettings::FogMode = 1;
  Frame();
  EXPECT_EQ(Story(), "copy 1920x1080, Fog:1 screen, copy screen");
  EXPECT_THAT(Draw("Fog").Keywords, ElementsAre("FOG_LINEAR"));
  EXPECT_EQ(Draw("Fog").Values.GetFloat("_End"), 300);
  RenderSettings::FogMode = 4;
  Frame();
  // Mode 1 selected linear fog; mode 4 matches no keyword, though the draw still happens.
  EXPECT_THAT(Draw("Fog").Keywords, ElementsAre());
  RenderSettings::Fog = false;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}

TEST_F(MotionBlur, SkipsItsFirstFrameThenWorksInTiles) {
  On<MotionBlurFxModel>().Settings.SampleCount = 200;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  Frame();
  EXPECT_EQ(Story("MotionBlur"),
            "MotionBlur:0 1920x1080, MotionBlur:1 960x540, MotionBlur:2 480x270, MotionBlur:2 240x135, MotionBlur:3 "
            "34x19, MotionBlur:4 34x19, MotionBlur:5 screen");
  // Tiles are the radius rounded up to a multiple of 8: 54 becomes 56, or 7 steps of 8. The
  // 240x135 texture over 7 gives 34x19, and -(7 - 1) / 2 gives the offset of -3.
  EXPECT_EQ(Shader::GetGlobalFloat("_MaxRadius"), 54);
  EXPECT_EQ(Shader::GetGlobalFloat("_TileLoops"), 7);
  EXPECT_THAT(Shader::GetGlobalVector("_TileOffset"), IsAbout(-3, -3));
  EXPECT_EQ(Shader::GetGlobalFloat("_SampleLoops"), 64);
  EXPECT_EQ(camera->DepthTextures(), 5);
}

TEST_F(MotionBlur, BlendsTheLastFramesByTheirAge) {
  auto& settings = On<MotionBlurFxModel>().Settings;
  settings = {.ShutterAngle = 0, .FrameBlending = 1};
  Frame(3);
  const Ref<RenderTexture> last = Draw("MotionBlur", 1).Targets[0];
  Frame();
  EXPECT_EQ(Passes("MotionBlur"), (Ints{7, 6}));
  EXPECT_EQ(Shader::GetGlobalTexture("_Luma1"), last);
  EXPECT_NEAR(Shader::GetGlobalFloat("_Weight1"), std::exp(-16 / 30.0f), 1e-4f);
  EXPECT_NEAR(Shader::GetGlobalFloat("_Weight2"), std::exp(-32 / 30.0f), 1e-4f);
  // Frame 1 stores nothing, frames 2 and 3 do, so in frame 4 the third weight is zero.
  EXPECT_EQ(Shader::GetGlobalFloat("_Weight3"), 0);
  // This render falls in the same frame: it blends with pass 7 but stores no new history with pass
  // 6.
  camera->Render();
  EXPECT_EQ(Passes("MotionBlur"), (Ints{7, 6, 7}));

  // Without R8 neither pass 6 nor pass 7 runs, and pass 8 follows the blur.
  Lacks(RenderTextureFormat::R8);
  driver->ResetTemporalEffects();
  settings.ShutterAngle = 90;
  Frame();
  EXPECT_EQ(Passes("MotionBlur"), (Ints{0, 1, 2, 2, 3, 4, 5, 8}));
  EXPECT_EQ(OpenTemporaries(), 1);
}

TEST_F(DebugViews, ReplaceThePictureWithoutTheirSwitch) {
  On<VignetteFxModel>();
  profile->Get<DebugViewFxModel>().Settings.DepthScale = 4;
  // Show() sets the mode without enabling the model, and the view still replaces the composite.
  Show(DebugViewFxSettings::Depth);
  Frame();
  EXPECT_EQ(Story(), "DebugView:0 screen, copy screen");
  EXPECT_EQ(Shader::GetGlobalFloat("_DepthScale"), 0.25f);
  Show(DebugViewFxSettings::Normals);
  Frame();
  EXPECT_EQ(Story(), "DebugView:1 screen, copy screen");
}

TEST_F(DebugViews, ArrowsAreBuiltAnewOnlyForAnotherGrid) {
  auto& settings = profile->Get<DebugViewFxModel>().Settings;
  Show(DebugViewFxSettings::MotionVectors);
  Frame();
  EXPECT_EQ(Story(), "DebugView:2 1920x1080, DebugView:4 1920x1080, copy screen, copy screen");
  const Ref<Mesh> arrows = Draw("DebugView", 1).Mesh;
  // The 24 rows on a 16:9 screen give 24 * 16 / 9 = 42 columns, with six vertices to an arrow.
  // Vertex 6 therefore starts the second arrow, centred at 1.5 / 42.
  EXPECT_EQ(arrows->VertexCount(), 42 * 24 * 6);
  EXPECT_EQ(arrows->Uv()[6], Vector2(1.5f / 42, 0.5f / 24));
  settings.MotionTintOpacity = 1;
  Frame();
  EXPECT_EQ(Passes("DebugView"), (Ints{2, 3, 4}));
  EXPECT_EQ(Draw("DebugView", 2).Mesh, arrows);
  EXPECT_EQ(Draw("DebugView", 2).Targets, Draw("DebugView", 1).Targets);
  settings.ArrowResolution = 9;
  Frame();
  EXPECT_EQ(Draw("DebugView", 2).Mesh->VertexCount(), 16 * 9 * 6);
  // The old mesh is destroyed when a grid of 16 x 9 replaces it.
  EXPECT_FALSE(arrows);
}
