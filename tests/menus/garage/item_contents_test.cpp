/*
 * Builds the contents view for an item with children, a linked item and an owned entity, then
 * checks its texts, which follow the owned entity's level and progress when row or count events
 * are scheduled on it.
 */
#include "menus/garage/item_contents.h"

#include "menus/items/item_fixture.h"
#include "model/items/item_events.h"
#include "ui/gauges/moving_bars.h"
#include "ui/lists/selection_events.h"

namespace {

struct ItemContents : ItemFixture {
  ItemContents() : ItemFixture({"ItemContentsSystem"}) {}
};

TEST_F(ItemContents, ContentsAreSortedByTheirCounts) {
  World.SetText("items.contents.count", "x");
  World.SetText("items.contents.top_level", "top");
  auto gun = Item<ItemModelAccessors, CategoryMarker0, LinkKindMarker0>("gun");
  gun->Children = {Item("skin", 5), Item("hidden", 0)};
  Item<LinkedItemViewModel, CategoryMarker4>("shells", 2)->SetParent(gun);
  // It has no parent, so it must not turn up among the rows.
  Item<LinkedItemViewModel, CategoryMarker4>("foreign");
  IEntity& owned = World.Entity("owned");
  auto& level = owned.AddComponentOf<LevelComponent>();
  auto& progress = owned.AddComponentOf<ProgressComponent>();
  gun->OwnedItem = owned.Share();
  auto view = World.Make({400, 400}, &ItemContentsView::Build);
  WidgetTree::EntityAround(*view)->AddComponentOf<ItemContentsData>([&](auto& data) { data.Item = gun; });
  EXPECT_EQ(view->Progress->Value(), 0) << "a level without a size";

  // The label shows Required less Current: 140 - 10 = 130, so Current holds what is still missing
  // and the text reads 130 / 140.
  progress.Current = 10, progress.LevelStart = 100, progress.Required = 140;
  World.Engine().ScheduleEventOfType<RowSelectedEvent>(owned);
  EXPECT_THAT(TextsIn(view), ElementsAre("", "130 / 140", "gun shells", "x 2", "skin", "x 5"));
  level.Level = 10;
  World.Engine().ScheduleEventOfType<ItemCountChangedEvent>(owned);
  EXPECT_EQ(view->ProgressText->Content(), "top");
}

}  // namespace
