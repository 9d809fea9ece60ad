/*
 * Checks which items carry the highlight after cards are selected, a single item is queried and
 * the preview is reset.
 */
#include "menus/items/item_highlight.h"

#include "menus/garage/item_card_grid.h"
#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

using ItemHighlight = ItemTest;

TEST_F(ItemHighlight, OnlyTheLastSelectedBoostIsHighlighted) {
  const Item first = Sell<BoostMarker>("First"), second = Sell<BoostMarker>("Second");
  for (auto& boost : {first, second}) Engine().ScheduleEventOfType<ItemCardSelectedEvent>(boost->Market());
  EXPECT_TRUE(second->HasMarkerEither() && !first->HasMarkerEither());
}

TEST_F(ItemHighlight, TheHighlightMovesWithinACategoryAndReturnsToTheMountedItems) {
  const Item hull = Mounted(SellHull("Hull")), gun = Mounted(SellWeapon("Gun")), other = SellHull("Other");
  auto highlighted = [&] {
    ItemList items{hull, gun, other};
    // Filtering keeps the order of the list, so the names come as hull, gun, other, whichever was
    // highlighted last.
    std::erase_if(items, [](auto& item) { return !item->HasMarkerEither(); });
    return Names(items);
  };
  EXPECT_THAT(highlighted(), ElementsAre("Hull", "Gun"));
  // Selecting another hull takes the highlight from the mounted hull only; the weapon keeps its
  // own.
  ItemCardSystem::SendCardEvent(other->Market());
  EXPECT_THAT(highlighted(), ElementsAre("Gun", "Other"));
  other->QueryServiceForItem();
  EXPECT_THAT(highlighted(), ElementsAre("Other"));

  IEntity& hold = Entity("Hold");
  const auto view = Add("View")->AddComponent<HighlightHoldComponent>();
  // A held item stays highlighted through a reset, beside the mounted ones.
  view->Items = {other};
  hold.AddComponent(view);
  PreviewKindEvent reset;
  Lobby->ScheduleEvent(reset);
  EXPECT_THAT(highlighted(), ElementsAre("Hull", "Gun", "Other"));
  // Naming the hold in the event lets its item go, although the hold entity still exists.
  reset.ReleasedHold = hold.Id();
  Lobby->ScheduleEvent(reset);
  EXPECT_THAT(highlighted(), ElementsAre("Hull", "Gun"));
}

}  // namespace
