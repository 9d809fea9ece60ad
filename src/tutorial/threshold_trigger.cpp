#include "tutorial/threshold_trigger.h"

#include "framework/system.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

class ThresholdTutorialTrigger : public EntityLookup {
 public:
  ThresholdTutorialTrigger() { On<&ThresholdTutorialTrigger::Check>(); }

  /// The server shares the values; the triggers that wait for them stand in the menu.
  void Check(ComponentAddedEvent&, NodeWith<ThresholdComponent>& node) {
    if (node.Its->Value <= node.Its->Threshold) return;
    std::vector<Ref<TutorialStepTrigger>> waiting;
    for (auto& trigger : NodesOfType<NodeWith<TutorialStepTrigger>>()) {
      if (trigger.Its->ActivationMode == StepActivation::Manual) waiting.emplace_back(*trigger.Its);
    }
    for (const auto& trigger : waiting) {
      if (trigger) trigger->Activate();
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ThresholdTutorialTrigger);

}  // namespace

REGISTER(ThresholdComponent);

}  // namespace game
