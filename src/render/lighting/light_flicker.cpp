/*
 * Switches a light between full and dimmed intensity whenever NextTime has passed; NextInterval
 * then chooses how long the new state lasts and counts down the burst.
 */
#include "render/lighting/light_flicker.h"

namespace game {

static float RandomIn(Vector2 range) { return Random::Range(range.X, range.Y); }

void LightFlicker::Awake() {
  if (!Light) Light = GetComponent<platform::Light>();
  BaseIntensity = Light->Intensity;
}

void LightFlicker::OnEnable() {
  Dimmed = false;
  FlickersLeft = 0;
  Light->Intensity = BaseIntensity;
  NextTime = Time::Now() + RandomIn(PauseRange);
}

void LightFlicker::Update() {
  if (Time::Now() < NextTime) return;
  if (FlickersLeft <= 0 && !Dimmed) FlickersLeft = Mathf::RoundToInt(RandomIn(BurstRange));
  Dimmed = !Dimmed;
  Light->Intensity = Dimmed ? BaseIntensity * DimFactor : BaseIntensity;
  NextTime = Time::Now() + RandomIn(NextInterval());
}

Vector2 LightFlicker::NextInterval() {
  if (!Dimmed) return FlickersLeft <= 0 ? PauseRange : ShortRange;
  // With two flickers left, the first dim moment leaves one and is short. The second leaves none
  // and may be long, and the bright state after it lasts for a whole pause.
  const bool isLast = FlickersLeft-- == 1;
  return isLast && Random::Value() < LongDimChance ? LongDimRange : ShortRange;
}

void LightFlicker::OnDisable() {
  if (Light) Light->Intensity = BaseIntensity;
}

}  // namespace game
