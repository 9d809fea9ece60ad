#include "menus/lists/selectable_name_list.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct SelectableNames : testing::Test, NavigationWorld {};

TEST_F(SelectableNames, NamesCanBeSelectedAndFiltered) {
  auto list = Make({400, 300}, [](GameObject& object) { return BuildSelectableNameList(object); });
  list->Show();
  list->Fill({{"b", "Old"}, {"x", "Older"}});
  list->Fill({{"a", "Austria"}, {"b", "Belgium"}, {"c", "Australia"}});
  list->SelectAndScrollTo("b");
  EXPECT_EQ(list->Selected.Label, "Belgium");
  list->SearchField->SetText("AUS");
  EXPECT_THAT(TextsIn(list->Scroll->Content), ElementsAre("Austria", "Australia"));
  list->Fill({{"a", "Austria"}});
  EXPECT_EQ(list->Selected.Key, "") << "no row is marked";
}

}  // namespace
}  // namespace game
