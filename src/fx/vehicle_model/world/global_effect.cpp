/*
 * Drives an effect through global shader values: a strength, a radius around a fixed centre and a
 * flash. SetState performs what happens on entering a state, while Update advances the current one
 * each frame. Appearing leads to Full by itself, and Pulsing leads through Vanishing to Off;
 * leaving Full takes a call of SetState. Init must come first, as the states use its target and
 * centre. AnyActive tells the object switch at the end whether an effect is running.
 */
#include "fx/vehicle_model/world/global_effect.h"

#include "framework/entity.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "render/materials/paint_shader.h"
#include "services/boot/engine_access.h"

namespace game {

void GlobalShaderEffect::Init(IEntity& target, const Ref<Transform>& centre) {
  Target = target.Share();
  Centre = centre;
  Shader::SetGlobalFloat(ConstantId, GlobalConstant);
  // Comes after the target is stored, because entering Off sends an event to it.
  SetState(Off);
  SetEnabled(false);
}
void GlobalShaderEffect::Begin() {
  AnyActive = true;
  SetState(Appearing);
}

// The setters clamp the value and publish it at once, so the field and the shader agree, and
// callers may overshoot the limits.
void GlobalShaderEffect::SetStrength(float value) {
  Strength = Mathf::Clamp01(value);
  Shader::SetGlobalFloat(StrengthId, Strength);
}
void GlobalShaderEffect::SetFlash(float value) {
  FlashValue = Mathf::Clamp01(value);
  Shader::SetGlobalFloat(FlashId, FlashValue);
}
void GlobalShaderEffect::SetRadius(float value) {
  Radius = Mathf::Clamp(value, 0, MaxRadius);
  Shader::SetGlobalFloat(RadiusId, Radius);
}
// SetState calls this on Appearing only, so the effect stays where it began even if the transform
// moves later.
void GlobalShaderEffect::PublishCentre() {
  Vector3 place = Centre->Position();
  Shader::SetGlobalVector(PositionId, Vector4(place.X, place.Y, place.Z, 1));
}
void GlobalShaderEffect::StopFlashSounds() {
  RampSound->StopNow();
  FlashSound->StopNow();
}
void GlobalShaderEffect::Flash() {
  StopFlashSounds();
  // The flash starts weak and decays from here in UpdateFlashes until the hold ends.
  SetFlash(0.375f);
  FlashSound->PlayNow();
  flashTimer = FlashHold;
  flashing = true;
}

void GlobalShaderEffect::SetState(int state) {
  int previous = std::exchange(State, state);
  SetFlash(0);
  // A pulse needs full strength to swing down from. If the effect is still fading in, it vanishes
  // straight away, and the pulse event is not sent.
  if (state == Pulsing && previous == Appearing && Strength < 1) return SetState(Vanishing);
  if (state < Off || state > Vanishing)
    throw ArgumentError("unknown state of a shader effect: " + std::to_string(state));
  SetEnabled(state != Off);
  AnyActive = state != Off;
  StopFlashSounds();
  switch (state) {
    case Off:
      SetStrength(0);
      SetRadius(0);
      StartSound->FadeOut();
      EngineAccess::SendEventToBoundEntity<GlobalEffectOffEvent>(Target);
      break;
    case Appearing:
      PublishCentre();
      EndSound->FadeOut();
      StartSound->PlayNow();
      EngineAccess::SendEventToBoundEntity<GlobalEffectAppearEvent>(Target);
      break;
    // The strength and radius are set outright, so this state also looks right when it is entered
    // without passing through Appearing.
    case Full:
      flashTimer = FirstFlashDelay;
      flashing = false;
      firstFlashPending = true;
      SetStrength(1);
      SetRadius(MaxRadius);
      EndSound->FadeOut();
      EngineAccess::SendEventToBoundEntity<GlobalEffectFullEvent>(Target);
      break;
    case Pulsing:
      pulseElapsed = 0;
      // A negative timer means no pause, so the strength begins to fall in the first frame.
      pauseTimer = -1;
      rising = false;
      StartSound->FadeOut();
      EndSound->PlayNow();
      EngineAccess::SendEventToBoundEntity<GlobalEffectPulseEvent>(Target);
      break;
    case Vanishing:
      StartSound->FadeOut();
      EndSound->PlayNow();
      EngineAccess::SendEventToBoundEntity<GlobalEffectVanishEvent>(Target);
      break;
  }
}

void GlobalShaderEffect::OnDisable() {
  AnyActive = false;
  // Global shader values last until they are overwritten, so the strength must be cleared when the
  // component stops updating.
  SetStrength(0);
}

void GlobalShaderEffect::Update() {
  float seconds = Time::DeltaTime();
  switch (State) {
    case Off:
      SetEnabled(false);
      break;
    case Appearing:
      SetStrength(Strength + seconds / FadeInSeconds);
      Grow();
      // The strength and radius grow at their own speeds, so the slower one decides when the
      // effect is full.
      if (Strength >= 1 && Radius >= MaxRadius) SetState(Full);
      break;
    case Full:
      UpdateFlashes();
      break;
    case Pulsing:
      UpdatePulse();
      break;
    case Vanishing:
      SetStrength(Strength - seconds / FadeOutSeconds);
      if (Strength <= 0) SetState(Off);
      break;
  }
}
void GlobalShaderEffect::Grow() { SetRadius(Radius + Time::DeltaTime() * MaxRadius / GrowSeconds); }

// Updates the flash. It decays during `FlashHold`, jumps to full strength, and then fades out until the next flash.
void GlobalShaderEffect::UpdateFlashes() {
  flashTimer -= Time::DeltaTime();
  // The first flash waits for FirstFlashDelay; afterwards the two phases below alternate.
  if (firstFlashPending) {
    if (flashTimer > 0) return;
    firstFlashPending = false;
    return Flash();
  }
  if (flashing) {
    if (flashTimer > 0) return SetFlash(FlashValue - Time::DeltaTime() / FlashRampSeconds);
    flashTimer = FlashRampSeconds;
    flashing = false;
    RampSound->PlayNow();
    return SetFlash(1);
  }
  if (flashTimer <= 0) return Flash();
  // Falls in a line from 1 when the timer is at FlashRampSeconds to 0 when it is at
  // FlashRampStart. Below that the result is negative, and SetFlash clamps it to 0 until the next
  // flash.
  SetFlash((flashTimer - FlashRampStart) / (FlashRampSeconds - FlashRampStart));
}

void GlobalShaderEffect::UpdatePulse() {
  // The pulse can begin as soon as the strength is full, when the radius may still be growing.
  Grow();
  pauseTimer -= Time::DeltaTime();
  // Pauses do not count towards PulseSeconds, because the elapsed time is advanced after this
  // return.
  if (pauseTimer > 0) return;
  pulseElapsed += Time::DeltaTime();
  if (pulseElapsed >= PulseSeconds) {
    // Lets Vanishing fade from full strength, wherever the swing was.
    SetStrength(1);
    return SetState(Vanishing);
  }
  // One period covers the range twice, down and up. With a PulseMin of 0.5 and a period of 2
  // seconds, the strength changes by 0.5 per second. The pauses come on top.
  float step = (1 - PulseMin) * 2 / PulsePeriod * Time::DeltaTime();
  SetStrength(rising ? Strength + step : Strength - step);
  if (rising && Strength >= 1) {
    pauseTimer = TopPause;
    rising = false;
  } else if (!rising && Strength <= PulseMin) {
    SetStrength(PulseMin);
    pauseTimer = BottomPause;
    rising = true;
  }
}

void GlobalEffectObjectSwitch::Update() {
  bool isWanted = GlobalShaderEffect::AnyActive.Get();
  if (Object->ActiveSelf() != isWanted) Object->SetActive(isWanted);
}

void BoundsEnlarger::Start() {
  Ref<Mesh> mesh = Object->GetComponent<MeshFilter>()->Mesh();
  Bounds bounds = mesh->Bounds();
  // Renderers are culled by their bounds, so bounds 1000 times as large keep the mesh drawn when
  // its real shape is out of view.
  mesh->SetBounds(Bounds(bounds.Center, bounds.Size() * 1000));
  SetEnabled(false);
  Object->SetActive(false);
}

Ref<Material> SingleMaterialOverride::Setup(const Ref<Material>& material) {
  OverrideRenderer = TargetObject->GetComponent<Renderer>();
  OverrideRenderer->Enabled = false;
  OverrideMaterial = material ? material : Object::Instantiate(At(OverrideRenderer->SharedMaterials(), 0));
  OverrideRenderer->SetMaterials(std::vector(OverrideRenderer->SharedMaterials().size(), OverrideMaterial));
  SetValue(1);
  SetEnabled(true);
  return OverrideMaterial;
}
void SingleMaterialOverride::SetValue(float value) { OverrideMaterial->SetFloat(PaintShaderIds::EffectFloat, value); }

}  // namespace game
