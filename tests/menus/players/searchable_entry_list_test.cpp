/*
 * Checks how the list filters and removes entries, keeps clicks outside its area away from its
 * rows, and delays the opening of cells when it is long. Tests fill Entries directly and then call
 * ApplyFilter, which turns them into rows; cells can be looked up after a few frames.
 */
#include "menus/players/searchable_entry_list.h"

#include "menus/navigation/navigation_world.h"
#include "menus/players/friend_rows.h"
#include "ui/popups/toast_panel.h"

namespace game {
namespace {

class SearchablePlayers : public testing::Test, protected NavigationWorld {
 protected:
  Ref<SearchableEntryList> MakeList() {
    return Make({400, 300}, [](GameObject& parent) { return SearchableEntryList::Build(parent, "List"); });
  }
  std::vector<EntityId> ShownIds(SearchableEntryList& list) {
    std::vector<EntityId> ids;
    // Cells are looked up from index 0 until one is missing, so the result holds the rows in their
    // order on screen.
    for (int i = 0; auto cell = list.FindCell(i); ++i) ids.push_back(Cast<SearchableEntryCell>(*cell).Id());
    return ids;
  }
};

TEST_F(SearchablePlayers, FilterIgnoresLetterCase) {
  auto list = MakeList();
  list->Entries = {{1, "Änne"}, {2, "Bob"}, {3, "Marjänn"}, {4, "än"}};
  // Entries 1 and 3 match, including the umlaut in either case; entry 4 has just one n and does
  // not.
  list->ApplyFilter("äNN");
  Frames(2);
  EXPECT_THAT(ShownIds(*list), ElementsAre(1, 3));
  // Bob is filtered out at this moment and id 9 does not exist, so neither removal may disturb the
  // rows. Clearing the filter later proves that Bob is really gone.
  list->RemoveEntry(2, false);
  list->RemoveEntry(1, true);
  list->RemoveEntry(9, true);
  Pass(1);
  EXPECT_THAT(ShownIds(*list), ElementsAre(3));
  list->ApplyFilter("");
  Frames(2);
  EXPECT_THAT(ShownIds(*list), ElementsAre(3, 4));
  list->SetEnabled(false);
  EXPECT_EQ(list->ItemCount(), 0);
}

TEST_F(SearchablePlayers, RowsBelowTheVisibleAreaIgnoreClicks) {
  int clicks = 0;
  const auto list = Make({400, 600}, [&](GameObject& parent) {
    // The button is created before the list and lies right below its area, so rows that run over
    // the edge would cover it and catch the click.
    const Ref<Button> close = Ui::AddButton(parent, "Close");
    Ui::Span(*close->GetGameObject(), {0, 0.4f}, {1, 0.5f});
    close->OnClick.AddListener([&] { ++clicks; });
    return SearchableEntryList::Build(Ui::Area(parent, "Upper", {0, 0.5f}, {1, 1}), "List");
  });
  list->CellPrefab = EntryCellPrefab();
  for (int id = 0; id < 20; ++id) list->Entries.push_back({id, ToText(id)});
  list->ApplyFilter("");
  Push("Close");
  EXPECT_EQ(clicks, 1);
}

TEST_F(SearchablePlayers, CellsOfALongListOpenWithADelay) {
  // The delay begins with 51 entries. The filter leaves one row in both rounds, so the length of
  // the whole list decides, not the number of matches.
  for (int count : {50, 51}) {
    auto list = MakeList();
    for (int id = 0; id < count; ++id) list->Entries.push_back({id, ToText(id)});
    list->ApplyFilter("49");
    Frames(2);
    const ToastPanel& content = *Cast<SearchableEntryCell>(*list->FindCell(0)).Content;
    EXPECT_EQ(content.IsOpen, count == 50);
    Pass(0.25f);
    EXPECT_TRUE(content.IsOpen);
  }
}

}  // namespace
}  // namespace game
