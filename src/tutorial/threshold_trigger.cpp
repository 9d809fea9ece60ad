#include "tutorial/threshold_trigger.h"

#include "framework/system.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

class ThresholdTutorialTrigger : public EntityLookup {
 public:
  ThresholdTutorialTrigger() { On<&ThresholdTutorialTrigger::Check>(); }

  void Check(ComponentAddedEvent&, NodeWith<ThresholdComponent>& node, Self<NodeWith<TutorialStepTrigger>> trigger) {
    if (node.Its->Value > node.Its->Threshold) trigger->Its->Activate();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ThresholdTutorialTrigger);

}  // namespace

REGISTER(ThresholdComponent);

}  // namespace game
