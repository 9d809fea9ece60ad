/*
 * Chooses which camera effects run, from the quality level or from the player's own settings.
 * Equip builds the components of a camera around a new profile; Awake later copies that profile,
 * switches everything off and turns on what was chosen. From then on Update follows the saturation
 * setting and passes the result to ScreenGrade. CurrentChoice decides the switches for the
 * profile, for the lights and for cameras without an applier, so that they agree. PixelLightsOff
 * counts its users in shared state.
 */
#include "render/postfx/post_fx_quality.h"

#include "model/options/game_settings.h"
#include "platform/animation/animator.h"
#include "platform/graphics/screen_grade.h"
#include "platform/machine/quality.h"
#include "render/camera/render_scale_camera.h"
#include "render/postfx/post_fx_driver.h"
#include "render/postfx/standalone/ambient_occlusion.h"
#include "render/postfx/standalone/light_shafts.h"
#include "render/postfx/standalone/unsharp_contrast.h"

namespace game {
namespace {

/// The effects that a player can switch in the settings.
struct EffectChoice {
  // CurrentChoice initialises the fields by name, which C++ allows only in the order of their
  // declaration.
  bool AntiAlias, Occlusion, Glow, Fringe, Grain, Vignette;
  bool LowLights;
};

// The player's own settings replace the level entirely. Otherwise each effect has a lowest level:
// level 3 gives everything but Occlusion, and LowLights is for level 0 alone.
EffectChoice CurrentChoice(int level) {
  if (const auto& own = *GameSettings::Instance; own && own->CustomGraphics) {
    return {.AntiAlias = own->PostEffectsLevel != 0,
            .Occlusion = own->CustomEffect1,
            .Glow = own->CustomEffect2,
            .Fringe = own->CustomEffect3,
            .Grain = own->CustomEffect4,
            .Vignette = own->CustomEffect5,
            .LowLights = own->SimpleLighting == 1};
  }
  return {.AntiAlias = level >= 2,
          .Occlusion = level >= 4,
          .Glow = level >= 3,
          .Fringe = level >= 2,
          .Grain = level >= 3,
          .Vignette = level >= 3,
          .LowLights = level == 0};
}

struct LightsOffState {
  int Users = 0;
  int Count = 0;  // number of lights per pixel before it was changed
};
PerRun<LightsOffState> lightsOff;

}  // namespace

void PixelLightsOff::OnEnable() {
  // Only the first user saves the number of lights. A second save would store the 0 that is
  // already set, and the real number would be lost.
  if (lightsOff->Users++ == 0) lightsOff->Count = std::exchange(*QualitySettings::PixelLightCount, 0);
}
void PixelLightsOff::OnDisable() {
  // The last user to leave restores the number, whatever the order in which they are disabled.
  if (--lightsOff->Users == 0) QualitySettings::PixelLightCount = lightsOff->Count;
}

// Awake must not run before this ends, because it uses the driver and the effect references that
// are set after the applier is added.
void PostFxQualityApplier::Equip(GameObject& camera) {
  Ref<PostFxProfile> profile = New<PostFxProfile>();
  profile->SetName("Camera effects");
  Ref<PostFxQualityApplier> applier = camera.AddComponent<PostFxQualityApplier>();
  // Added last, because effects run in the order of their components.
  camera.AddComponent<PostFxDriver>()->Profile = profile;
  camera.AddComponent<ScreenGrade>();
  applier->AlwaysOffEffect = camera.AddComponent<ObscuranceFx>();
  applier->GlowCompanionEffect = camera.AddComponent<LightShaftsFx>();
  applier->MidQualityEffect = camera.AddComponent<UnsharpContrastFx>();

  Controller states;
  states.State("Idle");
  // Declared here because Update sets this parameter in each frame.
  states.Declare(std::string(ActiveParameter), AnimatorParameterType::Bool);
  applier->StateAnimator = camera.AddComponent<Animator>();
  applier->StateAnimator->Controller = states;
}

void PostFxQualityApplier::Awake() {
  ActiveObject = GetGameObject();
  ApplyQuality();
}

void PostFxQualityApplier::ApplyQuality() {
  Ref<PostFxDriver> driver = GetComponent<PostFxDriver>();
  // Disabling the component also stops Update, which relies on ProfileCopy.
  if (!driver || !driver->Profile) return SetEnabled(false);
  // The changes below go to a copy and leave the original profile alone. The driver and this class
  // share the copy, so later changes of saturation reach the picture.
  driver->Profile = ProfileCopy = Instantiate(driver->Profile);
  PostFxProfile& profile = *ProfileCopy;
  // Effects not mentioned below, such as fog, reflection and motion blur, therefore stay off
  // whatever the original profile says.
  DisableAll(profile);

  const int level = QualitySettings::GetQualityLevel();
  // This and the next switch depend on the level alone, even if the player uses custom graphics.
  profile.Get<FocusBlurFxModel>().SetEnabled(level >= 2);
  MidQualityEffect->SetEnabled(level >= 2);
  // Stays on at each level, because it carries the saturation setting.
  profile.Get<GradingFxModel>().SetEnabled(true);
  const auto& settings = *GameSettings::Instance;
  SetSaturation(settings ? settings->GlobalShaderFloat : 1);

  const EffectChoice choice = CurrentChoice(level);
  auto& antiAlias = profile.Get<AntiAliasFxModel>();
  antiAlias.SetEnabled(choice.AntiAlias);
  // The method follows the level even if the player's own settings turned anti-aliasing on: level
  // 3 gives Edge, level 4 gives Temporal.
  if (choice.AntiAlias)
    antiAlias.Settings.Method = level > 3 ? AntiAliasFxSettings::Temporal : AntiAliasFxSettings::Edge;
  profile.Get<OcclusionFxModel>().SetEnabled(choice.Occlusion);
  profile.Get<GlowFxModel>().SetEnabled(choice.Glow);
  GlowCompanionEffect->SetEnabled(choice.Glow);
  profile.Get<FringeFxModel>().SetEnabled(choice.Fringe);
  profile.Get<GrainFxModel>().SetEnabled(choice.Grain);
  profile.Get<VignetteFxModel>().SetEnabled(choice.Vignette);
}

void PostFxQualityApplier::ApplyLowQualityLights() {
  LowQualityLights = CurrentChoice(QualitySettings::GetQualityLevel()).LowLights;
  // Each call with low lights adds another component; the user count in lightsOff allows for
  // several.
  if (LowQualityLights) GetGameObject()->AddComponent<PixelLightsOff>();
  if (Ref<Camera> main = Camera::Main()) RenderScaleCamera::Apply(main, LowQualityLights);
}

void PostFxQualityApplier::Update() {
  const auto& settings = *GameSettings::Instance;
  // SetSaturation records the value in AppliedSaturation, so the grading is validated again only
  // after a change.
  if (settings && settings->GlobalShaderFloat != AppliedSaturation) SetSaturation(settings->GlobalShaderFloat);
  GradePicture();
  StateAnimator->SetBool(ActiveParameter, *ActiveObject && (*ActiveObject)->ActiveInHierarchy());
}

constexpr float PlainSaturation = 0.6f;  // value of the saturation setting that leaves colours unchanged

void PostFxQualityApplier::GradePlainly(ScreenGrade& grade) {
  const auto& settings = *GameSettings::Instance;
  // A setting of 0.6 gives 1, which changes nothing, and 0.9 gives 1.5. Without settings the
  // picture also stays as it is.
  grade.Saturation = settings ? settings->GlobalShaderFloat / PlainSaturation : 1;
  grade.HasSmoothEdges = CurrentChoice(QualitySettings::GetQualityLevel()).AntiAlias;
}

/// Applies the part of the profile that the rasteriser supports.
void PostFxQualityApplier::GradePicture() const {
  const Ref<ScreenGrade> grade = GetComponent<ScreenGrade>();
  if (!grade) return;
  const auto& vignette = ProfileCopy->Get<VignetteFxModel>();
  const auto& glow = ProfileCopy->Get<GlowFxModel>();
  grade->Saturation = AppliedSaturation / PlainSaturation;
  grade->Exposure = ProfileCopy->Get<GradingFxModel>().Settings().Basic.PostExposure;
  // An effect that is off is passed on as strength 0. The default vignette intensity of 0.45
  // becomes 0.225.
  grade->Vignette = vignette.Enabled() ? vignette.Settings.Intensity / 2 : 0;
  grade->Glow = glow.Enabled() ? glow.Settings.Intensity : 0;
  grade->HasSmoothEdges = ProfileCopy->Get<AntiAliasFxModel>().Enabled();
  grade->HasOcclusion = ProfileCopy->Get<OcclusionFxModel>().Enabled();
  grade->HasGrain = ProfileCopy->Get<GrainFxModel>().Enabled();
  grade->HasFringes = ProfileCopy->Get<FringeFxModel>().Enabled();
}

void PostFxQualityApplier::DisableAll(PostFxProfile& profile) const {
  for (const Ref<Behaviour>& extra : {AlwaysOffEffect, MidQualityEffect, GlowCompanionEffect}) extra->SetEnabled(false);
  // Places run from 1 to Count, so the end is included.
  for (int place = 1; place <= PostFxProfile::Count; ++place) profile.Model(place).SetEnabled(false);
}

void PostFxQualityApplier::SetSaturation(float value) {
  auto& grading = ProfileCopy->Get<GradingFxModel>();
  // The settings are changed in a copy and handed back, so that the grading model validates them.
  GradingSettings settings = grading.Settings();
  settings.Basic.Saturation = AppliedSaturation = value;
  grading.SetSettingsAndValidate(settings);
}

}  // namespace game
