/*
 * Checks the fill origins of the tab indicators as the selection moves either way, and that an
 * index past the end is ignored.
 */
#include "menus/navigation/tab_group.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct TabGroups : testing::Test, NavigationWorld {};

TEST_F(TabGroups, UnderlineMovesTowardsNewTab) {
  std::vector<Ref<SelectableTab>> tabs;
  auto group = Make<TabGroup>([&](auto&, GameObject& object) {
    for (int i = 0; i < 3; ++i) {
      tabs.push_back(Ui::Add<SelectableTab>(object, "Tab", [](SelectableTab& tab) {
        tab.GetGameObject()->AddComponent<Animator>();
        tab.Indicator = tab.GetGameObject()->AddComponent<Image>();
      }));
    }
  });
  const auto origins = [&] { return std::pair(tabs[0]->Indicator->FillOrigin(), tabs[2]->Indicator->FillOrigin()); };
  group->Select(2);
  EXPECT_EQ(origins(), std::pair(1, 0));
  // Three tabs have indexes 0 to 2, so 3 must leave the third tab selected.
  group->Select(3);
  EXPECT_TRUE(tabs[2]->Selected);
  group->Select(0);
  // The same pair as after the first move: the lower tab has 1 and the higher 0, whichever of them
  // is being left.
  EXPECT_EQ(origins(), std::pair(1, 0));
  EXPECT_FALSE(tabs[2]->Selected);
}

}  // namespace
}  // namespace game
