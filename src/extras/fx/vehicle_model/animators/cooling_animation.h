#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"

namespace game {

// On a weapon with a rotating part, from the server: the speed and the progress of cooling.

struct GainComponent : PlainComponent, SharedMarker {
  float Gain = 0;  // progress per second
  FIELDS(PlainComponent, Gain)
};
struct FallProgressComponent : PlainComponent, SharedMarker {
  float Progress = 0;  // 0 to 1
  FIELDS(PlainComponent, Progress)
};
struct FloatTableComponent : PlainComponent {
  OrderedMap<std::string, float> Values;
};

/// Raises a parameter of the animator at a fixed rate. Lowers it so that it reaches `MinValue` when the progress is 1.
class TimedFloatDriver : public Behaviour, public IComponent {
 public:
  float MinValue = 0.125f, MaxValue = 1;
  std::string ParameterName = "SpinSpeed";
  float RiseRate = 0.6f;  // per second
  FIELDS(Behaviour, MinValue, MaxValue, ParameterName, RiseRate)

  Ref<platform::Animator> Animator;
  float Rate = 0, Value = 0, Gain = 0;
  bool StopAtMax = false;

  void Setup(const Ref<platform::Animator>& animator, float gain);
  void Reset();
  void Fall(float progress) { Drive(progress, false); }
  void Drive(float progress, bool rise);
  void Rise() { Drive(0, true); }
  void ZeroParameter() { Animator->SetFloat(parameter, 0); }
  void Update() override;

 private:
  float FallRate(float progress) const;
  int parameter = 0;
};

}  // namespace game
