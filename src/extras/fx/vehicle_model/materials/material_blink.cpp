/*
 * Blinks the materials of two parts together, alternating between two curves. Init must supply the
 * parts before Begin swaps the shader, plans the timing and enables updates. Update then
 * alternates pauses and pulses until both counters are used up, and Finish sends one event for
 * both entities and disables the component again.
 */
#include "extras/fx/vehicle_model/materials/material_blink.h"

#include "framework/engine/event_builder.h"

namespace game {

void MaterialBlinkEffect::Init(Part nodeA, Part nodeB) {
  // Stays disabled until Begin, so no Update runs with unplanned timing.
  SetEnabled(false);
  NodeA = std::move(nodeA);
  NodeB = std::move(nodeB);
  ApplyPreset(NodeA);
  ApplyPreset(NodeB);
  Timer = 0;
}
void MaterialBlinkEffect::ApplyPreset(const Part& part) const {
  for (const Ref<Material>& material : part.Renderer->Materials()) {
    material->SetColor(ColorId, PresetColor);
    material->SetFloat(LevelId, 0);
    material->SetTexture(TextureId, PresetTexture);
    material->SetTextureScale(TextureId, TextureScale);
  }
}
void MaterialBlinkEffect::SetShader(const Ref<Shader>& shader, const Part& part) {
  for (const Ref<Material>& material : part.Renderer->Materials()) {
    material->SetShader(shader);
    material->SetFloat(LevelId, 0);
  }
}

// Starts to blink. Distributes pauses and pulses over `TotalDuration`: pause, pulse, pause ... pulse, pause.
void MaterialBlinkEffect::Begin(const Ref<Shader>& shader) {
  SetShader(shader, NodeA);
  SetShader(shader, NodeB);
  // TotalDuration 1 and PulseDuration 0.3 give 3 pulses and 4 pauses of (1 - 0.9) / 4 = 0.025
  // seconds. If a pulse is longer than the total, there is one pause of the full duration.
  PulseCount = TruncToInt32(std::floor(TotalDuration / PulseDuration));
  float pulses = static_cast<float>(PulseCount);
  PauseDuration = (TotalDuration - pulses * PulseDuration) / (pulses + 1);
  ResetTimer();
  UseCurveA = true;
  RestartCounts();
  SetEnabled(true);
}
void MaterialBlinkEffect::ResetTimer() {
  Timer = 0;
  InPause = true;
}
void MaterialBlinkEffect::RestartCounts() {
  PulsesLeft = PulseCount;
  PausesLeft = PulseCount + 1;
}

void MaterialBlinkEffect::Update() {
  if (!NodeA.Entity) return;
  // Reached one frame after the last pause, since every pulse is followed by a pause.
  if (PulsesLeft + PausesLeft <= 0) return Finish();
  Timer += Time::DeltaTime();
  if (InPause) {
    if (Timer < PauseDuration) return;
    --PausesLeft;
    // Time beyond the pause is dropped and the pulse starts in the next frame, so the whole run
    // lasts slightly longer than TotalDuration.
    Timer = 0;
    InPause = false;
    return;
  }
  float done = Timer / PulseDuration;
  // Nothing is written once the pulse is over, so the last evaluated level remains during the
  // pause.
  if (done < 1) return SetLevelOnBoth((UseCurveA ? CurveA : CurveB).Evaluate(done));
  ResetTimer();
  --PulsesLeft;
  UseCurveA = !UseCurveA;
}

void MaterialBlinkEffect::Finish() {
  BlinkEndedEvent event;
  EventBuilder(event).Attach(NodeA.Entity).Attach(NodeB.Entity).Schedule();
  SetEnabled(false);
}

void MaterialBlinkEffect::SetLevelOnBoth(float value) {
  SetLevel(NodeA, value);
  SetLevelWithYaw(NodeB, value);
}
void MaterialBlinkEffect::SetLevel(const Part& part, float value) {
  for (const Ref<Material>& material : part.Renderer->Materials()) material->SetFloat(LevelId, value);
}
void MaterialBlinkEffect::SetLevelWithYaw(const Part& part, float value) {
  // The shader value gets the opposite of the local yaw in radians: 90 degrees become about -1.57.
  // It is refreshed with every level, so it follows a part that turns while blinking.
  float angle = -part.Transform->LocalEulerAngles().Y * Mathf::Deg2Rad;
  for (const Ref<Material>& material : part.Renderer->Materials()) material->SetFloat(AngleId, angle);
  SetLevel(part, value);
}

}  // namespace game
