/*
 * Starts manual tutorial triggers once a shared value exceeds its threshold. Value and trigger can
 * appear in either order, so one handler reacts to a new value and another to a new trigger; a
 * third repeats the check when the lobby is ready. A value equal to its threshold does not count.
 */
#include "tutorial/threshold_trigger.h"

#include "framework/system.h"
#include "model/user/user_components.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

/// Activates the manual triggers of tutorials when the server has shared a value above its threshold.
class ThresholdTutorialTrigger : public EntityLookup {
 public:
  using ValueNode = NodeWith<ThresholdComponent>;
  using TriggerNode = NodeWith<TutorialStepTrigger>;

  ThresholdTutorialTrigger() {
    On<&ThresholdTutorialTrigger::Check>();
    On<&ThresholdTutorialTrigger::CheckNewTrigger>();
    OnLate<&ThresholdTutorialTrigger::CheckInLobby>();  // late, after the tutorials were created
  }

  void Check(ComponentAddedEvent&, ValueNode& node) {
    if (!node.Its->IsExceeded()) return;
    // Activating a trigger can destroy others, so they are collected as references first and each
    // is tested again before its turn.
    std::vector<Ref<TutorialStepTrigger>> waiting;
    for (auto& trigger : NodesOfType<TriggerNode>()) {
      if (trigger.Its->ActivationMode == StepActivation::Manual) waiting.emplace_back(*trigger.Its);
    }
    for (const auto& trigger : waiting) {
      if (trigger) trigger->Activate();
    }
  }
  void CheckNewTrigger(ComponentAddedEvent&, TriggerNode& trigger, Each<All<ValueNode>> value) {
    if (trigger.Its->ActivationMode == StepActivation::Manual && value->Its->IsExceeded())
      trigger.Its->InvokeAfter(0, &TutorialStepTrigger::Activate);
  }
  void CheckInLobby(LobbyReadyEvent&, Node&, Each<All<ValueNode>> value) {
    // The event carries nothing that Check reads; it only serves to call the same code.
    ComponentAddedEvent again;
    Check(again, *value);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ThresholdTutorialTrigger);

}  // namespace

REGISTER(ThresholdComponent);

}  // namespace game
