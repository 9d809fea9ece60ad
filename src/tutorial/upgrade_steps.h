#pragma once

#include "platform/core/per_run.h"
#include "tutorial/tutorial_steps.h"

namespace game {

class UpgradableItemViewModel;
class UpgradeDetailsPanel;
class UpgradeScreen;
struct SlotMove;

/// A step in the upgrade window. Its own object has to be active.
class UpgradeWindowStep : public TutorialStep {
 public:
  Ref<UpgradeDetailsPanel> Panel;
  Ref<RectTransform> Anchor, FrameTarget;
  FIELDS(TutorialStep, Panel, Anchor, FrameTarget)

  void OnCatcherClicked();  // the module takes clicks again
  void Update() override;   // without the window it is over

 protected:
  void Release() override;
  std::shared_ptr<UpgradableItemViewModel> Item() const;  // NullReferenceError when there is none
  bool IsListed() const;                                  // else there is nothing to point at
  Ref<GameObject> ItemView() const;                       // its card; its row while it is not owned
  void SelectItem() const;

  static void Raise(const std::vector<Ref<GameObject>>& objects);
  void MakeItemClickThrough();
  void ShowOverlay();
  void Finish();  // releases, then completes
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
  std::array<Ref<Transform>, 2> FirstPlaces() const;  // of the two lines of the list

 private:
  Routine ArmContinue();
};

class HintTargetsStep : public HintPanelStep {};

/// It closes the window when it is over.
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

/// Explains the step's module, which takes no clicks meanwhile.
class ItemViewHintStep : public HintTargetsOpenStep {
 public:
  void Continue() override;

 protected:
  void CollectTargets() override { MakeItemClickThrough(); }
};

/// Waits for a click on the button that obtains a module, if there is one to obtain.
class HintPanelButtonStep : public UpgradeWindowStep {
 public:
  void OnButtonClicked() { Finish(); }

 protected:
  void Begin() override { StartCoroutine(ShowAtEndOfFrame()); }
  void Release() override;

 private:
  Routine ShowAtEndOfFrame();
};

/// Waits until the player has put the step's module into a slot. It gives up when he does not have it.
class SelectUpgradeStep : public UpgradeWindowStep {
 public:
  static constexpr float Patience = 3;  // seconds, in the open window
  void OnSelectionChanged(const SlotMove& move, const SlotMove&);
  void RestorePanel();

 protected:
  void Begin() override;
  void Release() override;

 private:
  Routine ShowWhenListed();
};

/// Begins once the window stands and is filled.
class FilledWindowStep : public UpgradeWindowStep {
 protected:
  void Begin() final { StartCoroutine(WaitForContent()); }
  virtual void OnContentReady() = 0;

 private:
  Routine WaitForContent();
};

/// Completes at once, and leaves its module raised for the steps that follow.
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

/// Chooses the step's module on the upgrade screen, if it is there.
class UpgradeToggleStep : public TutorialStep {
 public:
  Ref<UpgradeScreen> Screen;
  FIELDS(TutorialStep, Screen)

 protected:
  void Begin() override;
};

/// After an ItemViewHintStep has closed the window, one later step has it opened again.
struct UpgradeDetailsAutoOpen {
  static constexpr std::int64_t TutorialId = -1229949270, StepId = 1525362180;
  static inline PerRun<bool> Armed;
};

}  // namespace game
