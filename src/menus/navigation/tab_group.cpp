/*
 * Keeps one tab of a group selected and sets the side from which each underline fills. The tabs
 * are looked up once, inactive ones included, so tabs added after the first use aren't seen.
 */
#include "menus/navigation/tab_group.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "ui/building/control_look.h"

namespace game {

void SelectableTab::SetIndicatorSide(bool fromLeft) { Indicator->SetFillOrigin(fromLeft ? 0 : 1); }

void SelectableTab::SetSelected(bool flag) {
  Selected = flag;
  ControlLook::SetChosen(*this, flag);
  GetComponent<Animator>()->SetBool(SelectedFlag, flag);
}

const std::vector<Ref<SelectableTab>>& TabGroup::Tabs() {
  if (!tabs) tabs = GetComponentsInChildren<SelectableTab>(true);
  return *tabs;
}

void TabGroup::Select(int index) {
  if (index < std::ssize(Tabs())) SelectTab(At(Tabs(), index));
}

void TabGroup::SelectTab(const Ref<SelectableTab>& tab) {
  for (const auto& other : Tabs()) other->Deselect();
  tab->SetSelected(true);
  const int index = static_cast<int>(std::ranges::find(Tabs(), tab) - Tabs().begin());
  const bool movesRight = index > currentIndex;
  // Going from tab 0 to tab 2, tab 0 gets fill origin 1 and tab 2 gets origin 0, so one underline
  // shrinks to the right while the other grows from the left.
  At(Tabs(), currentIndex)->SetIndicatorSide(!movesRight);
  At(Tabs(), index)->SetIndicatorSide(movesRight);
  currentIndex = index;
}

}  // namespace game
