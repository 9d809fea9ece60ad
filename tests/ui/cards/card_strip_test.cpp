
#include "ui/cards/card_strip.h"

#include "model/items/item_components.h"
#include "ui/building/entity_not_held.h"
#include "ui/cards/card_strip_contents.h"
#include "ui/lists/selection_events.h"
#include "ui/widget_world.h"

namespace {

struct CardStrip : testing::Test {
  WidgetWorld World{{"CardStripFillSystem", "CardStripSelectionSystem"}};
  Ref<ReorderableCardStrip> Strip;
  IEntity* Owner = nullptr;

  void MakeStrip(float width) {
    auto view = GameObject::Prefab("CardView", [](GameObject& object) {
      Ui::Fill(object);
      object.AddComponent<EntityBehaviour>();
      object.AddComponent<ListEntityContent>();
      Ui::Hidden(object, "Marker")->AddComponent<CardSelectionMarker>();
    });
    Strip = World.Make({width, 300}, [&](GameObject& object) {
      Ui::OwnEntity(object);
      return ReorderableCardStrip::Build(object, view->GetComponent<EntityBehaviour>());
    });
    Owner = WidgetTree::EntityAround(*Strip).get();
  }

  std::vector<IEntity*> AddCards(int count) {
    std::vector<IEntity*> entities;
    for (int i = 0; i < count; ++i) Strip->AddCard(*entities.emplace_back(&World.Entity(std::to_string(i))));
    World.Frames(2);
    return entities;
  }

  IEntity& AddItem(const char* name, StripSection section, int order, EntityId item = 0) {
    IEntity& entity = World.Entity(name);
    entity.JoinGroup<StripGroupComponent>(*Owner);
    entity.AddComponentOf<StripItemComponent>([&](auto& listed) {
      listed.Section = section, listed.Order = order, listed.ItemId = item ? item : entity.Id();
    });
    return entity;
  }

  std::string Names() const {
    std::string names;
    for (auto& entity : Strip->Entities())
      names += Strip->IsSelected(*entity) ? "[" + entity->Name() + "]" : entity->Name();
    return names;
  }
};

TEST_F(CardStrip, ArrowsAppearOnlyWhenThreeCardsDoNotFit) {
  for (float width : {320.0f, 319.0f}) {
    MakeStrip(width);
    auto cards = AddCards(4);
    EXPECT_EQ(Strip->AllFit, width == 320);
    EXPECT_EQ(static_cast<bool>(Strip->RightArrow), width == 319);
    EXPECT_EQ(Strip->CardObject(*cards[3])->GetTransform()->Parent(),
              Strip->CardObject(*cards[0])->GetTransform()->Parent());
    for (IEntity* card : cards) Strip->RemoveCard(*card);
    EXPECT_EQ(Strip->CardWidth, 0);
    EXPECT_THROW(Strip->RemoveCard(*cards[0]), EntityNotHeldError);
    World.Frames(2);
    EXPECT_FALSE(Strip->RightArrow);
  }
}

TEST_F(CardStrip, ArrowsAnimateAndDragsSnapInTheirDirection) {
  MakeStrip(290);  // 210 for the cards and 80 for the arrows
  AddCards(9);
  const float pitch = Strip->CardWidth + 10.0f;
  EXPECT_FALSE(IsShown(Strip->LeftArrow));
  Strip->RightArrow->GetComponent<Button>()->OnClick.Invoke();
  World.Run(0.15f);
  EXPECT_NEAR(Strip->Offset, -pitch / 2, 1);
  EXPECT_FALSE(Strip->Content->GetComponent<CanvasGroup>()->BlocksRaycasts);
  World.Run(0.2f);
  EXPECT_EQ(PlaceOf(Strip->Content).X, -pitch);
  EXPECT_TRUE(Strip->Content->GetComponent<CanvasGroup>()->BlocksRaycasts && IsShown(Strip->LeftArrow));

  for (auto [way, index] : {std::pair(-1.2f, 3), std::pair(0.2f, 2)}) {
    PointerEventData drag;
    drag.Delta = {way * pitch, 0};
    Strip->OnBeginDrag(&drag);
    Strip->OnDrag(&drag);
    Strip->OnEndDrag(&drag);
    World.Run(0.5f);
    EXPECT_EQ(Strip->Offset, -pitch * index);
  }
  Strip->OnBeginDrag(nullptr);
  for (bool isShown : {false, true}) Strip->GetGameObject()->SetActive(isShown);  // ends the drag without OnEndDrag
  Strip->RightArrow->GetComponent<Button>()->OnClick.Invoke();
  World.Run(0.5f);
  EXPECT_EQ(Strip->Offset, -pitch * 3);
}

TEST_F(CardStrip, TheLastPageCanEndBetweenTwoCards) {
  MakeStrip(290);
  AddCards(9);
  Strip->CardWidth = 80;  // the strip is 800 wide, so the last page begins at card 6.6
  for (int i = 0; i < 9; ++i) Strip->NextPage();
  World.Run(3);
  EXPECT_EQ(Strip->Offset, 210 - 800);
  EXPECT_FALSE(Strip->Animating);
}

TEST_F(CardStrip, ArrowKeysSelectTheNextCard) {
  MakeStrip(290);
  Strip->FocusCard(*AddCards(4)[2]);
  for (int i = 0; i < 2; ++i) World.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(Names(), "012[3]");
  World.TapKey(KeyCode::LeftArrow);
  EXPECT_EQ(Names(), "01[2]3");
}

TEST_F(CardStrip, IsFilledBySectionsAndRemembersItsSelection) {
  MakeStrip(600);
  Owner->AddOwnGroup<StripGroupComponent>();
  EXPECT_EQ(World.Count("StripEmptyEvent"), 1);
  IEntity& market = AddItem("m", StripSection::Offered, 2);
  AddItem("t", StripSection::Trailing, 0);
  AddItem("n", StripSection::Offered, 1);
  AddItem("l", StripSection::Leading, 9);
  EXPECT_EQ(Names(), "[l]nmt");

  Owner->AddComponentOf<StripMemoryComponent>();
  World.Engine().ScheduleEventOfType<RowSelectedEvent>(market);
  IEntity& owned = AddItem("o", StripSection::Owned, 5, market.Id());
  AddItem("p", StripSection::Owned, 4).AddComponentOf<StripPreferredMarker>();
  EXPECT_EQ(Names(), "lp[o]nt");
  World.Engine().DeleteEntity(owned);
  EXPECT_EQ(Names(), "l[p]nmt");
  AddItem("x", StripSection::Offered, 3, market.Id());
  EXPECT_EQ(Names(), "l[p]nxt") << "a later offer replaces the earlier one";
}

TEST_F(CardStrip, BuyingAnItemReplacesItsCard) {
  MakeStrip(600);
  auto market = AddCards(2);
  Strip->FocusCard(*market[0]);
  EXPECT_TRUE(Strip->CardObject(*market[0])->GetComponentInChildren<CardSelectionMarker>());
  auto holder = Strip->CardObject(*market[0])->GetTransform()->Parent();

  IEntity& owned = World.Entity("owned");
  owned.AddComponentOf<ItemLinkComponent>().MarketId = market[0]->Id();
  owned.AddComponentOf<OwnedMarker>();
  EXPECT_EQ(Strip->CardObject(owned)->GetTransform()->Parent(), holder);
  EXPECT_TRUE(Strip->IsSelected(owned));

  World.Engine().DeleteEntity(*market[0]);
  World.Engine().DeleteEntity(owned);
  EXPECT_EQ(Names(), "[1]");
}

}  // namespace
