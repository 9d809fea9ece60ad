/*
 * Shows a single shared tooltip for many sources. A TooltipSource measures how long the pointer
 * rests and then calls the presenter, which converts the screen point to local coordinates and
 * lets the view create, size and place the content. ShownCount numbers the showings, so that a
 * source only hides the tooltip while its own showing is the latest. When a key opens a tooltip
 * with controls, the selection moves into the tooltip, and Hide can give it back to the opener.
 */
#include "ui/tooltips/tooltip.h"

#include "framework/engine/event_dispatch.h"
#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"
#include "ui/animation/clips.h"

namespace game {

static PerRun<Ref<TooltipPresenter>> presenter;
static PerRun<Ref<Selectable>> opener;  // control with which a key has opened the tooltip; null after a click

/// Returns false for content whose only selectable objects are bars that show a value.
static bool HasControls(const GameObject& content) {
  return std::ranges::any_of(content.GetComponentsInChildren<Selectable>(true), [](const Ref<Selectable>& control) {
    return control->Navigation().Mode != NavigationMode::None;
  });
}

/// Returns the selected control if a key opens a tooltip with controls.
static Ref<Selectable> FindOpener(const Ref<GameObject>& prefab) {
  const Ref<EventSystem> system = EventSystem::Current();
  if (!system || !system->ShowsSelection || !prefab || !HasControls(*prefab)) return nullptr;
  const Ref<GameObject> selected = system->CurrentSelectedGameObject();
  return selected ? selected->GetComponent<Selectable>() : nullptr;
}

static void SelectFirstControl(const GameObject& content) {
  const auto controls = content.GetComponentsInChildren<Selectable>();
  const auto first = std::ranges::find_if(controls, &Selectable::IsInteractable);
  if (first != controls.end()) (*first)->Select();
}

/// Selects the opener again if the tooltip contains the selected control.
static void ReturnSelection(const TooltipView& view) {
  // Forgotten in any case, so that a later Hide cannot select an outdated control.
  const Ref<Selectable> before = std::exchange(*opener, nullptr);
  const Ref<EventSystem> system = EventSystem::Current();
  if (!before || !before->IsActiveAndEnabled() || !system) return;
  const Ref<GameObject> selected = system->CurrentSelectedGameObject();
  if (selected && selected->GetTransform()->IsChildOf(view.GetTransform())) before->Select();
}

void TooltipView::Awake() { GetGameObject()->SetActive(false); }

void TooltipView::Show(const Vector3& point, const Boxed& content, const Ref<GameObject>& prefab, bool showMarker) {
  SetMarkerActive(showMarker);
  auto rectangle = GetComponent<RectTransform>();
  rectangle->SetAnchoredPosition({point.X, point.Y});
  // Stores the original height at the first showing. Each showing starts from MaxWidth and this
  // height, so the size of the previous content does not carry over.
  if (height == 0) height = rectangle->SizeDelta().Y;
  rectangle->SetSizeDelta({MaxWidth, height});

  // Content that Hide has scheduled for destruction can still be here while its animation runs.
  if (CurrentContent) Destroy(CurrentContent);
  CurrentContent = Instantiate(prefab ? prefab : DefaultContentPrefab, GetTransform());
  CurrentContent->GetComponent<ITooltipContent>()->SetContent(content);
  CurrentContent->SetActive(true);
  // A tooltip without controls ignores the pointer. Otherwise it would hide itself when it opens under the pointer.
  if (auto group = GetComponent<CanvasGroup>()) group->BlocksRaycasts = HasControls(*CurrentContent);
  GetGameObject()->SetActive(true);
  // Calculates the layout now. Without this, the size read below would not yet fit the new
  // content.
  Canvas::ForceUpdateCanvases();

  const Vector2 size = CurrentContent->GetComponent<RectTransform>()->Rect().Size();
  if (CurrentContent->GetComponent<ContentSizeFitter>()) rectangle->SetSizeDelta({MaxWidth, size.Y});
  // Narrows the tooltip only if the content is clearly smaller. With a MaxWidth of 400 and a
  // WidthMargin of 20, content 300 wide gives a width of 300, but content 390 wide leaves 400.
  if (MaxWidth - WidthMargin > size.X) rectangle->SetSizeDelta({size.X, rectangle->SizeDelta().Y});
  Place(point);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

/// Places the tooltip below and to the right of the pointer. If there is no space, places the tooltip on the left or
/// above.
void TooltipView::Place(const Vector3& point) {
  auto rectangle = GetComponent<RectTransform>();
  const Vector2 canvas = Canvas::NearestTo(*GetGameObject())->GetComponent<RectTransform>()->Rect().Size();
  Vector2 size{rectangle->Rect().Width, rectangle->Rect().Height};
  // The point is measured from the centre of the canvas, so the edges lie at half its size. On a
  // canvas of 1920 x 1080, a tooltip of 300 x 200 at (800, -400) would reach x = 1100 and y =
  // -600, beyond 960 and -540. So it opens to the left and upwards, with the pivot (1, 0).
  bool opensLeft = point.X + size.X > canvas.X / 2;
  bool opensUp = point.Y - size.Y < -canvas.Y / 2;
  rectangle->SetPivot({opensLeft ? 1.0f : 0.0f, opensUp ? 0.0f : 1.0f});
  rectangle->SetAnchoredPosition({point.X + (opensLeft || opensUp ? 0 : PointerOffset), point.Y});
}

void TooltipView::SetMarkerActive(bool value) {
  if (Marker) {
    Marker->SetActive(value);
  } else {
    auto parent = GetTransform()->Parent();
    Debug::LogWarning(FormatText("The tooltip {0} below {1} has no marker", Name(), parent ? parent->Name() : ""),
                      this);
  }
}

void TooltipView::Hide() {
  if (!CurrentContent) return;
  if (auto group = CurrentContent->GetComponent<CanvasGroup>()) group->Interactable = false;
  // An inactive object plays no animation, so there is nothing to wait for.
  if (!GetGameObject()->ActiveSelf()) return Destroy(CurrentContent);
  auto animator = GetComponent<Animator>();
  animator->SetBool(ShownFlag, false);
  // The content stays for the length of the current animator state, so that the tooltip does not
  // become empty while it disappears.
  Destroy(CurrentContent, animator->GetCurrentAnimatorStateInfo(0).Length);
}

void TooltipPresenter::Awake() { presenter = Ref<TooltipPresenter>(this); }
Ref<TooltipPresenter> TooltipPresenter::Instance() { return *presenter; }

void TooltipPresenter::ShowAt(const Vector3& screenPoint, const Boxed& content, const Ref<GameObject>& prefab,
                              bool showMarker) {
  Visible = true;
  // Counted even if the conversion below fails, because BeginShow has already reserved this number
  // for the source.
  ++ShownCount;
  opener = FindOpener(prefab);
  Vector2 point = static_cast<Vector2>(screenPoint), local;
  if (*opener) {  // the pointer can be anywhere
    const Ref<RectTransform> place = (*opener)->GetRectTransform();
    // Uses the centre of the selected control instead.
    point = static_cast<Vector2>(place->TransformPoint(place->Rect().Center()));
  }
  if (!RectTransformUtility::ScreenPointToLocalPointInRectangle(GetComponent<RectTransform>(), point, nullptr, local))
    return;
  View->Show({local.X, local.Y, 0}, content, prefab, showMarker);
  if (*opener) SelectFirstControl(*View->CurrentContent);
}

void TooltipPresenter::Hide() {
  HiddenTimer = 0;
  RecentlyHidden = true;
  Visible = false;
  // Has to come before the view hides its content, which disables and destroys the controls among
  // which the selected one is searched.
  ReturnSelection(*View);
  View->Hide();
}

void TooltipPresenter::Update() {
  if (Visible || !RecentlyHidden) return;
  HiddenTimer += Time::DeltaTime();
  // Until then, sources without their own delay wait only for QuickDelay, so moving from one to
  // the next shows tooltips faster.
  if (HiddenTimer > RecentHideWindow) RecentlyHidden = false;
}

void TooltipSource::FillMissing(std::string& text, const LocalizedKey& key) {
  // A text that is already set wins over the key.
  if (text.empty() && !key.Key.empty()) text = key.Text();
}
void TooltipSource::Start() { FillMissing(Text, Key); }

void TooltipSource::SetData(Boxed data) {
  if (!AcceptsData) throw InvalidOperationError("the tooltip of " + Name() + " can only show texts");
  Data = std::move(data);
}

void TooltipSource::Update() {
  if (!ShowsSomething() || !IsOn) return;
  // This also clears isHovering, so the tooltip does not open again until a new hover begins.
  if (Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1)) HideTooltip();
  if (!isHovering || isShown) return;

  Vector3 pointer = Input::MousePosition();
  // Only a resting pointer opens the tooltip: each movement starts the wait again.
  if (pointer != lastPointer) hoverTimer = 0;
  lastPointer = pointer;
  hoverTimer += Time::DeltaTime();

  auto shared = TooltipPresenter::Instance();
  if (!shared) return;  // a battle has no tooltips
  float wait = UseOwnDelay ? OwnDelay : shared->RecentlyHidden ? shared->QuickDelay : shared->Delay;
  if (hoverTimer >= wait) ShowTooltip(pointer);
}

bool TooltipSource::BeginShow() {
  // isShown stays false and the hover time is kept, so Update tries again in the next frame.
  if (EventDispatch::ScheduleNew<PointerBlockQuery>().Blocked) return false;
  // Predicts the number that ShowAt assigns, so ShowAt has to follow directly. If the count is 4,
  // this source gets 5. When another source then raises it to 6, HideTooltip of this one leaves
  // the tooltip open.
  shownNumber = TooltipPresenter::Instance()->ShownCount + 1;
  return isShown = true;
}

void TooltipSource::ShowTooltip(const Vector3& pointer) {
  if (!BeginShow()) return;
  auto shared = TooltipPresenter::Instance();
  if (AcceptsData) {
    shared->ShowAt(pointer, Data ? Data : Boxed(Text), ContentPrefab, ShowMarker);
  } else {
    // The empty prefab makes the view use DefaultContentPrefab.
    shared->ShowAt(pointer, Text, {}, ShowMarker);
  }
}

void TooltipSource::HideTooltip() {
  isHovering = false;
  hoverTimer = 0;
  // The hover state above is reset even if this source has shown nothing.
  if (!std::exchange(isShown, false)) return;
  // May be null: at the end of a scene the presenter can be destroyed first.
  auto shared = TooltipPresenter::Instance();
  if (shared && shared->ShownCount == shownNumber) shared->Hide();  // otherwise another view's content is visible
}

void TitledTooltipSource::Start() {
  TooltipSource::Start();
  FillMissing(Title, TitleKey);
}

void TitledTooltipSource::ShowTooltip(const Vector3& pointer) {
  if (!BeginShow()) return;
  // Title and text travel as one value, so the content prefab has to accept a TitledText. Data is
  // not used here.
  TooltipPresenter::Instance()->ShowAt(pointer, TitledText{Title, Text}, AcceptsData ? ContentPrefab : nullptr, true);
}

}  // namespace game
