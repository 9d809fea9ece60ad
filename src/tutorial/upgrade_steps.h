#pragma once

#include "platform/core/per_run.h"
#include "tutorial/tutorial_steps.h"

namespace game {

class UpgradableItemViewModel;
class UpgradeDetailsPanel;
class UpgradeScreen;
struct SlotMove;

/// A step in the upgrade window. The step's object must be active.
class UpgradeWindowStep : public TutorialStep {
 public:
  Ref<UpgradeDetailsPanel> Panel;
  Ref<RectTransform> Anchor, FrameTarget;
  FIELDS(TutorialStep, Panel, Anchor, FrameTarget)

  void OnCatcherClicked();  // ends the effect of `MakeItemClickThrough`
  void Update() override;   // ends the step when the window closes

 protected:
  void Release() override;
  std::shared_ptr<UpgradableItemViewModel> Item() const;  // throws NullReferenceError if the step has no module
  bool IsListed() const;                                  // whether the window shows the step's module
  // Returns the module's card, or the module's row if the player does not own the module.
  Ref<GameObject> ItemView() const;
  void SelectItem() const;

  static void Raise(const std::vector<Ref<GameObject>>& objects);
  void MakeItemClickThrough();
  void ShowOverlay();
  void Finish();  // calls `Release` and then `Complete`
  Routine FinishAtEndOfFrame();

 private:
  Ref<GameObject> clickThrough;
};

/// Explains a part of the frozen window, until the player closes the step's panel.
class HintPanelStep : public UpgradeWindowStep {
 public:
  std::vector<Ref<GameObject>> TargetList;
  FIELDS(UpgradeWindowStep, TargetList)
  virtual void Continue() { Finish(); }

 protected:
  void Begin() override;
  void Release() override;
  virtual void CollectTargets() {}
  std::array<Ref<Transform>, 2> FirstPlaces() const;  // first place in each of the two lines of the module list

 private:
  Routine ArmContinue();
};

class HintTargetsStep : public HintPanelStep {};

/// Explains a part of the frozen window, and then closes the window.
class HintTargetsOpenStep : public HintPanelStep {
 protected:
  void Release() override;
};

class HintPanelPairStep : public HintPanelStep {
 protected:
  void CollectTargets() override;
};

class HintPanelRowsStep : public HintTargetsOpenStep {
 protected:
  void CollectTargets() override;
};

/// Explains the step's module, which cannot be clicked during the step.
class ItemViewHintStep : public HintTargetsOpenStep {
 public:
  void Continue() override;

 protected:
  void CollectTargets() override { MakeItemClickThrough(); }
};

/// Waits for a click on the button that unlocks a module. Ends at once if there is no module to unlock.
class HintPanelButtonStep : public UpgradeWindowStep {
 public:
  void OnButtonClicked() { Finish(); }

 protected:
  void Begin() override { StartCoroutine(ShowAtEndOfFrame()); }
  void Release() override;

 private:
  Routine ShowAtEndOfFrame();
};

/// Waits until the player has put the step's module into a slot. Gives up if the player does not own the module.
class SelectUpgradeStep : public UpgradeWindowStep {
 public:
  static constexpr float Patience = 3;  // seconds to wait for the module in the open window
  void OnSelectionChanged(const SlotMove& move, const SlotMove&);
  void RestorePanel();

 protected:
  void Begin() override;
  void Release() override;

 private:
  Routine ShowWhenListed();
};

/// Begins once the window is open and filled.
class FilledWindowStep : public UpgradeWindowStep {
 protected:
  void Begin() final { StartCoroutine(WaitForContent()); }
  virtual void OnContentReady() = 0;

 private:
  Routine WaitForContent();
};

/// Completes at once, and keeps the step's module highlighted for the following steps.
class ModuleFocusStep : public FilledWindowStep {
 public:
  void Abandon() override;
};

class ItemSlotFocusStep : public ModuleFocusStep {
 public:
  void OnConfirmClicked();

 protected:
  void OnContentReady() override;
};
class UpgradeFocusStep : public ModuleFocusStep {
 protected:
  void OnContentReady() override;
};

/// Waits for a click on the button that upgrades the step's module.
class UpgradeButtonStep : public FilledWindowStep {
 public:
  void OnUpgradeClicked();

 protected:
  void OnContentReady() override;
  void Release() override;
};

/// Selects the step's module on the upgrade screen, if the screen shows the module.
class UpgradeToggleStep : public TutorialStep {
 public:
  Ref<UpgradeScreen> Screen;
  FIELDS(TutorialStep, Screen)

 protected:
  void Begin() override;
};

/// Reopens the upgrade window for the step `StepId`, if an `ItemViewHintStep` has closed the window before.
struct UpgradeDetailsAutoOpen {
  static constexpr std::int64_t TutorialId = -1229949270, StepId = 1525362180;
  static inline PerRun<bool> Armed;
};

}  // namespace game
