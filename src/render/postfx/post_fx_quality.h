#pragma once

#include "render/postfx/post_fx_profile.h"

namespace platform {
class Animator;
class ScreenGrade;
}  // namespace platform

namespace game {

/// While one is on, there are no lights per pixel.
class PixelLightsOff : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override;
  void OnDisable() override;
};

/// Beside a PostFxDriver: chooses once which effects run, by the quality level or by the player's own switches, in a
/// private copy of the profile. Only the saturation is followed afterwards.
class PostFxQualityApplier : public Behaviour {
 public:
  static constexpr std::string_view ActiveParameter = "CameraActive";
  static inline PerRun<Ref<GameObject>> ActiveObject;  // of the one that woke last

  Ref<Behaviour> AlwaysOffEffect, MidQualityEffect, GlowCompanionEffect;
  Ref<Animator> StateAnimator;
  FIELDS(Behaviour, AlwaysOffEffect, MidQualityEffect, GlowCompanionEffect, StateAnimator)
  Ref<PostFxProfile> ProfileCopy;
  float AppliedSaturation = 0;
  bool LowQualityLights = false;

  /// Gives the object of a camera the stack with all that belongs to it, while it is being built.
  static void Equip(GameObject& camera);
  /// The player's choice for a picture without the stack.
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
