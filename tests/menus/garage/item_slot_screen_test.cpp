/*
 * Exercises the pager that shows a player's vehicles followed by slots that can be bought or are
 * locked by level, together with the field that renames the selected vehicle. Turning to a vehicle
 * sends a mount request, and the server's answer is played by moving FlaggedMarker from one
 * vehicle's entity to another. The tests therefore separate three things that can differ for a
 * while: the entry in view, the vehicle last requested and the vehicle mounted.
 */
#include "menus/garage/item_slot_screen.h"

#include "menus/garage/item_pager.h"
#include "menus/items/item_world.h"
#include "model/items/item_slot_components.h"
#include "platform/machine/testing.h"
#include "ui/tutorial/tutorial_overlay.h"

using namespace game;

namespace {

using namespace test;

/// The player has two vehicles and can have three. Levels 2 and 4 unlock further slots.
class VehicleSlots : public ItemTest {
 protected:
  // The slots and market items are member initialisers and exist before this body runs. Brawler is
  // marked as mounted before the pager is built, so the pager opens at index 1.
  VehicleSlots() : ItemTest({"ItemScreenSystem"}) {
    second.AddComponentOf<FlaggedMarker>();
    pager = Make(&BuildItemSlotScreen);
    field = pager->GetComponentInChildren<ItemRenameField>();
    Run(0.5f);
  }

  IEntity& AddSlot(const std::string& name, IEntity* holder = nullptr) {
    IEntity& slot = Entity(name);
    slot.AddComponentOf<ItemDisplayName>().Name = name;
    slot.AddComponentOf<ItemHolder>().UserId = (holder ? *holder : user).Id();
    slot.AddComponentOf<OwnedMarker>();
    return slot;
  }
  std::vector<std::string> Captions() { return ShownTexts(pager->Content); }
  void Rename(std::string_view name) {
    ClickOn(field->EditButton);
    field->SetText(name);
    Type("\r");
    Run(0.2f);
  }

  const Item forSale =
      Sell<CapacityLimited>("Slot", 0, 70, [](IEntity& item) { item.AddComponentOf<Capacity>().Limit = 3; });
  const Item byLevel = Sell("Locked", 0, 0, [](IEntity& item) { item.AddComponentOf<LevelSlots>().Levels = {2, 4}; });
  IEntity &first = AddSlot("Scout"), &second = AddSlot("Brawler");
  Ref<ItemPager> pager;
  Ref<ItemRenameField> field;
};

TEST_F(VehicleSlots, TurningThePagerMountsAVehicleOrOffersASlot) {
  EXPECT_THAT(Captions(), ElementsAre("Scout", "Brawler", "Slot 3", "Locked 4"));
  EXPECT_EQ(field->Text(), "Brawler");
  ClickOn(pager->PreviousButton);
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, Scout"));
  EXPECT_EQ(field->Text(), "Scout");
  // A label made after the turn must name Scout too, although Brawler still carries the mark: it
  // follows the selection and not the server.
  EXPECT_EQ(LabelUtil::GetText(*Make([](GameObject& object) {
              Ui::OwnEntity(object);
              const Ref<Text> name = Ui::Label(object, "Name");
              object.AddComponent<SlotNameLabel>()->Label = name;
              return name;
            })),
            "Scout");
  EXPECT_NEAR(pager->CurrentOffset(), pager->EntryX(0), 0.01f);
  EXPECT_FALSE(IsActive(pager->PreviousButton));

  // Nine steps from index 0 go past the four entries, so the pager stops at the last, index 3. The
  // swipe below then turns back by one to the free slot at index 2.
  pager->MoveBy(9, true);
  Run(0.1f);
  EXPECT_THAT(ShownTexts(pager->Animator), ElementsAre("Opens at level 4"));
  EXPECT_FALSE(IsActive(pager->NextButton));
  EXPECT_EQ(field->Text(), "Scout") << "the server was asked to mount it";
  pager->OnSwipe(40);
  Run(0.5f);
  ClickOn("Offer/Buy");
  ClickInDialog("Confirmation/Secondary");
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemSecondaryEvent, User, Slot, 1 for 70"));
}

TEST_F(VehicleSlots, ASlotShowsThatItsVehicleIsNotMountedYet) {
  auto isWaiting = [&] { return pager->Content->GetComponentInChildren<PagerSlotView>()->WaitingSign->ActiveSelf(); };
  // The sign appears only after a delay: not at 0.1 seconds, but at 0.6. It goes when the answer
  // arrives or, in the second round, when none has come after 10 more seconds.
  for (const bool isAnswered : {true, false}) {
    pager->Select(0);
    Run(0.1f);
    EXPECT_FALSE(isWaiting()) << "the server may answer at once";
    Run(0.5f);
    EXPECT_TRUE(isWaiting());
    if (isAnswered) {
      second.RemoveComponentOf<FlaggedMarker>();
      first.AddComponentOf<FlaggedMarker>();
    }
    Run(isAnswered ? 0.1f : 10.0f);
    EXPECT_FALSE(isWaiting());
    first.RemoveComponentIfPresent<FlaggedMarker>();
    second.AddComponentIfAbsent<FlaggedMarker>();
  }
}

TEST_F(VehicleSlots, KeysDoNotTurnThePagerDuringATutorial) {
  const auto overlay = GameObject::Create("Tutorial")->AddComponent<TutorialOverlay>();
  // The blocked press comes first, while the pager can still turn back to Scout; after an
  // unblocked one it would be at its first entry and send nothing in any case.
  for (const bool isShown : {true, false}) {
    overlay->IsShown = isShown;
    PressButton(ItemPager::PreviousInput);
    Run(0.1f);
    EXPECT_EQ(Requests().size(), isShown ? 0u : 1u);
  }
}

TEST_F(VehicleSlots, EntriesFollowTheServer) {
  AddSlot("Sniper");
  EXPECT_THAT(Captions(), ElementsAre("Scout", "Brawler", "Sniper", "Locked 4")) << "no more can be bought";
  EXPECT_EQ(pager->Index, 2);
  // Sniper is in view at index 2; removing Scout before it shifts the same vehicle to index 1.
  Engine().DeleteEntity(first);
  EXPECT_EQ(pager->Index, 1);
  EXPECT_THAT(Captions(), ElementsAre("Brawler", "Sniper", "Slot 3", "Locked 4"));
  Engine().DeleteEntity(forSale->Market());
  Sell<CapacityLimited>("New slot", 0, 70, [](IEntity& item) { item.AddComponentOf<Capacity>().Limit = 3; });
  EXPECT_THAT(Captions(), ElementsAre("Brawler", "Sniper", "Locked 3", "New slot 4"));
  user.GetComponentOf<LevelComponent>().Level = 5;
  Engine().ScheduleEventOfType<LevelChangedEvent>(user);
  AddSlot("Lent", &Entity("Other")).AddComponentOf<TransferableMarker>();
  // Lent is held by another user, so it does not count towards the limit of 3: the two own
  // vehicles leave one slot to buy, which comes fourth. Level 5 is past both 2 and 4, so no locked
  // slot remains.
  EXPECT_THAT(Captions(), ElementsAre("Lent", "Brawler", "Sniper", "New slot 4"));
  pager->Select(0);
  EXPECT_THAT(Requests(), ElementsAre("TransferRequestEvent, Lent, User"));
}

TEST_F(VehicleSlots, AVehicleThatIsMountedElsewhereIsSelected) {
  second.RemoveComponentOf<FlaggedMarker>();
  first.AddComponentOf<FlaggedMarker>();
  EXPECT_EQ(pager->Index, 0);
  EXPECT_EQ(field->Text(), "Scout");
  EXPECT_THAT(Requests(), IsEmpty());
}

TEST_F(VehicleSlots, FreeSlotsAreRemovedWithTheirMarketItems) {
  EXPECT_THAT(Captions(), testing::Contains("Slot 3"));
  for (auto& slot : {forSale, byLevel}) Engine().DeleteEntity(slot->Market());
  AddSlot("Sniper");
  EXPECT_THAT(Captions(), ElementsAre("Scout", "Brawler", "Sniper"));
  pager->Clear();
  // The pager has no entry after Clear, so a buy event finds nothing to offer and opens no dialog.
  Engine().ScheduleEventOfType<ItemScreenBuySelectedEvent>(*pager->GetComponent<EntityBehaviour>()->Entity);
  EXPECT_FALSE(IsActive(Dialog()));
}

TEST_F(VehicleSlots, AClickSelectsANewSlot) {
  // A new vehicle turns the pager to itself but stays unselected, so the field keeps Brawler until
  // the click.
  AddSlot("Sniper");
  Run(0.1f);
  EXPECT_EQ(field->Text(), "Brawler");
  EXPECT_FALSE(IsActive(field->EditButton)) << "it would rename the selected one";
  ClickOn(pager->Content->GetChild(pager->Index)->GetGameObject());
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, Sniper"));
  EXPECT_EQ(field->Text(), "Sniper");
  EXPECT_TRUE(IsActive(field->EditButton));
}

TEST_F(VehicleSlots, TheMountedVehicleIsRequestedAgainWhileAnotherIsAwaited) {
  // Brawler still carries the mark when the pager returns to it, yet Scout's request is under way;
  // without a second request the server would end with Scout mounted.
  pager->Previous();
  pager->Next();
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, Scout", "MountItemEvent, Brawler"));
  second.RemoveComponentOf<FlaggedMarker>();
  first.AddComponentOf<FlaggedMarker>();
  first.RemoveComponentOf<FlaggedMarker>();
  second.AddComponentOf<FlaggedMarker>();
  pager->Select(1);
  EXPECT_THAT(Requests(), IsEmpty()) << "both are answered";
}

TEST_F(VehicleSlots, AFreeSlotStaysVisibleWhenTheServerMountsTheVehicleBeforeIt) {
  // Scout's request is still open while the pager moves on to index 2, and its late answer must
  // not pull the pager back to index 0.
  pager->Previous();
  pager->MoveBy(2, true);
  second.RemoveComponentOf<FlaggedMarker>();
  first.AddComponentOf<FlaggedMarker>();
  Run(0.1f);
  EXPECT_EQ(pager->Index, 2);
  EXPECT_TRUE(IsActive(Find("Offer/Buy")));
}

TEST_F(VehicleSlots, TheMountedVehicleIsSelectedIfTheSelectedVehicleWasRemoved) {
  IEntity& third = AddSlot("Sniper");
  pager->Select(2);
  pager->GetGameObject()->SetActive(false);
  Engine().DeleteEntity(third);
  pager->GetGameObject()->SetActive(true);
  Run(0.1f);
  EXPECT_EQ(pager->Index, 1);
  EXPECT_EQ(field->Text(), "Brawler");
}

TEST_F(VehicleSlots, TheNameFieldIsEmptyAfterAllVehiclesWereRemoved) {
  pager->GetGameObject()->SetActive(false);
  for (IEntity* slot : {&first, &second}) Engine().DeleteEntity(*slot);
  pager->GetGameObject()->SetActive(true);
  EXPECT_EQ(field->Text(), "");
}

TEST_F(VehicleSlots, OnlyAVehicleCanBeRenamedNotAFreeSlot) {
  pager->MoveBy(1, true);
  Run(0.1f);
  EXPECT_FALSE(IsActive(field->EditButton)) << "a free slot";
  // Hiding and showing the screen brings it from the free slot at index 2 back to the mounted
  // vehicle at index 1.
  for (bool isShown : {false, true}) {
    pager->GetGameObject()->SetActive(isShown);
    Run(0.1f);
  }
  EXPECT_EQ(pager->Index, 1);
  Rename("Bear");
  EXPECT_EQ(second.GetComponentOf<ItemDisplayName>().Name, "Bear");
}

TEST_F(VehicleSlots, ANameMustBeOneWord) {
  for (auto refused : {"", "two words"}) {
    Rename(refused);
    EXPECT_EQ(field->Text(), "Brawler");
  }
  Rename("Bear");
  EXPECT_EQ(second.GetComponentOf<ItemDisplayName>().Name, "Bear");
  EXPECT_EQ(Captions()[1], "Bear");
}

}  // namespace
