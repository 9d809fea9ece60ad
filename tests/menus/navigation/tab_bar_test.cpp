/*
 * Checks that the action of the second tab runs on a click on that tab, and not when the tab is
 * activated from code or the other tab is clicked.
 */
#include "menus/navigation/tab_bar.h"

#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/tab_buttons.h"
#include "ui/buttons/toggles.h"

namespace game {
namespace {

class TabBars : public testing::Test, protected NavigationWorld {};

TEST_F(TabBars, OnlyClickOnTabCallsItsAction) {
  auto bar = Make<TabBar>([](TabBar& made, GameObject& object) {
    object.AddComponent<HorizontalLayoutGroup>();
    for (auto* tab : {&made.FirstTab, &made.SecondTab}) {
      *tab = Ui::AddButton(object, "Tab")->GetGameObject();
      (*tab)->AddComponent<TabButton>()->Indicator = Ui::Hidden(**tab, "Mark");
    }
  });
  std::vector<bool> markedAtCall;
  // Records whether the mark was visible during the call. One entry that is true therefore proves
  // a single call, made after the tab was marked.
  bar->SecondAction = [&] { markedAtCall.push_back(IsShown(bar->SecondTab->GetComponent<TabButton>()->Indicator)); };
  bar->ActivateSecond();
  Push("Tab", 0);
  Push("Tab", 1);
  EXPECT_THAT(markedAtCall, ElementsAre(true));
}

}  // namespace
}  // namespace game
