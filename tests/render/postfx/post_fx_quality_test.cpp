/*
 * Opens the battle camera under different quality levels and player options and checks which
 * effects its applier has switched on. The level and the options must be set before Open, because
 * the applier takes them over when the camera starts; later only the saturation follows the
 * settings. Models are identified by their places in the profile, and the draw log shows whether
 * they reach the picture.
 */
#include "render/postfx/post_fx_quality.h"

#include "fx/screen/camera_rig.h"
#include "model/options/game_settings.h"
#include "platform/animation/animator.h"
#include "render/camera/render_scale_camera.h"
#include "render/postfx/fx_scene.h"
#include "render/postfx/post_fx_driver.h"

using namespace test;

namespace {

class CameraQuality : public FxScene {
 protected:
  /// Replaces the plain camera with the camera of the battle.
  void Open(int level) {
    // The inherited camera still refers to the camera destroyed here, so these tests go through
    // view or Camera::Main() instead. Assigning view lets the base destructor remove the battle
    // camera as well.
    Object::DestroyImmediate(view);
    QualitySettings::SetQualityLevel(level);
    view = BattleCamera::Create();
    applier = view->GetComponent<PostFxQualityApplier>();
    // The frame lets the new camera start and render, so that the log and the models can be read
    // at once.
    Frame();
  }
  Ints ModelsOn() const {
    Ints places;
    for (int place = 1; place <= PostFxProfile::Count; ++place) {
      if (view->GetComponent<PostFxDriver>()->Profile->Model(place).Enabled()) places.push_back(place);
    }
    return places;
  }
  int AntiAliasMethod() const { return applier->ProfileCopy->Get<AntiAliasFxModel>().Settings.Method; }
  bool IsScaledDown() const { return view->GetComponent<RenderScaleCamera>() != nullptr; }
  // Installs fresh settings for the whole program and returns them. The reference is valid until
  // the instance is replaced, so call this once per test and before Open.
  static GameSettings& Settings() { return *(*GameSettings::Instance = std::make_shared<GameSettings>()); }

  Ref<PostFxQualityApplier> applier;
};

}  // namespace

TEST_F(CameraQuality, EachLevelAddsEffects) {
  // The row is the quality level. Each row contains the places of the row before it, and place 10
  // is on at every level.
  const Ints models[] = {{10}, {10}, {3, 6, 10, 12}, {3, 6, 9, 10, 12, 13, 14}, {3, 4, 6, 9, 10, 12, 13, 14}};
  for (int level = 0; level < 5; ++level) {
    SCOPED_TRACE(level);
    Open(level);
    EXPECT_EQ(ModelsOn(), models[level]);
    EXPECT_EQ(AntiAliasMethod(), level == 4 ? 1 : 0);
    EXPECT_EQ(IsScaledDown(), level == 0);
    EXPECT_EQ(*QualitySettings::PixelLightCount, level == 0 ? 0 : 4);
    EXPECT_FALSE(applier->AlwaysOffEffect->Enabled());
    EXPECT_EQ(applier->MidQualityEffect->Enabled(), level >= 2);
    EXPECT_EQ(applier->GlowCompanionEffect->Enabled(), level >= 3);
    // No target means that the last draw goes to the screen, whatever passes ran before.
    EXPECT_TRUE(LastDraw().Targets.empty());
  }
}

TEST_F(CameraQuality, PictureIsComposedOnceAndSmoothedAtLevelThree) {
  Open(3);
  EXPECT_EQ(Camera::Main()->DepthTextures(), DepthTexture::Depth);
  EXPECT_EQ(Story("Composite"), "Composite:0 1920x1080");
  const DrawRecord composed = Draw("Composite"), smoothed = Draw("EdgeAa");
  // The smoothing pass reads the texture that the composite pass wrote, so the effects are
  // composed only once.
  EXPECT_EQ(smoothed.Source, composed.Targets[0]);
  EXPECT_THAT(composed.Keywords, testing::ElementsAre("FOCUS_BLUR", "FRINGE", "GLOW", "GRADING", "VIGNETTE"));
  EXPECT_THAT(composed.Values.GetVector("_VignetteShape"), IsAbout(1.35f, 1, 1));
  EXPECT_THAT(smoothed.Values.GetVector("_QualitySettings"), IsAbout(0.75f, 0.166f, 0.0833f));
  EXPECT_THAT(smoothed.Values.GetVector("_ConsoleSettings"), IsAbout(0.5f, 8, 0.125f, 0.05f));
  // The tiling is the screen size divided by the grain size of 192: 1920 / 192 = 10 and 1080 / 192
  // = 5.625.
  EXPECT_EQ(Vector2(smoothed.Values.GetVector("_GrainTiling")), Vector2(10, 5.625f));
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(CameraQuality, PlayersOwnChoiceReplacesTheQualityRules) {
  GameSettings& settings = Settings();
  // CustomGraphics makes the options count instead of the level: level 5 is opened below, and yet
  // the camera is scaled down.
  settings.CustomGraphics = settings.CustomEffect1 = settings.CustomEffect4 = true;
  settings.SimpleLighting = 1;
  Open(5);
  EXPECT_EQ(ModelsOn(), (Ints{4, 6, 10, 13}));
  EXPECT_EQ(AntiAliasMethod(), 0);
  EXPECT_TRUE(IsScaledDown());
  EXPECT_FALSE(applier->GlowCompanionEffect->Enabled());

  // The same settings object is still installed, so changing its fields is enough for the next
  // Open.
  settings.CustomEffect1 = settings.CustomEffect4 = false;
  settings.CustomEffect2 = settings.CustomEffect3 = true;
  settings.PostEffectsLevel = 2;
  settings.SimpleLighting = 0;
  Open(0);
  EXPECT_EQ(ModelsOn(), (Ints{3, 9, 10, 12}));
  // By the rules level 0 would scale the camera down; the player's options prevent it.
  EXPECT_FALSE(IsScaledDown());
}

TEST_F(CameraQuality, OnlyTheSaturationIsUpdatedAfterTheStart) {
  GameSettings& settings = Settings();
  settings.GlobalShaderFloat = 0.6f;
  Open(1);
  EXPECT_EQ(Draw("GradingBake").Values.GetFloat("_Saturation"), 0.6f);
  // Raising the level of a running camera adds no effects. The saturation has not changed either,
  // so the table is not baked again.
  QualitySettings::SetQualityLevel(5);
  Frame();
  EXPECT_EQ(Story(), "Composite:0 screen");
  // A new saturation reaches the running camera and makes it bake once more.
  settings.GlobalShaderFloat = 0.2f;
  Frame();
  EXPECT_EQ(Draw("GradingBake").Values.GetFloat("_Saturation"), 0.2f);
}

TEST_F(CameraQuality, AnimatorReflectsTheLatestCamera) {
  Open(1);
  EXPECT_TRUE(applier->StateAnimator->GetBool(PostFxQualityApplier::ActiveParameter));
  // An applier that finds no profile disables itself.
  Ref<GameObject> bare =
      GameObject::Create("Without profile", [](GameObject& object) { object.AddComponent<PostFxQualityApplier>(); });
  EXPECT_FALSE(bare->GetComponent<PostFxQualityApplier>()->Enabled());
  // Switching off the later object clears the parameter, although the first camera is still
  // active.
  bare->SetActive(false);
  Frame();
  EXPECT_FALSE(applier->StateAnimator->GetBool(PostFxQualityApplier::ActiveParameter));
}
