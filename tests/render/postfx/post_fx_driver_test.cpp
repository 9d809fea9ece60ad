/*
 * Runs the effect chain on the scene's camera and checks the draws, depth textures and temporary
 * textures that result when models are switched, the profile is replaced or removed, or an effect
 * fails. Changes show up in the next frame, so the tests alternate between a change, a Frame call
 * and a look at the log. The tests on FxGraphics use the same scene without a driver and cover the
 * material cache, the texture cache and the draw helper.
 */
#include "render/postfx/stack/post_fx_effect.h"
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Driver = StackScene;
using FxGraphics = FxScene;

TEST_F(Driver, CopiesThePictureWhenNothingIsOnOrThereIsNoProfile) {
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  EXPECT_EQ(camera->DepthTextures(), 0);
  // An effect has to be drawing first, or the return to a plain copy below would prove nothing.
  On<OcclusionFxModel>();
  Frame();
  EXPECT_NE(Story(), "copy screen");
  driver->Profile = nullptr;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  EXPECT_EQ(camera->DepthTextures(), 0);
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(Driver, AddsNoiseInTheLastPass) {
  On<AntiAliasFxModel>();
  On<GrainFxModel>();
  Frame();
  // Grain alone needs no composite pass: its texture is drawn first, and the anti-aliasing pass
  // adds it on the way to the screen.
  EXPECT_EQ(Story(), "Grain:1 192x192, EdgeAa:0 screen");
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GRAIN"));

  On<VignetteFxModel>();
  Frame();
  EXPECT_EQ(Story(), "Grain:1 192x192, Composite:0 1920x1080, EdgeAa:0 screen");
  EXPECT_THAT(Draw("Composite").Keywords, ElementsAre("VIGNETTE"));
  EXPECT_EQ(LastDraw().Source, Draw("Composite").Targets[0]);

  // Without anti-aliasing the composite pass is the last one, so it takes over the GRAIN keyword.
  profile->Model(PostFxProfile::AntiAlias).SetEnabled(false);
  QualitySettings::ActiveColorSpace = 0;
  Frame();
  EXPECT_EQ(Story(), "Grain:1 192x192, Composite:0 screen");
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GAMMA_SPACE", "GRAIN", "VIGNETTE"));
}

TEST_F(Driver, KeepsDepthTexturesThatOtherCodeRequested) {
  camera->DepthTextureMode = DepthTexture::DepthNormals;
  On<FocusBlurFxModel>();
  Frame();
  // The modes are bits: the 2 requested here and the 1 for the effect give 3. Disabling the driver
  // takes away only the 1.
  EXPECT_EQ(camera->DepthTextures(), 3);
  driver->SetEnabled(false);
  EXPECT_EQ(camera->DepthTextures(), 2);
}

TEST_F(Driver, EffectRestartsOnlyIfDisabledForAFrameOrWithANewProfile) {
  auto& antiAlias = On<AntiAliasFxModel>();
  antiAlias.Settings.Method = AntiAliasFxSettings::Temporal;
  Frame();
  // Off and on again between two frames goes unnoticed, so the history survives and only pass 0
  // runs.
  antiAlias.SetEnabled(false);
  antiAlias.SetEnabled(true);
  Frame();
  EXPECT_EQ(Passes("TemporalAa"), Ints{0});
  // The copy has equal settings but counts as a new profile, so pass 2 runs again before pass 0.
  driver->Profile = Object::Instantiate(profile);
  Frame();
  EXPECT_EQ(Passes("TemporalAa"), (Ints{2, 0}));
  // An explicit reset has the same result with the profile unchanged.
  driver->ResetTemporalEffects();
  Frame();
  EXPECT_EQ(Passes("TemporalAa"), (Ints{2, 0}));
  // One frame with the model off is enough to give the history textures back.
  driver->Profile->Model(PostFxProfile::AntiAlias).SetEnabled(false);
  Frame();
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(Driver, ReleasesAllTexturesHoweverItsProfileEnds) {
  // Places count from 1 up to and including Count.
  for (int place = 1; place <= PostFxProfile::Count; ++place) profile->Model(place).SetEnabled(true);
  profile->Get<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  profile->Get<MotionBlurFxModel>().Settings.FrameBlending = 0.5f;
  profile->Get<OcclusionFxModel>().Settings.IgnoreGBuffer = true;
  // Six frames are more than the four whose textures are kept, so the number has settled.
  Frame(6);
  EXPECT_EQ(OpenTemporaries(), 11);  // two for the history, eight for four frames, one for depth and normals
  // From here on each new frame must reuse textures; a growing number would mean a leak per frame.
  const std::size_t textures = LiveObjects<RenderTexture>();
  Frame(20);
  EXPECT_EQ(LiveObjects<RenderTexture>(), textures);

  // The model, the profile and the driver end with no frame in between, so the textures must be
  // released without the help of another frame.
  profile->Model(PostFxProfile::MotionBlur).SetEnabled(false);
  Object::DestroyImmediate(profile);
  driver->SetEnabled(false);
  EXPECT_EQ(OpenTemporaries(), 0);
  Frame(2);
  // A disabled driver does not even copy the picture.
  EXPECT_EQ(Story(), "");
  EXPECT_EQ(Object::FindLoaded<Material>().size(), 0u);
  EXPECT_EQ(Object::FindObjectsOfType<Camera>().size(), 1u);
}

TEST_F(Driver, ErrorInAnEffectLeaksNoTextures) {
  On<FocusBlurFxModel>();
  On<GlowFxModel>();
  // Without its shader the glow fails in the middle of the frame, and textures already taken in
  // that frame must still be returned.
  Shader::Remove(FxShaderName("Glow"));
  ExpectErrors(1);
  Frame();
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(Driver, ShowsTablesInTheCornerOfItsViewport) {
  On<ExposureFxModel>();
  On<GradingFxModel>();
  On<CustomLutFxModel>().Settings.LookupTexture = Picture(256, 16);
  // The viewport is the right half of the screen, so it starts at pixel 960; a margin of 8 puts
  // the table at x = 968.
  camera->Rect = {0.5f, 0, 0.5f, 1};
  for (auto [mode, width, height] : {std::tuple{5, 256.0f, 128.0f}, {8, 1024, 32}, {9, 256, 16}}) {
    Show(mode);
    Frame(2);
    ASSERT_EQ(DrawLog::Count(DrawKind::Gui), 1) << mode;
    EXPECT_EQ(Records(DrawKind::Gui)[0].Area, Rect(968, 8, width, height));
  }
}

TEST_F(Driver, CopiedProfileSharesNeitherCurvesNorTable) {
  On<GradingFxModel>();
  On<GlowFxModel>().Settings.Radius = 7;
  Frame();
  Ref<PostFxProfile> copy = Object::Instantiate(profile);
  // Changes the curve of the copy only. If the curve object were shared, the original would no
  // longer evaluate to 0.5.
  copy->Get<GradingFxModel>().Settings().Curves.HueVsHue->ZeroValue = 0;
  EXPECT_EQ(profile->Get<GradingFxModel>().Settings().Curves.HueVsHue->Evaluate(0.3f), 0.5f);
  // The copy starts without a table; sharing one would let two profiles bake into the same
  // texture.
  EXPECT_FALSE(copy->Get<GradingFxModel>().BakedLut);
  EXPECT_EQ(copy->Get<GlowFxModel>().Settings.Radius, 7);
  // Reset restores the default radius of 4 but leaves the model switched on.
  copy->Model(PostFxProfile::Glow).Reset();
  EXPECT_EQ(copy->Get<GlowFxModel>().Settings.Radius, 4);
  EXPECT_TRUE(copy->Model(PostFxProfile::Glow).Enabled());
  EXPECT_THROW(copy->Model(16), IndexError);
}

TEST_F(FxGraphics, CachesRejectUnknownObjects) {
  FxMaterialCache materials;
  EXPECT_EQ(materials.Get(FxShaderName("Glow")), materials.Get(FxShaderName("Glow")));
  EXPECT_EQ(materials.Get(FxShaderName("Glow"))->Name(), "Effect Glow");
  EXPECT_THROW(materials.Get("Nothing"), ArgumentError);

  FxTextureCache textures;
  // This texture is created directly and not handed out by the cache, so the cache must refuse to
  // release it.
  Ref<RenderTexture> own = New<RenderTexture>(8, 4, 24, RenderTextureFormat::ARGB32);
  own->FilterMode = FilterMode::Point;
  Ref<RenderTexture> like = textures.Get(own);
  EXPECT_TRUE(like->IsSrgb() && like->Depth() == 24 && like->FilterMode == FilterMode::Point);
  EXPECT_THROW(textures.Release(own), ArgumentError);
  // An empty reference is accepted and changes nothing: the texture from Get is still open.
  textures.Release({});
  EXPECT_EQ(OpenTemporaries(), 1);
  textures.Release(like);
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(FxGraphics, ClearAndDrawKeepsTheActiveTarget) {
  Ref<RenderTexture> target = New<RenderTexture>(8, 8, 0);
  target->Content = Color::Red;
  Ref<Material> material = New<Material>(FxShader("Copy"));
  // Without clearing, the old content stays; the second call differs only in the last argument.
  FxGraphicsUtil::ClearAndDraw(Picture(2, 2), target, material, 0, false);
  EXPECT_EQ(target->Content, Color::Red);
  FxGraphicsUtil::ClearAndDraw(Picture(2, 2), target, material, 0, true);
  EXPECT_EQ(target->Content, Color::Clear);
  EXPECT_EQ(Story(), "Copy:0 8x8, Copy:0 8x8");
  // No target was active before the calls, so none may be active after them.
  EXPECT_FALSE(RenderTexture::Active());
}
