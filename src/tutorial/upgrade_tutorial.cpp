#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/animation/animator.h"
#include "tutorial/tutorial_places.h"
#include "tutorial/upgrade_steps.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

/// Allows a step only while the window is completely open. A step freezes the window, which would stay half visible.
class StandingWindowCondition : public Behaviour, public ITutorialStepCondition {
 public:
  Ref<UpgradeDetailsPanel> Window;
  FIELDS(Behaviour, Window)
  bool IsSatisfied(std::int64_t) override {
    return Window->Closed && !Window->GetComponent<Animator>()->GetBool(UpgradeDetailsPanel::ClosingFlag);
  }
  void OnEnable() override {  // the window may have closed before the step began
    const auto delay = GetComponent<DelayedTutorialTrigger>();
    delay->Restart();
    delay->SetEnabled(true);
  }
};

/// Adds the steps in which a new player unlocks a first module and puts it into a slot.
void AddUpgradeTutorial(MenuScene& scene) {
  const TutorialPlaces tutorial(20);
  const auto window = scene.Popups->GetComponentInChildren<UpgradeDetailsPanel>(true);
  const auto add = [&]<class Step>(std::int64_t stepId, std::string_view icon) {
    const Ref<TutorialStepTrigger> trigger =
        tutorial.AddStep<Step>(*window->GetGameObject(), stepId, icon, [&](Step& step) { step.Panel = window; });
    trigger->GetGameObject()->AddComponent<StandingWindowCondition>()->Window = window;
    trigger->GetGameObject()->AddComponent<DelayedTutorialTrigger>()->Delay = 0.5f;
    return trigger;
  };
  tutorial.AddStart(scene.Screen(ScreenState::Home), 21, "modules", scene.Bar->GetTransform()->Find("Modules"));
  add.operator()<HintPanelPairStep>(22, "modules");
  add.operator()<ItemSlotFocusStep>(24, "");
  add.operator()<HintPanelButtonStep>(25, "shell");
  add.operator()<SelectUpgradeStep>(23, "weaponSlot");
  tutorial.AddStep<NoticeStep>(*window->GetGameObject(), 26, "");  // the server gives points for the module
}
MENU_PART(800, AddUpgradeTutorial);

}  // namespace
}  // namespace game
