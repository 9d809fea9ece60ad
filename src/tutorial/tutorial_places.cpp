#include "tutorial/tutorial_places.h"

#include "framework/system.h"
#include "ui/popups/popup_events.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {
namespace {

/// Prevents a start while a popup is open, because the popup can lead the player elsewhere.
class FreePlayerCondition : public Behaviour, public ITutorialStepCondition {
 public:
  FIELDS(Behaviour)
  bool IsSatisfied(std::int64_t) override {
    return IEngine::Select<NodeWith<PopupOpenMarker>>().empty() &&
           IEngine::Select<NodeWith<TutorialInterruption>>().empty();
  }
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
