#pragma once

#include "framework/entity.h"
#include "platform/core/per_run.h"
#include "ui/tutorial/tutorial_step_data.h"

namespace platform {
class Animator;
class Camera;
class Canvas;
class CanvasGroup;
class Material;
class Selectable;
}  // namespace platform

namespace game {

class MessagePanel;
class PopupBase;
class TargetFrame;
class TutorialStepPanel;

/// Shows a step of a tutorial. Dims the menu, disables its controls, and raises the step's targets above the dim layer.
class TutorialOverlay : public Behaviour {
 public:
  // Flags of the overlay's animator, in addition to `ShownFlag`.
  static constexpr std::string_view UncoveredFlag = "Uncovered", PausedFlag = "Paused";
  static constexpr std::string_view HiddenState = "Hidden", ClosingState = "Closing";
  static constexpr std::string_view SortingLayer = "Tutorial", CameraName = "MenuCamera";
  static constexpr std::string_view TintProperty = "_TintColor", BlurProperty = "_Size";
  static constexpr int RaisedOrder = 30;

  Ref<GameObject> Blocker;
  Ref<game::MessagePanel> MessagePanel;
  Ref<TutorialStepPanel> StepPanel;
  Ref<TargetFrame> Frame;
  Ref<GameObject> Backdrop;
  Ref<GameObject> ExemptButton;  // never disabled
  Ref<CanvasGroup> DimGroup;
  Ref<Canvas> PanelCanvas;  // needs an animator
  Ref<Camera> ViewCameraPrefab;
  Ref<GameObject> Root;
  FIELDS(Behaviour, Blocker, MessagePanel, StepPanel, Frame, Backdrop, ExemptButton, DimGroup, PanelCanvas,
         ViewCameraPrefab, Root)
  bool IsShown = false;  // from the moment the panel appears to the end of the fade-out
  bool IsPaused = false;
  bool BackAllowed = true;  // no step is visible or about to appear
  Ref<Material> DimMaterial;
  EngineEvent<> ClickedBeside;  // called after a click next to the raised controls; the step then releases the menu

  static Ref<TutorialOverlay> Instance();  // null while the menu does not exist
  static bool IsActive() { return Instance() && Instance()->IsShown; }
  static inline PerRun<bool> HoldLayout;  // a step has raised parts of the menu, whose layout must not change

  void Show(const std::shared_ptr<TutorialStepData>& step, bool blockInput,
            const std::vector<Ref<GameObject>>& targets = {}, const Ref<RectTransform>& frameTarget = {});
  void ShowMessage(const TutorialStepData& step, bool flag);
  /// Updates the open panel, or shows the step if no panel is open.
  void RebindStep(const std::shared_ptr<TutorialStepData>& step);
  void Hide();
  void HideIfShowing(const TutorialStepData& completed);  // does nothing if another step is visible now
  void FinishHiding();                                    // called at the end of the fade-out
  void Finish();
  void PlayHideAnimation();
  void SetDimmed(bool isDimmed);
  void Pause();  // called when a popup opens in front of the step
  void Resume();
  /// Whether a step is visible or has disabled controls.
  bool HoldsMenu() const { return !BackAllowed || IsShown || !lockedButtons.empty(); }
  bool TakesClicks() const;  // false during a pause, and for the click that ends the pause

  void AllowButton(const Ref<Selectable>& control);
  void LockOtherButtons();
  void LockWithoutPanel();  // for a step without a panel; removes the panel of the previous step at once
  void UnlockButtons();
  /// Raises the target with the next `Show`.
  void AddRaisedTarget(const Ref<GameObject>& target) { pendingTargets.push_back(target); }
  void ShowFrame(const Ref<RectTransform>& target);
  void ReleaseFocus() { ClickedBeside.Invoke(); }
  void OnBlockerClicked();

  void Awake() override;
  void Start() override;
  void Update() override;

 private:
  void ShowPanel();
  void RaiseTargets(const std::vector<Ref<GameObject>>& targets);
  void RaiseTarget(const Ref<GameObject>& target);
  void LowerTargets();
  void SetTargetsRaised(bool areRaised);
  void AttachCanvasCamera();
  bool HasFadedIn() const;
  void TakeDownPanel();
  void SetPaused(bool isPaused);
  bool IsPlayerLeaving() const;  // whether the dialog for leaving the tutorial is open
  bool IsPopupInFront() const;
  bool IsInFront(const PopupBase& popup) const;  // whether the popup is open and contains no subject of the step
  void SetOnBoth(std::string_view flag, bool value);

  std::vector<Ref<Selectable>> lockedButtons, allowedButtons;
  std::vector<Ref<GameObject>> pendingTargets, raisedTargets;
  std::vector<Ref<Transform>> subjects;  // controls that the step explains
  int showing = 0;                       // number of the current step; the end of an earlier step's fade-out is ignored
  int panelShowing = 0, hiding = 0;
  int resumedIn = -1;  // frame in which the last pause ended
};

/// Builds the overlay, its panels, and the dialog that asks whether the player wants to leave the tutorial.
void BuildTutorialOverlay(GameObject& object);

}  // namespace game
