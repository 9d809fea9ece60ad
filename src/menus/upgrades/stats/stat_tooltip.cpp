/*
 * Shows an item's stats in a drop-down window, with each value at the current and at the next
 * upgrade fraction. `Show` works as a toggle: it fills the rows anew and opens the window, or
 * closes it if it is open. `Fill` asks `AddStat` for one row per stat and then picks the window's
 * width by whether a value changes. While open, the window is closed by input in `Update` or when
 * the component is disabled. `Build` must have set up the prefab, the pointer and the content
 * first.
 */
#include "menus/upgrades/stats/stat_tooltip.h"

#include "menus/items/item_ui.h"
#include "menus/items/item_view_model.h"
#include "model/items/stat_range.h"
#include "platform/machine/input.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/application/input_names.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr float RowMargin = 20;

std::string WithSuffix(std::string_view value, std::string_view suffix) { return FormatText("{0} {1}", value, suffix); }

void SetWidth(RectTransform& rectangle, float width) { rectangle.SetSizeDelta({width, rectangle.SizeDelta().Y}); }

Ref<GameObject> StatTooltipRowPrefab() {
  return Ui::Prefab("StatTooltipRow", [](GameObject& object) {
    object.AddComponent<HorizontalLayoutGroup>();
    ItemUi::SetHeight(object, 32);
    auto row = object.AddComponent<StatTooltipRow>();
    row->LabelText = Ui::Label(object, "Label");
    row->ValueText = Ui::Label(object, "Value");
    const Ref<Text> arrow = Ui::Label(object, "Arrow");
    arrow->SetContent("→");
    row->ChangeMarker = arrow->GetGameObject();
    row->NextValueText = Ui::Label(object, "Next");
  });
}

}  // namespace

std::string StatTooltipRow::FormatNumber(float value, std::string_view numberFormat) {
  return platform::FormatNumber(value, numberFormat, Culture::Current());
}

void StatTooltipRow::SetSingle(std::string_view label, std::string_view suffix, std::string_view valueText) {
  LabelText->SetContent(label);
  ValueText->SetContent(WithSuffix(valueText, suffix));
  // The next value and the arrow turn transparent but stay active, so they keep their space in the
  // row's layout and the columns match those of rows with a change.
  NextValueText->SetColor(Color::Clear);
  ChangeMarker->GetComponentInChildren<Graphic>(true)->SetColor(Color::Clear);
}

void StatTooltipRow::SetChange(std::string_view label, std::string_view suffix, std::string_view currentText,
                               std::string_view nextText, float, float, float, float, std::string_view) {
  LabelText->SetContent(label);
  ValueText->SetContent(WithSuffix(currentText, suffix));
  NextValueText->SetContent(WithSuffix(nextText, suffix));
}

void StatTooltipRow::SetSingle(std::string_view label, std::string_view suffix, float value,
                               std::string_view numberFormat) {
  SetSingle(label, suffix, FormatNumber(value, numberFormat));
}

void StatTooltipRow::SetChange(std::string_view label, std::string_view suffix, float minimum, float maximum,
                               float current, float next, std::string_view numberFormat) {
  SetChange(label, suffix, FormatNumber(current, numberFormat), FormatNumber(next, numberFormat), current, next,
            minimum, maximum, numberFormat);
}

// Unlike the transparent colours in `SetSingle`, this takes both objects out of the layout, which
// leaves their space to the label and the value. `Fill` uses it only if no row has a change.
void StatTooltipRow::HideChange() {
  NextValueText->GetGameObject()->SetActive(false);
  ChangeMarker->SetActive(false);
}

Ref<StatTooltip> StatTooltip::Build(GameObject& object) {
  auto tooltip = object.AddComponent<StatTooltip>();
  tooltip->RowPrefab = StatTooltipRowPrefab()->GetComponent<StatTooltipRow>();
  const Ref<SpriteByKeyImage> pointer = Ui::Icon(object, "Pointer");
  pointer->Key = "down";
  tooltip->Pointer = Ui::Place(*pointer->GetGameObject(), {1, 0.5f}, {-28, 0}, {24, 24});
  Ref<GameObject> content = Ui::Column(object, "Content", [](GameObject& rows) {
    UiSurface::Window(rows);
    UiSurface::Frame(rows, UiSurface::Line, 2);
    rows.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    rows.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  });
  tooltip->Content = Ui::Place(*content, {0.5f, 0}, {}, {tooltip->CompactWidth, 0});
  // With the pivot on the top edge, that edge stays in place while the fitter adapts the height,
  // so the window grows downwards as rows are added.
  tooltip->Content->SetPivot({0.5f, 1});
  content->SetActive(false);
  return tooltip;
}

void StatTooltip::Show(const std::shared_ptr<ItemModelAccessors>& model, float currentFraction, float nextFraction) {
  // A call while the window is open ignores its arguments and just closes it. To show another
  // item, call `Hide` first.
  if (isOpen) return Hide();
  Fill(model ? model : ItemSource->StatItem(), currentFraction, nextFraction);
  Content->GetGameObject()->SetActive(true);
  SetIsOpen(true);
}

void StatTooltip::Hide() {
  Content->GetGameObject()->SetActive(false);
  SetIsOpen(false);
}

void StatTooltip::SetIsOpen(bool value) {
  isOpen = value;
  // A negative vertical scale turns the pointer upside down while the window is open.
  Pointer->SetLocalScale({1, value ? -PointerScaleY : PointerScaleY, 1});
}

void StatTooltip::OnDisable() {
  Release();
  // Closes the window so that it is not still open when the object is enabled again. The content
  // or the pointer can already be destroyed if this runs during teardown, hence the checks.
  if (isOpen && Content && Pointer) Hide();
}

void StatTooltip::Fill(const std::shared_ptr<ItemModelAccessors>& model, float currentFraction, float nextFraction) {
  ClearRows();
  if (!model) ThrowNullReference("item of the stat tooltip");
  bool changes = false;
  // `|=` calls `AddStat` for each stat, which is needed because the call also adds the row. With
  // `||` the rows after the first change would be missing.
  for (const StatRange& range : model->ListB()) changes |= AddStat(range, currentFraction, nextFraction);
  SetWidth(*Content, changes ? WideWidth : CompactWidth);
  if (changes) return;
  // Reached only if every row holds a single value. The rows are then narrowed to fit the compact
  // window.
  for (const auto& row : Content->GetComponentsInChildren<StatTooltipRow>(true)) {
    row->HideChange();
    SetWidth(*row->GetComponent<RectTransform>(), CompactWidth - RowMargin);
  }
}

// Returns whether the stat changes between the two fractions. The decision uses the numbers, so a
// change too small for the number format still gets an arrow.
bool StatTooltip::AddStat(const StatRange& range, float currentFraction, float nextFraction) {
  const float current = range.ValueAt(currentFraction), next = range.ValueAt(nextFraction);
  if (current == next) {
    AddRow()->SetSingle(range.Label, range.Suffix, range.Text(currentFraction));
    return false;
  }
  AddRow()->SetChange(range.Label, range.Suffix, range.Text(currentFraction), range.Text(nextFraction), current, next,
                      range.BarFloor(), range.ValueAt(1), range.NumberFormat);
  return true;
}

void StatTooltip::ClearRows() {
  for (const auto& row : Content->GetComponentsInChildren<StatTooltipRow>(true)) {
    // `Destroy` takes effect only at the end of the frame. Without detaching the old rows first,
    // `Fill` would still find them among the children, and the layout would count them.
    row->GetTransform()->SetParent(nullptr);
    Destroy(row->GetGameObject());
  }
}

Ref<StatTooltipRow> StatTooltip::AddRow() {
  Ref<StatTooltipRow> row = Instantiate(RowPrefab);
  row->GetGameObject()->SetActive(true);
  row->GetTransform()->SetParent(Content, false);
  return row;
}

void StatTooltip::Update() {
  if (!isOpen || KeepOpen) return;
  // The position of the click is not checked, so a click on the window itself closes it too.
  // `KeepOpen` turns this off.
  if (InputNames::Button2Down() || Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1)) Hide();
}

}  // namespace game
