#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"

namespace game {

/// The renderer that a sweep changes, and its entity.
struct SweepTarget {
  std::shared_ptr<IEntity> Entity;
  Ref<platform::Renderer> Renderer;
  Ref<Transform> Pivot = {};  // only for the second target: its yaw is subtracted from the sweep's angle
  float TextureRepeat = 1;    // horizontal repetitions of the sweep's texture
};

/// Moves an effect across the materials of two parts of a model: pause, cycle, pause ... cycle, pause.
class MaterialSweep : public Behaviour, public IComponent {
 public:
  float DefaultDuration = 0, DurationOverride = 0, LoopDelay = 0, CycleTime = 1;  // seconds
  Ref<Texture> SweepTexture;
  Ref<AudioSource> Sound;
  AnimationCurve ForwardCurve = AnimationCurve::Linear(0, 0, 1, 1), BackwardCurve = AnimationCurve::Linear(0, 1, 1, 0);
  FIELDS(Behaviour, DefaultDuration, DurationOverride, LoopDelay, CycleTime, SweepTexture, Sound, ForwardCurve,
         BackwardCurve)

  static inline const PropertyId TextureId = "_SweepTex", ProgressId = "_SweepProgress",
                                 DirectionId = "_SweepDirection", AngleId = "_SweepAngle";

  float Elapsed = 0, DelayLeft = -1, PauseTime = 0;  // seconds
  int Cycles = 0, CyclesLeft = 0, PausesLeft = 0;
  bool Pausing = true;
  int Direction = 1;  // 1 forwards, 0 backwards
  SweepTarget TargetA, TargetB;
  bool Looping = false;

  virtual void Init(const SweepTarget& a, const SweepTarget& b, const Ref<Transform>& soundParent);
  void AttachSound(const Ref<Transform>& parent);

  void Play(const Ref<Shader>& shader, float duration);  // without a shader, the materials keep their own
  void PlayLooping(const Ref<Shader>& shader);
  /// Stops the sweep and sends an event of class E to the entities of `TargetA` and `TargetB`.
  template <class E>
  void Stop() {
    E event;
    StopWith(&event);
  }
  /// Sets the event that is sent when a sweep ends by itself. By default, no event is sent.
  template <class E>
  void FinishWith() {
    finish = &MaterialSweep::Stop<E>;
  }

  void Apply(const Ref<Shader>& shader);
  void SetProgress(float progress);
  float TargetAngle() const;  // in radians
  static void ClearAngle(const Ref<Material>& material) { material->SetFloat(AngleId, 0); }

  void Awake() override { SetEnabled(PausesLeft + CyclesLeft > 0); }
  void Update() override;

 private:
  static void SetProgressOn(const SweepTarget& target, float progress);
  static void SetProgressAndAngle(const SweepTarget& target, float progress, float angle);
  void ApplyTexture(Material& material, const SweepTarget& target) const;
  void RestartSound();
  void StopSound();
  void ResetCounters();
  void ResetCycles();
  void EndRun();
  void StopWith(EcsEvent* event);

  void (MaterialSweep::*finish)() = nullptr;
};

}  // namespace game
