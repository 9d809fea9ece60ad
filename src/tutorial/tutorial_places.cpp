#include "tutorial/tutorial_places.h"

#include "framework/system.h"
#include "tutorial/threshold_trigger.h"
#include "ui/menu/back_override.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {
namespace {

/// Delays the start until no window is open, because a window can lead the player elsewhere. Prevents the start if the
/// server has withdrawn the value that activated the tutorial.
class FreePlayerCondition : public Behaviour, public ITutorialStepCondition {
 public:
  FIELDS(Behaviour)
  bool IsSatisfied(std::int64_t) override {
    isWaiting = BackOverride::IsTaken() || !IEngine::Select<NodeWith<TutorialInterruption>>().empty() || !IsDue();
    return !isWaiting;
  }
  /// Tries again, because a window closes without an event.
  void Update() override {
    if (isWaiting) GetComponent<TutorialStepTrigger>()->Activate();
  }

 private:
  static bool IsDue() {
    for (auto& node : IEngine::NodesOfType<NodeWith<ThresholdComponent>>()) {
      if (node.Its->IsExceeded()) return true;
    }
    return false;
  }

  bool isWaiting = false;
};

}  // namespace

Ref<TutorialStepTrigger> TutorialPlaces::AddPage(GameObject& place, std::int64_t stepId, std::string_view icon) const {
  return Ui::Add<TutorialStepTrigger>(place, "TutorialStep", [&](TutorialStepTrigger& trigger) {
    Ui::OwnEntity(*trigger.GetGameObject());
    trigger.Anchor = Ui::Place(*trigger.GetGameObject(), {0.5f, 0.5f}, {}, {480, 240});
    trigger.Tutorial = tutorial;
    trigger.StepId = stepId;
    trigger.IconKey = icon;
  });
}

Ref<TutorialStepTrigger> TutorialPlaces::AddClick(GameObject& place, std::int64_t stepId, std::string_view icon,
                                                  const Ref<Transform>& button) const {
  const Ref<TutorialStepTrigger> trigger = AddPage(place, stepId, icon);
  trigger->Kind = StepKind::WaitForButton;
  trigger->Button = button->GetComponent<platform::Button>();
  trigger->Targets = {button->GetGameObject()};
  return trigger;
}

void TutorialPlaces::AddStart(GameObject& place, std::int64_t stepId, std::string_view icon,
                              const Ref<Transform>& button) const {
  const Ref<TutorialStepTrigger> trigger = AddClick(place, stepId, icon, button);
  trigger->ActivationMode = StepActivation::Manual;
  trigger->ActivationDelay = 2;  // seconds, because other popups have priority
  trigger->GetGameObject()->AddComponent<FreePlayerCondition>();
}

}  // namespace game
