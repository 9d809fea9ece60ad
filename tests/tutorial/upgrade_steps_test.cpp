/*
 * Plays tutorial steps against the built upgrade window and upgrade screen, and checks what the
 * player can click, which requests go out and what the server is told. A typical test opens the
 * window, begins a step, acts as the player and finally checks that the window is free again.
 * Steps 11 and 12 of tutorial 10 exist in every test, and "10 id" is expected once both are done.
 * Told() empties its list, so an expectation covers only the messages since the previous call.
 */
#include "tutorial/upgrade_steps.h"

#include "menus/items/pending_purchase.h"
#include "menus/upgrades/module_world.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "menus/upgrades/upgrade_item_summary.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "menus/upgrades/window/upgrade_cost_panel.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "model/battle/battle_search.h"
#include "platform/animation/animator.h"
#include "tutorial/tutorial_queries.h"
#include "tutorial/tutorial_world.h"
#include "ui/tooltips/tooltip_prefab.h"
#include "ui/tutorial/tutorial_overlay.h"

using namespace game;

namespace {

using namespace test;
using testing::ElementsAre;
using testing::IsEmpty;

class UpgradeTutorial : public WithTutorials<ModuleTest> {
 protected:
  UpgradeTutorial()
      : WithTutorials({"UpgradeWindowSystem", "UpgradeScreenSystem", "UpgradeStatSystem", "UpgradeSpawnSystem",
                       "UpgradeSignalSystem", "UpgradeProgressViewSystem", "UpgradeDetailsAutoOpenSystem"}) {
    CurrentUser::SetEntity(user.Share());
    window = Make(&UpgradeDetailsPanel::Build);
    Make(&UpgradeDialogHolder::Build);
    Make(&BuildTooltip);
    // Creates steps 11 and 12. AddCustom looks a step up with at(), so beginning any other id
    // throws unless its tutorial was added first.
    AddTutorial(10, 2);
  }

  // Tests about the loader pass true, and those about the plate or the shield pass false, so that
  // the item's card is on the open tab.
  void Open(bool onWeapon) {
    UpgradeWindowOpenEvent open;
    open.FirstTab = onWeapon;
    Lobby->ScheduleEvent(open);
    Run(0.5f);
  }
  // Starts a custom step about a module and lets it run for half a second. The step gets the
  // module's market id, which also works for a module the user does not own yet. Panel and anchor
  // are set before AddCustom adds the trigger, so they are in place when the step starts.
  template <class Step>
  void Begin(int stepId, const UpgradableItem& module) {
    AddCustom<Step>(stepId, module->Market().Id(), [&](Step& step) {
      step.Panel = window;
      step.Anchor = Canvas->GetComponent<RectTransform>();
    });
    Run(0.5f);
  }
  Ref<ItemSlotView> Card(const UpgradableItem& item) { return window->ItemViews.At(item); }
  // A raised object has a depth of -7, and one at rest has 0.
  static float Depth(const Ref<GameObject>& object) {
    return object->GetComponent<RectTransform>()->AnchoredPosition3D().Z;
  }
  // Checks that no step still blocks the window: tabs, rows, cards and the close button all have
  // to react. Call it last, as it closes the window. Read earlier requests with Requests() first,
  // because exactly one mount is expected here.
  void ExpectTheWindowIsFree() {
    EXPECT_FALSE(overlay->IsShown || *TutorialOverlay::HoldLayout);
    ClickOn("Tabs/Hull");
    ClickOn(window->ItemList->Rows.At(shield));
    EXPECT_EQ(window->CurrentItem, shield);
    ClickOn(Card(plate));
    EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Plate, Slot3"));
    ClickOn(window->CloseButton);
    EXPECT_FALSE(IsActive(window));
  }

  Ref<UpgradeDetailsPanel> window;
};

TEST_F(UpgradeTutorial, HintFreezesTheWindowUntilThePlayerContinues) {
  Open(false);
  Begin<HintPanelPairStep>(11, plate);
  // The same click sends a mount request in ExpectTheWindowIsFree, so the empty list shows that
  // the hint holds it back.
  ClickOn(Card(plate));
  EXPECT_THAT(Requests(), IsEmpty());
  Continue();
  EXPECT_THAT(Told(), ElementsAre("11", "11 done"));
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, HintCompletesOnceWhenItsWindowClosesAtOnce) {
  Open(false);
  AddCustom<HintPanelPairStep>(11, plate->Market().Id(), [&](auto& step) {
    step.Panel = window;
    step.Anchor = Canvas->GetComponent<RectTransform>();
  });
  // Nothing has run since the step was added, so the hint meets a window that is already closed. A
  // second completion would show up as another "11 done" in the list below.
  window->Close();
  Run(0.5f);
  AddTrigger(12);
  Continue();
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done", "10 id"));
}

TEST_F(UpgradeTutorial, AHintAboutAModuleClosesTheWindow) {
  Open(false);
  Begin<ItemViewHintStep>(11, plate);
  Continue();
  EXPECT_FALSE(IsActive(window));
  // Arming is what later lets one particular step open the window again, as
  // OneStepReopensTheWindowIfArmed checks.
  EXPECT_TRUE(*UpgradeDetailsAutoOpen::Armed);
}

TEST_F(UpgradeTutorial, ThePlayerDragsAModuleIntoItsSlot) {
  Open(true);
  Begin<SelectUpgradeStep>(11, loader);
  EXPECT_EQ(window->CurrentItem, loader);
  Drag(Card(loader), window->TripleA->SlotA);
  Run(1);
  EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Loader, Slot0"));
  EXPECT_THAT(Told(), ElementsAre("11", "11 done"));
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, StepWaitsUntilTheServerHasUnlockedTheModule) {
  Open(false);
  PendingPurchaseComponent::Begin(shield->Market());
  Begin<SelectUpgradeStep>(11, shield);
  // Even ten seconds must not complete the step while the purchase is pending. Own() then plays
  // the server's answer, and only after it is the shield selected.
  Run(10);
  EXPECT_THAT(Told(), ElementsAre("11"));
  Own(*shield, 0);
  Run(1);
  EXPECT_TRUE(overlay->IsShown);
  EXPECT_EQ(window->CurrentItem, shield);
  // HoldLayout is static and outlives a single overlay, so building the next menu's overlay has to
  // release it although step 11 was never completed.
  Ui::Child(*Canvas, "NextMenu", &BuildTutorialOverlay);
  EXPECT_FALSE(*TutorialOverlay::HoldLayout) << "a battle has ended the step";
}

TEST_F(UpgradeTutorial, ModuleOwnedBeforeItsStepCanBeDragged) {
  Open(true);
  // This step ends without a click on Continue, so step 12 can begin right away. The drag must
  // still work on the card that step 11 has already handled.
  Begin<ItemSlotFocusStep>(11, loader);
  Begin<SelectUpgradeStep>(12, loader);
  Drag(Card(loader), window->TripleA->SlotA);
  Run(1);
  EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Loader, Slot0"));
}

TEST_F(UpgradeTutorial, ClickOnTheButtonUnlocksAModule) {
  Open(false);
  Begin<ItemSlotFocusStep>(11, shield);
  Begin<HintPanelButtonStep>(12, shield);
  ClickOn(window->CostPanel->UnlockArea);
  EXPECT_THAT(Requests(), ElementsAre(testing::HasSubstr("Shield")));
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done", "10 id"));
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, ThePlayerUpgradesAModule) {
  Open(true);
  Begin<UpgradeButtonStep>(11, loader);
  ClickOn(window->CostPanel->PrimaryCostArea);
  EXPECT_THAT(Requests(), ElementsAre(testing::HasSubstr("own Loader")));
  EXPECT_THAT(Told(), ElementsAre("11", "11 done"));
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, WindowIsUsableAfterLeavingDuringAStep) {
  Open(true);
  Begin<UpgradeButtonStep>(11, loader);
  // Leaving skips the step's normal completion, so the window has to be released on this path too.
  Leave();
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, RaisedModuleIsLoweredWhenTheTutorialEnds) {
  Open(false);
  Begin<ItemSlotFocusStep>(11, plate);
  EXPECT_EQ(Depth(Card(plate)->GetGameObject()), -7);
  // Step 12 is a plain text step, so leaving during it must undo what step 11 did to the card.
  AddTrigger(12);
  Run(0.5f);
  Leave();
  EXPECT_EQ(Depth(Card(plate)->GetGameObject()), 0);
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, ModuleStaysRaisedDuringTheNextHint) {
  Open(true);
  Begin<UpgradeFocusStep>(11, loader);
  EXPECT_EQ(window->CurrentItem, loader);
  Begin<HintTargetsStep>(12, loader);
  // Step 12 is already running here, and both the card and the slots must still have the canvas
  // that raises them.
  EXPECT_TRUE(Card(loader)->GetComponent<platform::Canvas>() && window->TripleA->GetComponent<platform::Canvas>());
  Continue();
  EXPECT_EQ(Depth(window->TripleA->GetGameObject()), 0);
  ExpectTheWindowIsFree();
}

TEST_F(UpgradeTutorial, HintAboutRowsRaisesTheRowsAndClosesTheWindow) {
  Open(false);
  Begin<HintPanelRowsStep>(11, plate);
  EXPECT_EQ(Depth(window->ItemList->Rows.At(plate)->GetGameObject()), -7);
  EXPECT_EQ(Depth(window->ItemList->Rows.At(shield)->GetGameObject()), -7) << "the previous place is empty";
  Continue();
  EXPECT_FALSE(IsActive(window));
  EXPECT_THAT(Told(), ElementsAre("11", "11 done"));
}

TEST_F(UpgradeTutorial, OneStepReopensTheWindowIfArmed) {
  AddTutorial(UpgradeDetailsAutoOpen::TutorialId, 2);
  IEntity &other = *steps.at(UpgradeDetailsAutoOpen::TutorialId + 1),
          &opening = *steps.at(UpgradeDetailsAutoOpen::TutorialId + 2);
  // Only the component gets the new id; the map still finds this step under TutorialId + 2.
  opening.GetComponentOf<TutorialStepComponent>().StepId = UpgradeDetailsAutoOpen::StepId;
  auto opens = [&](IEntity& step, bool isArmed) {
    UpgradeDetailsAutoOpen::Armed = isArmed;
    Engine().ScheduleEventOfType<StepStartingEvent>(step);
    Run(0.5f);
    return IsActive(window);
  };
  // The window starts closed, and the case that opens it comes last, because an open window would
  // spoil the two checks that expect it closed.
  EXPECT_FALSE(opens(opening, false));
  EXPECT_FALSE(opens(other, true));
  EXPECT_TRUE(opens(opening, true));
}

TEST_F(UpgradeTutorial, StepSelectsItsModuleIfTheUpgradeScreenShowsIt) {
  Own(*shield, 0);
  auto screen = Make(&UpgradeScreen::Build);
  screen->GetGameObject()->SetActive(false);
  // The action is assigned while the screen is inactive, so that activating the screen runs it and
  // shows the plate first.
  screen->DeferredAction = [&] { screen->SetItem(hull); };
  screen->GetGameObject()->SetActive(true);
  Run(0.1f);
  ASSERT_EQ(TextOf("Details/Name"), "Plate");
  // No module has the id 999, yet the step has to complete, or the tutorial would stop here.
  // Screen is set after AddCustom returns, but before the engine runs.
  AddCustom<UpgradeToggleStep>(11, 999)->Screen = screen;
  AddCustom<UpgradeToggleStep>(12, shield->Market().Id())->Screen = screen;
  Run(0.5f);
  EXPECT_EQ(TextOf("Details/Name"), "Shield");
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done", "10 id"));
}

TEST_F(UpgradeTutorial, QuestionsAboutModulesAreAnswered) {
  const EntityId loaderId = loader->Market().Id(), shieldId = shield->Market().Id();
  Lobby->AddComponentOf<SourceModeComponent>().Weight = 1;
  EXPECT_TRUE(ObtainThresholdQuery::Ask(shieldId) && UpgradeThresholdQuery::Ask(loaderId));
  // The loader is already owned, the shield cannot be upgraded before it is owned, and 999 is
  // unknown. One wrong yes makes the whole condition true.
  EXPECT_FALSE(ObtainThresholdQuery::Ask(loaderId) || UpgradeThresholdQuery::Ask(shieldId) ||
               ObtainThresholdQuery::Ask(999));
  // With 29 points for the shield and 9 for the loader, both answers change from yes to no.
  SetPoints(*shield, 29);
  SetPoints(*loader, 9);
  EXPECT_FALSE(ObtainThresholdQuery::Ask(shieldId) || UpgradeThresholdQuery::Ask(loaderId));

  // The question stays the same while the loader moves: mounted at 1 the answer is no, and at 0 it
  // is yes.
  Mount(*loader, 1);
  EXPECT_FALSE(KindMatchQueryEvent::Ask(loaderId, 1));
  Unmount(*loader);
  Mount(*loader, 0);
  EXPECT_TRUE(KindMatchQueryEvent::Ask(loaderId, 1));
}

}  // namespace
