/*
 * Builds and fills a small chart for one item, with its name, its id, a segmented bar and one
 * stat. `Show` reduces the upgrades of the matching kind to a fraction, which then drives both the
 * bar and the gain beside the base value.
 */
#include "menus/results/item_stat_chart_view.h"

#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "model/items/stat_range.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

constexpr std::int32_t SlotsPerItem = 3;

Injected<ItemModelProvider> ItemModels;

/// Returns null for items that are no longer sold.
template <class Model>
std::shared_ptr<Model> ModelOf(EntityId itemId) {
  // The cast also gives null if the item has a model of another type.
  return std::dynamic_pointer_cast<Model>(ItemModels->GetOrCreate(itemId));
}

}  // namespace

Ref<ItemStatChartView> ItemStatChartView::Build(GameObject& object, std::uint8_t kind) {
  auto view = object.AddComponent<ItemStatChartView>();
  view->Kind = kind;
  GameObject& body = *Ui::Column(object, "Body");
  BoxLayout::Stack(body, 0);
  GameObject& item = *Ui::Row(body, "Title");
  BoxLayout::Line(item);
  view->NameText = Ui::Label(item, "Name");
  view->NameText->SetLineBreaks(false);
  view->IdText = Ui::Note(item, "Id");
  view->IdText->GetGameObject()->AddComponent<LayoutElement>()->SetMinWidth(40);
  view->Bar = AddSegmentedBar(body, "Bar");
  BoxLayout::KeepHeight(*view->Bar->GetGameObject(), 8);
  GameObject& values = *Ui::Row(body, "Values");
  view->StatText = Ui::Label(values, "Stat");
  view->BaseText = Ui::Label(values, "Base");
  view->GainText = Ui::Label(values, "Gain");
  view->GainText->SetColor(UiSurface::Own);
  BoxLayout::Line(values);
  BoxLayout::KeepHeight(values, 24);
  return view;
}

std::vector<LevelSelection> ItemStatChartView::CollectPairs(const std::vector<UpgradeEntry>& entries) const {
  std::vector<LevelSelection> pairs;
  for (const UpgradeEntry& entry : entries) {
    auto model = ModelOf<UpgradableItemViewModel>(entry.ItemId);
    // The entries may belong to other kinds of items, so those are dropped, as are entries without
    // a matching model.
    if (model && model->KindCode() == Kind) pairs.push_back({model->SlotIndex(), entry.Level});
  }
  return pairs;
}

void ItemStatChartView::Show(EntityId itemId, const std::vector<UpgradeEntry>& entries, const SlotLevelTable& table) {
  const float fraction = StatBarView::Fraction(CollectPairs(entries), SlotsPerItem, table);
  Bar->SetValue(fraction);
  // A negative fraction hides the bar, while 0 leaves an empty bar visible.
  Bar->GetGameObject()->SetActive(!(fraction < 0));
  auto model = ModelOf<ItemModelAccessors>(itemId);
  IdText->SetContent(FormatText("#{0}", itemId));
  NameText->SetContent(model ? model->Name() : "");
  // The view can be filled again for another item, so old texts are cleared before the early
  // return below.
  StatText->SetContent("");
  BaseText->SetContent("");
  GainText->SetContent("");
  if (!model || model->ListB().empty()) return;
  const StatRange& range = At(model->ListB(), 0);
  StatText->SetContent(range.Label);
  BaseText->SetContent(FormatNumber(range.Minimum, {}, Culture::Current()));
  // If `Minimum` is 100 and the value at this fraction is 112.5, the gain is 12.5 and the text
  // shows it with a plus sign. Without upgrades the text stays empty.
  const float gain = range.ValueAt(fraction) - range.Minimum;
  GainText->SetContent(fraction > 0 ? "+" + FormatNumber(gain, "0.#", Culture::Current()) : "");
}

}  // namespace game
