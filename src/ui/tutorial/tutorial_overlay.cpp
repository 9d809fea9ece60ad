/*
 * Shows a tutorial step or message above a dimmed menu with locked buttons, and restores the menu
 * afterwards. Show and ShowMessage give each showing a new number; Hide copies that number to
 * hiding, then either starts a fade-out that ends in FinishHiding or finishes at once. Both ways
 * lead to Finish, which undoes locks, raised targets and pause before it sends the closing events.
 * Comparing the numbers keeps a late callback from closing a newer step. A pause hides the overlay
 * and lets clicks through without ending the step.
 */
#include "ui/tutorial/tutorial_overlay.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"
#include "ui/text/typewriter_text.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_panels.h"

namespace game {

namespace {

PerRun<Ref<TutorialOverlay>> instance;

// Exists for its side effect during static initialization: it installs the callback in
// DialogPopup, and the comma operator then yields true. The callback tests the instance first and
// so returns false while there is no overlay.
const bool guidesDialogs = (DialogPopup::IsGuided = [] { return *instance && (*instance)->IsShown; }, true);

void SetMenuAwake(bool isAwake) {
  if (auto menu = ScreenStateManager::Instance()) menu->SetSecondaryAnimatorFlag(isAwake);
}

}  // namespace

Ref<TutorialOverlay> TutorialOverlay::Instance() { return *instance; }
void TutorialOverlay::Awake() {
  instance = Ref<TutorialOverlay>(this);
  HoldLayout = false;  // a battle can have ended the step that held the layout
}

void TutorialOverlay::Start() {
  if (!DimGroup) return;
  auto dimLayer = DimGroup->GetComponent<Graphic>();
  // Update changes colour and blur in each frame. It does so on a copy, so that the original
  // material, which the builder also hands to the step panel, keeps its values.
  DimMaterial = Instantiate(dimLayer->Material());
  dimLayer->SetMaterial(DimMaterial);
}

void TutorialOverlay::Update() {
  if (!DimMaterial) return;
  AttachCanvasCamera();
  // Tint and blur follow the fade of the backdrop: an alpha of 0.5 gives a tint alpha of 0.4 and a
  // blur of 3, and an alpha of 1 gives 0.8 and 6.
  DimMaterial->SetColor(TintProperty, {0.078f, 0.078f, 0.078f, DimGroup->Alpha * 0.8f});
  DimMaterial->SetFloat(BlurProperty, DimGroup->Alpha * 6);
}

void TutorialOverlay::AttachCanvasCamera() {
  // Update calls this in each frame, so a camera that cannot be found yet is looked up again
  // later. Once a camera is set, the search is skipped.
  if (PanelCanvas->WorldCamera) return;
  Ref<GameObject> camera = GameObject::Find(CameraName);
  if (!camera) return;
  PanelCanvas->WorldCamera = camera->GetComponent<Camera>();
  PanelCanvas->PlaneDistance = 10;
}

void TutorialOverlay::Show(const std::shared_ptr<TutorialStepData>& step, bool blockInput,
                           const std::vector<Ref<GameObject>>& targets, const Ref<RectTransform>& frameTarget) {
  if (!step) throw ArgumentNullError("step");
  // Remembers that this number belongs to the step panel. HideIfShowing compares it, so that a
  // completed step does not close a message shown later.
  panelShowing = ++showing;
  Root->SetActive(true);
  AttachCanvasCamera();
  StepPanel->SetStep(step);
  BackAllowed = false;
  Blocker->SetActive(blockInput);
  RaiseTargets(targets);
  subjects.clear();
  for (const auto& target : targets) {
    if (target) subjects.push_back(target->GetTransform());
  }
  if (step->Button) subjects.push_back(step->Button->GetTransform());
  if (step->Anchor) subjects.push_back(step->Anchor);
  // The subjects must be complete by now, because this check and LockOtherButtons both use them to
  // tell a popup that belongs to the step from one in front of it.
  SetPaused(IsPlayerLeaving() || IsPopupInFront());
  LockOtherButtons();
  frameTarget ? ShowFrame(frameTarget) : UiExt::SetActive(Frame, false);
  // The panel waits for the delay of the step, but the buttons are already locked during that
  // time.
  InvokeAfter(step->Delay, &TutorialOverlay::ShowPanel);
  Backdrop->SetActive(true);
  ExemptButton->SetActive(true);
}

void TutorialOverlay::ShowPanel() {
  SetMenuAwake(false);
  // Locks again, because new controls can have appeared during the delay. Controls locked by Show
  // are no longer interactable, so they are skipped and not listed twice.
  LockOtherButtons();
  CancelInvoke();
  SetOnBoth(ShownFlag, true);
  // The callback keeps the number of this showing. If showing 5 is replaced by 6 before its panel
  // reports that it has closed, the numbers differ and the new step stays.
  StepPanel->AfterClosed = [self = Ref<TutorialOverlay>(this), step = showing] {
    if (self->showing == step) self->Hide();
  };
  StepPanel->Open();
  IsShown = true;
  Backdrop->SetActive(true);
}

void TutorialOverlay::ShowMessage(const TutorialStepData& step, bool flag) {
  // The previous panel must go first, because its Finish unlocks the buttons and deactivates Root,
  // which the lines below set up for the message.
  TakeDownPanel();
  ++showing;
  Root->SetActive(true);
  LockOtherButtons();
  AttachCanvasCamera();
  Blocker->SetActive(true);
  MessagePanel->Show(step.Entity, flag);
  SetOnBoth(ShownFlag, true);
  IsShown = true;
  Backdrop->SetActive(true);
  ExemptButton->SetActive(true);
  SetMenuAwake(false);
}

void TutorialOverlay::RebindStep(const std::shared_ptr<TutorialStepData>& step) {
  // After Finish, or once hiding has begun, updating the panel would not bring it back, so the
  // step is shown from the start with input blocked.
  if (BackAllowed || hiding == showing) return Show(step, true);
  StepPanel->UpdateStep(*step);
}

void TutorialOverlay::ShowFrame(const Ref<RectTransform>& target) {
  Frame->Target = target;
  UiExt::SetActive(Frame, true);
}

void TutorialOverlay::Hide() {
  // With showing 4 and hiding 3, the exchange returns 3 and hiding becomes 4, so the method goes
  // on. A second call gets 4 and returns while the overlay is still shown.
  if (std::exchange(hiding, showing) == showing && IsShown) return;  // already fading out
  CancelInvoke();
  // Must be read before the flag is cleared, because HasFadedIn tests that flag.
  const bool fadesOut = HasFadedIn();
  SetOnBoth(ShownFlag, false);
  if (fadesOut) return;
  // Without a fade-out no animation will call FinishHiding. IsShown is still false if the delay of
  // the step has not ended, and Finish would then return without unlocking the buttons.
  IsShown = true;
  Finish();
}

/// Whether `ShownFlag` is set and the overlay has begun to appear. Only then does the overlay fade out when the flag is
/// cleared, and call FinishHiding at the end.
bool TutorialOverlay::HasFadedIn() const {
  auto animator = GetComponent<Animator>();
  const AnimatorStateInfo state = animator->GetCurrentAnimatorStateInfo(0);
  // A closing state that has played to its end counts as gone, even if the animator has not left
  // it yet.
  const bool isGone = state.IsName(HiddenState) || (state.IsName(ClosingState) && state.NormalizedTime >= 1);
  return animator->GetBool(ShownFlag) && !isGone;
}

void TutorialOverlay::HideIfShowing(const TutorialStepData& completed) {
  // ForgetEntity stands first so that it also runs when a message has replaced the panel. The
  // second test then keeps that message open.
  if (StepPanel->ForgetEntity(completed.Entity) && showing == panelShowing) Hide();
}

void TutorialOverlay::PlayHideAnimation() {
  hiding = showing;
  GetComponent<Animator>()->SetBool(ShownFlag, false);
}

void TutorialOverlay::FinishHiding() {
  // A fade-out of showing 7 leaves hiding at 7. If showing 8 starts before the animation ends, the
  // numbers differ and the new step is not closed.
  if (hiding == showing) Finish();
}

void TutorialOverlay::Finish() {
  if (!IsShown) return;
  BackAllowed = true;
  IsShown = false;
  UnlockButtons();
  LowerTargets();
  // The raised targets are already released here, so ending the pause does not lift them above the
  // menu again.
  SetPaused(false);
  Root->SetActive(false);
  allowedButtons.clear();
  for (auto& part : {Frame->GetGameObject(), StepPanel->GetGameObject(), Backdrop, ExemptButton})
    part->SetActive(false);
  SetMenuAwake(true);
  // Hide both panels before sending the events, because a handler may start the next step at once.
  const auto step = StepPanel->ReleaseStep(), message = MessagePanel->Hide();
  EngineAccess::SendEventToBoundEntity<StepCompletedEvent>(step);
  EngineAccess::SendEventToBoundEntity<MessageClosedEvent>(message);
}

void TutorialOverlay::SetOnBoth(std::string_view flag, bool value) {
  GetComponent<Animator>()->SetBool(flag, value);
  PanelCanvas->GetComponent<Animator>()->SetBool(flag, value);
}

void TutorialOverlay::SetDimmed(bool isDimmed) { GetComponent<Animator>()->SetBool(UncoveredFlag, !isDimmed); }

void TutorialOverlay::Pause() {
  Debug::Log("The tutorial pauses");
  SetPaused(true);
}

void TutorialOverlay::Resume() {
  if (!IsPaused) return;
  Debug::Log("The tutorial continues");
  SetPaused(false);
}

/// Hides the overlay during a pause, and lets clicks through to the menu.
void TutorialOverlay::SetPaused(bool isPaused) {
  if (IsPaused && !isPaused) resumedIn = Time::FrameCount();
  IsPaused = isPaused;
  SetTargetsRaised(!isPaused);
  // The argument includes inactive children, so a panel that is activated later also has the right
  // state.
  for (auto& raycaster : Root->GetComponentsInChildren<GraphicRaycaster>(true)) raycaster->SetEnabled(!isPaused);
  SetOnBoth(PausedFlag, isPaused);
  StepPanel->ShowMenuInView(isPaused);
}

// Also refuses clicks in the frame in which a pause ends. Otherwise the click that closed a popup
// could count as a click on the overlay too.
bool TutorialOverlay::TakesClicks() const { return !IsPaused && resumedIn != Time::FrameCount(); }

bool TutorialOverlay::IsPlayerLeaving() const {
  auto question = GetComponentInChildren<LeaveTutorialDialog>();
  return question && question->GetComponent<DialogPopup>()->IsOpen;
}

// A popup is in front if its entity has the PopupOpenMarker and no subject of the step lies inside
// it. A popup that contains a subject is part of the step, so it neither pauses the overlay nor
// keeps its other buttons usable.
bool TutorialOverlay::IsInFront(const PopupBase& popup) const {
  const auto holder = popup.GetComponent<EntityBehaviour>();
  const bool isMarked = holder && holder->Entity && holder->Entity->HasComponentOf<PopupOpenMarker>();
  return isMarked && std::ranges::none_of(subjects, [&](const Ref<Transform>& subject) {
           return subject && subject->IsChildOf(popup.GetTransform());
         });
}
bool TutorialOverlay::IsPopupInFront() const {
  return !FindObjectsOfType<TutorialInterruption>().empty() ||
         std::ranges::any_of(FindObjectsOfType<PopupBase>(), [this](const auto& popup) { return IsInFront(*popup); });
}

/// Handles a click next to the raised controls. While the text is being typed, the click only completes the text.
void TutorialOverlay::OnBlockerClicked() {
  if (TakesClicks() && !StepPanel->Typewriter->IsRunning()) ReleaseFocus();
}

void TutorialOverlay::AllowButton(const Ref<Selectable>& control) {
  // LockOtherButtons skips the controls in this list but does not unlock one that is locked
  // already, so a control must be allowed before the step locks the menu. Finish empties the list.
  if (std::ranges::count(allowedButtons, control) == 0) allowedButtons.push_back(control);
}

void TutorialOverlay::LockOtherButtons() {
  for (auto& control : FindObjectsOfType<Selectable>()) {
    // Skips controls that are already disabled and does not list them, so UnlockButtons cannot
    // enable a button that the menu itself had disabled.
    if (!control->Interactable() || control->GetGameObject() == ExemptButton) continue;
    if (std::ranges::count(allowedButtons, control) > 0 || control->GetComponentInParent<LeaveTutorialDialog>())
      continue;
    if (const auto popup = control->GetComponentInParent<PopupBase>(); popup && IsInFront(*popup)) continue;
    lockedButtons.push_back(control);
    control->SetInteractable(false);
  }
}

/// Removes the panel of the previous step at once. If the panel faded out, the end of the fade-out would unlock the
/// buttons.
void TutorialOverlay::LockWithoutPanel() {
  TakeDownPanel();
  LockOtherButtons();
}

void TutorialOverlay::TakeDownPanel() {
  // Nothing is left to take down after Finish. During the delay of a step IsShown is false too,
  // but Show has cleared BackAllowed, so the waiting step is still removed.
  if (!IsShown && BackAllowed) return;
  // The new number makes the AfterClosed callback and the end of a running fade-out of the
  // previous showing ineffective.
  ++showing;
  CancelInvoke();
  std::ignore = StepPanel->ReleaseStep();  // no event is needed: the previous step is completed
  SetOnBoth(ShownFlag, false);
  IsShown = true;
  Finish();
}

void TutorialOverlay::UnlockButtons() {
  // Takes the list out first, so a second call finds nothing to unlock. Controls destroyed in the
  // meantime are skipped.
  for (auto& control : std::exchange(lockedButtons, {})) {
    if (control) control->SetInteractable(true);
  }
}

void TutorialOverlay::RaiseTargets(const std::vector<Ref<GameObject>>& targets) {
  // Lowering comes first, because RaiseTarget ignores an object that still has the canvas from the
  // previous step.
  LowerTargets();
  for (auto& target : targets) RaiseTarget(target);
  for (auto& target : std::exchange(pendingTargets, {})) RaiseTarget(target);
}

void TutorialOverlay::RaiseTarget(const Ref<GameObject>& target) {
  // A target with its own canvas is left as it is and not listed. LowerTargets would otherwise
  // destroy a canvas that belongs to the menu.
  if (!target || target->GetComponent<Canvas>()) return;
  // Looks up the surrounding canvas before adding the new one, which could otherwise be found
  // instead. Its shader channels are copied below, so that the graphics of the target keep the
  // vertex data they had.
  Ref<Canvas> around = Canvas::NearestTo(*target), canvas = target->AddComponent<Canvas>();
  canvas->OverrideSorting = true;
  canvas->SortingLayerName = SortingLayer;
  canvas->SortingOrder = RaisedOrder;
  if (around) canvas->AdditionalShaderChannels = around->AdditionalShaderChannels;
  target->AddComponent<GraphicRaycaster>();
  raisedTargets.push_back(target);
}

/// Destroys the canvases at once, because the next step may raise the same object in this frame.
void TutorialOverlay::LowerTargets() {
  for (auto& target : std::exchange(raisedTargets, {})) {
    if (!target) continue;
    // The raycaster goes before the canvas, because a GraphicRaycaster depends on the canvas of
    // its object.
    if (auto raycaster = target->GetComponent<GraphicRaycaster>()) DestroyImmediate(raycaster);
    if (auto canvas = target->GetComponent<Canvas>()) DestroyImmediate(canvas);
  }
  Canvas::ForceUpdateCanvases();
}

/// Draws the targets above the dimmed menu, or in their usual order.
void TutorialOverlay::SetTargetsRaised(bool areRaised) {
  for (auto& target : raisedTargets) {
    // Switches the sorting and keeps the canvas and its raycaster, so that the end of a pause can
    // raise the same target again.
    if (auto canvas = target ? target->GetComponent<Canvas>() : nullptr) canvas->OverrideSorting = areRaised;
  }
}

namespace {

const std::string dimShader =
    Shader::Define({.Name = "UI/TutorialDim",
                    .Queue = 3000,
                    .Properties = {{"_MainTex", PropertyKind::Texture},
                                   {std::string(TutorialOverlay::TintProperty), PropertyKind::Color, Color::Clear},
                                   {std::string(TutorialOverlay::BlurProperty), PropertyKind::Float}}});

Ref<Canvas> AddCanvas(GameObject& object, int order) {
  auto canvas = object.AddComponent<Canvas>();
  canvas->OverrideSorting = true;
  canvas->SortingLayerName = TutorialOverlay::SortingLayer;
  canvas->SortingOrder = order;
  object.AddComponent<GraphicRaycaster>();
  return canvas;
}

// The overlay and the canvas of its panels fade with the same clips. Just the overlay's animator
// passes true, so one fade-out calls FinishHiding once and not twice.
Controller FadeClips(bool finishes) {
  Controller clips;
  clips.State(TutorialOverlay::HiddenState).Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("Paused", 0.1f).When(TutorialOverlay::PausedFlag).When(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0);
  clips.State("Open", 0.3f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  auto& closing = clips.State(TutorialOverlay::ClosingState, 0.2f)
                      .From("Open", "Paused")
                      .Unless(ShownFlag)
                      .Write(&CanvasGroup::Alpha, 1, 0);
  if (finishes) closing.AtEnd(&TutorialOverlay::FinishHiding);
  // `SetDimmed` needs this flag. No state uses it, because the overlay pauses while a popup is open.
  if (finishes) clips.Declare(TutorialOverlay::UncoveredFlag, AnimatorParameterType::Bool);
  return clips;
}

struct BlockerClicks : Behaviour, IPointerClickHandler {
  void OnPointerClick(PointerEventData*) override { TutorialOverlay::Instance()->OnBlockerClicked(); }
};

void BuildLeaveDialog(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&DialogPopup::FinishHide);
  // Stays visible when a view of the scene hides the menu.
  object.GetComponent<CanvasGroup>()->IgnoreParentGroups = true;
  AddCanvas(object, TutorialOverlay::RaisedOrder + 2);
  Ui::OwnEntity(object);
  object.AddComponent<LeaveTutorialDialog>();
  auto dialog = object.AddComponent<DialogPopup>();
  Ui::Column(object, "Body", [&](GameObject& body) {
    Ui::Place(body, {0.5f, 0.5f}, {}, {600, 0});
    UiSurface::Window(body);
    BoxLayout::Stack(body, Gap::Groups)->SetSpacing(Gap::Inside);
    FitHeight(body);
    dialog->MessageText = Ui::Label(body, "Message", "tutorial.leave_question");
    dialog->FirstButton = Ui::MakeMain(Ui::AddButton(body, "Stay", "tutorial.stay"));
    dialog->SecondButton = Ui::AddButton(body, "Leave", "tutorial.leave");
  });
}

void AddTutorialOverlay(MenuScene& scene) { Ui::Child(*scene.Cover, "Tutorial", &BuildTutorialOverlay); }
MENU_PART(900, AddTutorialOverlay);

}  // namespace

void BuildTutorialOverlay(GameObject& object) {
  auto overlay = object.AddComponent<TutorialOverlay>();
  object.AddComponent<Animator>()->Controller = FadeClips(true);
  overlay->ViewCameraPrefab = GameObject::Prefab("TutorialCamera", [](GameObject& camera) {
                                // The prefab is inactive, so an instance does not draw before it
                                // is switched on.
                                camera.SetActive(false);
                                // Draws over the picture of the main camera.
                                camera.AddComponent<Camera>()->ClearFlags = CameraClear::Depth;
                              })->GetComponent<Camera>();

  overlay->Root = Ui::Hidden(object, "Root", [&](GameObject& root) {
    // The orders form layers: if RaisedOrder were 100, the backdrop and blocker would be at 99,
    // the raised targets at 100, the panels at 101 and the leave dialog at 102.
    AddCanvas(root, TutorialOverlay::RaisedOrder - 1);
    Ref<Image> dimLayer = Ui::Picture(root, "Backdrop");
    dimLayer->SetMaterial(New<Material>(Shader::Find(dimShader)));
    overlay->Backdrop = dimLayer->GetGameObject();
    overlay->DimGroup = overlay->Backdrop->AddComponent<CanvasGroup>();
    // The image is invisible but still receives clicks. It lies below the raised targets, so it
    // gets the clicks that miss them.
    overlay->Blocker = Ui::Add<Image>(root, "Blocker", [](Image& image) {
                         image.SetColor(Color::Clear);
                         image.GetGameObject()->AddComponent<BlockerClicks>();
                       })->GetGameObject();

    Ui::Child(root, "Panels", [&](GameObject& panels) {
      overlay->PanelCanvas = AddCanvas(panels, TutorialOverlay::RaisedOrder + 1);
      // Stays visible when a view of the scene hides the menu.
      panels.AddComponent<CanvasGroup>()->IgnoreParentGroups = true;
      panels.AddComponent<Animator>()->Controller = FadeClips(false);
      overlay->Frame = Ui::Add<TargetFrame>(panels, "Frame");
      UiSurface::Frame(*overlay->Frame->GetGameObject(), UiSurface::Main, 4);
      Ui::Place(*overlay->Frame->GetGameObject(), {0.5f, 0.5f}, {}, {});
      UiExt::SetActive(overlay->Frame, false);
      overlay->StepPanel = BuildTutorialStepPanel(*Ui::Column(panels, "Step"), dimLayer->Material());
      overlay->MessagePanel = BuildMessagePanel(*Ui::Column(panels, "Message"));
      overlay->ExemptButton =
          EntityEvents::AddButton<TutorialStepRequestCloseEvent>(panels, "Skip", "tutorial.leave")->GetGameObject();
      overlay->ExemptButton->GetComponent<Button>()->OnClick.Wire(overlay, &TutorialOverlay::ReleaseFocus);
      Ui::Place(*overlay->ExemptButton, {1, 0}, {-168, 32}, {304, 40});
      Ui::OwnEntity(*overlay->ExemptButton);
    });
  });
  // Stands beside Root and not inside it. Finish deactivates Root and a pause switches off the
  // raycasters below it, and the dialog must stay usable through both.
  Ui::Child(object, "LeaveDialog", &BuildLeaveDialog);
}

}  // namespace game
