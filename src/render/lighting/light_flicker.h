#pragma once

#include "framework/framework.h"
#include "platform/graphics/light.h"

namespace game {

/// A lamp with a loose contact: steady for a while, then dim a few times.
class LightFlicker : public Behaviour {
 public:
  Ref<platform::Light> Light;    // none: the one beside it
  Vector2 PauseRange = {4, 11};  // seconds, from and to
  Vector2 BurstRange = {2, 6};   // dim moments
  Vector2 ShortRange = {0.03f, 0.14f};
  float LongDimChance = 0.35f;  // of the last one
  Vector2 LongDimRange = {0.6f, 1.8f};
  float DimFactor = 0.04f;
  FIELDS(Behaviour, Light, PauseRange, BurstRange, ShortRange, LongDimChance, LongDimRange, DimFactor)
  float BaseIntensity = 0, NextTime = 0;
  int FlickersLeft = 0;
  bool Dimmed = false;

  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  Vector2 NextInterval();
};

}  // namespace game
