/*
 * Plays the upgrade window the way a player uses it: cards, rows, tabs and buttons are clicked or
 * dragged, and the requests and visible texts are compared with the expected ones. No server
 * answers here, so a test that needs an answer changes the entities itself, for example with
 * Mount, Own or SetLevel. Run moves time on, and the pauses decide whether two clicks form a
 * double click and whether an animation has ended. TripleB holds the slots 3 to 5, with Slot3 as
 * its SlotA.
 */
#include "menus/upgrades/window/upgrade_window.h"

#include "menus/items/item_owner_list.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/store_tabs.h"
#include "menus/upgrades/module_world.h"
#include "menus/upgrades/upgrade_item_summary.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "menus/upgrades/window/upgrade_cost_panel.h"
#include "menus/upgrades/window/window_triple.h"
#include "model/groups.h"
#include "model/items/item_events.h"
#include "ui/input/drag_and_drop.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"
#include "ui/tooltips/tooltip_prefab.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using testing::IsEmpty;

class UpgradeWindow : public ModuleTest {
 protected:
  UpgradeWindow()
      : ModuleTest({"UpgradeWindowSystem", "UpgradeScreenSystem", "UpgradeStatSystem", "UpgradeSpawnSystem",
                    "UpgradeSignalSystem", "TutorialQuerySystem"}) {
    window = Make(&UpgradeDetailsPanel::Build);
    Make(&UpgradeDialogHolder::Build);
    Make(&BuildTooltip);
  }

  // Opens the window through the lobby event and waits until the opening animation is over, so
  // that a test can click at once.
  void Open(bool firstTab = false) {
    UpgradeWindowOpenEvent open;
    open.FirstTab = firstTab;
    Lobby->ScheduleEvent(open);
    Run(0.4f);
  }
  Ref<ItemSlotView> Card(const UpgradableItem& item) { return window->ItemViews.At(item); }
  Ref<UpgradableItemRow> Row(const UpgradableItem& item) { return window->ItemList->Rows.At(item); }
  // Selects the row directly instead of clicking it, because a click may also send a mount or
  // unmount request.
  void Select(const UpgradableItem& item) { window->Selection->SelectRow(Row(item)); }
  // The short pause lets the panel take over the new selection before its texts are read.
  void Choose(const UpgradableItem& item) { Select(item), Run(0.05f); }
  std::vector<std::string> Steps() { return ShownTexts(Find("Steps")); }

  Ref<UpgradeDetailsPanel> window;
};

TEST_F(UpgradeWindow, ListsModulesByKindGradeAndIndex) {
  // The last number is the slot index; 2 places the row under the third child of its group.
  const UpgradableItem far = AddModule("Far", 2, 0, 2);
  SetPoints(*far, 3);
  AddModule("Hidden", 0, 0, 0)->Market().AddComponentOf<ListExclusionMarker>();
  Open();
  // Closed does not mean hidden: it turns true when the opening animation has finished.
  EXPECT_TRUE(window->Closed);
  // Plate, shield, loader and Far are listed. The module with the exclusion marker gets no row.
  EXPECT_EQ(window->ItemList->Rows.size(), 4u);
  const auto& hullGroup = window->ItemList->OtherKinds;
  EXPECT_EQ(Row(far)->GetTransform()->Parent(), hullGroup.GradeZero->GetChild(2));
  EXPECT_EQ(Row(shield)->GetTransform()->Parent(), hullGroup.OtherGrades->GetChild(1));
  EXPECT_THAT(ShownTexts(Row(far)), ElementsAre("Far", "Points: 3 / 30"));
  EXPECT_FALSE(IsActive(Row(far)->ObtainReadyMarker));
  EXPECT_TRUE(IsActive(Row(shield)->ObtainReadyMarker) && IsActive(Row(plate)->UpgradeReadyMarker));
  // The loader has a row, but it stays inactive until the weapon tab is opened.
  EXPECT_FALSE(Row(loader)->GetGameObject()->ActiveInHierarchy());
}

TEST_F(UpgradeWindow, ListsFollowTheMarketWhileTheWindowIsClosed) {
  Open();
  Choose(plate);
  window->Close();
  Run(0.4f);
  // Extends the table to index 3, the slot index of the module added next.
  Lobby->GetComponentOf<SlotLevelTable>().Rows.resize(4, {0, 1, 2, 3, 4, 5});
  const UpgradableItem late = AddModule("Late", 0, 0, 3);  // this slot index has no look of its own
  Own(*late, 0);
  // Even the largest possible index must give the module a row, without trouble in placing it.
  AddModule("Far away", 0, 0, INT32_MAX);
  ItemWithdrawnEvent withdrawn;
  withdrawn.Item = plate;
  // The model goes first, then the event is sent, and the market entity is deleted last because
  // the event is scheduled on it.
  Modules::ItemModels->Remove(ItemSet::Modules, plate);
  plate->Market().ScheduleEvent(withdrawn);
  Engine().DeleteEntity(plate->Market());
  Open();
  EXPECT_FALSE(window->ItemList->Rows.Contains(plate) || window->ItemViews.Contains(plate) || window->CurrentItem);
  // Three modules less the plate, plus the two new ones.
  EXPECT_EQ(window->ItemList->Rows.size(), 4u);
  withdrawn.Item = hull;
  hull->Market().ScheduleEvent(withdrawn);
  Choose(shield);
  EXPECT_EQ(TextOf("Costs/Title"), "Shield") << "the panel works without a mounted hull";
  ClickOn(Card(late));
  EXPECT_EQ(window->CurrentItem, late);
  EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Late, Slot3"));
}

TEST_F(UpgradeWindow, ModulesOfOtherPlayersDoNotCount) {
  IEntity& other = Entity("Other");
  // Puts the slots into the user's group, so that the slot created below differs from them by its
  // group.
  for (IEntity* slot : slots) slot->JoinGroup<PlayerGroupComponent>(user.Id());
  IEntity& slot = Entity("Other slot");
  slot.AddComponentOf<SlotComponent>();
  slot.AddComponentOf<ItemKindComponent>();
  slot.JoinGroup<PlayerGroupComponent>(other.Id());
  IEntity& module = Entity("Other plate");
  module.AddComponentOf<ItemLinkComponent>().MarketId = plate->Market().Id();
  module.AddComponentOf<ItemHolder>().UserId = other.Id();
  // If this plate of the other player were counted, the total armour would rise above 1000.
  module.AddComponentOf<ItemLevelComponent>().Level = 4;
  module.AddComponentOf<MountedSlotComponent>().SlotId = slot.Id();
  Open();
  EXPECT_THAT(ShownTexts(Find("Hull/Bottom/Total")), ElementsAre("Armour: 1000"));
  // One slot less leaves five, and the window has to be opened again for the count to matter.
  Engine().DeleteEntity(*slots[0]);
  window->Close();
  Run(0.4f);
  Open();
  EXPECT_FALSE(IsActive(window)) << "the window only opens for a vehicle with six slots";
}

TEST_F(UpgradeWindow, OpeningATabClearsTheSelection) {
  Open();
  ClickOn(Row(shield));
  EXPECT_EQ(window->CurrentItem, shield);
  ClickOn("Tabs/Weapon");
  EXPECT_TRUE(Row(loader)->GetGameObject()->ActiveInHierarchy());
  EXPECT_EQ(window->CurrentItem, nullptr);
  EXPECT_FALSE(Row(shield)->Cell->Selected);
  // A click on the other triple switches to its tab but selects no slot.
  ClickOn(window->TripleB);
  EXPECT_FALSE(window->SlotGroup->FirstSelected);
  EXPECT_TRUE(window->ItemList->OtherKindsTab->IsOn());
}

TEST_F(UpgradeWindow, AClickOnARowUnmountsItsModuleIfItCanBeUpgraded) {
  Mount(*plate, 3);
  SetPoints(*plate, 0);
  Open();
  ClickOn(Row(plate));
  // With 0 points the plate cannot be upgraded, so the click on its row leaves it in its slot.
  EXPECT_THAT(Requests(), IsEmpty());
  SetPoints(*plate, 30);
  window->Refresh();
  Click(Row(plate), 1);
  Run(0.4f);
  EXPECT_THAT(Requests(), IsEmpty()) << "clicks with the right button are ignored";
  ClickOn(Row(plate));
  EXPECT_THAT(Requests(), ElementsAre("SlotUnmountEvent, own Plate, Slot3"));
}

TEST_F(UpgradeWindow, AClickMovesAModuleIntoItsSlotAndBack) {
  // With Slot3 locked, the plate has to go to the next free one, Slot4.
  slots[3]->AddComponentOf<SlotLockComponent>();
  Open();
  EXPECT_EQ(window->TripleB->SlotA->HoverText->Text, "Locked. Opens at hull level 7");
  EXPECT_THAT(ShownTexts(Find("Hull/Bottom/Total")), ElementsAre("Armour: 1000"));
  Click(Card(plate));
  Run(0.05f);
  // Stands for the server's answer between the two clicks. The plate is now mounted, so a second
  // click taken at face value would unmount it again.
  Mount(*plate, 4);
  Click(Row(plate));  // the second half of a double click
  Run(0.4f);
  EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Plate, Slot4"));
  EXPECT_EQ(window->TripleB->SlotB->Content(), Card(plate));
  // The 40 is the armour that the plate adds at its present level.
  EXPECT_THAT(ShownTexts(Find("Hull/Bottom/Total")), ElementsAre("Armour: 1000", "+40"));

  window->Close();
  Run(0.4f);
  Open();
  ClickOn(Card(plate));
  // Requests returns what was sent since its last call, so the earlier mount request does not
  // appear here.
  EXPECT_THAT(Requests(), ElementsAre("SlotUnmountEvent, own Plate, Slot4"))
      << "one request, although the window was opened twice";
  Unmount(*plate);
  EXPECT_FALSE(IsActive(window->TripleB->DeltaLabel) || IsActive(window->TripleB->Markers[1]));
  EXPECT_TRUE(IsActive(window->TripleB->SlotB->EmptyMarker));
}

TEST_F(UpgradeWindow, ClicksBeforeTheServersAnswerMoveAModuleInAndOut) {
  Open();
  std::vector<std::string> sent;
  for (const auto& part : {Ref<Component>(Card(plate)), Ref<Component>(Card(plate)), Ref<Component>(Card(plate)),
                           Ref<Component>(Row(plate))}) {
    ClickOn(part);
    // A full second keeps two clicks from counting as a double click. No answer arrives meanwhile,
    // so the window has to remember by itself where the plate was moved last.
    Run(1);
    // Keeps the event name, the part before the first comma.
    for (std::string& request : Requests()) sent.push_back(request.substr(0, request.find(',')));
  }
  EXPECT_THAT(sent, ElementsAre("SlotMountEvent", "SlotUnmountEvent", "SlotMountEvent", "SlotUnmountEvent"));
}

TEST_F(UpgradeWindow, ADragSwapsTwoModulesAndAvoidsSlotsOfAnotherGrade) {
  const UpgradableItem spikes = AddModule("Spikes", 0, 0, 1);
  Own(*spikes, 0);
  Mount(*plate, 3);
  Mount(*spikes, 4);
  Open();
  // SlotC belongs to another grade and the drag there must send nothing. SlotB is taken by the
  // spikes, which leads to the swap.
  for (const auto& target : {window->TripleB->SlotC, window->TripleB->SlotB}) {
    Drag(Card(plate), target);
    Run(0.4f);
  }
  // Both slots are emptied before either is filled, as each module goes to the place the other one
  // held.
  EXPECT_THAT(Requests(), ElementsAre("SlotUnmountEvent, own Plate, Slot3", "SlotUnmountEvent, own Spikes, Slot4",
                                      "SlotMountEvent, own Plate, Slot4", "SlotMountEvent, own Spikes, Slot3"));
  EXPECT_EQ(window->CurrentItem, plate);
}

TEST_F(UpgradeWindow, ADragEndsWhenItsModuleIsRemoved) {
  Open();
  MoveTo(Card(plate));
  PressMouse(0);
  Run(0.1f);
  MoveTo(window->TripleB->SlotB);
  Run(0.1f);
  EXPECT_TRUE(IsActive(window->DropController->DragOverlay));
  // Kept before the model lets go of the owned item, since the entity is still needed for the
  // deletion.
  IEntity& lost = plate->Owned();
  plate->SetOwnedItem(nullptr);
  Engine().DeleteEntity(lost);
  Run(0.3f);
  EXPECT_FALSE(IsActive(window->DropController->DragOverlay));
  // The button is released over a slot that would accept the plate, yet nothing may be placed
  // after the drag has ended.
  ReleaseMouse(0);
  Run(0.1f);
  EXPECT_FALSE(window->TripleB->SlotB->HasContent());
  EXPECT_THAT(Requests(), IsEmpty());

  // The loader's card is reachable on the weapon tab. This time the market item disappears during
  // the drag, not the owned one.
  ClickOn("Tabs/Weapon");
  MoveTo(Card(loader));
  PressMouse(0);
  Run(0.1f);
  MoveTo(window->TripleA->SlotB);
  Run(0.1f);
  ItemWithdrawnEvent withdrawn;
  withdrawn.Item = loader;
  Modules::ItemModels->Remove(ItemSet::Modules, loader);
  loader->Market().ScheduleEvent(withdrawn);
  ReleaseMouse(0);
  Run(0.1f);
  EXPECT_FALSE(window->TripleA->SlotB->HasContent());
  EXPECT_THAT(Requests(), IsEmpty()) << "the module is no longer sold";
}

TEST_F(UpgradeWindow, AModuleInASlotOfTheOtherKindStaysInItsRow) {
  // Slot 0 lies outside the triple for the plate's kind, so neither the card nor the row may move
  // the plate.
  Mount(*plate, 0);
  Open();
  ClickOn(Card(plate));
  window->ItemList->Rows.At(plate)->RaiseClicked();
  EXPECT_THAT(Requests(), IsEmpty());
}

TEST_F(UpgradeWindow, AModuleIsPutIntoTheFirstFreeUnlockedSlot) {
  Mount(*plate, 3);
  Open();
  WindowTriple& triple = *window->TripleB;
  // SlotA holds the plate, so SlotB is the first free one.
  EXPECT_EQ(triple.FindTarget(false), triple.SlotB);
  triple.SetMode(false);
  EXPECT_TRUE(IsActive(triple.SlotB->EmptyPlaceholder));
  EXPECT_FALSE(IsActive(triple.SlotA->ContentHolder));
  // With no free unlocked slot left, the search falls back to the occupied SlotA. Once that is
  // locked too, there is no target.
  triple.SlotB->Locked = triple.SlotC->Locked = true;
  EXPECT_EQ(triple.FindTarget(false), triple.SlotA);
  triple.SlotA->Locked = true;
  EXPECT_FALSE(triple.FindTarget(false) || triple.FindTarget(true));
  EXPECT_THROW(triple.SlotB->PlaceView(Card(plate)), ArgumentError);
  // The window insists on six slot records; five are refused.
  EXPECT_THROW(window->SetSlotRecords({slots.begin(), slots.end() - 1}), ArgumentError);
}

TEST_F(UpgradeWindow, ThePanelComparesStatsAndShowsTheCostOfTheNextLevel) {
  plate->LinkedObjectEntity->GetComponentOf<ItemStatsComponent>().Stats.push_back(
      {.Label = "Look", .UsesTexts = true, .Texts = {"a", "b", "c", "d", "e", "f"}, .ShowNext = true});
  for (bool usesTexts : {false, true})  // too few values for five levels
    plate->LinkedObjectEntity->GetComponentOf<ItemStatsComponent>().Stats.push_back(
        {.Label = "Short", .Values = {1, 2, 3}, .UsesTexts = usesTexts, .Texts = {"a"}});
  Open();
  Choose(plate);
  EXPECT_EQ(TextOf("Costs/Title"), "Plate (Level 3)");
  // The plate is at level 2, so the text stat shows "c" and then "d" for the next level. The two
  // short stats are left out because they have no value for these levels.
  EXPECT_THAT(ShownTexts(Find("Stats/Rows")),
              ElementsAre("Armour", "40 ", "60 ", "Range", "14 m", "16 m", "Weight", "7 t", "Look", "c", "d"));
  // The price is 300 coins and 30 gems: one coin is missing, while the gems are exactly enough.
  SetBalances(299, 30);
  EXPECT_THAT(Steps(), ElementsAre("Not enough coins", "1 missing", "Upgrade for 30 gems"));
  // The 30 points of the plate do not reach what the step after level 3 requires.
  SetLevel(*plate, 3);
  EXPECT_THAT(Steps(), ElementsAre("The next level needs more points. You find them in crates.", "Go to the crates"));
  // At the last level there is nothing left to buy, so no steps are shown.
  SetLevel(*plate, 5);
  EXPECT_THAT(Steps(), IsEmpty());

  Choose(shield);
  ClickOn("Steps/Unlock");
  EXPECT_THAT(Requests(), ElementsAre("MarketItemRequestEvent, Shield, User"));
  // Stands for the server's answer to the unlock request. A new module starts at level 0, shown as
  // level 1.
  Own(*shield, 0);
  Run(0.05f);
  EXPECT_EQ(TextOf("Costs/Title"), "Shield (Level 1)");
  EXPECT_TRUE(Card(shield)->Selected) << "the new card covers the selected row";
  window->ClearSelection();
  EXPECT_EQ(TextOf("Costs/Title"), "");
}

TEST_F(UpgradeWindow, ThePanelSaysWhenASlotOpensForAModule) {
  Own(*shield, 0);
  // The last slot is the one place for the shield, so with this lock a click on its card finds no
  // target.
  slots[5]->AddComponentOf<SlotLockComponent>();
  Open();
  Choose(plate);
  EXPECT_THAT(TextOf("Stats/Place"), testing::StartsWith("It is not in a slot."));
  ClickOn(Card(shield));
  EXPECT_THAT(Requests(), IsEmpty());
  EXPECT_EQ(TextOf("Stats/Place"), "Active modules go into the last slot. Locked. Opens at hull level 7");
  slots[5]->RemoveComponentOf<SlotLockComponent>();
  Run(0.05f);
  EXPECT_FALSE(IsActive(window->TripleB->SlotC->LockMarker)) << "the slot opens while the window is visible";
  Mount(*plate, 3);
  Choose(plate);
  EXPECT_FALSE(Shows("Stats/Place"));
}

TEST_F(UpgradeWindow, EmptySlotSaysWhetherAModuleIsLeftForIt) {
  Open();
  // A reference, so the second check reads the current text and not a copy from before the plate
  // was mounted.
  const std::string& hint = window->TripleB->SlotB->HoverText->Text;
  EXPECT_EQ(hint, "Drag a module here");
  Mount(*plate, 3);
  Run(0.05f);
  EXPECT_EQ(hint, "No other module fits");
}

TEST_F(UpgradeWindow, AModuleThatIsDroppedOnItsOwnSlotStaysThere) {
  Mount(*plate, 3);
  Open();
  MoveTo(Card(plate));
  PressMouse(0);
  // The drag leaves for SlotB and returns to SlotA, where the plate already is, so the release has
  // nothing to change.
  for (const auto& place : {window->TripleB->SlotB, window->TripleB->SlotA}) {
    Run(0.1f);
    MoveTo(place);
  }
  Run(0.1f);
  ReleaseMouse(0);
  Run(0.1f);
  EXPECT_THAT(Requests(), IsEmpty());
}

TEST_F(UpgradeWindow, AnOpenWindowIsReadyAtOnceWhenItIsOpenedAgain) {
  Open();
  window->Close();
  // Opened again before any time has passed, so the closing must not hide the window afterwards.
  window->Open(true);
  Run(0.4f);
  EXPECT_TRUE(IsActive(window) && window->Closed);
  window->Close();
  Run(0.1f);
  // Here the closing has already been running for 0.1 seconds, so the opening has to start over.
  window->Open(true);
  EXPECT_FALSE(window->Closed) << "the opening animation plays again";
  Run(0.4f);
  EXPECT_TRUE(window->Closed);
}

TEST_F(UpgradeWindow, SpendingTheGemsDuringTheQuestionOpensTheStore) {
  SetBalances(300, 30);
  Open();
  Choose(plate);
  ClickOn("Steps/Secondary");
  // The gems drop below the price of 30 while the question is open, so the balance has to be
  // checked again on confirmation.
  SetBalances(300, 29);
  ClickOn("Confirm");
  EXPECT_THAT(Requests(), ElementsAre("SecondaryShortfallEvent, User"));
  EXPECT_FALSE(LevelRequestComponent::IsAwaited(plate->Owned())) << "the player can still pay with coins";
  Run(0.4f);
  EXPECT_FALSE(IsActive(window)) << "the window would hide the store";
}

TEST_F(UpgradeWindow, ADoubleClickBuysOneLevel) {
  // Enough points for the following level as well, so that nothing but the double click rule holds
  // back the second click.
  SetPoints(*plate, 50);
  SetBalances(1000, 0);
  Open();
  Choose(plate);
  Click(Find("Steps/Primary"));
  Run(0.05f);
  // The server answers between the two clicks, so waiting for an answer does not block the second
  // one. It must be dropped because it follows too quickly.
  SetLevel(*plate, 3);
  Click(Find("Steps/Primary"));
  Run(0.4f);
  EXPECT_THAT(Requests(), ElementsAre("UpgradePrimaryRequestEvent, own Plate"));
  ClickOn("Steps/Primary");
  EXPECT_THAT(Requests(), ElementsAre("UpgradePrimaryRequestEvent, own Plate"))
      << "the second click buys the next level";
}

TEST_F(UpgradeWindow, AnExactBalanceIsEnoughAndALowerBalanceOpensTheExchange) {
  Open();
  Choose(plate);
  SetBalances(300, 30);
  // The first click sends the request. Until the level changes or the waiting time ends, the later
  // clicks and the confirmation send nothing.
  ClickOn("Steps/Primary");
  ClickOn("Steps/Primary");
  ClickOn("Steps/Secondary");
  ClickOn("Confirm");
  EXPECT_THAT(Requests(), ElementsAre("UpgradePrimaryRequestEvent, own Plate"))
      << "the other clicks would buy further levels";
  // After this time without an answer the window accepts a new purchase.
  Run(LevelRequestComponent::Patience);
  ClickOn("Steps/Secondary");
  ClickOn("Confirm");
  EXPECT_THAT(Requests(), ElementsAre("ItemRequestEvent, own Plate"));
  ASSERT_TRUE(BackOverride::IsTaken()) << "the window has the back action again after the question";
  Menu->Back();
  Run(0.4f);
  EXPECT_FALSE(IsActive(window));
  Open();
  Choose(plate);

  // One coin and one gem short. The gem button reports the shortfall, the coin button leads to the
  // store without a request, and both close the window.
  SetBalances(299, 29);
  Run(LevelRequestComponent::Patience);
  ClickOn("Steps/Secondary");
  EXPECT_THAT(Requests(), ElementsAre("SecondaryShortfallEvent, User"));
  EXPECT_FALSE(IsActive(window));
  Open();
  ClickOn("Steps/Primary");
  EXPECT_THAT(Requests(), IsEmpty());
  EXPECT_FALSE(IsActive(window) || BackOverride::IsTaken());
  EXPECT_EQ(Menu->State(), ScreenState::Store);
  EXPECT_EQ(MenuTabsPanel::PendingTab(), 4);
}

TEST_F(UpgradeWindow, MissingPointsOpenTheBestContainer) {
  // Makes an owned container; the tests below vary its order, code, slot limit and points to see
  // which one is chosen.
  auto add = [&](const char* name, int order, int code, int limit, int points, bool fitsAll = true) -> IEntity& {
    IEntity& container = Entity(name);
    auto& source = container.AddComponentOf<UpgradeSourceComponent>();
    source.AcceptsAll = fitsAll, source.SlotCode = code, source.SlotLimit = limit;
    container.AddComponentOf<SortOrderComponent>().Order = order;
    container.AddComponentOf<ProgressPointsComponent>().Points = points;
    container.AddComponentOf<OwnedMarker>();
    return container;
  };
  auto find = [&] {
    Open();
    ClickOn("FindPoints");
    return Requests();
  };
  SetPoints(*shield, 0);
  Open();
  Choose(shield);
  // These three have the highest order, 9, but each is ruled out: by its slot limit, by having no
  // points or by not accepting all modules.
  add("Too small", 9, 0, 0, 1), add("Empty", 9, 1, 9, 0), add("For others", 9, 3, 2, 1, false);
  EXPECT_THAT(find(), IsEmpty());
  // Has no points and the lowest order, but its marker lets it be offered while nothing better
  // exists.
  add("For sale", 0, 1, 1, 0).AddComponentOf<CategoryMarker5>();
  EXPECT_THAT(find(), ElementsAre("OpenLinkEvent, For sale"));
  // The order counts first, so Plain loses despite its code of 9. Good and Best tie at 5, and the
  // higher code decides.
  add("Plain", 1, 9, 1, 1), add("Good", 5, 1, 5, 1), add("Best", 5, 2, 5, 1);
  EXPECT_THAT(find(), ElementsAre("OpenLinkEvent, Best"));
  // Works from the other end: among the containers with points, Plain has the lowest order.
  UpgradeSources::GoToLeastFor(1);
  EXPECT_THAT(Requests(), ElementsAre("OpenLinkEvent, Plain"));
}

TEST_F(UpgradeWindow, OnlyCompleteVehiclesAreListed) {
  IEntity* guard = nullptr;
  for (EntityId weapon : {EntityId(0), gun->Owned().Id()}) {
    IEntity& entry = Entity("Set");
    entry.AddComponentOf<ItemHolder>().UserId = user.Id();
    auto& set = entry.AddComponentOf<OwnerEntryComponent>();
    set.Name = "Scout", set.FirstId = hull->Owned().Id(), set.SecondId = weapon;
    // The first pass leaves a set without a weapon, which must not be listed. The second adds the
    // complete set and a copy named "Guard", hence two options.
    if (weapon == 0) continue;
    entry.AddComponentOf<FlaggedMarker>();
    IEntity& other = Entity("Other set");
    other.AddComponentOf<ItemHolder>().UserId = user.Id();
    other.AddComponentOf<OwnerEntryComponent>() = set;
    other.GetComponentOf<OwnerEntryComponent>().Name = "Guard";
    guard = &other;
  }
  Open();
  ASSERT_EQ(window->OwnerList->Model->Options().size(), 2u);
  EXPECT_EQ(window->OwnerList->Label->Content(), "Scout") << "the player drives this vehicle";
  // Now both sets carry the marker, and the label must follow the one marked last.
  guard->AddComponentOf<FlaggedMarker>();
  EXPECT_EQ(window->OwnerList->Label->Content(), "Guard") << "the previous vehicle is still marked as mounted";
  ClickOn(window->OwnerList);
  // The first row is Scout, which is no longer the one shown, so choosing it sends an event.
  ClickOn(window->OwnerList->GetComponentInChildren<OptionListView>()->Rows()[0]);
  EXPECT_THAT(Requests(), ElementsAre("OwnerRowClickedEvent, Set"));
}

TEST_F(UpgradeWindow, ADestroyedWindowIgnoresDrags) {
  Open();
  // This card hangs on the canvas, not on the window, and so outlives it.
  const auto stray = Object::Instantiate(ItemSlotView::Prefab(), Canvas->GetTransform());
  Object::DestroyImmediate(window->GetGameObject());
  // DragStarted is shared by the drag items. A handler left behind by the destroyed window would
  // still run here and could select the card.
  DragItem::DragStarted->Invoke(stray->GetComponent<DragItem>(), nullptr);
  EXPECT_FALSE(stray->Selected);
}

}  // namespace
