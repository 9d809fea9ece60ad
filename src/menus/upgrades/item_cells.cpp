/*
 * Runs the clickable cells of items and the summary of the selected one. A cell keeps its state in
 * Selected, Upgradeable and BaseColour, and Refresh derives both graphics from them; the pointer
 * handlers change the graphics directly, which lasts until the next Refresh. The summary is built
 * once with a fixed number of rows, and Show then refills the same rows for each item.
 */
#include "menus/upgrades/item_cells.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "menus/navigation/menu_widgets.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/moving_bars.h"
#include "ui/looks/reveal_clip.h"
#include "ui/numbers/animated_float_text.h"

namespace game {
namespace {

// Missing data counts as not the right button, so OnPointerUp treats it like a left click;
// OnPointerClick tests for null itself.
bool IsRightButton(const PointerEventData* data) { return data && data->Button == PointerButton::Right; }

}  // namespace

void ItemCellView::Refresh() {
  // Without an item, Select, Deselect and SetColor only store their value, which takes effect at
  // the first Refresh that has an item.
  if (!Item) return;
  // An item that is not owned counts as upgradeable, so its cell still reacts to the pointer.
  Upgradeable = !Item->OwnedItem || Item->CanUpgrade();
  const bool isLit = Upgradeable && Selected;
  UiExt::SetActive(*MainGraphic, isLit);
  // At most one graphic is on. An upgradeable cell shows the main one when selected, and this one
  // when not selected but flagged as owned. A cell that is not upgradeable shows this one whether
  // selected or not.
  UiExt::SetActive(*AltGraphic, !Upgradeable || (!Selected && Item->IsFlaggedOwned()));
  if (isLit) ApplyNormalTint();
  AltGraphic->SetColor(BaseColour);
}

void ItemCellView::Select() {
  Selected = true;
  Refresh();
}

void ItemCellView::Deselect() {
  Selected = false;
  Refresh();
}

void ItemCellView::SetColor(const Color& colour) {
  BaseColour = colour;
  Refresh();
}

void ItemCellView::ApplyNormalTint() { MainGraphic->SetColor(BaseColour * NormalTint); }

void ItemCellView::OnPointerEnter(PointerEventData*) {
  if (!Upgradeable) return;
  UiExt::SetActive(*AltGraphic, false);
  // A selected cell already shows the main graphic in its normal tint, and hovering leaves that
  // alone.
  if (Selected) return;
  MainGraphic->SetColor(BaseColour * HoverTint);
  UiExt::SetActive(*MainGraphic, true);
}

void ItemCellView::OnPointerExit(PointerEventData*) {
  if (!Upgradeable) return;
  UiExt::SetActive(*AltGraphic, Item->OwnedItem && !Selected);
  UiExt::SetActive(*MainGraphic, Selected);
}

void ItemCellView::OnPointerUp(PointerEventData* data) {
  if (!IsRightButton(data) && Upgradeable) ApplyNormalTint();
}

void ItemCellView::OnPointerClick(PointerEventData* data) {
  if (!data || IsRightButton(data)) return;
  // A double click runs both callbacks: the first click arrives with count 1 and the second with
  // count 2. The double click works even if the item cannot be upgraded.
  if (data->ClickCount == 1 && Upgradeable && ClickCallback) ClickCallback();
  if (data->ClickCount > 1 && DoubleClickCallback) DoubleClickCallback();
}

void CurrencyIconView::Set(std::string_view key, bool useColourA) {
  Placeholder->SetActive(key.empty());
  ImageObject->SetActive(!key.empty());
  Icon->SetKey(key);
  TintedGraphic->SetColor(useColourA ? ColourA : ColourB);
}

Ref<CurrencyIconView> CurrencyIconTable::Lookup(std::uint8_t key) const {
  for (const Entry& entry : Entries) {
    if (entry.Key == key) return entry.View;
  }
  return nullptr;
}

Ref<UpgradeItemSummary> UpgradeItemSummary::Build(GameObject& object) {
  constexpr int mostRows = 4;
  object.AddComponent<VerticalLayoutGroup>();
  auto view = object.AddComponent<UpgradeItemSummary>();
  view->TitleText = Ui::Label(object, "Title");
  view->ValueText = Ui::Label(object, "Value");
  Ui::Row(object, "Level", [&](GameObject& line) {
    view->CaptionKey = {"upgradeLevel"};
    view->CaptionText = Ui::Label(line, "Caption");
    const Ref<Text> level = Ui::Label(line, "Number");
    view->LevelDisplay = level->GetGameObject()->AddComponent<AnimatedFloatText>();
    view->LevelDisplay->Text = level;
  });
  for (int i = 0; i < mostRows; ++i) {
    view->Rows.push_back(Ui::Add<StatRowView>(object, "Row", [](StatRowView& row) {
      GameObject& line = *row.GetGameObject();
      // Rows stay hidden until Show has an entry for them.
      line.SetActive(false);
      line.AddComponent<HorizontalLayoutGroup>();
      row.Caption = Ui::Label(line, "Caption");
      row.Bar = Ui::Add<RevealPairTween>(line, "Bar");
      for (auto* clip : {&row.Bar->Lower, &row.Bar->Upper})
        *clip = Ui::Picture(*row.Bar->GetGameObject(), "Part")->GetGameObject()->AddComponent<RectRevealClip>();
      row.Bar->Upper->GetComponent<Image>()->SetColor(Color::Gray * 0.5f);
    }));
  }
  return view;
}

void UpgradeItemSummary::Show(std::shared_ptr<ItemModelAccessors> item, std::string_view captionArgument,
                              std::int32_t level) {
  Item = std::move(item);
  // The parameter was moved from and is empty now, so everything below reads the member.
  EventDispatch::ScheduleNew<ItemSelectedEvent>(Item->OwnedItem.get());
  TitleText->SetContent(Item->Name());
  LevelDisplay->SetTarget(static_cast<float>(level));
  ValueText->SetContent(Item->ValueOf());
  CaptionText->SetContent(FormatText("{0} {1}", CaptionKey.Text(), captionArgument));
  std::ptrdiff_t used = 0;
  for (const DetailEntry& entry : Item->ListA()) {
    // Entries beyond the last row are dropped: with 4 rows and 6 entries, the first 4 are shown.
    if (used == std::ssize(Rows)) break;
    const Ref<StatRowView>& row = At(Rows, used++);
    UiExt::SetActive(*row, true);
    row->Set(entry.Label, entry.BarValue);
  }
  // Hides rows that an earlier item with more entries may have left on. With 2 entries, rows 2 and
  // 3 go off.
  for (; used < std::ssize(Rows); ++used) UiExt::SetActive(*Rows[used], false);
}

void UpgradeItemSummary::ShowMarker() { UiExt::SetActive(*LevelDisplay, true); }
void UpgradeItemSummary::HideMarker() { UiExt::SetActive(*LevelDisplay, false); }
void UpgradeItemSummary::SetBar(float value) { Bar->SetValue(value); }

}  // namespace game
