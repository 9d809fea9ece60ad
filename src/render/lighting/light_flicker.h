#pragma once

#include "framework/framework.h"
#include "platform/graphics/light.h"

namespace game {

/// Flickers like a lamp with a loose contact: steady for a while, then dim several times.
class LightFlicker : public Behaviour {
 public:
  Ref<platform::Light> Light;    // null for the light on the same object
  Vector2 PauseRange = {4, 11};  // seconds between two bursts
  Vector2 BurstRange = {2, 6};   // number of dim moments in a burst
  Vector2 ShortRange = {0.03f, 0.14f};
  float LongDimChance = 0.35f;  // chance that the last dim moment is long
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
