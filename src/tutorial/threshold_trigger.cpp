#include "tutorial/threshold_trigger.h"

#include "framework/system.h"
#include "model/user/user_components.h"
#include "ui/popups/popup_events.h"
#include "ui/tutorial/tutorial_components.h"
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
    On<&ThresholdTutorialTrigger::CheckAfterPopup>();
    OnLate<&ThresholdTutorialTrigger::CheckInLobby>();  // late, after the tutorials were created
  }

  void Check(ComponentAddedEvent&, ValueNode& node) {
    if (node.Its->Value <= node.Its->Threshold) return;
    std::vector<Ref<TutorialStepTrigger>> waiting;
    for (auto& trigger : NodesOfType<TriggerNode>()) {
      if (trigger.Its->ActivationMode == StepActivation::Manual) waiting.emplace_back(*trigger.Its);
    }
    for (const auto& trigger : waiting) {
      if (trigger) trigger->Activate();
    }
  }
  void CheckNewTrigger(ComponentAddedEvent&, TriggerNode& trigger, Each<All<ValueNode>> value) {
    CheckInNextFrame(trigger, *value);
  }
  /// Tries again, because a step does not start while a popup is open.
  void CheckAfterPopup(ComponentRemovedEvent&, AnyOf<NodeWith<PopupOpenMarker>, NodeWith<TutorialInterruption>>,
                       Each<All<ValueNode>> value, All<NodeList<TriggerNode>> triggers) {
    for (TriggerNode& trigger : triggers) CheckInNextFrame(trigger, *value);
  }
  void CheckInLobby(LobbyReadyEvent&, Node&, Each<All<ValueNode>> value) {
    ComponentAddedEvent again;
    Check(again, *value);
  }

 private:
  static void CheckInNextFrame(TriggerNode& trigger, const ValueNode& value) {
    if (trigger.Its->ActivationMode == StepActivation::Manual && value.Its->Value > value.Its->Threshold)
      trigger.Its->InvokeAfter(0, &TutorialStepTrigger::Activate);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ThresholdTutorialTrigger);

}  // namespace

REGISTER(ThresholdComponent);

}  // namespace game
