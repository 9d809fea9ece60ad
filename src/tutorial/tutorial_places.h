#pragma once

#include "ui/building/ui_tree.h"
#include "ui/tutorial/tutorial_step.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

/// Adds the steps of one tutorial to the menu.
class TutorialPlaces {
 public:
  explicit TutorialPlaces(std::int64_t tutorial) : tutorial(tutorial) {}

  /// Adds a step that ends with a click.
  Ref<TutorialStepTrigger> AddPage(GameObject& place, std::int64_t stepId, std::string_view icon) const;
  /// Adds a step that ends with a click on the button, and highlights the button.
  Ref<TutorialStepTrigger> AddClick(GameObject& place, std::int64_t stepId, std::string_view icon,
                                    const Ref<Transform>& button) const;
  /// Adds the first step. The step starts once the server has activated the tutorial and no window is open.
  void AddStart(GameObject& place, std::int64_t stepId, std::string_view icon, const Ref<Transform>& button) const;
  /// Adds a step with a class of its own. A step without an icon shows no panel, because the game acts by itself.
  template <class Step>
  Ref<TutorialStepTrigger> AddStep(GameObject& place, std::int64_t stepId, std::string_view icon,
                                   const std::function<void(Step&)>& describe = {}) const {
    const Ref<TutorialStepTrigger> trigger = AddPage(place, stepId, icon);
    trigger->Kind = StepKind::Custom;
    // The step has its own object, because it continues after its trigger was disabled.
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
