#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/ui/button.h"
#include "tutorial/upgrade_steps.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

constexpr std::int64_t UpgradeTutorial = 20;

/// A window that is still fading in would stay half there.
class StandingWindowCondition : public Behaviour, public ITutorialStepCondition {
 public:
  Ref<UpgradeDetailsPanel> Window;
  FIELDS(Behaviour, Window)
  bool IsSatisfied(std::int64_t) override { return Window->Closed; }
};

Ref<TutorialStepTrigger> AddStep(GameObject& place, std::int64_t stepId, std::string_view icon) {
  return Ui::Add<TutorialStepTrigger>(place, "TutorialStep", [&](TutorialStepTrigger& trigger) {
    Ui::OwnEntity(*trigger.GetGameObject());
    trigger.Anchor = Ui::Place(*trigger.GetGameObject(), {0.5f, 0.5f}, {}, {480, 240});
    trigger.Tutorial = UpgradeTutorial;
    trigger.StepId = stepId;
    trigger.IconKey = icon;
  });
}

/// Explains a part of the window, once that stands.
void AddHint(const Ref<UpgradeDetailsPanel>& window, std::int64_t stepId, std::string_view icon, const Component& part) {
  const Ref<TutorialStepTrigger> trigger = AddStep(*window->GetGameObject(), stepId, icon);
  GameObject& object = *trigger->GetGameObject();
  const Ref<HintTargetsStep> step = object.AddComponent<HintTargetsStep>();
  step->TargetList = {part.GetGameObject()};
  step->Panel = window;
  step->Anchor = trigger->Anchor;
  trigger->Kind = StepKind::Custom;
  trigger->CustomStep = step;
  object.AddComponent<StandingWindowCondition>()->Window = window;
  object.AddComponent<DelayedTutorialTrigger>()->Delay = 0.5f;
}

void AddUpgradeTutorial(MenuScene& scene) {
  const Ref<GameObject> modules = scene.Bar->GetTransform()->Find("Modules")->GetGameObject();
  const Ref<TutorialStepTrigger> open = AddStep(scene.Screen(ScreenState::Home), 21, "modules");
  open->Kind = StepKind::WaitForButton;
  open->Button = modules->GetComponent<platform::Button>();
  open->Targets = {modules};
  const auto window = scene.Popups->GetComponentInChildren<UpgradeDetailsPanel>(true);
  AddHint(window, 22, "modules", *window->ItemList);
  AddHint(window, 23, "weaponSlot", *window->TripleA);
}
MENU_PART(800, AddUpgradeTutorial);

}  // namespace
}  // namespace game
