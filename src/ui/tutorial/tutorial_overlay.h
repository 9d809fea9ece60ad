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

/// Leads the player through a step of a tutorial: dims the menu, locks its controls, and raises what the step is about.
class TutorialOverlay : public Behaviour {
 public:
  static constexpr std::string_view UncoveredFlag = "Uncovered",
                                    PausedFlag = "Paused";  // of its animator, beside ShownFlag
  static constexpr std::string_view HiddenState = "Hidden", ClosingState = "Closing";
  static constexpr std::string_view SortingLayer = "Tutorial", CameraName = "MenuCamera";
  static constexpr std::string_view TintProperty = "_TintColor", BlurProperty = "_Size";
  static constexpr int RaisedOrder = 30;

  Ref<GameObject> Blocker;
  Ref<game::MessagePanel> MessagePanel;
  Ref<TutorialStepPanel> StepPanel;
  Ref<TargetFrame> Frame;
  Ref<GameObject> Backdrop;
  Ref<GameObject> ExemptButton;  // is never locked
  Ref<CanvasGroup> DimGroup;
  Ref<Canvas> PanelCanvas;  // with an animator
  Ref<Camera> ViewCameraPrefab;
  Ref<GameObject> Root;
  FIELDS(Behaviour, Blocker, MessagePanel, StepPanel, Frame, Backdrop, ExemptButton, DimGroup, PanelCanvas,
         ViewCameraPrefab, Root)
  bool IsShown = false;  // from when its panel appears until it has faded out
  bool IsPaused = false;
  bool BackAllowed = true;  // no step is on it, or on its way
  Ref<Material> DimMaterial;
  EngineEvent<> ClickedBeside;  // on the dimmed layer or the button that leaves: what a step holds is let go

  static Ref<TutorialOverlay> Instance();  // none outside of the menu
  static bool IsActive() { return Instance() && Instance()->IsShown; }
  static inline PerRun<bool> HoldLayout;  // a step has raised parts: menus leave their canvases and layout alone

  void Show(const std::shared_ptr<TutorialStepData>& step, bool blockInput,
            const std::vector<Ref<GameObject>>& targets = {}, const Ref<RectTransform>& frameTarget = {});
  void ShowMessage(const TutorialStepData& step, bool flag);
  void RebindStep(const std::shared_ptr<TutorialStepData>& step);  // shows it when no panel is there to take it
  void Hide();
  void HideIfShowing(const TutorialStepData& completed);  // unless another step has followed it
  void FinishHiding();                                    // at the end of the clip
  void Finish();
  void PlayHideAnimation();
  void SetDimmed(bool isDimmed);
  void Pause();  // while a popup of the menu is open
  void Resume();
  bool HoldsMenu() const { return !BackAllowed || IsShown || !lockedButtons.empty(); }  // there is something to leave
  bool TakesClicks() const;  // that click is not meant for it which closes the last popup

  void AllowButton(const Ref<Selectable>& control);
  void LockOtherButtons();
  void LockWithoutPanel();  // for a step that shows none: that of the step before it goes at once
  void UnlockButtons();
  void AddRaisedTarget(const Ref<GameObject>& target) { pendingTargets.push_back(target); }  // for the next Show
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
  bool IsPlayerLeaving() const;  // he is being asked
  bool IsPopupInFront() const;
  bool IsInFront(const PopupBase& popup) const;  // it is open, and the step is about something else
  void SetOnBoth(std::string_view flag, bool value);

  std::vector<Ref<Selectable>> lockedButtons, allowedButtons;
  std::vector<Ref<GameObject>> pendingTargets, raisedTargets;
  std::vector<Ref<Transform>> subjects;  // what the step is about
  int showing = 0;  // counts the steps: hiding belongs to one of them, and lapses when another follows
  int panelShowing = 0, hiding = 0;
  int resumedIn = -1;  // the frame
};

/// The overlay with its panels, and the dialog that asks whether the player wants to leave the tutorial.
void BuildTutorialOverlay(GameObject& object);

}  // namespace game
