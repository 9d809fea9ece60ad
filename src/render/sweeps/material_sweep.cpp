/*
 * Drives shader properties on the materials of two targets over time, together with a sound. Init
 * sets the targets, Play divides the run into cycles with equal pauses around them, and Update
 * counts both down until EndRun stops the sweep or begins another round. Apply prepares the
 * materials at the start of a run and after each cycle, and SetProgress moves the effect within a
 * cycle. PausesLeft and CyclesLeft decide when a run is over, so Play refills them before it
 * enables the component.
 */
#include "render/sweeps/material_sweep.h"

#include "framework/engine/event_builder.h"

namespace game {

REGISTER(MaterialSweep);

void MaterialSweep::Init(const SweepTarget& a, const SweepTarget& b, const Ref<Transform>& soundParent) {
  Looping = false;
  TargetA = a;
  TargetB = b;
  AttachSound(soundParent);
}

void MaterialSweep::AttachSound(const Ref<Transform>& parent) {
  if (!Sound) return;
  Ref<Transform> place = Sound->GetTransform();
  place->SetParent(parent);
  place->SetLocalPosition(Vector3::Zero);
  place->SetLocalRotation(Quaternion::Identity);
  place->SetLocalScale(Vector3::One);
}

void MaterialSweep::Play(const Ref<Shader>& shader, float duration) {
  constexpr int mostCycles = 1 << 29;  // limited, because cycles and pauses are added
  const float seconds = DurationOverride > 0 ? DurationOverride : duration;
  // The time that whole cycles leave over is spread across the pauses: 2.5 s with a CycleTime of 1
  // give 2 cycles and 3 pauses of about 0.17 s. A run shorter than one cycle is a single pause.
  Cycles = Mathf::Clamp(TruncToInt32(std::floor(seconds / CycleTime)), 0, mostCycles);
  ResetCounters();
  ResetCycles();
  // Rounding must not make the pause negative, because such a pause would never end.
  PauseTime = std::max(0.0f, (seconds - static_cast<float>(Cycles) * CycleTime) / static_cast<float>(Cycles + 1));
  Apply(shader);
  RestartSound();
  SetEnabled(true);
}

void MaterialSweep::PlayLooping(const Ref<Shader>& shader) {
  Looping = true;
  Play(shader, DefaultDuration);
}

void MaterialSweep::StopWith(EcsEvent* event) {
  Apply(nullptr);
  StopSound();
  SetEnabled(false);
  Looping = false;
  if (event && TargetA.Entity && TargetB.Entity)
    EventBuilder(*event).Attach(TargetA.Entity).Attach(TargetB.Entity).Schedule();
}

static std::vector<Ref<Material>> MaterialsOf(const SweepTarget& target) {
  return target.Renderer ? target.Renderer->Materials() : std::vector<Ref<Material>>();
}

void MaterialSweep::Apply(const Ref<Shader>& shader) {
  for (const SweepTarget* target : {&TargetA, &TargetB}) {
    for (const Ref<Material>& material : MaterialsOf(*target)) {
      // Without a shader, the texture is left alone too, and just direction and progress are
      // reset.
      if (shader) {
        material->SetShader(shader);
        ApplyTexture(*material, *target);
      }
      material->SetFloat(DirectionId, static_cast<float>(Direction));
    }
  }
  SetProgress(0);
  // The flip follows the write, so during a cycle the field holds the opposite of what the
  // materials got. After Play they have 1, the field is 0, and the first cycle evaluates
  // BackwardCurve.
  Direction ^= 1;
}

void MaterialSweep::ApplyTexture(Material& material, const SweepTarget& target) const {
  material.SetTexture(TextureId, SweepTexture);
  material.SetTextureScale(TextureId, {target.TextureRepeat, 1});
}

void MaterialSweep::SetProgress(float progress) {
  SetProgressOn(TargetA, progress);
  SetProgressAndAngle(TargetB, progress, TargetAngle());
}

void MaterialSweep::SetProgressOn(const SweepTarget& target, float progress) {
  for (const Ref<Material>& material : MaterialsOf(target)) material->SetFloat(ProgressId, progress);
}

void MaterialSweep::SetProgressAndAngle(const SweepTarget& target, float progress, float angle) {
  for (const Ref<Material>& material : MaterialsOf(target)) {
    material->SetFloat(ProgressId, progress);
    material->SetFloat(AngleId, angle);
  }
}

float MaterialSweep::TargetAngle() const {
  // Converts degrees to radians and reverses the turn: a yaw of 90 degrees gives about -1.57.
  return TargetB.Pivot ? TargetB.Pivot->LocalEulerAngles().Y * -Mathf::Deg2Rad : 0;
}

void MaterialSweep::RestartSound() {
  StopSound();
  if (Sound) Sound->Play();
}

void MaterialSweep::StopSound() {
  if (Sound) Sound->Stop();
}

void MaterialSweep::ResetCounters() {
  Elapsed = 0;
  DelayLeft = -1;
  Pausing = true;
  Direction = 1;
}

void MaterialSweep::ResetCycles() {
  CyclesLeft = Cycles;
  PausesLeft = Cycles + 1;
}

void MaterialSweep::EndRun() {
  if (!Looping) return finish ? (this->*finish)() : StopWith(nullptr);
  ResetCounters();
  ResetCycles();
  Apply(nullptr);
  // Has to follow ResetCounters, which sets DelayLeft to -1.
  DelayLeft = LoopDelay;
}

void MaterialSweep::Update() {
  // The last pause brings the sum to 0, so the run ends one update after that pause.
  if (PausesLeft + CyclesLeft <= 0) return EndRun();
  if (DelayLeft > 0) {
    DelayLeft -= Time::DeltaTime();
    if (DelayLeft <= 0) RestartSound();
    return;
  }
  Elapsed += Time::DeltaTime();
  if (Pausing) {
    // A PauseTime of 0 divides to infinity and ends the pause at once. If Elapsed is 0 as well,
    // the result is NaN, and the negated test waits for another update.
    if (!(Elapsed / PauseTime >= 1)) return;
    --PausesLeft;
    Elapsed = 0;
    Pausing = false;
  } else if (const float t = Elapsed / CycleTime; t < 1) {
    SetProgress((Direction > 0 ? ForwardCurve : BackwardCurve).Evaluate(t));
  } else {
    Pausing = true;
    Elapsed = 0;
    Apply(nullptr);
    --CyclesLeft;
  }
}

}  // namespace game
