#include "tutorial/tutorial_places.h"

namespace game {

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

}  // namespace game
