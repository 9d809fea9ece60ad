#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"

namespace game {

/// On weapons that spin while they fire: the time to reach full speed, and to stop.
struct RampTimesComponent : PlainComponent, SharedMarker {
  float UpTime = 1, DownTime = 1;  // seconds
  FIELDS(PlainComponent, UpTime, DownTime)
};

/// Plays a looping state of an animator, and resumes it where it was stopped.
class ResumingStateDriver : public Behaviour, public IComponent {
 public:
  std::string StateName = "Spin", StopTrigger = "StopSpin";
  int Layer = 0;
  FIELDS(Behaviour, StateName, StopTrigger, Layer)

  Ref<platform::Animator> Animator;
  float NormalizedTime = 0;

 protected:
  void Bind(const Ref<platform::Animator>& animator);
  void PlayState() { Animator->Play(state, Layer, NormalizedTime); }
  void KeepTime();
  int state = 0, stopTrigger = 0;
};

/// Plays the looping state, and writes a parameter of the animator that rises and falls gradually.
class RampStateDriver : public ResumingStateDriver {
 public:
  std::string ValueName = "SpinLevel";
  int MaxValue = 1;
  FIELDS(ResumingStateDriver, ValueName, MaxValue)

  float UpRate = 0, DownRate = 0, Rate = 0;  // change per second
  float Value = 0;
  bool Started = false;

  void Setup(const Ref<platform::Animator>& animator, float upTime, float downTime);
  void Run(bool up);
  void Fill();
  void Halt();
  void Resume();
  void Update() override;

 private:
  void Write(float value);
  int valueHash = 0;
};

/// Plays the looping state of an animator forwards, or slowly backwards for a while.
class ReversibleStateDriver : public ResumingStateDriver {
 public:
  static constexpr float ReverseTime = 2;  // seconds

  std::string SpeedName = "SpinSpeed";
  float ReverseSpeed = -0.25f, ForwardSpeed = 1;
  FIELDS(ResumingStateDriver, SpeedName, ReverseSpeed, ForwardSpeed)

  bool Forward = false;

  void Setup(const Ref<platform::Animator>& animator);
  void Play(bool forward);
  void Stop();
  void Update() override;

 private:
  int speedHash = 0;
  float timeLeft = 0;  // seconds left to play backwards
};

}  // namespace game
