/*
 * Selects items in a test world and checks which buttons and texts the offer panel shows for them.
 * The selection travels as RowSelectedEvent to the item's entity, whose components then supply
 * prices, restrictions and requirements. Values edited in place are announced with an event, while
 * components added or removed are followed once time has passed. Ownership sits on the item itself
 * or on a second entity that links to it.
 */
#include "menus/store/offers/offer_panel.h"

#include "menus/items/item_model_provider.h"
#include "menus/navigation/navigation_world.h"
#include "menus/store/offers/offer_components.h"
#include "model/battle/battle_search.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_requests.h"
#include "ui/popups/text_message.h"

namespace game {
namespace {

// Sets up the systems, message templates and two rank names, but no panel: tests spawn it
// themselves, after registering a service if they need one.
class OfferPanel : public testing::Test, protected NavigationWorld {
 protected:
  OfferPanel()
      : NavigationWorld(
            {"PairedSlotPanelSystem", "TemplateMessageSystem", "TemplateMessagePanelSystem", "MenuRelaySystem"}) {
    SetText("offerNeedsRank", "{name}, {name}");
    SetText("offerNeedsLevel", "Level {number}");
    SetText("offerNeedsLevelOf", "{number} of {text}");
    With(Of<RankNamesComponent>(std::vector<std::string>{"A", "B"}));
  }

  // Makes an item and selects it. Items selected before stay in the world, which lets tests send
  // events to one that is no longer on show.
  template <class... Components>
  IEntity& Select(const Components&... components) {
    IEntity& item = With(components...);
    Send(RowSelectedEvent(), item);
    return item;
  }
  // Reads through the object that Shown returns, so the slot must be visible.
  std::int64_t Held(const char* slot) { return Shown(slot)->GetComponent<SlotCountHolder>()->Count; }
};

TEST_F(OfferPanel, PanelShowsOnlySlotsWithAPrice) {
  Spawn(OfferPanelPrefab());
  std::vector<std::string> told;
  Watch<SlotPairEvent>([&](auto& pairs, IEntity& target) {
    told.push_back(FormatText("{0} {1} {2}", target.Name(), pairs.CountA, pairs.CountB));
  });
  IEntity& other =
      Select(Of<SlotPairAComponent>(1, 2), Of<SlotPairBComponent>(0, 3, 4), Of<DetailRecordComponent>("Light", "gun"));
  EXPECT_THAT(told, ElementsAre("SlotA 2 0", "SlotB 0 4"));
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), Shown("SlotB"));
  EXPECT_EQ(TextOf("Title"), "Light gun");

  IEntity& item = Select(Of<SlotPairAComponent>(1, 0), Of<SlotPairBComponent>(0, 3, 9));
  EXPECT_FALSE(Shown("SlotA"));
  told.clear();
  Send(Of<SlotPairEvent>(1, 5, 1, 6), other);
  EXPECT_EQ(Held("SlotB"), 6);
  EXPECT_EQ(other.GetComponentOf<SlotPairAComponent>().CountA, 5);
  Send(ItemCountChangedEvent(), item);
  // The first entry is the event sent by hand to the other item. The other two follow the count
  // change: the item's own 0 and 9, then the slot, which gives up the 6 it held.
  EXPECT_THAT(told, ElementsAre("Data 5 6", "Data 0 9", "SlotB 0 9"));
  // The tie writes through references into both components: A becomes 1500 and B 0, so the visible
  // slot changes sides once the event is sent.
  std::tie(item.GetComponentOf<SlotPairAComponent>().CountA, item.GetComponentOf<SlotPairBComponent>().CountB) =
      std::pair(1500, 0);
  Send(ItemCountChangedEvent(), item);
  EXPECT_TRUE(Shown("SlotA") && !Shown("SlotB"));
}

TEST_F(OfferPanel, PanelIsClearedWhenItsItemIsWithdrawnOrTheWindowCloses) {
  const auto panel = Spawn(OfferPanelPrefab());
  const auto buttons = [&] { return panel->GetComponentsInChildren<Button>().size(); };
  EXPECT_EQ(buttons(), 0u);
  // The item goes in two ways here: its entity is deleted, or the panel is switched off and on.
  for (bool isWithdrawn : {true, false}) {
    IEntity& item =
        Select(Of<SlotPairAComponent>(1, 2), SlotPairBComponent(), Of<DetailRecordComponent>("Light"), OwnedMarker());
    EXPECT_GT(buttons(), 1u);
    if (isWithdrawn) {
      Engine().DeleteEntity(item);
    } else {
      panel->SetActive(false);
      panel->SetActive(true);
    }
    EXPECT_EQ(buttons(), 0u);
    EXPECT_EQ(TextOf("Title"), "");
  }
}

TEST_F(OfferPanel, PanelFollowsThePriceAndTheOwnedItem) {
  const auto models = std::make_shared<ItemModelProvider>();
  ServiceRegistry::Instance().Register<ItemModelProvider>(models);
  Spawn(OfferPanelPrefab());
  IEntity& item = Select(SlotPairAComponent(), SlotPairBComponent());
  // Taking the component away and giving a new one has to be noticed without an event; the new
  // price of 900 brings the slot up.
  item.RemoveComponentOf<SlotPairAComponent>();
  Give(item, Of<SlotPairAComponent>(1, 900));
  Pass(0.1f);
  EXPECT_TRUE(Shown("SlotA"));
  Give(item, Of<PanelRestrictionComponent>(true));
  Pass(0.1f);
  EXPECT_FALSE(Shown("SlotA"));
  item.RemoveComponentOf<PanelRestrictionComponent>();
  Pass(0.1f);
  EXPECT_TRUE(Shown("SlotA"));

  // The owned copy is an entity of its own, tied to the item by its link and by the model.
  IEntity& own = With(Of<ItemLinkComponent>(item.Id()));
  models->GetOrCreateFor(item)->SetOwnedItem(own.Share());
  // Flagged alone must not offer Mount; flagged and owned shows Mounted, and owned but locked
  // shows Mount, though it cannot be pressed.
  Give(own, FlaggedMarker());
  EXPECT_FALSE(Shown("Mount")) << "the player does not own the item yet";
  Give(own, OwnedMarker());
  Pass(0.1f);
  EXPECT_TRUE(Shown("Mounted") && !Shown("Mount") && !Shown("SlotA"));
  Give(own, LockedMarkerComponent());
  own.RemoveComponentOf<FlaggedMarker>();
  Pass(0.1f);
  EXPECT_FALSE(Shown("Mount")->GetComponent<Button>()->Interactable());
}

TEST_F(OfferPanel, PanelShowsAPriceInMoneyWhileThereIsAnOffer) {
  SetText("offerForMoney", "{0}");
  Spawn(OfferPanelPrefab());
  IEntity &offer = With(Of<OfferPrice>("EUR", 4.99)), &item = Select(Of<OfferReference>(offer.Id()));
  EXPECT_EQ(TextOf("ForMoney"), "4.99 EUR");
  offer.GetComponentOf<OfferPrice>().Amount = 3;
  Send(SaleTermsChangedEvent(), offer);
  EXPECT_EQ(TextOf("ForMoney"), "3 EUR");
  Select(SlotPairAComponent());
  Send(SaleTermsChangedEvent(), offer);  // must not change the hidden button
  Send(RowSelectedEvent(), item);
  Give(item, Of<PanelRestrictionComponent>(true));
  Pass(0.1f);
  EXPECT_FALSE(Shown("ForMoney"));
  item.RemoveComponentOf<PanelRestrictionComponent>();
  Pass(0.1f);
  EXPECT_TRUE(Shown("ForMoney"));
  Engine().DeleteEntity(offer);
  EXPECT_FALSE(Shown("ForMoney"));
}

TEST_F(OfferPanel, MessageReplacesTheSlots) {
  Spawn(OfferPanelPrefab());
  Select(Of<SlotPairAComponent>(1, 2), SlotPairBComponent(), Of<NeededIndexComponent>(1), NeededValueComponent(),
         Of<PanelRestrictionComponent>(true));
  EXPECT_FALSE(Shown("SlotA") || Shown("NeedsNumber"));
  // Index 1 picks B from the rank names, and the template uses the name twice.
  EXPECT_EQ(TextOf("NeedsRank"), "B, B");
  for (bool useAlternate : {false, true}) {
    // The pair holds 0 and 7; the last flag of the restriction chooses the second.
    Select(Of<NeededValueComponent>(0, 7), Of<PanelRestrictionComponent>(false, true, useAlternate));
    EXPECT_EQ(TextOf("NeedsNumber"), useAlternate ? "Level 7" : "Level 0");
    EXPECT_FALSE(Shown("NeedsRank"));
  }
}

TEST_F(OfferPanel, ButtonsFollowTheShownItemOnly) {
  Spawn(OfferPanelPrefab());
  IEntity& other = Select(OwnedMarker(), LockedMarkerComponent());
  EXPECT_FALSE(Shown("Mount")->GetComponent<Button>()->Interactable());
  IEntity& item = Select(Of<OwnedQuantityComponent>(1));
  // The marker goes to an item that is not on show, so the buttons must stay as they are.
  Give(other, FlaggedMarker());
  EXPECT_TRUE(Shown("Use") && !Shown("Mount") && !Shown("Mounted"));

  Give(item, OwnedMarker());
  Push("Mount");
  EXPECT_EQ(Count("OfferUsedEvent"), 1);
  Give(item, FlaggedMarker());
  // With no pieces left Use disappears, while the flag keeps Mounted on show.
  item.GetComponentOf<OwnedQuantityComponent>().Quantity = 0;
  Send(ItemCountChangedEvent(), item);
  EXPECT_TRUE(Shown("Mounted") && !Shown("Mount") && !Shown("Use"));
}

TEST_F(OfferPanel, OwnerCanOpenTheItem) {
  const auto models = std::make_shared<ItemModelProvider>();
  ServiceRegistry::Instance().Register<ItemModelProvider>(models);
  const auto panel = Spawn(OfferPanelPrefab());
  IEntity& item = Select(SlotPairAComponent(), SlotPairBComponent());
  EXPECT_FALSE(Shown("Look"));
  IEntity& own = With(Of<ItemLinkComponent>(item.Id()));
  models->GetOrCreateFor(item)->SetOwnedItem(own.Share());
  Give(own, OwnedMarker());
  Pass(0.1f);
  std::vector<EntityId> opened;
  Watch<ShowEntityEvent>([&](auto& show, IEntity&) { opened.push_back(show.Entity->Id()); });
  Push("Look");
  Pass(0.1f);
  // The event carries the offered item, not the player's own copy of it.
  EXPECT_THAT(opened, ElementsAre(item.Id()));
}

TEST_F(OfferPanel, ClosingThePanelClearsTheMessageToTheUser) {
  const auto panel = Spawn(OfferPanelPrefab());
  std::vector<std::string> messages;
  // Watching starts after the panel is spawned, so the list holds just what closing it sends.
  Watch<TextMessage>([&](auto& message, IEntity&) { messages.push_back(message.Text); });
  panel->SetActive(false);
  EXPECT_THAT(messages, ElementsAre(""));
}

}  // namespace
}  // namespace game
