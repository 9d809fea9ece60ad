#include "extras/ui/cards/card_strip_filling.h"

#include "model/items/item_components.h"
#include "ui/cards/card_strip_world.h"
#include "ui/lists/selection_events.h"

namespace {

struct FilledCardStrip : CardStrip {
  FilledCardStrip() : CardStrip({"CardStripFillSystem", "CardReplacementSystem", "CardStripSelectionSystem"}) {}

  IEntity& AddItem(const char* name, StripSection section, int order, EntityId item = 0) {
    IEntity& entity = World.Entity(name);
    entity.JoinGroup<StripGroupComponent>(*Owner);
    entity.AddComponentOf<StripItemComponent>([&](auto& listed) {
      listed.Section = section, listed.Order = order, listed.ItemId = item ? item : entity.Id();
    });
    return entity;
  }
};

TEST_F(FilledCardStrip, IsFilledBySectionsAndRemembersItsSelection) {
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

TEST_F(FilledCardStrip, BuyingAnItemReplacesItsCard) {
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
