/*
 * Tests what the standalone effects share, using a table of expected draws for their default
 * settings. One loop adds an effect, renders at 640x360 and at 1x1 and removes it again; other
 * tests cover missing shaders, unsupported formats, effects added in mid-frame and reuse of
 * materials. The sprite tests call the drawing helpers directly and check vertices, indices and
 * the reuse of meshes. Story() lists the draws of the last frame in order, so a table entry
 * depends on pass order, pass numbers and target sizes.
 */
#include "extras/render/postfx/standalone/blooms.h"
#include "extras/render/postfx/standalone/blurs.h"
#include "extras/render/postfx/standalone/depth_of_field.h"
#include "extras/render/postfx/standalone/disk_kernel.h"
#include "extras/render/postfx/standalone/edge_filters.h"
#include "extras/render/postfx/standalone/highlight_mask.h"
#include "extras/render/postfx/standalone/lens_vignette.h"
#include "extras/render/postfx/standalone/picture_bending.h"
#include "extras/render/postfx/standalone/picture_overlay.h"
#include "extras/render/postfx/standalone/screen_fog.h"
#include "extras/render/postfx/standalone/shader_pass.h"
#include "extras/render/postfx/standalone/sprite_meshes.h"
#include "extras/render/postfx/standalone/tone_mapping.h"
#include "extras/render/postfx/standalone/velocity_blur.h"
#include "render/postfx/fx_scene.h"
#include "render/postfx/standalone/ambient_occlusion.h"
#include "render/postfx/standalone/legacy_fx_drawing.h"
#include "render/postfx/standalone/light_shafts.h"
#include "render/postfx/standalone/unsharp_contrast.h"

using namespace test;
using EffectBase = FxScene;
using Sprites = FxScene;

namespace {

// Turns AddComponent into a plain function of one type, so that effects of different classes fit
// into one table.
template <class Effect>
Ref<Behaviour> Add(GameObject& view) {
  return view.AddComponent<Effect>();
}

// DepthTextures holds the exact flag bits that the camera must report after one frame with the
// effect; Story is its draws at 640x360.
struct EffectCase {
  Ref<Behaviour> (*Add)(GameObject&);
  int DepthTextures;
  const char* Story;
};
// Sizes follow from 640x360: half is 320x180, a quarter 160x90 and an eighth 80x45.
const EffectCase effects[] = {
    {Add<ObscuranceFx>, 1, "Obscurance:0 640x360, Obscurance:1 640x360, Obscurance:1 640x360, Obscurance:2 screen"},
    {Add<LegacyOcclusionFx>, 2,
     "LegacyOcclusion:1 320x180, LegacyOcclusion:3 640x360, LegacyOcclusion:3 640x360, LegacyOcclusion:4 screen"},
    {Add<DepthCreaseFx>, 1,
     "DepthFetch 640x360, copy 320x180, SeparableBlur 320x180, SeparableBlur 320x180, Crease screen"},
    {Add<DepthNormalsScreenEffect>, 3,
     "copy 160x90, DepthNormalsShading:0 640x360, DepthNormalsShading:2 640x360, DepthNormalsShading:2 640x360, "
     "DepthNormalsShading:2 640x360, DepthNormalsShading:2 640x360, DepthNormalsShading:3 screen"},
    {Add<SeparableBlurFx>, 0,
     "QuickBlur:0 320x180, QuickBlur:1 320x180, QuickBlur:2 320x180, QuickBlur:1 320x180, QuickBlur:2 320x180, copy "
     "screen"},
    {Add<ConeTapBlurFx>, 0, "ConeTap 160x90, ConeTap 160x90, ConeTap 160x90, ConeTap 160x90, copy screen"},
    {Add<AreaBlurFx>, 1, "AreaBlur:2 screen"},
    {Add<UnsharpContrastFx>, 0,
     "copy 320x180, copy 160x90, SeparableBlur 160x90, SeparableBlur 160x90, Contrast screen"},
    {Add<QuickBloomFx>, 0, "QuickBloom:1 160x90, QuickBloom:2 160x90, QuickBloom:3 160x90, QuickBloom:0 screen"},
    {Add<FlareBloomFx>, 0,
     "BloomBlend:2 320x180, BloomBlend:2 160x90, BrightPass 160x90, SeparableBlur 160x90, SeparableBlur 160x90, "
     "SeparableBlur 160x90, SeparableBlur 160x90, BloomBlend:1 screen"},
    {Add<LightShaftsFx>, 1,
     "LightShafts:2 320x180, Clear:0 320x180, LightShafts:1 320x180, LightShafts:1 320x180, LightShafts:1 320x180, "
     "LightShafts:1 320x180, LightShafts:0 screen"},
    {Add<LensVignetteFx>, 0, "LensVignette:0 640x360, Aberration:1 screen"},
    {Add<BarrelLensFx>, 0, "Barrel screen"},
    {Add<OverlayFx>, 0, "Overlay:3 screen"},
    {Add<PlainMaterialFx>, 0, "Sepia screen"},
    {Add<WhirlFx>, 0, "Whirl screen"},
    {Add<RampRemapFx>, 0, "RampRemap screen"},
    {Add<RampOffsetFx>, 0, "RampOffset screen"},
    {Add<MultiAaFx>, 0, "AaTuned screen"},
    {Add<EdgeOutlineFx>, 1, "Outline:3 screen"},
    {Add<LegacyToneMapFx>, 0, "ToneMap:8 screen"},
    {Add<CurveGradeFx>, 0, "Curves screen"},
    {Add<LutGradeFx>, 0, "LookUp:1 screen"},
    {Add<HeightFogFx>, 1, "ScreenFog:0 screen"},
    {Add<VelocityBlurFx>, 1,
     "VelocityBlur:0 640x360, VelocityBlur:2 80x45, VelocityBlur:3 80x45, VelocityBlur:4 screen"},
    {Add<ScatterDofFx>, 1, "ScatterDof:0 640x360, ScatterDof:6 320x180, ScatterDof:17 320x180, ScatterDof:18 screen"},
};

}  // namespace

TEST_F(EffectBase, EachEffectWorksWithDefaultSettingsAtAnySize) {
  for (const EffectCase& each : effects) {
    // Flags requested by the previous effect would otherwise spoil the comparison.
    camera->DepthTextureMode = 0;
    Ref<Behaviour> effect = each.Add(*view);
    ScreenData().Width = 640;
    ScreenData().Height = 360;
    Frame();
    EXPECT_EQ(Story(), each.Story);
    EXPECT_EQ(camera->DepthTextures(), each.DepthTextures) << each.Story;
    // Sends the effect through a second start before it meets the smallest screen.
    effect->SetEnabled(false);
    effect->SetEnabled(true);
    // At 1x1, halved sizes would round down to zero. The effect must still draw to the screen,
    // stay enabled and return its temporaries.
    ScreenData().Width = ScreenData().Height = 1;
    Frame();
    EXPECT_TRUE(LastDraw().Targets.empty() && effect->Enabled()) << each.Story;
    EXPECT_EQ(OpenTemporaries(), 0) << each.Story;
    // Left in place, this effect would also draw in the next round.
    Object::DestroyImmediate(effect);
  }
}

TEST_F(EffectBase, UnsupportedEffectCopiesThePictureAndDisablesItself) {
  const struct {
    std::function<void(AreaBlurFx&)> Break;
    bool IsSupported;
  } cases[] = {{[](AreaBlurFx& blur) { blur.Shader = nullptr; }, true},
               {[](AreaBlurFx& blur) { blur.Shader->IsSupported = false; }, false},
               {[](AreaBlurFx&) { Lacks(RenderTextureFormat::Depth); }, false}};
  // The missing depth format comes last because nothing in the loop brings it back.
  for (const auto& each : cases) {
    // The shader is shared, so what the second case does to it would otherwise reach the third.
    FxShader("AreaBlur")->IsSupported = true;
    Ref<AreaBlurFx> blur = view->AddComponent<AreaBlurFx>();
    Frame();
    const int warnings = Warnings();
    each.Break(*blur);
    Frame();
    EXPECT_EQ(Story(), "copy screen");
    EXPECT_FALSE(blur->Enabled());
    // A missing shader leaves Supported true and gives no warning. An unsupported shader or format
    // clears it and warns once.
    EXPECT_EQ(blur->Supported, each.IsSupported);
    EXPECT_EQ(Warnings() - warnings, each.IsSupported ? 0 : 1);
  }
}

TEST_F(EffectBase, EffectWithoutItsShaderStopsItsHelperEffect) {
  // While the object is inactive the components do not start, which leaves time to take away their
  // shaders.
  view->SetActive(false);
  view->AddComponent<DiskKernelEffect>()->Shader = nullptr;
  view->AddComponent<HighlightMaskPass>()->GlowShader = nullptr;
  view->AddComponent<MipGlowEffect>()->Shader = nullptr;
  view->SetActive(true);
  Frame(2);
  EXPECT_EQ(Story(), "");
}

TEST_F(EffectBase, EffectAddedDuringAFrameStartsInTheNextFrame) {
  struct Adder : Behaviour {
    void Update() override {
      if (!GetComponent<LegacyOcclusionFx>()) GetGameObject()->AddComponent<LegacyOcclusionFx>();
    }
  };
  view->AddComponent<Adder>();
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  Frame();
  // Four draws are its full default sequence: passes 1, 3, 3 and 4.
  EXPECT_EQ(Passes("LegacyOcclusion").size(), 4u);
}

TEST_F(EffectBase, MaterialIsReusedWhileItsShaderStaysTheSame) {
  Ref<BarrelLensFx> lens = view->AddComponent<BarrelLensFx>();
  Frame();
  const Ref<Material> first = lens->Material;
  Frame();
  EXPECT_EQ(lens->Material, first);
  // The first and third values are the others times the 16:9 aspect: 0.0078125 * 16 / 9 = 0.01389.
  EXPECT_THAT(LastDraw().Values.GetVector("_Intensity"), IsAbout(0.01389f, 0.0078125f, 0.01389f, 0.0078125f));
  lens->Shader = FxShader("Sepia");
  Frame();
  EXPECT_EQ(Story(), "Sepia screen");
}

TEST_F(EffectBase, HdrIsRequiredOnlyByEffectsThatRequestIt) {
  Lacks(RenderTextureFormat::ARGBHalf);
  Ref<LegacyToneMapFx> toneMap = view->AddComponent<LegacyToneMapFx>();
  Ref<OverlayFx> overlay = view->AddComponent<OverlayFx>();
  Frame();
  // Both must be false: the tone map stops for lack of the format, whereas the overlay notes it
  // and still draws.
  EXPECT_FALSE(toneMap->Enabled() || overlay->HdrTexturesSupported);
  EXPECT_EQ(Story(), "Overlay:3 screen");
}

TEST_F(EffectBase, EffectDoesNotStartWithoutItsShader) {
  Ref<SwirlFx> swirl = view->AddComponent<SwirlFx>();
  view->AddComponent<WhirlFx>()->EffectShader = nullptr;
  Frame();
  EXPECT_EQ(Story(), "Swirl screen");
  EXPECT_THAT(LastDraw().Values.GetVector("_CenterRadius"), IsAbout(0.5f, 0.5f, 0.3f, 0.3f));
  // 0.87266 is 50 degrees in radians, and 0.76604 is the sine of that angle.
  EXPECT_NEAR(LastDraw().Values.GetFloat("_Angle"), 0.87266f, 1e-5f);
  EXPECT_NEAR(LastDraw().Values.GetMatrix("_Rotation").M10, 0.76604f, 1e-5f);
}

TEST_F(Sprites, EdgeStripsAreOnePixelWideInEachPass) {
  BlitFxBase::DrawEdgeQuads(New<RenderTexture>(8, 4, 0), New<Material>(FxShader("LookUp")));
  EXPECT_EQ(Story(), "LookUp:0 8x4, LookUp:1 8x4");
  const auto vertices = LastDraw().Shape.Vertices;
  // These are four strips of four vertices. On 8x4 a pixel is 1 / 8 wide and 1 / 4 high, so the
  // second strip starts at 1 - 1 / 8 = 0.875 and the third reaches up to 0.25.
  ASSERT_EQ(vertices.size(), 16u);
  EXPECT_EQ(vertices[4].Position, Vector3(0.875f, 0, 0.1f));
  EXPECT_EQ(vertices[10].Position, Vector3(1, 0.25f, 0.1f));
  EXPECT_EQ(vertices[10].Uv, Vector2(1, 0));
}

TEST_F(Sprites, QuadInFrontOfTheCameraFillsItsView) {
  LegacyFxDrawing::DrawCameraPlaneQuad(7, Picture(1, 1), {}, New<Material>(FxShader("Sepia")), camera);
  const DrawnShape shape = LastDraw().Shape;
  // Vertices 0 and 2 are opposite corners of the quad and must project to opposite corners of the
  // clip range.
  EXPECT_THAT(Vector3(Vector2(shape.Projection.MultiplyPoint(shape.Vertices[0].Position))), IsAbout(-1, -1));
  EXPECT_THAT(Vector3(Vector2(shape.Projection.MultiplyPoint(shape.Vertices[2].Position))), IsAbout(1, 1));
}

TEST_F(Sprites, MeshesAreSplitReusedAndReplaced) {
  const std::vector<Ref<Mesh>> quads = QuadSpriteMeshes::GetMeshes(200, 100);
  ASSERT_EQ(quads.size(), 2u);
  // The first mesh takes 10833 quads, so the second starts with sprite 10833 = 54 * 200 + 33, in
  // column 33 of row 54. Its position is 33 / 200 * 2 - 1 = -0.67 and 0.54 * 2 - 1 = 0.08.
  EXPECT_EQ(quads[1]->VertexCount(), (20000 - 10833) * 4);
  EXPECT_EQ(quads[1]->Uv2()[3], Vector2(33 / 200.0f, 0.54f));
  EXPECT_EQ(quads[1]->Vertices()[3], Vector3(-0.67f, 0.08f, 1));
  EXPECT_EQ(QuadSpriteMeshes::GetMeshes(200, 100), quads);
  // Another size with the same number of pixels replaces the meshes.
  EXPECT_EQ(QuadSpriteMeshes::GetMeshes(100, 200)[0]->Uv2()[4], Vector2(0.01f, 0));
  EXPECT_FALSE(quads[0]);

  EXPECT_EQ(QuadSpriteMeshes::GetMeshes(2, 1)[0]->Triangles(), (Ints{0, 1, 2, 1, 2, 3, 4, 5, 6, 5, 6, 7}));
  // A kept mesh that was destroyed from outside must be noticed and built again.
  Object::DestroyImmediate(TriangleSpriteMeshes::GetMeshes(2, 1)[0]);
  EXPECT_EQ(TriangleSpriteMeshes::GetMeshes(2, 1)[0]->Triangles(), (Ints{0, 1, 2, 3, 4, 5}));
}
