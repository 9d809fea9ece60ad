/*
 * Plays a weapon's charge and release clips at speeds that fit its values. Setup stores the
 * animator, hashes the trigger names and sets both speeds; only then does the ready component let
 * the fire events through. Each event sets a trigger, and starting A or B first clears a leftover
 * C.
 */
#include "extras/fx/vehicle_model/animators/charge_animation.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "model/groups.h"
#include "model/vehicle/animator_param_names.h"

namespace game {

REGISTER(ScaleRateComponent);
REGISTER(SecondTimeComponent);
REGISTER(ScaledClipDriver);

void ScaledClipDriver::Setup(const Ref<platform::Animator>& animator, float rate, float time) {
  Animator = animator;
  triggerA = platform::Animator::StringToHash(TriggerA);
  triggerB = platform::Animator::StringToHash(TriggerB);
  triggerC = platform::Animator::StringToHash(TriggerC);
  triggerD = platform::Animator::StringToHash(TriggerD);
  // A clip of length L at speed s lasts L / s, so the length cancels out. With Factor 2, rate 0.5
  // and a clip of 3 s the speed is 3, and the clip lasts 1 s.
  Animator->SetFloat(FirstSpeedName, static_cast<float>(Factor) * rate * FirstClip->Length);
  // A clip of 1.5 s with a time of 0.5 s gets speed 3 and so fills exactly that time. The time
  // must not be 0.
  Animator->SetFloat(SecondSpeedName, SecondClip->Length / time);
}
void ScaledClipDriver::StartA() {
  Switch(triggerC, triggerA);
  // Evaluates the animator without advancing its time, so the trigger does not wait for the
  // regular update.
  Animator->Update(0);
}
void ScaledClipDriver::Switch(int from, int to) {
  // A trigger stays set until a transition uses it, so an old one could cut the new animation
  // short.
  Animator->ResetTrigger(from);
  Animator->SetTrigger(to);
}

namespace {

/// Animates weapons that charge before they fire.
class ScaledClipSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<ScaledClipDriver> Driver;
    Has<ScaleRateComponent> Rate;
    Has<SecondTimeComponent> Time;
  };
  struct ReadyNode : Node {
    Has<ScaledClipDriver> Driver;
    Has<AnimatorDriverReady<ScaledClipDriver>> IsReady;
  };
  struct VehicleNode : Node {
    Has<AnimatorComponent> Model;
    Has<PartsShownMarker> IsVehicle;
  };
  ScaledClipSystem() {
    On<&ScaledClipSystem::Start>();
    On<&ScaledClipSystem::StartA>();
    On<&ScaledClipSystem::StartB>();
    On<&ScaledClipSystem::FireC>();
    On<&ScaledClipSystem::StartAWithSecond>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator, node.Rate->Rate, node.Time->Value);
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<ScaledClipDriver>>();
  }
  void StartA(DelayedFireEvent&, ReadyNode& node) { node.Driver->StartA(); }
  void StartB(FireStoppedEvent&, ReadyNode& node) { node.Driver->StartB(); }
  void FireC(DelayedShotEvent&, ReadyNode& node) { node.Driver->FireC(); }
  // The weapon and its vehicle have separate animators, so the vehicle found through the group
  // gets a trigger of its own.
  void StartAWithSecond(FireSustainEvent&, ReadyNode& node, Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    node.Driver->StartA();
    vehicle->Model->Animator->SetTrigger(AnimatorParamNames[3]);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ScaledClipSystem);

}  // namespace game
