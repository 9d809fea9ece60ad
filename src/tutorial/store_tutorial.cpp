#include "framework/system.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/items/snap_item_selector.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/store_screen.h"
#include "tutorial/menu_steps.h"
#include "tutorial/tutorial_places.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {
namespace {

/// Waits for a click on `Button`. Completes at once if `Page` is visible, because the store reopens the last page.
class OpenPageStep : public TutorialStep {
 public:
  Ref<GameObject> Page;
  FIELDS(TutorialStep, Page)

 protected:
  void Begin() override {
    if (Page->ActiveInHierarchy()) return Complete();
    TutorialOverlay::Instance()->Show(Data, true, {Data->Button->GetGameObject()});
  }
};

struct OfferWantedEvent : EcsEvent {};

/// Opens the store for a player who wants to see the offer that the last message of the tutorial has mentioned.
class FarewellSystem : public EntityLookup {
 public:
  FarewellSystem() {
    On<&FarewellSystem::OpenLater>();
    On<&FarewellSystem::Open>();
  }
  /// Waits until the overlay has faded out and returned the menu to the player.
  void OpenLater(MessageConfirmedEvent&, NodeWith<TutorialStepComponent>& step) {
    NewEventOfType<OfferWantedEvent>().AttachNode(step).ScheduleDelayed(0.3f);
  }
  void Open(OfferWantedEvent&, Node&) {
    if (ScreenStateManager::Instance()) StoreTabs::Open(StoreTab::Featured);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, FarewellSystem);

/// Adds the steps that lead from the crates in the store to the first hull that a new player can buy.
void AddStoreTutorial(MenuScene& scene) {
  const TutorialPlaces tutorial(30);
  GameObject& store = scene.Screen(ScreenState::Store);
  GameObject& crates = StoreScreen::Page(scene, StoreTab::Containers);
  GameObject& garage = scene.Screen(ScreenState::VehicleOverview);
  GameObject& hulls = scene.Screen(ScreenState::ItemCarousel);
  const Ref<Transform> bar = scene.Bar->GetTransform(), toHulls = garage.GetTransform()->Find("Sections/Hulls");

  tutorial.AddStart(scene.Screen(ScreenState::Home), 31, "store", bar->Find("Store"));
  tutorial.AddStep<OpenPageStep>(store, 32, "crate", [&](OpenPageStep& step) { step.Page = Ref(&crates); })->Button =
      store.GetTransform()->Find("Tabs/Containers")->GetComponent<platform::Button>();
  const Ref<TutorialStepTrigger> inside = tutorial.AddPage(crates, 33, "crate");
  inside->Targets = {crates.GetTransform()->Find("Crates/Selected/Offer")->GetGameObject()};
  inside->Anchor->SetAnchoredPosition({200, 0});  // next to the offer

  // Highlights a button before the game opens its screen, so that the player can follow.
  const auto lead = [&](GameObject& place, std::int64_t stepId, const Ref<Transform>& way) {
    tutorial.AddStep<TimedHighlightStep>(place, stepId, "", [&](auto& step) { step.Target = way->Find("Label"); });
  };
  lead(crates, 38, bar->Find("Garage"));
  tutorial.AddStep<GarageStep>(crates, 34, "");
  lead(garage, 39, toHulls);
  tutorial.AddStep<ClickingStep>(garage, 35, "",
                                 [&](auto& step) { step.Pressed = toHulls->GetComponent<platform::Button>(); });
  const auto strip = hulls.GetComponentInChildren<SnapItemSelector>(true);
  tutorial.AddStep<CarouselSelectStep>(hulls, 36, "", [&](auto& step) { step.Selector = strip; });
  tutorial.AddStep<ConditionalHighlightStep>(hulls, 30, "", [&](auto& price) {
    price.Target = hulls.GetComponentInChildren<ItemCarouselScreen>(true)->PrimaryPriceView;
  });
  tutorial.AddPage(hulls, 37, "coin")->Targets = {strip->GetGameObject()};
  tutorial.AddStep<MessageStep>(hulls, 29, "");
}
MENU_PART(800, AddStoreTutorial);

}  // namespace
}  // namespace game
