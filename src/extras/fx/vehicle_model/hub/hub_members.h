#pragma once

#include "fx/vehicle_model/hub/effect_hub.h"
#include "platform/graphics/particles.h"

namespace game {

/// Hides or shows its object `Delay` seconds after the hub above has played its effect.
class HubListEntry : public Behaviour {
 public:
  bool ShowOnPlay = false;
  float Delay = 0;  // seconds
  bool AlignToHitNormal = false;
  FIELDS(Behaviour, ShowOnPlay, Delay, AlignToHitNormal)

  void Start() override;
  void OnPlayed(EffectFadeHub& hub, const EffectPlayArgs& args);
};

/// Plays all particles of the effect while the hub is switched on.
class HubParticleSwitch : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<EffectFadeHub> Hub;
  std::vector<Ref<ParticleSystem>> Systems;
  bool LastIsOn = false;

  void Start() override;
  void Update() override;
};

/// Grows or shrinks its object along a quarter of a sine curve.
class HubScalePulse : public Behaviour {
 public:
  enum : int { Grow = 0, Shrink = 1, ShrinkOnPlay = 5 };

  int Mode = Grow;
  float Period = 1;  // seconds
  float MaxScale = 2;
  FIELDS(Behaviour, Mode, Period, MaxScale)

  Vector3 BaseScale;
  float StartTime = 0, LastSine = 0;
  bool RestartPending = true, Running = true, Started = false, PlayReceived = false;

  void Start() override;
  void OnEnable() override { ResetPulse(); }
  void OnDisable() override { ResetPulse(); }
  void Update() override;
  void ResetPulse();  // does nothing before the start, when the object still has its original size
  void OnPlayed() { PlayReceived = Running = true; }
};

/// Moves its object to the point where the effect is played.
class HitPointFollower : public Behaviour {
 public:
  float Offset = 0;  // metres from the hit point towards the origin of the world
  FIELDS(Behaviour, Offset)

  Ref<EffectFadeHub> Hub;

  void Start() override;
  void OnPlayed(EffectFadeHub& hub, const EffectPlayArgs& args);
  void ResetPosition() { GetTransform()->SetPosition(Vector3::Zero); }
};

/// Rotates its object about its forward axis.
class HubSpinner : public Behaviour {
 public:
  float SpinSpeed = 1;     // degrees/s
  float SpinDuration = 1;  // seconds; 0 means forever
  float StartDelay = 0, AccelerationTime = 0;
  bool SpinOnPlay = false;
  Ref<EffectFadeHub> Hub;
  FIELDS(Behaviour, SpinSpeed, SpinDuration, StartDelay, AccelerationTime, SpinOnPlay, Hub)

  bool Spinning = false;
  float CurrentSpeed = 0, Elapsed = 0;

  void Start() override;
  void Update() override;
  void StartSpinning() { Spinning = true; }
  void StopSpinning() { Spinning = false; }
  void OnPlayed();
};

}  // namespace game
