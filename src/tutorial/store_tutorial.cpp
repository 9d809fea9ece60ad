#include "menus/items/snap_item_selector.h"
#include "menus/store/store_screen.h"
#include "platform/ui/button.h"
#include "tutorial/menu_steps.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

constexpr std::int64_t StoreTutorial = 30;

Ref<TutorialStepTrigger> AddStep(GameObject& place, std::int64_t stepId, std::string_view icon = {}) {
  return Ui::Add<TutorialStepTrigger>(place, "TutorialStep", [&](TutorialStepTrigger& trigger) {
    Ui::OwnEntity(*trigger.GetGameObject());
    trigger.Anchor = Ui::Place(*trigger.GetGameObject(), {0.5f, 0.5f}, {}, {480, 240});
    trigger.Tutorial = StoreTutorial;
    trigger.StepId = stepId;
    trigger.IconKey = icon;
  });
}

void AddClick(GameObject& place, std::int64_t stepId, std::string_view icon, const Ref<Transform>& button) {
  const Ref<TutorialStepTrigger> trigger = AddStep(place, stepId, icon);
  trigger->Kind = StepKind::WaitForButton;
  trigger->Button = button->GetComponent<platform::Button>();
  trigger->Targets = {button->GetGameObject()};
}

/// The game does it by itself, and shows no panel. It goes on while its trigger rests, so it has an object of its own.
template <class Step>
Ref<Step> AddDeed(GameObject& place, std::int64_t stepId) {
  const Ref<Step> step = Ui::Add<Step>(place, "TutorialDeed");
  const Ref<TutorialStepTrigger> trigger = AddStep(place, stepId);
  trigger->Kind = StepKind::Custom;
  trigger->CustomStep = step;
  return step;
}

/// From the crates in the store to the hulls in the garage, at the first one that a newcomer can buy.
void AddStoreTutorial(MenuScene& scene) {
  GameObject& store = scene.Screen(ScreenState::Store);
  GameObject& crates = StoreScreen::Page(scene, StoreTab::Containers);
  GameObject& garage = scene.Screen(ScreenState::VehicleOverview);
  GameObject& hulls = scene.Screen(ScreenState::ItemCarousel);
  AddClick(scene.Screen(ScreenState::Home), 31, "store", scene.Bar->GetTransform()->Find("Store"));
  AddClick(store, 32, "crate", store.GetTransform()->Find("Tabs/Containers"));
  const Ref<TutorialStepTrigger> inside = AddStep(crates, 33, "crate");
  inside->Targets = {crates.GetTransform()->Find("Crates/Selected/Offer")->GetGameObject()};
  inside->Anchor->SetAnchoredPosition({200, 0});  // beside it
  AddDeed<GarageStep>(crates, 34);
  AddDeed<ClickingStep>(garage, 35)->Pressed =
      garage.GetTransform()->Find("Sections/Hulls")->GetComponent<platform::Button>();
  const auto strip = hulls.GetComponentInChildren<SnapItemSelector>(true);
  AddDeed<CarouselSelectStep>(hulls, 36)->Selector = strip;
  AddStep(hulls, 37, "coin")->Targets = {strip->GetGameObject()};
}
MENU_PART(800, AddStoreTutorial);

}  // namespace
}  // namespace game
