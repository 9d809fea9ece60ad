/*
 * Adapts objects, particle counts and camera effects to the graphics quality, once, in Awake or
 * Start. The choice comes from the level in QualitySettings, from the player's GameSettings, or
 * from both, and the code copes with missing settings. For the camera, it copies the
 * post-processing profile, switches the effects off, and then enables some by the player's choices
 * or by the level.
 */
#include "fx/quality_effects.h"

#include "model/options/game_settings.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/particles.h"
#include "platform/machine/quality.h"
#include "render/camera/render_scale_camera.h"
#include "render/postfx/post_fx_driver.h"
#include "render/postfx/post_fx_quality.h"

namespace game {

REGISTER(QualityDepthTextureSwitch);

void QualityLevelObject::Awake() {
  if (QualitySettings::GetQualityLevel() <= HideAtOrBelow) GetGameObject()->SetActive(false);
}

void ParticleQualityScaler::Awake() {
  const auto& options = GameSettings::Instance.Get();
  // Without options, or with an index that Scales doesn't cover, the particle systems keep their
  // values.
  if (!options || options->ParticleQuality < 0 || options->ParticleQuality >= std::ssize(Scales)) return;
  // Scales and truncates, but doesn't let a value of 1 or more fall below 1: at scale 0.5, 5
  // becomes 2 and 1 stays 1. Rates under 1, such as 0.4, also stay, and 0 remains 0.
  auto scaled = [scale = Scales[options->ParticleQuality]](float value) {
    return std::max(std::min(value, 1.0f), static_cast<float>(TruncToInt32(value * scale)));
  };
  auto count = [&](int value) { return TruncToInt32(scaled(static_cast<float>(value))); };
  for (const Ref<ParticleSystem>& particles : GetComponentsInChildren<ParticleSystem>()) {
    ParticleEmission& emission = particles->Emission;
    particles->Main.MaxParticles = count(particles->Main.MaxParticles);
    emission.RateOverTimeMultiplier = scaled(emission.RateOverTimeMultiplier);
    emission.RateOverDistanceMultiplier = scaled(emission.RateOverDistanceMultiplier);
    for (ParticleBurst& burst : emission.Bursts) {
      burst.MinCount = count(burst.MinCount);
      burst.MaxCount = count(burst.MaxCount);
    }
  }
}

void QualityCameraEffects::Start() {
  Ref<PostFxDriver> driver = GetComponent<PostFxDriver>();
  if (!driver || !driver->Profile) return SetEnabled(false);
  // The switches below change the profile, so they must work on a copy and not on the one that the
  // driver was given.
  driver->Profile = Profile = Object::Instantiate(driver->Profile);
  for (const Ref<Behaviour>& behaviour : {BehaviourA, BehaviourB, BehaviourC}) behaviour->SetEnabled(false);
  // The later steps don't set every model on every path, so they all start switched off. Model
  // numbers begin at 1.
  for (int model = 1; model <= PostFxProfile::Count; ++model) Switch(model, false);

  const auto& options = GameSettings::Instance.Get();
  int level = QualitySettings::GetQualityLevel();
  BehaviourB->SetEnabled(level >= 2 && options);
  Switch(PostFxProfile::CustomLut, level >= 2);
  Switch(PostFxProfile::Grading, level >= 2);
  if (level >= 2) {
    auto& grading = Profile->Get<GradingFxModel>();
    GradingSettings settings = grading.Settings();
    settings.Basic.Saturation = options ? options->GlobalShaderFloat : 1;
    grading.SetSettingsAndValidate(settings);
  }
  if (options && options->CustomGraphics) {
    ApplyOptions(*options, level);
  } else {
    ApplyLevel(level);
  }
  // Comes last because ApplyOptions or ApplyLevel has to set LowQuality first.
  if (Ref<Camera> main = Camera::Main()) RenderScaleCamera::Apply(main, LowQuality);
}

void QualityCameraEffects::ApplyOptions(const GameSettings& options, int level) {
  LowQuality = options.SimpleLighting == 1;
  BehaviourA->SetEnabled(options.CustomEffect2);
  BehaviourC->SetEnabled(options.CustomEffect2);
  // This only switches on. Without CustomEffect2, both models keep the state that Start chose by
  // level.
  if (options.CustomEffect2) {
    Switch(PostFxProfile::Grading, true);
    Switch(PostFxProfile::CustomLut, true);
  }
  SetAntiAlias(options.PostEffectsLevel == 1, level);
  Switch(PostFxProfile::Occlusion, options.CustomEffect1);
  Switch(PostFxProfile::Fringe, options.CustomEffect3);
  Switch(PostFxProfile::Grain, options.CustomEffect4);
  Switch(PostFxProfile::Vignette, options.CustomEffect5);
}

// The effects build up with the level: 2 adds the fringe, 3 adds BehaviourA, BehaviourC,
// anti-aliasing and the vignette, and 5 adds occlusion. Level 0 instead gives up pixel lights and
// HDR. Grain stays off.
void QualityCameraEffects::ApplyLevel(int level) {
  LowQuality = level == 0;
  if (LowQuality) {
    GetGameObject()->AddComponent<PixelLightsOff>();
    GetComponent<Camera>()->AllowHdr = false;
  }
  BehaviourC->SetEnabled(level > 2);
  BehaviourA->SetEnabled(level > 2);
  Switch(PostFxProfile::Fringe, level > 1);
  SetAntiAlias(level > 2, level);
  Switch(PostFxProfile::Vignette, level > 2);
  Switch(PostFxProfile::Occlusion, level > 4);
}

void QualityCameraEffects::SetAntiAlias(bool on, int level) {
  Switch(PostFxProfile::AntiAlias, on);
  if (!on) return;
  auto& model = Profile->Get<AntiAliasFxModel>();
  // The level picks the method even if the player's options switched anti-aliasing on: 0 up to
  // level 3, 1 above.
  model.Settings.Method = level > 3 ? 1 : 0;
}

void QualityDepthTextureSwitch::Start() {
  // Only an exact match counts, so a higher level doesn't include the settings of a lower one.
  if (QualitySettings::GetQualityLevel() != QualityLevel) return;
  Camera::Main()->DepthTextureMode = DepthTextureMode;
  for (const Ref<Behaviour>& behaviour : Behaviours) behaviour->SetEnabled(true);
}

void QualityObjectSwitch::Start() {
  const auto& options = GameSettings::Instance.Get();
  // Reads the index from the player's settings, not from QualitySettings. Without settings, the
  // objects are hidden.
  bool isShown = options && options->QualityLevelIndex > 1;
  for (const Ref<GameObject>& object : Objects) object->SetActive(isShown);
}

}  // namespace game
