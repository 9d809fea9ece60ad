/*
 * Builds and runs a popup with a search field above a scrolling list of names. `Fill` makes one
 * row per entry, typing hides the rows that do not match, and switching on a row's toggle stores
 * its entry in `Selected`. The search listener is attached in `Open` and detached in `OnDisable`,
 * which also destroys the rows, so the list has to be filled again after it was hidden.
 */
#include "menus/lists/selectable_name_list.h"

#include <algorithm>

#include "platform/ui/input_field.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/toggle.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

Ref<NameRow> NameRowPrefab() {
  return Ui::Prefab<NameRow>("NameRow", [](NameRow& row, GameObject& object) {
    UiSurface::Control(object);
    ClickedControls::Add<Toggle>(object);
    object.AddComponent<LayoutElement>()->SetPreferredHeight(40);
    row.Label = Ui::Label(object, "Label");
    Ui::Inset(*row.Label->GetGameObject(), Gap::Inside, Gap::Inside);
    ControlLook::AddTo(object, {row.Label});
  });
}

}  // namespace

REGISTER(EntryIdList);

void NameRow::Awake() { GetComponent<Toggle>()->OnValueChanged.AddListener(this, &NameRow::Report); }

// Ignores switching off, so the rows that `OnEntrySelected` switches off do not report a selection
// themselves.
void NameRow::Report(bool isOn) {
  if (isOn) OnSelected.Invoke(Entry);
}

void SelectableNameList::Open() {
  PopupBase::Open();
  SearchField->ActivateInputField();
  SearchField->OnValueChanged.AddListener(this, &SelectableNameList::OnSearchChanged);
}

void SelectableNameList::OnDisable() {
  PopupBase::OnDisable();
  // Only the rows go; `Selected` is a copy of the entry and can still be read after the popup has
  // closed.
  if (Scroll && Scroll->Content) ClearRows();
  if (SearchField) SearchField->OnValueChanged.RemoveListener(this, &SelectableNameList::OnSearchChanged);
}

void SelectableNameList::Fill(const std::vector<NameEntry>& entries) {
  ClearRows();
  Selected = {};
  for (const NameEntry& entry : entries) AddRow(entry);
  SearchField->SetText("");
  // Called directly because the listener is attached only while the popup is open, so `SetText`
  // alone may not update `FilterText` and the rows.
  Filter("");
}

void SelectableNameList::AddRow(const NameEntry& entry) {
  auto row = Instantiate(RowPrefab, Scroll->Content);
  row->Entry = entry;
  row->Label->SetContent(entry.Label);
  // The group sits on the content object, where `BuildSelectableNameList` puts it.
  row->GetComponent<Toggle>()->SetGroup(Scroll->Content->GetComponent<ToggleGroup>());
  row->GetGameObject()->SetActive(true);
  row->OnSelected.AddListener(this, &SelectableNameList::OnEntrySelected);
}

void SelectableNameList::OnEntrySelected(const NameEntry& entry) {
  Selected = entry;
  // The toggle group only switches off visible rows.
  for (auto& row : Scroll->Content->GetComponentsInChildren<NameRow>(true)) {
    // Rows are compared by key, so entries that share a key would stay switched on together.
    if (row->Entry.Key != entry.Key) row->GetComponent<Toggle>()->SetIsOn(false);
  }
}

// Looks for the text anywhere in the label, not in the key, and ignores case: "AN" becomes "an"
// and is found in "banana". Rows are hidden and not destroyed, so a selected entry stays selected
// when its row disappears.
void SelectableNameList::Filter(std::string_view text) {
  FilterText = text;
  const std::string wanted = ToLower(FilterText, Culture::Current());
  for (auto& row : Scroll->Content->GetComponentsInChildren<NameRow>(true)) {
    row->GetGameObject()->SetActive(ToLower(row->Entry.Label, Culture::Current()).find(wanted) != std::string::npos);
  }
}

void SelectableNameList::SelectAndScrollTo(std::string_view key) {
  // Leaves out inactive rows, so a key whose row is filtered out is not found, and the index below
  // counts just the rows that take up room in the layout.
  const auto rows = GetComponentsInChildren<NameRow>();
  const auto found = std::ranges::find_if(rows, [&](auto& row) { return row->Entry.Key == key; });
  if (found == rows.end()) return;
  (*found)->GetComponent<Toggle>()->SetIsOn(true);

  const auto index = static_cast<float>(found - rows.begin());
  const float spacing = Scroll->Content->GetComponent<VerticalLayoutGroup>()->Spacing();
  const float rowHeight = RowPrefab->GetComponent<LayoutElement>()->PreferredHeight();
  // The offset is that of the row's upper edge. With the spacing of 2 and height of 40 set in this
  // file, index 10 gives 20 + 400 = 420.
  StartCoroutine(ScrollRoutine({Scroll->Content->AnchoredPosition().X, spacing * index + rowHeight * index}));
}

void SelectableNameList::ClearRows() { SceneObjectUtil::DestroyChildren(Scroll->Content); }

/// Scrolls the target to a place a little above the middle. Waits a frame, because a new list has no height yet.
Routine SelectableNameList::ScrollRoutine(Vector2 target) {
  // Inertia is off while the position is set, so that leftover scrolling speed does not move the
  // content away from it.
  Scroll->Inertia = false;
  co_await NextFrame();
  const float height = Scroll->Viewport->Rect().Height;
  // With a viewport height of 440, a target of 420 becomes 420 - 200 = 220. The second value is
  // the offset at which the end of the content meets the end of the viewport, so the last rows do
  // not scroll past it.
  target.Y = std::min(target.Y - height / 2.2f, Scroll->Content->Rect().Height - height);
  Scroll->Content->SetAnchoredPosition(target);
  co_await NextFrame();
  Scroll->Inertia = true;
}

Ref<SelectableNameList> BuildSelectableNameList(GameObject& popup) {
  popup.SetActive(false);
  Ui::Place(popup, {0.5f, 0.5f}, {}, {480, 560});
  MakeWindow(popup);
  popup.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  popup.AddComponent<CanvasGroup>();
  popup.AddComponent<Animator>()->Controller = PopupClips(&PopupBase::FinishHide);
  auto list = popup.AddComponent<SelectableNameList>();
  list->RowPrefab = NameRowPrefab();
  list->SearchField = Ui::Input(popup, "Search", "friendsSearch");
  Ui::Child(popup, "Names", [&](GameObject& names) {
    // Child expansion is off in the window, so this flexible height is what gives the list the
    // room left by the other parts.
    names.AddComponent<LayoutElement>()->SetFlexibleHeight(1);
    list->Scroll = WidgetTree::BuildScrollView(names);
    GameObject& content = *list->Scroll->Content->GetGameObject();
    content.AddComponent<VerticalLayoutGroup>()->SetSpacing(2);
    // Makes the content as tall as its rows; `ScrollRoutine` relies on that height for its limit.
    content.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    content.AddComponent<ToggleGroup>();
  });
  return list;
}

}  // namespace game
