#pragma once

#include "render/postfx/post_fx_profile.h"

namespace platform {
class Animator;
class ScreenGrade;
}  // namespace platform

namespace game {

/// Disables lights per pixel while at least one PixelLightsOff is enabled.
class PixelLightsOff : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override;
  void OnDisable() override;
};

/// Next to a PostFxDriver: chooses once which effects run, by the quality level or by the player's own settings, and
/// keeps them in a copy of the profile. Later only the saturation is updated.
class PostFxQualityApplier : public Behaviour {
 public:
  static constexpr std::string_view ActiveParameter = "CameraActive";
  static inline PerRun<Ref<GameObject>> ActiveObject;  // object of the latest PostFxQualityApplier

  Ref<Behaviour> AlwaysOffEffect, MidQualityEffect, GlowCompanionEffect;
  Ref<Animator> StateAnimator;
  FIELDS(Behaviour, AlwaysOffEffect, MidQualityEffect, GlowCompanionEffect, StateAnimator)
  Ref<PostFxProfile> ProfileCopy;
  float AppliedSaturation = 0;
  bool LowQualityLights = false;

  /// Adds the effects, with everything they need, to the object of a camera. To be called in its build function.
  static void Equip(GameObject& camera);
  /// Applies the player's settings to the picture of a camera that has no PostFxQualityApplier.
  static void GradePlainly(ScreenGrade& grade);

  void Awake() override;
  void Start() override { ApplyLowQualityLights(); }
  void Update() override;

  void ApplyQuality();
  void ApplyLowQualityLights();
  void DisableAll(PostFxProfile& profile) const;

 private:
  void SetSaturation(float value);
  void GradePicture() const;
};

}  // namespace game
