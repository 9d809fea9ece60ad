#include "content/pictures/sprite_by_key_image.h"
#include "menus/daily/card_states.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_states.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_popups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "ui/animation/animator_switches.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/entity_looks.h"
#include "ui/looks/icon_slot.h"
#include "ui/menu/screen_requests.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

using Counts = OrderedMap<EntityId, std::int32_t>;

class Rewards : public testing::Test, protected NavigationWorld {
 protected:
  Rewards()
      : NavigationWorld({"CounterPopupSystem", "TextPopupSystem", "RewardListPopupSystem", "RewardGridPopupSystem",
                         "PopupSequenceSystem", "PopupStepSystem", "PopupMarkerSystem", "ItemRewardPanelSystem",
                         "RewardLineSystem"}) {
    ServiceRegistry::Instance().Register(std::make_shared<ItemModelProvider>());
    Lobby->AddComponent(Make({1920, 1080}, &BuildRewardPopups));
    Send(LobbyReadyEvent(), User);
  }

  template <class... Components>
  EntityId Item(const char* name, const Components&... components) {
    return With(Of<ItemTextComponent>(name), Of<ItemIconComponent>(name), components...).Id();
  }
  void Close() {
    Pass(0.5f);
    Push("Close");
  }
};

TEST_F(Rewards, RowsComeOneAfterTheOtherUnderAnOverlay) {
  constexpr EntityId soldOut = 123456;
  Give(User, PopupPendingMarker(), Of<RewardPopupData>(Counts{{soldOut, 1}, {Item("Sand"), 1}, {Item("Crate"), 3}}),
       Of<RewardPopupHeader>("", "Gifts"));
  EXPECT_EQ(TextOf("RewardList/Title"), "Gifts");
  EXPECT_THAT(Texts("RewardRow/Name"), ElementsAre("Sand", "Crate x"));
  EXPECT_FLOAT_EQ(AllShown("RewardRow")[1]->GetComponent<DelayedTrigger>()->Delay, 0.3f);
  EXPECT_TRUE(Menu->GetComponent<Animator>()->GetBool("Overlay") && User.HasComponentOf<MarkedComponent>());
  EXPECT_FALSE(User.HasComponentOf<PopupQueuedComponent>());
  Pass(1);
  EXPECT_THAT(Texts("RewardRow/Count"), ElementsAre("3"));

  Close();
  EXPECT_FALSE(Shown("RewardList") || Menu->GetComponent<Animator>()->GetBool("Overlay"));
  EXPECT_EQ(Menu->OverlayCountA + Menu->OverlayCountB, 0);
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);
  EXPECT_EQ(Count("PopupStepEvent"), 1);
  EXPECT_FALSE(User.HasComponentOf<MarkedComponent>() || User.HasComponentOf<PopupPendingMarker>());
}

TEST_F(Rewards, TheGridListsTheSecondItemsAnewEachTime) {
  for (const char* name : {"Sand", "Steel"}) {
    Give(User, Of<RewardPopupData>(Counts(), Item("Crate"), Counts{{Item(name), 1}}));
    EXPECT_THAT(Texts("RewardRow/Name"), ElementsAre(name));
    EXPECT_EQ(Shown("RewardGrid/Icon")->GetComponent<SpriteByKeyImage>()->Key, "Crate");
    Close();
    User.RemoveComponentOf<RewardPopupData>();
  }
}

TEST_F(Rewards, TheServerHearsOfEveryClosing) {
  Give(User, Of<CounterPopupData>(3, 4));
  Menu->Back();
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);
  Give(User, TextPopupData());
  Pass(0.5f);
  Menu->Back();
  Give(User, Of<RewardPopupData>(Counts(), Item("Crate")));
  Menu->Back();
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 3);
  Pass(0.5f);
  EXPECT_FALSE(Shown("Counters") || Shown("NewRules") || Shown("RewardGrid"));
}

TEST_F(Rewards, TheCountersAreSkippedWhileSomethingHasThePointer) {
  Watch<PointerBlockQuery>([](auto& query, IEntity&) { query.Blocked = true; });
  Give(User, Of<CounterPopupData>(3, 4));
  EXPECT_FALSE(Shown("Counters"));
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);

  User.RemoveComponentOf<CounterPopupData>();
  Give(User, Of<RewardPopupData>(Counts(), Item("Crate")), PopupUnskippableMarker(), Of<CounterPopupData>(3, 4));
  EXPECT_THAT(TextOf("Counters/Second"), testing::EndsWith("4"));
  EXPECT_TRUE(User.HasComponentOf<PopupQueuedComponent>());
}

TEST_F(Rewards, APopupIsReleasedOnlyWhenNoOtherKeyWaits) {
  IEntity &waiting = With(PopupPendingMarker(), Of<PopupKeyComponent>(1)),
          &other = With(PopupPendingMarker(), Of<PopupKeyComponent>(2));
  PopupKeyEvent release = Of<PopupKeyEvent>(1);
  Send(release, User);
  EXPECT_FALSE(release.Handled);
  Engine().DeleteEntity(other);
  Send(release, User);
  EXPECT_TRUE(release.Handled && !waiting.HasComponentOf<PopupPendingMarker>());
  Pass(0.25f);
  EXPECT_EQ(Count("PopupStartEvent"), 0);
  Pass(0.1f);
  EXPECT_EQ(Count("PopupStartEvent"), 1);
}

TEST_F(Rewards, ThePanelNamesItsItemInTheColourOfItsGrade) {
  SetText("rewardSingle", "One {0}");
  SetText("rewardSeveral", "{1} {0}");
  SetText("rewardGrade2", "Epic");
  const EntityId paint = Item("Sand", CategoryMarker3(), GradeMarker(), Of<GradeComponent>(2)),
                 crate = Item("Crate", CategoryMarker5(), VariantMarker());
  Spawn(ItemRewardPanelPrefab(),
        &With(Of<RewardItemComponent>(paint), Of<RewardPiecesComponent>(std::vector<EntityId>{1})));
  Spawn(ItemRewardPanelPrefab(),
        &With(Of<RewardItemComponent>(crate), Of<RewardPiecesComponent>(std::vector<EntityId>{1, 2})));
  Spawn(ItemRewardPanelPrefab(), &With(Of<RewardItemComponent>(crate), Of<RewardValueComponent>(3, "plain", "winter")));
  EXPECT_THAT(Texts("ItemRewardPanel/Caption"), ElementsAre("One Sand", "2 Crate", "3 Crate (winter)"));
  EXPECT_THAT(Texts("Tile/Grade"), ElementsAre("[Epic]"));
  EXPECT_TRUE(Shown("Badge2") && !Shown("Badge1") && !Shown("OtherIcon"));
  EXPECT_EQ(Shown("Tile")->GetComponent<Image>()->Color(), GradeColors::ForGrade(2));
  EXPECT_THROW(Shown("Tile")->GetComponent<GradedItemTileView>()->ShowPreview(0), IndexError);
}

TEST_F(Rewards, AnUnknownModuleIsShownAsAPreview) {
  IEntity& reward = With(Of<RewardItemComponent>(Item("Plate")), Of<RewardPiecesComponent>(std::vector<EntityId>{1, 2}),
                         RewardUpgradeComponent());
  const auto panel = Spawn(ItemRewardPanelPrefab(), &reward)->GetComponent<ItemRewardPanel>();
  EXPECT_FALSE(Shown("Tile"));
  EXPECT_EQ(std::tuple(panel->LevelA, panel->LevelB, panel->LevelC, panel->Count), std::tuple(-2, 0, 0, 2));
}

TEST_F(Rewards, ALineShowsOnlyTheCountsThatThereAre) {
  With(Of<RewardNamesComponent>(std::vector<std::string>{"Recruit", "Private"}));
  auto line = Make<RewardLineView>([](RewardLineView& view, GameObject& object) {
    Ui::OwnEntity(object);
    view.TitleLabel = Ui::Label(object, "Title");
    view.NameLabel = Ui::Label(object, "Rank");
    view.Icon = Ui::Icon(object, "Icon");
    view.Icon->Names = view.Icon->Keys = {"0", "1"};
    view.FirstCount = Ui::HiddenLabel(object, "Count");
    view.SecondCount = Ui::HiddenLabel(object, "Count");
  });
  Give(EntityOf(line->GetGameObject()), Of<RewardCountsComponent>(0, 5, 1), Of<RewardTextComponent>("New rank", "+"));
  EXPECT_THAT(TextsIn(line), ElementsAre("New rank", "Private", "+ 5"));
}

class Cards : public testing::Test, protected NavigationWorld {
 protected:
  Cards() : NavigationWorld({"CardStateMaskSystem", "CardSelectionRelaySystem"}) {}
};

TEST_F(Cards, AreCompleteWithEveryReportThatLeavesTheMaskFull) {
  IEntity& set = With(CardStateSet());
  With(ConfiguredCardMarker());
  IEntity& card = With(CardStepsMarker(), ItemIconComponent(), ItemHolder());
  Send(LinkTargetEvent(), card);
  EXPECT_EQ(set.GetComponentOf<CardStateSet>().Items.size(), 2u) << "the fifth step is passed over";
  EXPECT_EQ(Count("CardStateCompleteEvent"), 0);
  Give(card, ItemTextComponent(), PrimaryPriceComponent());
  EXPECT_EQ(Count("CardStateCompleteEvent"), 2);
  EXPECT_TRUE(set.GetComponentOf<CardStateSet>().Done);
  EXPECT_TRUE(set.HasComponentOf<CardsPresentMarker>() && !set.HasComponentOf<CardsSettledMarker>());
  Pass(0.6f);
  EXPECT_TRUE(set.HasComponentOf<CardsSettledMarker>());
}

TEST_F(Cards, OneOfAGroupIsSelected) {
  std::vector<IEntity*> cards, looked;
  for (EntityId group : {1, 1, 1, 2}) cards.emplace_back(&Entity("Card"))->JoinGroup<CardGroupComponent>(group);
  Watch<ItemCardEvent>([&](auto&, IEntity& card) { looked.push_back(&card); });
  Send(ItemCardsChangedEvent(), User);
  for (int clicked : {3, 1, 2, 2}) Send(RowSelectedEvent(), *cards[clicked]);
  Send(ItemCardsChangedEvent(), With(Of<CardReferenceComponent>(-5)));
  EXPECT_THAT(looked, ElementsAre(cards[0], cards[3], cards[1], cards[2]));
  for (int i = 0; i < 4; ++i) EXPECT_EQ(cards[i]->HasComponentOf<ListSelectedComponent>(), i >= 2);
}

}  // namespace
}  // namespace game
