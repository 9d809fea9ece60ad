#include "tutorial/tutorial_places.h"
#include "tutorial/tutorial_steps.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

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
  tutorial.AddClick(home, 14, "target", home.GetTransform()->Find("Play"));
}
MENU_PART(800, AddFirstTutorial);

}  // namespace
}  // namespace game
