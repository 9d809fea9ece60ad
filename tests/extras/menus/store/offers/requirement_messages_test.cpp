/*
 * Checks that the requirement messages follow the item selected last. Selecting an item sends
 * RowSelectedEvent to it, and the messages then take their contents from its needed index, value
 * and text components. Later component removals count only on the item that is still shown.
 */
#include "extras/menus/store/offers/requirement_messages.h"

#include "menus/navigation/navigation_world.h"
#include "model/battle/battle_search.h"
#include "model/items/item_components.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

struct RequirementMessages : testing::Test, protected NavigationWorld {
  RequirementMessages() : NavigationWorld({"PairedSlotPanelSystem", "RequirementMessageSystem"}) {
    SetText("offerNeedsRank", "{name}");
    SetText("offerNeedsLevel", "Level {number}");
    SetText("offerNeedsLevelOf", "{number} of {text}");
  }
};

TEST_F(RequirementMessages, ViewShowsTheRequirementsOfTheShownItemOnly) {
  // Rank names are looked up by an index that starts at zero, so index 1 gives "B".
  With(Of<RankNamesComponent>(std::vector<std::string>{"A", "B"}));
  const auto prefab = OfferPanelPrefab();
  prefab->AddComponent<DirectMessageView>()->Build(*prefab);
  const auto panel = Spawn(prefab);
  const auto select = [&](auto... parts) -> IEntity& {
    IEntity& item = With(parts...);
    Send(RowSelectedEvent(), item);
    return item;
  };
  IEntity& other = select(Of<NeededIndexComponent>(1), Of<NeededValueComponent>(3));
  const Ref<DirectMessageView> view = panel->GetComponent<DirectMessageView>();
  // A hidden message reads as "", so the empty results below cover inactive objects.
  const auto text = [&](const Ref<GameObject>& message) {
    return message->ActiveSelf() ? message->GetComponentInChildren<Text>(true)->Content() : "";
  };
  EXPECT_EQ(text(view->NameMessage), "B");
  EXPECT_EQ(text(view->NumberMessage), "Level 3");

  // The item's own text contains a placeholder, which must be inserted as it is: "4 of {number}",
  // not "4 of 4".
  IEntity& item = select(Of<NeededValueComponent>(4), Of<NeededTextComponent>("{number}"));
  other.RemoveComponentOf<NeededValueComponent>();
  EXPECT_EQ(text(view->NumberMessage), "4 of {number}");
  EXPECT_EQ(text(view->NameMessage), "");
  item.RemoveComponentOf<NeededValueComponent>();
  EXPECT_EQ(text(view->NumberMessage), "");
}

}  // namespace
}  // namespace game
