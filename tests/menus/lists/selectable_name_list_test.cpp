/*
 * Exercises a searchable list of names in which one row at a time is selected. Data, search text
 * and clicks change in turn, and the selection has to survive filtering but not the loss of its
 * entry.
 */
#include "menus/lists/selectable_name_list.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct SelectableNames : testing::Test, NavigationWorld {};

TEST_F(SelectableNames, NamesCanBeSelectedAndFiltered) {
  auto list = Make({400, 300}, [](GameObject& object) { return BuildSelectableNameList(object); });
  list->Show();
  list->Fill({{"b", "Old"}, {"x", "Older"}});
  // A second fill replaces the first, so "Old" and "Older" must not turn up in the search.
  list->Fill({{"a", "Austria"}, {"b", "Belgium"}, {"c", "Australia"}});
  list->SelectAndScrollTo("b");
  EXPECT_EQ(list->Selected.Label, "Belgium");
  list->SearchField->SetText("AUS");
  EXPECT_THAT(TextsIn(list->Scroll->Content), ElementsAre("Austria", "Australia"));
  for (int clicks = 0; clicks < 2; ++clicks) {  // the second click must not remove the mark
    // Index 1 counts the filtered rows, which makes it Australia, not Belgium.
    Click(list->Scroll->Content->GetComponentsInChildren<NameRow>()[1]);
    Pass(0.2f);
  }
  list->SearchField->SetText("");
  Pass(0.2f);
  std::vector<std::string> marked;
  for (auto& row : list->Scroll->Content->GetComponentsInChildren<NameRow>()) {
    if (row->GetComponent<Toggle>()->IsOn()) marked.push_back(row->Entry.Label);
  }
  EXPECT_THAT(marked, ElementsAre("Australia"));
  EXPECT_EQ(list->Selected.Label, "Australia");
  list->Fill({{"a", "Austria"}});
  EXPECT_EQ(list->Selected.Key, "") << "no row is marked";
}

}  // namespace
}  // namespace game
