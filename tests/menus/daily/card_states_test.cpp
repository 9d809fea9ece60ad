/*
 * Checks that selecting a card ends the earlier selection in its own group alone, and that a
 * repeated click or a change event on an unrelated entity reports no card.
 */
#include "menus/daily/card_states.h"

#include "menus/items/item_highlight.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/item_events.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_requests.h"

namespace game {
namespace {

class Cards : public testing::Test, protected NavigationWorld {
 protected:
  Cards() : NavigationWorld({"CardSelectionRelaySystem"}) {}
};

TEST_F(Cards, OnlyOneCardOfGroupIsSelected) {
  std::vector<IEntity*> cards, looked;
  for (EntityId group : {1, 1, 1, 2}) cards.emplace_back(&Entity("Card"))->JoinGroup<CardGroupComponent>(group);
  Watch<ItemCardEvent>([&](auto&, IEntity& card) { looked.push_back(&card); });
  Send(ItemCardsChangedEvent(), User);
  // Card 0 has already been reported by the change event. Card 3 is alone in group 2 and stays
  // selected, while 1 and then 2 take over group 1. The second click on 2 reports nothing.
  for (int clicked : {3, 1, 2, 2}) Send(RowSelectedEvent(), *cards[clicked]);
  Send(ItemCardsChangedEvent(), With(Of<CardReferenceComponent>(-5)));
  EXPECT_THAT(looked, ElementsAre(cards[0], cards[3], cards[1], cards[2]));
  for (int i = 0; i < 4; ++i) EXPECT_EQ(cards[i]->HasComponentOf<ListSelectedComponent>(), i >= 2);
}

}  // namespace
}  // namespace game
