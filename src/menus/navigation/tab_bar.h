#pragma once

#include "framework/framework.h"

namespace game {

/// Up to four tabs of a screen. Clicks on the first two tabs call an action of the screen.
class TabBar : public Behaviour {
 public:
  Ref<GameObject> FirstTab, SecondTab, ThirdTab, FourthTab;  // each has a TabButton
  FIELDS(Behaviour, FirstTab, SecondTab, ThirdTab, FourthTab)

  std::function<void()> FirstAction, SecondAction;  // optional; called after a click

  void ActivateFirst() { SelectTabObject(FirstTab); }
  void ActivateSecond() { SelectTabObject(SecondTab); }
  void ActivateThird() { SelectTabObject(ThirdTab); }
  void ActivateFourth() { SelectTabObject(FourthTab); }
  static void SelectTabObject(const Ref<GameObject>& tab);
  void OnFirstClicked();
  void OnSecondClicked();

  void Start() override;
};

}  // namespace game
