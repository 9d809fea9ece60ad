/*
 * Moves an animator parameter up while a weapon fires and down afterwards, in a straight line each
 * time. The system's handlers choose direction and rate through Drive, which enables the driver;
 * Update then moves the value each frame and disables the driver at the limit it was heading for.
 * Setup must come first, which the ready component ensures for the handlers.
 */
#include "extras/fx/vehicle_model/animators/cooling_animation.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "model/groups.h"

namespace game {

REGISTER(GainComponent);
REGISTER(FallProgressComponent);
REGISTER(TimedFloatDriver);

void TimedFloatDriver::Setup(const Ref<platform::Animator>& animator, float gain) {
  Animator = animator;
  parameter = platform::Animator::StringToHash(ParameterName);
  Gain = gain;
  Reset();
}
void TimedFloatDriver::Reset() {
  Value = 0;
  ZeroParameter();
  StopAtMax = false;
}
// The time left is left / Gain, and the rate covers the distance to MinValue in that time. With
// Value 1, MinValue 0.125, Gain 0.5 and progress 0.5, 1 s is left and the rate is -0.875. A value
// below MinValue gives 0, and a finished progress falls back to -RiseRate.
float TimedFloatDriver::FallRate(float progress) const {
  float left = 1 - progress;
  return left > 0 ? -std::max(0.0f, (Value - MinValue) * Gain / left) : -RiseRate;
}
void TimedFloatDriver::Drive(float progress, bool rise) {
  // The rate is fixed here once, so later changes of the progress do not alter a fall that has
  // begun.
  Rate = rise ? RiseRate : FallRate(progress);
  SetEnabled(true);
  StopAtMax = rise;
}
void TimedFloatDriver::Update() {
  if (!Animator) return;
  Value += Time::DeltaTime() * Rate;
  if (Value >= MaxValue) {
    Value = MaxValue;
    if (StopAtMax) SetEnabled(false);
  } else if (Value <= MinValue) {
    Value = MinValue;
    // A rise from 0 lands here in its first frame: the value jumps to MinValue, and the driver
    // stays enabled to climb on.
    if (!StopAtMax) SetEnabled(false);
  }
  Animator->SetFloat(parameter, Value);
}

namespace {

/// Speeds up the rotating part of a weapon while the weapon fires, and slows the part down while the weapon cools.
class TimedFloatSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<TimedFloatDriver> Driver;
    Has<GainComponent> Gain;
  };
  struct ReadyNode : Node {
    Has<TimedFloatDriver> Driver;
    Has<AnimatorDriverReady<TimedFloatDriver>> IsReady;
  };
  struct FiringNode : ReadyNode {
    Has<FiringState> IsFiring;
  };
  struct CoolingNode : FiringNode {
    Has<FallProgressComponent> Cooling;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> Drives;
  };
  TimedFloatSystem() {
    On<&TimedFloatSystem::Start>();
    On<&TimedFloatSystem::Reset>();
    On<&TimedFloatSystem::Rise>();
    On<&TimedFloatSystem::Fall>();
    On<&TimedFloatSystem::ZeroParameter>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator, node.Gain->Gain);
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<TimedFloatDriver>>();
  }
  void Rise(ComponentAddedEvent&, FiringNode& node) { node.Driver->Rise(); }
  void Fall(ComponentRemovedEvent&, CoolingNode& node) { node.Driver->Fall(node.Cooling->Progress); }
  // Only the animator's parameter becomes 0. Value is kept, so a fall still starts from the speed
  // reached.
  void ZeroParameter(FireStoppedEvent&, ReadyNode& node) { node.Driver->ZeroParameter(); }
  void Reset(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ReadyNode>> weapon) {
    weapon->Driver->Reset();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TimedFloatSystem);

}  // namespace game
