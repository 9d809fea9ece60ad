#include "platform/ui/button.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/menu_scene.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

constexpr std::int64_t FirstTutorial = 10;

/// The place of a step on a part of the menu. It waits for the button, if there is one.
void AddStep(GameObject& place, std::int64_t stepId, std::string_view icon, const Ref<GameObject>& button = nullptr) {
  Ui::Add<TutorialStepTrigger>(place, "TutorialStep", [&](TutorialStepTrigger& trigger) {
    GameObject& object = *trigger.GetGameObject();
    Ui::OwnEntity(object);
    trigger.Anchor = Ui::Place(object, {0.5f, 0.5f}, {}, {480, 240});
    trigger.Tutorial = FirstTutorial;
    trigger.StepId = stepId;
    trigger.IconKey = icon;
    if (!button) return;
    trigger.Kind = StepKind::WaitForButton;
    trigger.Button = button->GetComponent<platform::Button>();
    trigger.Targets = {button};
  });
}

void AddFirstTutorial(MenuScene& scene) {
  auto buttonOf = [](GameObject& parent, std::string_view name) {
    return parent.GetTransform()->Find(name)->GetGameObject();
  };
  GameObject& home = scene.Screen(ScreenState::Home);
  GameObject& garage = scene.Screen(ScreenState::VehicleOverview);
  AddStep(home, 11, "garage", buttonOf(*scene.Bar, "Garage"));
  AddStep(garage, 12, "hull");
  AddStep(garage, 13, "home", buttonOf(*scene.Bar, "Home"));
  AddStep(home, 14, "target", buttonOf(home, "Play"));
}
MENU_PART(800, AddFirstTutorial);

}  // namespace
}  // namespace game
