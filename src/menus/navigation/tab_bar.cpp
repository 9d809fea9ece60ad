/*
 * Connects the buttons of the first two tabs, so that a click selects the tab's TabButton and then
 * runs the action that the screen has set, if there is one.
 */
#include "menus/navigation/tab_bar.h"

#include "platform/ui/button.h"
#include "ui/buttons/tab_buttons.h"

namespace game {

void TabBar::Start() {
  FirstTab->GetComponent<Button>()->OnClick.AddListener(this, &TabBar::OnFirstClicked);
  SecondTab->GetComponent<Button>()->OnClick.AddListener(this, &TabBar::OnSecondClicked);
}

void TabBar::SelectTabObject(const Ref<GameObject>& tab) { tab->GetComponent<TabButton>()->Select(); }

void TabBar::OnFirstClicked() {
  ActivateFirst();
  if (auto action = FirstAction) action();  // a copy, because the action may replace itself
}

void TabBar::OnSecondClicked() {
  ActivateSecond();
  if (auto action = SecondAction) action();
}

}  // namespace game
