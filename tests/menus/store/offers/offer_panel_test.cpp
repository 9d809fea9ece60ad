#include "menus/store/offers/offer_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/lists/entity_row_list.h"
#include "menus/lists/row_list_panel.h"
#include "menus/navigation/navigation_world.h"
#include "menus/play/battle_search.h"
#include "menus/rewards/grant_panel.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "ui/gauges/fill_bar.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/entity_looks.h"

namespace game {
namespace {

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

  template <class... Components>
  IEntity& Select(const Components&... components) {
    IEntity& item = With(components...);
    Send(RowSelectedEvent(), item);
    return item;
  }
  std::int64_t Held(const char* slot) { return Shown(slot)->GetComponent<SlotCountHolder>()->Count; }
};

TEST_F(OfferPanel, ShowsTheSlotsThatAreSet) {
  Spawn(OfferPanelPrefab<AskingMessageView>());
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
  EXPECT_THAT(told, ElementsAre("Data 5 6", "Data 0 9", "SlotB 0 9"));
}

TEST_F(OfferPanel, ForgetsItsItemWhenThatIsWithdrawnOrTheWindowCloses) {
  const auto panel = Spawn(OfferPanelPrefab<AskingMessageView>());
  const auto buttons = [&] { return panel->GetComponentsInChildren<Button>().size(); };
  EXPECT_EQ(buttons(), 0u);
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

TEST_F(OfferPanel, AMessageStandsInPlaceOfTheSlots) {
  Spawn(OfferPanelPrefab<AskingMessageView>());
  Select(Of<SlotPairAComponent>(1, 2), SlotPairBComponent(), Of<NeededIndexComponent>(1), NeededValueComponent(),
         Of<PanelRestrictionComponent>(true));
  EXPECT_FALSE(Shown("SlotA") || Shown("NeedsNumber"));
  EXPECT_EQ(TextOf("NeedsRank"), "B, B");
  for (bool useAlternate : {false, true}) {
    Select(Of<NeededValueComponent>(0, 7), Of<PanelRestrictionComponent>(false, true, useAlternate));
    EXPECT_EQ(TextOf("NeedsNumber"), useAlternate ? "Level 7" : "Level 0");
    EXPECT_FALSE(Shown("NeedsRank"));
  }
}

TEST_F(OfferPanel, MessagesAndButtonsFollowTheShownItemOnly) {
  Spawn(OfferPanelPrefab<DirectMessageView>());
  IEntity& other = Select(NeededValueComponent(), OwnedMarker(), LockedMarkerComponent());
  EXPECT_FALSE(Shown("Mount")->GetComponent<Button>()->Interactable());
  IEntity& item =
      Select(Of<NeededValueComponent>(4), Of<NeededTextComponent>("{number}"), Of<OwnedQuantityComponent>(1));
  other.RemoveComponentOf<NeededValueComponent>();
  Give(other, FlaggedMarker());
  EXPECT_EQ(TextOf("NeedsNumber"), "4 of {number}");
  EXPECT_TRUE(Shown("Use") && !Shown("Mount") && !Shown("Mounted"));

  Give(item, OwnedMarker());
  Push("Mount");
  EXPECT_EQ(Count("OfferUsedEvent"), 1);
  Give(item, FlaggedMarker());
  item.RemoveComponentOf<NeededValueComponent>();
  item.GetComponentOf<OwnedQuantityComponent>().Quantity = 0;
  Send(ItemCountChangedEvent(), item);
  EXPECT_TRUE(Shown("Mounted") && !Shown("Mount") && !Shown("Use") && !Shown("NeedsNumber"));
}

class GrantPanel : public testing::Test, protected NavigationWorld {
 protected:
  GrantPanel()
      : NavigationWorld(
            {"PanelFillSystem", "CaptionFormatSystem", "CaptionCopySystem", "EntityRowListSystem", "RowListSystem"}) {}

  template <class... Components>
  IEntity& Show(const Components&... components) {
    if (panel) Object::DestroyImmediate(panel);
    IEntity& grant = With(components...);
    panel = Spawn(GrantPanelPrefab(), &grant);
    return grant;
  }
  EntityId Item(const char* name) { return Named(name, Of<IconKeyComponent>(name), IconSourceComponent()).Id(); }

  Ref<GameObject> panel;
};

TEST_F(GrantPanel, ListsWhatHasAnIcon) {
  GrantTitlesComponent titles = Of<GrantTitlesComponent>("gift");
  titles.Titles.Add("gift", "A gift");
  Show(titles,
       Of<GrantListComponent>(std::vector<IdAmount>{{Item("Crate"), 2}, {Named("Hidden").Id(), 5}, {Item("Sand"), 1}}));
  EXPECT_THAT(Texts("IconCountEntry/Count"), ElementsAre("2", "1"));
  EXPECT_EQ(TextOf("Title") + TextOf("Name"), "A giftA GIFT");

  titles.Key = "other";
  Show(titles, Of<GrantItemComponent>(Item("Crate")));
  EXPECT_EQ(TextOf("Title") + TextOf("Name"), "CrateCRATE");
  EXPECT_TRUE(Shown("IconCountEntry") && !Shown("IconCountEntry/Count"));
}

TEST_F(GrantPanel, ATierWithABrokenColourHasNoFrame) {
  GrantTierComponent tier;
  tier.Titles = tier.IconKeys = {{0, "Gold"}, {1, "Rust"}};
  tier.Colours = {{0, "#FF0000"}, {1, "brownish"}};
  for (Color colour : {Color{1, 0, 0, 1}, Color{0, 0, 0, 0}}) {
    Show(tier);
    EXPECT_EQ(Shown("IconCountEntry")->GetComponent<Image>()->Color(), colour);
    ++tier.Tier;
  }
}

TEST_F(GrantPanel, ProgressBadgesAndFormats) {
  IEntity& grant = Show(Of<NumberComponent>(4), Of<CostRule>(2, 2, 10), Of<GrantCountComponent>(0, 1),
                        IconKeyComponent(), Of<CaptionFormatComponent>("level {0}"), Of<CaptionNumberComponent>(5));
  EXPECT_FLOAT_EQ(Shown("Bar")->GetComponent<FillBar>()->Fill(), 0.75f);
  EXPECT_TRUE(Shown("ListBadge") && !Shown("CountBadge") && !Shown("IconCountEntry"));
  EXPECT_EQ(TextOf("Heading"), "LEVEL 5");
  EXPECT_EQ(grant.GetComponentOf<CaptionTextComponent>().Text, "level 5");
  Give(grant, Of<CaptionTemplateComponent>("{{new}}"));
  EXPECT_EQ(grant.GetComponentOf<CaptionTextComponent>().Text, "{new}");
}

TEST(CostRule, RisesInStepsUpToItsCap) {
  CostRule rule = NavigationWorld::Of<CostRule>(2, 100, 250);
  for (auto [owned, cost] : {std::pair{1, 0}, {2, 100}, {3, 200}, {4, 250}}) EXPECT_EQ(rule.CostOf(owned), cost);
  rule.CostCap = 0;
  EXPECT_EQ(rule.CostOf(4), 300);
}

TEST_F(GrantPanel, RowsAreSortedByTheirWholeKey) {
  for (auto [key, count] : {std::pair<std::int64_t, int>{5'000'000'000, 0}, {7, 1}}) {
    With(Of<RowKeyComponent>(key), RowNameComponent(), RowIconComponent(), Of<RowCountComponent>(count),
         Of<RowDetailComponent>("days", 3));
  }
  auto list = Spawn(EntityRowListPrefab());
  list->SetActive(false);
  list->SetActive(true);
  EXPECT_THAT(Texts("Number"), ElementsAre("#7", "#5000000000"));
  EXPECT_THAT(Texts("Badge"), ElementsAre("+1%"));
  EXPECT_EQ(TextOf("Detail"), "3 days");
}

TEST_F(GrantPanel, MarkedEntitiesComeFirstAndLateOnesLast) {
  const IEntity* ordered[] = {&With(OrderMarkComponent(), Of<OrderKeyComponent>(9)), &With(Of<OrderKeyComponent>(3)),
                              &With(OrderLateComponent(), Of<OrderKeyComponent>(7)),
                              &With(OrderMarkComponent(), OrderLateComponent(), Of<OrderKeyComponent>(0))};
  for (int a = 0; a < 4; ++a) {
    for (int b = 0; b < 4; ++b) EXPECT_EQ(EntityViewComparer::Compare(ordered[a], ordered[b]), a < b ? -1 : a > b);
  }
  EXPECT_EQ(EntityViewComparer::Compare(ordered[0], nullptr), 0);
}

TEST_F(GrantPanel, TheServerCanShowAListOfRows) {
  Make({800, 600}, &RowListPanel::Build);
  Send(Of<RowListEvent>("Best", std::vector<RowListRecord>{{"Ann", 3, 10, "new"}}), User);
  EXPECT_EQ(TextOf("RowList/Title") + " " + TextOf("TextRow"), "» Best Ann: 3 / 10 (new)");
  Push("Close");
  Pass(0.5f);
  EXPECT_FALSE(Shown("RowList"));
}

}  // namespace
}  // namespace game
