/*
 * Runs the speech bubble of a step, the message with buttons, the frame around a target and the
 * object that can end a step. A step panel takes its data in SetStep and starts with Open, which
 * reads the stored step and so must come second. It ends with Close, which calls the two stored
 * callbacks, or with ReleaseStep, which hands back the entity that still waits for its end. A view
 * of the scene changes the camera and the menu's alpha, and both endings put them back through
 * End3DView. The panels use TutorialOverlay::Instance() without a null check, so they need a live
 * overlay.
 */
#include "ui/tutorial/tutorial_panels.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "model/vehicle/shown_vehicle.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/machine/application.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "services/math/game_layers.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/layout/sideways_slide.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_window.h"
#include "ui/text/typewriter_text.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

constexpr float MarkerDelay = 0.6f;  // seconds; the camera moves during this time

// Callers check for null, which is the result while no menu exists.
Ref<CanvasGroup> MenuGroup() {
  auto menu = ScreenStateManager::Instance();
  return menu ? menu->GetComponent<CanvasGroup>() : nullptr;
}

}  // namespace

void TutorialStepPanel::Awake() {
  ContinueButton->OnClick.AddListener(this, &TutorialStepPanel::Close);
  // Update changes the colour and blur in place, so the panel works on its own copy and leaves the
  // material it was given unchanged.
  TintMaterial = Instantiate(TintMaterial);
}

void TutorialStepPanel::SetStep(const std::shared_ptr<TutorialStepData>& data) {
  // Must run before `step` is replaced, because the listener sits on the button of the old step.
  UnbindStepButton();
  Destroy3DView();
  step = data;
  UpdateStep(*step);
  Typewriter->SetText(step->Text);
  SetWideLayout(step->WideLayout);
  UiExt::SetActive(PageLabel, step->PageCount > 1);
  // The second of five steps shows "2 / 5"; a step that stands alone hides the label.
  PageLabel->SetContent(FormatText("{0} / {1}", step->PageIndex, step->PageCount));
  UiExt::SetActive(Icon, !step->IconKey.empty());
  if (!step->IconKey.empty()) Icon->SetKey(step->IconKey);
  UiExt::SetActive(ContinueButton, continueOnClick);
  if (!continueOnClick) return;
  ContinueButton->SetInteractable(true);
  TutorialOverlay::Instance()->AllowButton(ContinueButton);
}

// Replaces only the entity and the rule for clicks. An open panel keeps its text, button and
// anchor, which come from `step`.
void TutorialStepPanel::UpdateStep(const TutorialStepData& data) {
  stepEntity = data.Entity;
  continueOnClick = data.ContinueOnClick;
}

void TutorialStepPanel::SetWideLayout(bool isWide) {
  NarrowLayoutObject->SetActive(!isWide);
  WideLayoutObject->SetActive(isWide);
  GetComponent<LayoutGroup>()->SetChildAlignment(isWide ? TextAnchor::UpperLeft : TextAnchor::MiddleLeft);
}

void TutorialStepPanel::Open() {
  GetGameObject()->SetActive(true);
  Typewriter->Restart();
  // CloseDelay counts from here, not from SetStep.
  elapsed = 0;
  BindStepButton();
  Begin3DView();
}

void TutorialStepPanel::BindStepButton() {
  if (!step->Button) return;
  step->Button->OnClick.AddListener(this, &TutorialStepPanel::Close);
  TutorialOverlay::Instance()->AllowButton(step->Button);
  step->Button->SetInteractable(true);
}

// Also runs before the first SetStep, when `step` is still null.
void TutorialStepPanel::UnbindStepButton() {
  if (step && step->Button) step->Button->OnClick.RemoveListener(this, &TutorialStepPanel::Close);
}

void TutorialStepPanel::Close() {
  End3DView();
  UnbindStepButton();
  // Both callbacks are taken out before either is called, so a callback can set new ones for the
  // next step without losing them, and a repeated Close does not call the old ones again. OnClosed
  // runs before AfterClosed. `stepEntity` stays set, so ReleaseStep can still return it.
  const auto callbacks = {std::exchange(OnClosed, nullptr), std::exchange(AfterClosed, nullptr)};
  for (auto& callback : callbacks) {
    if (callback) callback();
  }
}

// After a match, ReleaseStep returns null, so its caller has no entity left to notify.
bool TutorialStepPanel::ForgetEntity(const std::shared_ptr<IEntity>& entity) {
  if (stepEntity != entity) return false;
  stepEntity = nullptr;
  return true;
}

// Ends the step without calling the callbacks: AfterClosed is dropped, and OnClosed stays set
// until Close or ClearClosedCallback. A second call returns null.
std::shared_ptr<IEntity> TutorialStepPanel::ReleaseStep() {
  UnbindStepButton();
  Destroy3DView();
  AfterClosed = nullptr;
  return std::exchange(stepEntity, nullptr);
}

void TutorialStepPanel::Update() {
  elapsed += Time::DeltaTime();
  // A click first completes text that is still being typed, and only a later click can close the
  // panel. With a CloseDelay of 1, a click at 0.8 seconds closes nothing even if the text is
  // complete.
  if (Input::GetMouseButtonUp(0) && TutorialOverlay::Instance()->TakesClicks()) {
    if (Typewriter->IsRunning()) return Typewriter->Complete();
    if (continueOnClick && elapsed > CloseDelay) Close();
    return;
  }
  if (InputNames::Button2Down() && CanSkip()) Skip();
  FollowAnchor();
  // Tint and blur follow the fade of the overlay's canvas: an alpha of 1 gives an opacity of 0.5
  // and a blur of 7, and an alpha of 0.5 gives 0.25 and 3.5.
  const float alpha = TutorialOverlay::Instance()->PanelCanvas->GetComponent<CanvasGroup>()->Alpha;
  TintMaterial->SetColor(TutorialOverlay::TintProperty, {0, 0, 0, alpha * 0.5f});
  TintMaterial->SetFloat(TutorialOverlay::BlurProperty, alpha * 7);
}

bool TutorialStepPanel::CanSkip() const {
  return stepEntity && std::ranges::count(Application::Arguments(), SkipSwitch) > 0;
}

void TutorialStepPanel::Skip() {
  // Sent while `stepEntity` is still set, because ReleaseStep empties it. Update checks CanSkip
  // first, so the entity is not null here.
  EngineAccess::SendEventToBoundEntity<StepSkippedEvent>(stepEntity);
  TutorialOverlay::Instance()->Hide();
}

// Runs from Update, so the panel follows an anchor that moves. The pivot is copied too, so the
// panel extends from that position to the same sides as the anchor.
void TutorialStepPanel::FollowAnchor() {
  auto own = GetComponent<RectTransform>();
  if (!step || !step->Anchor) return own->SetPosition({2000, 2000, 0});
  own->SetPivot(step->Anchor->Pivot());
  own->SetPosition(step->Anchor->Position());
}

void TutorialStepPanel::Begin3DView() {
  if (step->Kind != StepKind::SceneView) return;
  // Set before ShowMenuInView, which does nothing outside a view, and even without a slider, so
  // that End3DView restores the menu.
  isViewing = true;
  if (auto slider = FindObjectOfType<CursorVisibility>()) {
    savedViewValue = slider->RestingX();  // the camera may still be moving back from the previous step
    slider->StartTimer(step->ViewValue);
    Ref<Camera> prefab = TutorialOverlay::Instance()->ViewCameraPrefab;
    ViewCamera = Instantiate(prefab, slider->GetTransform());
    ViewCamera->GetTransform()->SetLocalPosition(Vector3::Zero);
    ViewCamera->GetTransform()->SetLocalEulerAngles(Vector3::Zero);
    ViewCamera->Depth = prefab->Depth + 1;
    ViewCamera->CullingMask = ViewCullingMask;
    if (auto scene = slider->GetComponentInChildren<Camera>()) ViewCamera->FieldOfView = scene->FieldOfView;
    UiExt::SetActive(ViewCamera, true);
    CreateMarkers({step->MarksHull ? GameObject::FindWithTag(ModelTags::Hull) : nullptr,
                   step->MarksTurret ? GameObject::FindWithTag(ModelTags::Turret) : nullptr});
  }
  // The alpha must be saved before the menu is hidden; otherwise End3DView would restore 0 and the
  // menu would stay invisible.
  if (auto menu = MenuGroup()) savedUiAlpha = menu->Alpha;
  // A pause can already be on when the panel opens, and then the menu stays visible.
  ShowMenuInView(TutorialOverlay::Instance()->IsPaused);
  InvokeAfter(MarkerDelay, &TutorialStepPanel::ShowMarkers);
}

// Outside a view `savedUiAlpha` can be out of date, so it is not applied.
void TutorialStepPanel::ShowMenuInView(bool isShown) const {
  if (auto menu = isViewing ? MenuGroup() : nullptr) menu->Alpha = isShown ? savedUiAlpha : 0;
}

void TutorialStepPanel::CreateMarkers(const std::vector<Ref<GameObject>>& targets) {
  for (auto& target : targets) {
    // Null stands for a part that the step does not mark or that was not found.
    if (!target) continue;
    Ref<GameObject> marker =
        step->MarkerPrefab ? Instantiate(step->MarkerPrefab) : GameObject::Create("TutorialMarker");
    // A camera whose culling mask includes the target then includes the marker as well.
    marker->Layer = target->Layer;
    Ref<Transform> place = marker->GetTransform();
    place->SetParent(target->GetTransform(), false);
    place->SetLocalScale(Vector3::One);
    place->SetLocalRotation(Quaternion::Identity);
    place->SetLocalPosition(Vector3::Zero);
    // Links the markers in a chain: if hull and turret are both marked, the turret's marker
    // becomes a child of the hull's.
    if (!Markers.empty()) place->SetParent(Markers.back()->GetTransform());
    marker->Send(StepMarkerPlaced{target});
    Markers.push_back(marker);
  }
  for (auto& marker : Markers) marker->SetActive(false);
}

void TutorialStepPanel::ShowMarkers() {
  Debug::Log("The tutorial marks the vehicle");
  for (auto& marker : Markers) {
    // A marker hangs on a scene object and can disappear with it before the delay is over.
    if (!marker) continue;
    marker->SetActive(true);
    if (auto animator = marker->GetComponent<Animator>()) animator->SetBool(ShownFlag, true);
  }
}

// Close and Destroy3DView both come here, and the flag lets only the first call restore the camera
// and the menu. CancelInvoke stops ShowMarkers if the step ends within MarkerDelay. The markers
// are told about the end but stay until Destroy3DView.
void TutorialStepPanel::End3DView() {
  if (!std::exchange(isViewing, false)) return;
  CancelInvoke();
  if (auto slider = FindObjectOfType<CursorVisibility>()) slider->StartTimer(savedViewValue);
  if (auto menu = MenuGroup()) menu->Alpha = savedUiAlpha;
  for (auto& marker : Markers) {
    if (marker) marker->Send(StepMarkerEnded{});
  }
}

// Leaves ViewCamera null and Markers empty, so it can be called again, and the next view starts a
// new chain of markers.
void TutorialStepPanel::Destroy3DView() {
  End3DView();
  if (auto camera = std::exchange(ViewCamera, nullptr)) Destroy(camera->GetGameObject());
  for (auto& marker : std::exchange(Markers, {})) {
    if (marker) Destroy(marker);
  }
}

void TargetFrame::Update() {
  // Without a target, the frame keeps its last place and size.
  if (!Target) return;
  auto own = GetComponent<RectTransform>();
  own->SetPivot(Target->Pivot());
  own->SetPosition(Target->Position());
  own->SetSizeDelta({Target->Rect().Width, Target->Rect().Height});
}

void StepCompletion::Begin(IEntity& step) {
  Entity = step.Share();
  GetGameObject()->SetActive(true);
  // The object can still be inactive because of an inactive parent. The step then completes at
  // once instead of waiting for an object that does not run.
  if (!GetGameObject()->ActiveInHierarchy()) Complete();
}

void StepCompletion::Finish() {
  // Only the first call counts. During a Delay of 2 seconds, further calls neither restart the
  // wait nor shorten it, because Complete checks Done as well.
  if (std::exchange(Done, true)) return;
  CancelInvoke();
  Delay != 0 ? InvokeAfter(Delay, &StepCompletion::HideNow) : HideNow();
}

void StepCompletion::HideNow() {
  TutorialOverlay::Instance()->Hide();
  GetGameObject()->SetActive(false);
}

void StepCompletion::Complete() {
  if (Done) return;
  EventDispatch::ScheduleNew<StepConfirmedEvent>();
  // Makes Finish hide the overlay at once.
  Delay = 0;
  Finish();
}

void MessagePanel::Show(std::shared_ptr<IEntity> entity, bool flag) {
  pendingEntity = std::move(entity);
  flagged = flag;
  GetGameObject()->SetActive(true);
  Type((flag ? FlaggedTextKey : PlainTextKey).Text());
  // Later and Confirm belong to the second page and stay hidden until OnMore. Later does the same
  // as Close.
  const std::tuple<Ref<Button>, bool, void (MessagePanel::*)()> buttons[] = {
      {CloseButton, true, &MessagePanel::OnClose},
      {MoreButton, flag, &MessagePanel::OnMore},
      {AlternateButton, true, &MessagePanel::OnAlternate},
      {LaterButton, false, &MessagePanel::OnClose},
      {ConfirmButton, false, &MessagePanel::OnConfirm}};
  for (auto& [button, isShown, action] : buttons) {
    UiExt::SetActive(button, isShown);
    // The panel is reused, so without this each Show would add another call per click.
    button->OnClick.RemoveAllListeners();
    button->OnClick.AddListener(this, action);
    button->SetInteractable(true);
  }
  CloseButton->GetComponentInChildren<Text>(true)->SetContent((flag ? CloseLabelKey : PlainCloseKey).Text());
}

void MessagePanel::Type(std::string_view text) {
  Typewriter->SetText(text);
  Typewriter->Restart();
}

void MessagePanel::OnClose() { TutorialOverlay::Instance()->Hide(); }

void MessagePanel::OnMore() {
  if (!flagged) return;
  for (auto& button : {CloseButton, MoreButton, AlternateButton}) UiExt::SetActive(button, false);
  Type(SecondPageKeyA.Text() + "\n\n" + SecondPageKeyB.Text());
  for (auto& button : {LaterButton, ConfirmButton}) UiExt::SetActive(button, true);
}

void MessagePanel::OnAlternate() {
  UiExt::SetActive(AlternateButton, false);
  Type(AlternateTextKey.Text());
}

void MessagePanel::OnConfirm() {
  if (!pendingEntity) return;
  // Empties `pendingEntity` before the overlay hides, so Hide returns null and the entity does not
  // count as closed too. A second click finds null and does nothing.
  EngineAccess::SendEventToBoundEntity<MessageConfirmedEvent>(std::exchange(pendingEntity, nullptr));
  TutorialOverlay::Instance()->Hide();
}

std::shared_ptr<IEntity> MessagePanel::Hide() {
  GetGameObject()->SetActive(false);
  return std::exchange(pendingEntity, nullptr);
}

/// Makes the column a speech bubble that is as high as its parts. The text has space for three lines before it is
/// typed.
static Ref<TypewriterText> MakeBubble(GameObject& column, float width) {
  constexpr float threeLines = 72;
  Ui::Place(column, {0.5f, 0.5f}, {}, {width, 0});
  BoxLayout::Stack(column, Gap::Groups)->SetSpacing(Gap::Inside);
  FitHeight(column);
  column.SetActive(false);
  const Ref<Text> text = Ui::Label(column, "Text");
  text->SetAlignment(TextAnchor::UpperLeft);
  text->GetGameObject()->AddComponent<LayoutElement>()->SetMinHeight(threeLines);
  return text->GetGameObject()->AddComponent<TypewriterText>();
}

Ref<TutorialStepPanel> BuildTutorialStepPanel(GameObject& column, const Ref<Material>& tint) {
  // Lets clicks pass through the bubble's background to what lies behind it.
  UiSurface::Window(column)->RaycastTarget = false;
  auto panel = column.AddComponent<TutorialStepPanel>();
  panel->TintMaterial = tint;
  // A mask with one bit, so the camera of a view draws only this layer.
  panel->ViewCullingMask = 1 << ObjectLayers::ShownVehicle;
  // Adds a strip 4 units thick along one side, outside the column's layout. SetWideLayout shows
  // one of the two strips.
  auto addEdge = [&](const char* name, RectTransform::Edge side) {
    const Ref<Image> edge = Ui::Picture(column, name);
    edge->SetColor(UiSurface::Main);
    edge->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(side, 0, 4);
    return edge->GetGameObject();
  };
  panel->NarrowLayoutObject = addEdge("NarrowEdge", RectTransform::Edge::Left);
  panel->WideLayoutObject = addEdge("WideEdge", RectTransform::Edge::Top);
  panel->Icon = Ui::Icon(column, "Icon");
  panel->Typewriter = MakeBubble(column, 480);
  panel->PageLabel = Ui::Note(column, "Page");
  panel->ContinueButton = Ui::MakeMain(Ui::AddButton(column, "Continue", "tutorial.continue"));
  return panel;
}

Ref<MessagePanel> BuildMessagePanel(GameObject& column) {
  UiSurface::Window(column);
  auto panel = column.AddComponent<MessagePanel>();
  panel->Typewriter = MakeBubble(column, 640);
  panel->MoreButton = Ui::MakeMain(Ui::AddButton(column, "More", "tutorial.message.more"));
  panel->AlternateButton = Ui::AddButton(column, "Alternate", "tutorial.message.ask");
  // Has no text key here because Show sets the label, which depends on the flag.
  panel->CloseButton = Ui::AddButton(column, "Close");
  panel->ConfirmButton = Ui::MakeMain(Ui::AddButton(column, "Confirm", "tutorial.message.confirm"));
  panel->LaterButton = Ui::AddButton(column, "Later", "tutorial.message.not_now");
  return panel;
}

}  // namespace game
