#pragma once

#include "ui/building/ui_tree.h"
#include "ui/tutorial/tutorial_step.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

/// Puts the steps of one tutorial into the menu.
class TutorialPlaces {
 public:
  explicit TutorialPlaces(std::int64_t tutorial) : tutorial(tutorial) {}

  /// Goes on with a click.
  Ref<TutorialStepTrigger> AddPage(GameObject& place, std::int64_t stepId, std::string_view icon) const;
  /// Goes on with a click on the button, which it raises.
  Ref<TutorialStepTrigger> AddClick(GameObject& place, std::int64_t stepId, std::string_view icon,
                                    const Ref<Transform>& button) const;
  /// The same at the beginning, once the server says that it is time and nothing else wants the player.
  void AddStart(GameObject& place, std::int64_t stepId, std::string_view icon, const Ref<Transform>& button) const;
  /// A step with a class of its own. Without an icon it shows no panel: the game does something by itself.
  template <class Step>
  Ref<TutorialStepTrigger> AddStep(GameObject& place, std::int64_t stepId, std::string_view icon,
                                   const std::function<void(Step&)>& describe = {}) const {
    const Ref<TutorialStepTrigger> trigger = AddPage(place, stepId, icon);
    trigger->Kind = StepKind::Custom;
    // It goes on while its trigger rests, so it has an object of its own.
    trigger->CustomStep = Ui::Add<Step>(place, "TutorialDeed", [&](Step& step) {
      if constexpr (requires { step.Anchor; }) step.Anchor = icon.empty() ? nullptr : trigger->Anchor;
      if (describe) describe(step);
    });
    return trigger;
  }

 private:
  std::int64_t tutorial;
};

}  // namespace game
