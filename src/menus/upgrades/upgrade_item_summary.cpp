/*
 * Builds and fills a panel with an item's name, value, level and up to four stat bars. `Build`
 * creates the level line and the stat rows hidden; `Show` fills and reveals them, and can be
 * called again for another item because it sets or hides each row. The system at the end calls
 * `Show` when a summary appears on an owned item and when an item of the current user changes
 * level, taking the model from the item provider.
 */
#include "menus/upgrades/upgrade_item_summary.h"

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_view_model.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/items/module_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/moving_bars.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/animated_float_text.h"

namespace game {

Ref<UpgradeItemSummary> UpgradeItemSummary::Build(GameObject& object) {
  // The number of rows is fixed here; further entries of an item are not shown.
  constexpr int mostRows = 4;
  ItemUi::MakePanel(object);
  auto view = object.AddComponent<UpgradeItemSummary>();
  view->TitleText = Ui::Title(object, "Title");
  view->ValueText = Ui::Label(object, "Value");
  view->ValueText->SetColor(UiSurface::QuietText);
  ItemUi::Line(object, "Level", [&](GameObject& line) {
    line.SetActive(false);
    view->CaptionKey = {"upgradeLevel"};
    view->CaptionText = ItemUi::Caption(line, "Caption");
    const Ref<Text> level = Ui::Heading(line, "Number");
    view->LevelDisplay = level->GetGameObject()->AddComponent<AnimatedFloatText>();
    view->LevelDisplay->Text = level;
  });
  for (int i = 0; i < mostRows; ++i) {
    ItemUi::Line(object, "Row", [&](GameObject& line) {
      line.SetActive(false);
      // Rows are stored in creation order, and `Show` fills them by index.
      const Ref<StatRowView> row = view->Rows.emplace_back(line.AddComponent<StatRowView>());
      row->Caption = ItemUi::Caption(line, "Caption");
      row->Bar = Ui::Add<RevealPairTween>(line, "Bar");
      row->Bar->AddParts(*row->Bar->GetGameObject());
      BoxLayout::TakeRest(*row->Bar->GetGameObject());
    });
  }
  return view;
}

void UpgradeItemSummary::Show(std::shared_ptr<ItemModelAccessors> item, std::string_view captionArgument,
                              std::int32_t level) {
  // From here on only `Item` may be used, because the parameter has been moved from. The model
  // must not be null.
  Item = std::move(item);
  EventDispatch::ScheduleNew<ItemSelectedEvent>(Item->OwnedItem.get());
  TitleText->SetContent(Item->Name());
  // The number's parent is the level line, which `Build` leaves hidden.
  UiExt::SetActive(LevelDisplay->GetTransform()->Parent(), true);
  LevelDisplay->SetTarget(static_cast<float>(level));
  ValueText->SetContent(Item->ValueOf());
  CaptionText->SetContent(FormatText("{0} {1}", CaptionKey.Text(), captionArgument));
  std::ptrdiff_t used = 0;
  for (const DetailEntry& entry : Item->ListA()) {
    // With four rows, an item with six entries shows the first four. One with two entries fills
    // rows 0 and 1, and the loop below hides 2 and 3.
    if (used == std::ssize(Rows)) break;
    const Ref<StatRowView>& row = At(Rows, used++);
    UiExt::SetActive(*row, true);
    row->Set(entry.Label, entry.BarValue);
  }
  // Clears away rows left over from an earlier item with more entries.
  for (; used < std::ssize(Rows); ++used) UiExt::SetActive(*Rows[used], false);
}

// This pair toggles just the number; the line around it, which `Show` activates, is not touched.
void UpgradeItemSummary::ShowMarker() { UiExt::SetActive(*LevelDisplay, true); }
void UpgradeItemSummary::HideMarker() { UiExt::SetActive(*LevelDisplay, false); }
void UpgradeItemSummary::SetBar(float value) { Bar->SetValue(value); }

void StatRowView::Set(std::string_view caption, float fraction) {
  Bar->AnimateTo(fraction);
  Caption->SetContent(caption);
}

namespace {

/// Keeps the summaries of owned items up to date.
class UpgradeSummarySystem : public EntityLookup {
 public:
  struct SummaryNode : OwnedItemNode {
    Has<UpgradeItemSummary> Summary;
    Has<LevelComponent> Level;
  };

  UpgradeSummarySystem() {
    On<&UpgradeSummarySystem::ShowNewSummary>();
    On<&UpgradeSummarySystem::ShowSummary>();
  }

  void ShowNewSummary(ComponentAddedEvent&, SummaryNode& item) { Show(item); }
  void ShowSummary(ItemLevelChangedEvent&, SummaryNode& item, All<NodeWith<CurrentUserComponent>> user) {
    // Level changes of items that belong to other users are ignored.
    if (item.Holder->UserId == user->Entity->Id()) Show(item);
  }

  static inline Injected<ItemModelProvider> Items;

 private:
  static void Show(SummaryNode& item) {
    // The display name is optional; without it the caption gets an empty argument.
    const auto* vehicle = item.Entity->TryGetComponentOf<ItemDisplayName>();
    item.Summary->Show(Items->Get<ItemModelAccessors>(item.Link->MarketId), vehicle ? vehicle->Name : "",
                       item.Level->Level);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSummarySystem);

}  // namespace

}  // namespace game
