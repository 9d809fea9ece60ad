/*
 * Fits a shot clip and a reload clip into the time between two shots, and moves between them with
 * animator triggers. The system configures a driver once its weapon has an animator and both
 * times, then marks it ready. After that, a BarrelDirectionEvent starts the sequence, and a
 * PhaseEndedEvent or FireStoppedEvent finishes it.
 */
#include "fx/vehicle_model/animators/magazine_animation.h"

#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "model/vehicle/animator_param_names.h"

namespace game {

REGISTER(CycleTimeComponent);
REGISTER(SplitTimeComponent);
REGISTER(RunCountComponent);
REGISTER(TwoPhaseClipDriver);

TwoPhaseClipDriver::TwoPhaseClipDriver() : TriggerA(AnimatorParamNames[3]) {}

void TwoPhaseClipDriver::Setup(IEntity& entity, const Ref<platform::Animator>& animator, float cycle, float split) {
  triggerA = platform::Animator::StringToHash(TriggerA);
  boolB = platform::Animator::StringToHash(BoolB);
  triggerC = platform::Animator::StringToHash(TriggerC);
  // The second clip gets the reload time less SplitOffset, the first clip the rest of the cycle. A
  // cycle of 3, a split of 1.5 and an offset of 0.5 give 1 and 2 seconds, so a first clip of 1
  // second plays at speed 0.5. Both durations are divisors and must be above zero.
  float second = split - SplitOffset;
  FirstDuration = cycle - second;
  animator->SetFloat(FirstSpeedName, FirstClip->Length / FirstDuration);
  animator->SetFloat(SecondSpeedName, SecondClip->Length / second);
  Animator = animator;
  Bind(entity);
}
void TwoPhaseClipDriver::RunWithBool(bool flag) {
  // A trigger stays set until a transition consumes it, so a leftover one from Finish could end
  // the new run at once.
  Animator->ResetTrigger(triggerC);
  Animator->SetTrigger(triggerA);
  Animator->SetBool(boolB, flag);
}
void TwoPhaseClipDriver::Finish() {
  Animator->ResetTrigger(triggerA);
  Animator->SetTrigger(triggerC);
}

namespace {

/// Animates weapons with a magazine.
class TwoPhaseClipSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<TwoPhaseClipDriver> Driver;
    Has<CycleTimeComponent> Cycle;
    Has<SplitTimeComponent> Split;
  };
  struct ReadyNode : Node {
    Has<TwoPhaseClipDriver> Driver;
    Has<AnimatorDriverReady<TwoPhaseClipDriver>> IsReady;
  };
  struct LoadedNode : ReadyNode {
    Has<RunCountComponent> Shots;
  };
  TwoPhaseClipSystem() {
    On<&TwoPhaseClipSystem::Start>();
    On<&TwoPhaseClipSystem::Run>();
    On<&TwoPhaseClipSystem::Finish>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(*node.Entity, node.Model->Animator, node.Cycle->Value, node.Split->Value);
    // The marker comes after Setup because the other handlers use the hashes and the animator
    // stored there. A new model brings a new AnimatorComponent, so the marker can already exist
    // here.
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<TwoPhaseClipDriver>>();
  }
  // The flag is true for a count of 1 or 0, and false from 2 up.
  void Run(BarrelDirectionEvent&, LoadedNode& node) { node.Driver->RunWithBool(node.Shots->Count <= 1); }
  void Finish(AnyOf<PhaseEndedEvent, FireStoppedEvent>, ReadyNode& node) { node.Driver->Finish(); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TwoPhaseClipSystem);

}  // namespace game
