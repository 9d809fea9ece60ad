/*
 * Runs small scenery effects that share no state: a flickering light, turning to the camera, a
 * material pass over the picture, a switch between two objects and the start of a sound.
 * LightFlicker is the one with a cycle. Its Update flips between lit and dim when NextTime is
 * reached, and NextInterval decides how long the new state lasts.
 */
#include "render/scenery/scenery_behaviours.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/drawing.h"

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
  // Counts the dim moment that begins now: a burst of 3 goes to 2, 1 and 0, and only the third may
  // be long. The lit phase after it gets a pause.
  const bool isLast = FlickersLeft-- == 1;
  return isLast && Random::Value() < LongDimChance ? LongDimRange : ShortRange;
}

void LightFlicker::OnDisable() {
  if (Light) Light->Intensity = BaseIntensity;
}

/// The camera of a map may come after its scenery.
void LookAtCamera::Update() {
  if (!Target && Camera::Main()) Target = Camera::Main()->GetTransform();
  if (!Target) return;
  Transform& place = *GetTransform();
  place.LookAt(Target->Position());
  if (YawOnly) place.SetEulerAngles({0, place.EulerAngles().Y, 0});
}

void MaterialPassEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  Graphics::Blit(source, destination, Material);
}

void ObjectPairToggle::Show(bool first) const {
  First->GetGameObject()->SetActive(first);
  Second->SetActive(!first);
}

void AudioStartOnce::PlayIf(bool isItsTurn) const {
  if (isItsTurn && !Source->IsPlaying()) Source->Play();
}

}  // namespace game
