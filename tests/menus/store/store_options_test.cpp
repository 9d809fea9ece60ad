/*
 * Checks two ways of picking from a list in the store: a region chosen from sorted names, and a
 * search box that narrows options. The region test also follows the choice into the events it
 * sends and into the caption.
 */
#include "menus/store/store_options.h"

#include "menus/store/store_test.h"
#include "model/items/purchase_events.h"

using namespace game;

namespace {

class StoreOptions : public test::StoreTest {};

}  // namespace

TEST_F(StoreOptions, ARegionIsChosenFromASortedList) {
  Give<RegionNamesComponent>(User, OrderedMap<std::string, std::string>{
                                       {"unknown", "?"}, {"uk", "Britain"}, {"at", "austria"}, {"be", "Belgium"}});
  Give<UserRegionComponent>(User, "uk");
  const auto view = Add(&RegionChoiceView::Build);
  EXPECT_EQ(TextOf("Region/Change"), "Region: Britain");
  Click("Region/Change");
  const auto rows = view->List->GetComponentsInChildren<NameRow>();
  ASSERT_EQ(rows.size(), 3u);
  // Capital letters sort before small ones, so Belgium and Britain precede austria. The "unknown"
  // entry gets no row, which leaves three of four.
  EXPECT_EQ(rows[0]->Entry.Key + rows[1]->Entry.Key + rows[2]->Entry.Key, "beukat");
  rows[0]->GetComponent<Toggle>()->SetIsOn(true);
  Click("Regions/Choose");
  EXPECT_EQ(Last<UserRegionEvent>().Region + TextOf("Region/Change"), "beRegion: Belgium");
  EXPECT_EQ(Last<StoreActionEvent>().Action, StoreAction::RegionChosen);

  Click("Region/Change");
  EXPECT_TRUE(Shown("Regions/Choose"));
  // The names vanish while the list is open, and the list must then close by itself.
  User.RemoveComponentOf<RegionNamesComponent>();
  World.Run(0.3f);
  EXPECT_FALSE(Shown("Regions/Choose")) << "there is nothing to choose from";
}

TEST_F(StoreOptions, SearchBoxKeepsOptionsThatStartWithItsText) {
  const auto box = Add([](GameObject& screen) {
    const auto built = screen.AddComponent<OptionSearchBox>();
    built->Options = screen.AddComponent<FilteredOptionListModel>();
    built->SearchInput = Ui::Input(screen, "Search");
    return built;
  });
  for (const char* value : {"Abc", "abd", "cab"}) box->Options->Add(KeyValueOptionButton::Pair("key", value));
  // "Abc" matches because case is ignored, while "cab" contains the text but does not start with
  // it.
  Enter("Search", "ab");
  EXPECT_EQ(box->Options->Options().size(), 2u);
}
