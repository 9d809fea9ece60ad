#pragma once

#include "framework/framework.h"

namespace game {

class UpgradableItemViewModel;
class UpgradeDetailsPanel;
struct TutorialStepData;

/// Moves parts of the menu in front of the tutorial's overlay, and freezes the upgrade window. A click next to these
/// parts, or on the button that leaves the tutorial, undoes both.
struct TutorialFocus {
  static constexpr float FrontDepth = -7, BlockerDepth = FrontDepth + 5;

  static std::shared_ptr<UpgradableItemViewModel> FindItemForStep(const TutorialStepData& step);  // can return null

  static void RaiseAll(const std::vector<Ref<GameObject>>& objects);
  static void LowerAll();
  static void SetDepth(const Ref<GameObject>& object, float z);

  static void LockPanel(const Ref<UpgradeDetailsPanel>& panel);
  static void UnlockPanel(const Ref<UpgradeDetailsPanel>& panel);
  static void SetFrozen(UpgradeDetailsPanel& panel, bool isFrozen);  // the weapon's slots still react to clicks
};

}  // namespace game
