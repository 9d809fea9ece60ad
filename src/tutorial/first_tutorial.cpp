#include "content/pictures/sprite_by_key_image.h"
#include "menus/navigation/link_navigation.h"
#include "tutorial/tutorial_places.h"
#include "tutorial/tutorial_queries.h"
#include "tutorial/tutorial_steps.h"
#include "ui/building/box_layout.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/popup_window.h"
#include "ui/tutorial/tutorial_panels.h"

namespace game {
namespace {

/// Adds the window with the crate that the server gives to a new player. A click on the button or the server's answer
/// closes the window and ends the step.
Ref<StepCompletion> BuildReward(AnswerStep& step, GameObject& popups) {
  GameObject& object = *step.GetGameObject();
  object.SetActive(false);
  object.GetTransform()->SetParent(popups.GetTransform(), false);
  Ui::Fill(object);
  Ui::OwnEntity(object);
  step.CompleteOnAnswer = true;
  const auto reward = object.AddComponent<TutorialBadgeOwner>();
  reward->ItemId = ShortcutPanel::FixedEntityId;
  reward->Count = 1;
  Ref<StepCompletion> taken;
  AddPopupWindow<TutorialBadge>(object, "Reward", {480, 400}, [&](TutorialBadge& badge, GameObject& window) {
    Ui::Title(window, "Title", "tutorial.reward");
    badge.Icon = Ui::Icon(window, "Icon");
    badge.CountLabel = Ui::Heading(window, "Count");
    badge.CountLabel->SetAlignment(TextAnchor::MiddleCenter);
    Ui::Label(window, "About", "tutorial.reward.about");
    taken = window.AddComponent<StepCompletion>();
    Ui::MakeMain(Ui::Action(window, "Take", "tutorial.reward.take", taken, &StepCompletion::OnClick))
        ->OnClick.Wire(Ref(&step), &TutorialStep::Complete);  // last, because the next step shows the overlay again
  });
  return taken;
}

/// Adds the steps that lead a new player through the garage into the first battle.
void AddFirstTutorial(MenuScene& scene) {
  const TutorialPlaces tutorial(10);
  GameObject& home = scene.Screen(ScreenState::Home);
  GameObject& garage = scene.Screen(ScreenState::VehicleOverview);
  const Ref<Transform> bar = scene.Bar->GetTransform();
  tutorial.AddClick(home, 11, "garage", bar->Find("Garage"));
  tutorial
      .AddStep<ViewStep>(garage, 12, "hull",
                         [](ViewStep& vehicle) {
                           vehicle.ViewValue = -0.2f;  // moves the camera, to make room for the text
                           vehicle.BlockInput = true;
                         })
      ->Anchor->SetAnchoredPosition({-560, 0});
  const Ref<TutorialStepTrigger> leave = tutorial.AddClick(garage, 13, "home", bar->Find("Home"));
  for (const char* section : {"Sections/Hulls/Label", "Sections/Weapons/Label"})
    leave->Targets.push_back(garage.GetTransform()->Find(section)->GetGameObject());
  Ref<StepCompletion> taken;
  tutorial.AddStep<AnswerStep>(home, 15, "", [&](auto& step) { taken = BuildReward(step, *scene.Popups); })
      ->Completion = taken;
  tutorial.AddClick(home, 14, "target", home.GetTransform()->Find("Play"));
}
MENU_PART(800, AddFirstTutorial);

}  // namespace
}  // namespace game
