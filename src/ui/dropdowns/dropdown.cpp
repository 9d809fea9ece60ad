/*
 * A dropdown whose list creates only as many rows as fit its viewport and reuses them while
 * scrolling. The model holds the options and the selection; each change makes the list resize its
 * content, scroll to a new selection and refill its rows. The popup around it opens and closes by
 * transparency, and while open it fits itself to the free space every frame. A chosen row closes
 * the popup before the callback hears of it.
 */
#include "ui/dropdowns/dropdown.h"

#include <algorithm>

#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"

namespace game {

Ref<OptionListView> OptionListView::Build(GameObject& scrollView, const Ref<GameObject>& rowContent) {
  auto scroll = scrollView.GetComponent<ScrollRect>();
  if (!scroll) scroll = WidgetTree::BuildScrollView(scrollView);
  auto view = scroll->Content->GetGameObject()->AddComponent<OptionListView>();
  view->RowPrefab = VirtualListRow::Prefab();
  view->RowContentPrefab = rowContent ? rowContent : TextOptionRow::Prefab();
  view->Viewport = scroll->Viewport;
  view->RowHeight = 40;
  view->Spacing = 0;
  return view;
}

void OptionListView::Awake() { content = WidgetTree::RectOf(GetGameObject()); }

void OptionListView::OnEnable() {
  // A model already on this object is shared with whoever filled it; otherwise the list brings its
  // own.
  model = GetComponent<IOptionList>();
  if (!model) model = GetGameObject()->AddComponent<OptionListModel>();
  model->ChangedEvent().AddListener(this, &OptionListView::OnModelChanged);
  OnModelChanged();
}

void OptionListView::OnDisable() {
  // Forgetting the last selection makes it count as new at the next activation, so the list
  // scrolls to it again.
  scrolledTo = {};
  if (model) model->ChangedEvent().RemoveListener(this, &OptionListView::OnModelChanged);
  content->SetAnchoredPosition({});
  content->SetSizeWithCurrentAnchors(RectTransform::Axis::Vertical, 0);
}

void OptionListView::Refresh() {
  // This comes first, because it sets the visibleRowCount that UpdateRows relies on.
  CreateRows();
  UpdateRows();
}

void OptionListView::OnModelChanged() {
  ResizeContent();
  // Must be read before scrolledTo is overwritten. A change that keeps the selection then leaves
  // the player's scroll position alone.
  const bool isNew = !model->IsSelected(scrolledTo);
  scrolledTo = model->Selected();
  if (!model->Selected()) return;
  if (isNew) ScrollToSelected();
  UpdateRows();
  auto row = std::ranges::find_if(rows, [&](auto& each) { return model->IsSelected(each->Data); });
  if (row != rows.end()) (*row)->SelectAndNotify(false);
}

void OptionListView::OnRowSelected(const Ref<VirtualListRow>& row) {
  if (selectedRow) selectedRow->Deselect();
  selectedRow = row;
  scrolledTo = row->Data;  // the row is in view already
}

void OptionListView::ResizeContent() {
  Rect view = Viewport->Rect();
  // There is no spacing after the last row, so one is taken off.
  auto height = static_cast<float>(OptionCount() * Pitch() - Spacing);
  content->SetSizeWithCurrentAnchors(RectTransform::Axis::Horizontal, view.Width - 1);
  content->SetSizeWithCurrentAnchors(RectTransform::Axis::Vertical, height);
  // After the options have shrunk, the old position may lie beyond the end and would show an empty
  // view.
  if (content->AnchoredPosition().Y > height) content->SetAnchoredPosition({});
}

void OptionListView::ScrollToSelected() {
  if (content->AnchoredPosition().Y < 0) content->SetAnchoredPosition({});
  int index = model->Selected() ? model->IndexOf(model->Selected()) : -1;
  if (index < 0) return;
  auto top = static_cast<float>(index * Pitch());
  float belowEdge = top - content->AnchoredPosition().Y;
  float viewHeight = Viewport->Rect().Height;
  // A row that is wholly in view needs no scrolling. With rows of 40, a view of 200 and a position
  // of 100, row 6 starts at 240, which is 140 below the edge, and ends at 180, so it stays.
  if (belowEdge >= 0 && RowHeight + belowEdge <= viewHeight) return;
  // Row 8 would start at 320, but with 10 rows of 40 the content ends at 400, so the position
  // stops at 400 - 200 = 200.
  content->SetAnchoredPosition({0, std::max(0.0f, std::min(top, content->Rect().Height - viewHeight))});
  if (auto scroll = GetComponentInParent<ScrollRect>()) scroll->StopMovement();
}

void OptionListView::CreateRows() {
  // Two more than fit, for the rows cut off at the top and bottom: a view of 200 with a pitch of
  // 40 gets 5 + 2 = 7, or fewer if there are fewer options. Existing rows are kept for reuse.
  visibleRowCount = std::min(TruncToInt32(Viewport->Rect().Height / Pitch()) + 2, OptionCount());
  while (std::ssize(rows) < visibleRowCount) {
    auto row = Instantiate(RowPrefab, content);
    row->SetContent(Instantiate(RowContentPrefab)->GetTransform());
    rows.push_back(row);
    auto rect = WidgetTree::RectOf(row);
    rect->SetAnchorMin({0, 1});
    rect->SetAnchorMax({0, 1});
    rect->SetPivot({0, 1});
  }
}

void OptionListView::UpdateRows() {
  // At a position of 100 with a pitch of 40, the first row shows option 2. Truncation goes towards
  // zero, so a pull above the top by less than one pitch still gives 0 and is not reset.
  int first = TruncToInt32(content->AnchoredPosition().Y / Pitch());
  if (first < 0) {
    content->SetAnchoredPosition({});
    first = 0;
  }
  // Near the end fewer options remain than rows: with 10 options, 7 rows and first at 5, only 5
  // rows are used and the others are hidden.
  int count = std::min(visibleRowCount, std::max(0, OptionCount() - first));
  for (int i = 0; i < std::ssize(rows); ++i) {
    auto row = rows[i];
    UiExt::SetActive(row, i < count);
    if (i >= count) continue;
    auto rect = WidgetTree::RectOf(row);
    rect->SetAnchoredPosition({0, static_cast<float>(-(first + i) * Pitch())});
    rect->SetSizeDelta({Viewport->Rect().Width, static_cast<float>(RowHeight)});
    row->SetData(At(model->Options(), first + i));
    // A reused row may still look as it did for another option, so both cases must be set.
    model->IsSelected(row->Data) ? row->Select() : row->Deselect();
  }
}

Ref<GameObject> TextOptionRow::Prefab() {
  return GameObject::Prefab("TextOptionRow", [](GameObject& object) {
    Ui::Fill(object);
    const auto label = object.AddComponent<TextOptionRow>()->Label = Ui::Label(object, "Text");
    Ui::Inset(*label->GetGameObject(), Gap::Inside, Gap::Inside);
  });
}

// The option must be a string. Line breaks become spaces to keep the row at one line.
void TextOptionRow::SetData(const Boxed& option) { Label->SetContent(ReplaceAll(option.As<std::string>(), "\n", " ")); }

constexpr float ArrowWidth = 48;

void DropdownPopup::BuildParts(const Ref<GameObject>& rowContent) {
  GameObject& object = *GetGameObject();
  UiSurface::Control(object);
  ClickedControls::Add<Button>(object);
  Label = Ui::Label(object, "Label");
  Label->SetLineBreaks(false);
  Ui::Inset(*Label->GetGameObject(), Gap::Inside, ArrowWidth);
  const Ref<SpriteByKeyImage> arrow = Ui::Icon(object, "Arrow");
  arrow->Key = "down";
  Ui::Place(*arrow->GetGameObject(), {1, 0.5f}, {-ArrowWidth / 2, 0}, {16, 16});
  ControlLook::AddTo(object, {Label, arrow->GetComponent<Image>()});
  object.Child("Popup", [&](GameObject& panel) {
    auto rect = Ui::Place(panel, {0.5f, 0.5f}, {}, {});  // below the button, in front of other controls
    rect->SetAnchorMin({0, 0});
    rect->SetAnchorMax({1, 0});
    rect->SetPivot({0.5f, 1});
    panel.AddComponent<CanvasGroup>();
    auto canvas = panel.AddComponent<Canvas>();
    canvas->OverrideSorting = true;
    canvas->SortingOrder = 100;
    panel.AddComponent<GraphicRaycaster>();
    panel.Child("List", [&](GameObject& list) {
      Ui::Fill(list);
      // The model goes on the same object as the list view, which is where the view looks for it.
      Model = OptionListView::Build(list, rowContent)->GetGameObject()->AddComponent<OptionListModel>();
    });
    UiSurface::Frame(panel, UiSurface::QuietText);  // without a frame, a field below the list looks like another option
  });
}

void DropdownPopup::Awake() {
  auto scroll = GetComponentInChildren<ScrollRect>();
  content = scroll->Content;
  // The scroll view fills the panel, so its parent is what is shown, hidden and resized.
  popup = WidgetTree::RectOf(scroll->GetTransform()->Parent());
  GetComponent<Button>()->OnClick.AddListener(this, &DropdownPopup::ToggleOpen);
  SetOpen(false);
}

void DropdownPopup::SetOpen(bool open) {
  isOpen = open;
  if (!popup) return;  // null before the dropdown was shown for the first time
  open ? BackOverride::Take(this, [this] { SetOpen(false); }) : BackOverride::Leave(*this);
  // The panel stays active and is merely invisible and closed to the pointer. Deactivating it
  // would run OnDisable of the list, which drops the listener and the scroll position.
  auto group = popup->GetComponent<CanvasGroup>();
  group->Alpha = open ? 1 : 0;
  group->Interactable = group->BlocksRaycasts = open;
}

void DropdownPopup::SetSelectedOption(const Boxed& option) {
  Model->SetSelected(option);
  // The text is read back from the model, so the label shows what is really selected.
  Label->SetContent(Model->Selected().ToText());
}

void DropdownPopup::OnRowSelected(const Ref<VirtualListRow>& row) {
  SetOpen(false);
  GetComponent<Button>()->Select();  // otherwise the hidden row would stay selected
  // The callback comes last, so it finds the dropdown closed and may open something else or refill
  // the list.
  ChosenCallback.Invoke(row);
}

void DropdownPopup::Update() {
  if (isOpen) {
    FitPopup();
    bool isPressed = Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1);
    // A press noted in pressedThisFrame or inside the popup is not a press outside. The flag holds
    // for one Update only.
    if ((isPressed && !pressedThisFrame && !pointerInside) || HaveKeysLeft()) SetOpen(false);
  }
  pressedThisFrame = false;
}

/// Whether the keyboard selection has moved to another control. The list then closes, because another dropdown could
/// open in front of it.
bool DropdownPopup::HaveKeysLeft() const {
  const Ref<EventSystem> system = EventSystem::Current();
  const Ref<GameObject> selected = system ? system->CurrentSelectedGameObject() : nullptr;
  return selected && !selected->GetTransform()->IsChildOf(GetTransform());
}

/// Resets the pointer state, because a hidden object gets no OnPointerExit.
void DropdownPopup::OnDisable() {
  SetOpen(false);
  pointerInside = pressedThisFrame = false;
}

/// Places the list below the button. If the list does not fit there and there is more space above, places it above.
void DropdownPopup::FitPopup() {
  // Both distances are measured in the root canvas's own units. Corner 0 is the bottom left of the
  // button, corner 1 its top left.
  const Ref<RectTransform> canvas = WidgetTree::RectOf(Canvas::NearestTo(*GetGameObject())->RootCanvas());
  const std::array<Vector3, 4> corners = WidgetTree::RectOf(GetGameObject())->GetWorldCorners();
  const float below = canvas->InverseTransformPoint(corners[0]).Y - canvas->Rect().YMin();
  const float above = canvas->Rect().YMax() - canvas->InverseTransformPoint(corners[1]).Y;
  const float wanted = std::min(MaxHeight, content->Rect().Height);
  // If 300 is wanted with 120 below and 400 above, the list opens upwards at 300. With only 100
  // above it stays below, cut to 120.
  const bool opensUp = wanted > below && above > below;
  const float height = std::min(wanted, opensUp ? above : below), edge = opensUp ? 1 : 0;
  // Leaving early matters, because the steps below reset the scroll position and would undo the
  // player's scrolling every frame.
  if (popup->SizeDelta().Y == height && popup->AnchorMin().Y == edge) return;
  popup->SetAnchorMin({0, edge});
  popup->SetAnchorMax({1, edge});
  // The pivot is opposite to the anchor: opening upwards, the panel's bottom edge sits on the
  // button's top edge.
  popup->SetPivot({0.5f, 1 - edge});
  WidgetTree::SetHeight(popup, height);
  content->SetAnchoredPosition({});
  // The new height changes which rows are in view, so the selected one is looked for again from
  // the top.
  content->GetComponentInChildren<OptionListView>()->ScrollToSelected();
}

// The index must be a valid position in the options, which therefore cannot be empty.
void OptionDropdown::Setup(const std::vector<std::string>& options, int index) {
  Model->Clear();
  std::vector<Boxed> boxes(options.begin(), options.end());
  Model->AddRangeAndSelect(boxes, At(boxes, index));
  Label->SetContent(options[index]);
}

void OptionDropdown::OnRowSelected(const Ref<VirtualListRow>& row) {
  Boxed chosen = row->Data;  // a copy, because the callback may fill the list again
  DropdownPopup::OnRowSelected(row);
  // Set after the callback, so the label names the clicked option whatever the callback did; an
  // option that is not a string leaves it empty.
  Label->SetContent(chosen.Is<std::string>() ? chosen.As<std::string>() : "");
}

}  // namespace game
