/*
 * Checks which passes ambient occlusion chooses for deferred and forward cameras, and for output
 * to the picture, the ambient light or a debug view. Deferred rendering reads the G-buffer,
 * whereas a forward camera gets depth and normals from an extra hidden camera.
 */
#include "render/postfx/stack/depth_normals_renderer.h"
#include "render/postfx/stack_scene.h"

using namespace test;
using Occlusion = StackScene;

TEST_F(Occlusion, ReadsTheGBufferAndComposesOverACopy) {
  On<OcclusionFxModel>();
  Frame();
  EXPECT_EQ(Story(),
            "Occlusion:2 960x540, Occlusion:4 1920x1080, Occlusion:5 1920x1080, Copy:0 1920x1080, Occlusion:6 screen, "
            "copy screen");
  EXPECT_EQ(camera->DepthTextures(), 0);
  EXPECT_EQ(Draw("Occlusion").Values.GetFloat("_Downsample"), 0.5f);
}

TEST_F(Occlusion, ForwardCameraGetsDepthAndNormalsFromAHiddenCamera) {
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
  // The texture is replaced on a size change, and a count of one shows that the old one was
  // released.
  EXPECT_EQ(OpenTemporaries(), 1);
  settings.Strength = 0;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(Occlusion, WritesToTheAmbientLightOnlyWithHdr) {
  On<OcclusionFxModel>().Settings.AmbientOnly = true;
  camera->AllowHdr = false;
  Frame();
  EXPECT_EQ(Passes("Occlusion"), (Ints{2, 4, 5, 6}));
  camera->AllowHdr = true;
  Frame();
  // Pass 7 writes to GBuffer0 in place of the picture; without HDR the effect falls back to pass
  // 6.
  EXPECT_EQ(Passes("Occlusion"), (Ints{2, 4, 5, 7}));
  EXPECT_EQ(Draw("Occlusion", 3).Targets[0]->Name(), "GBuffer0");

  On<VignetteFxModel>();
  Show(DebugViewFxSettings::Occlusion);
  Frame();
  EXPECT_EQ(Passes("Occlusion"), (Ints{2, 4, 5, 8}));
  // The debug view replaces the picture, so the enabled vignette draws no composite.
  EXPECT_EQ(Story("Composite"), "");
}
