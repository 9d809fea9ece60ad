/*
 * Draws upgrade stats as a bar of segments, as level captions with a computed fraction, and as a
 * list of rows that set a current value beside the next one. For the list, `ShowStats` decides per
 * stat whether to compare, and both paths end in `AddBar`, which clones the row prefab into the
 * container. Rows pile up until `Clear` is called. `AddStatBars` sets the prefab and the
 * container, so it has to run before a row is added.
 */
#include "menus/upgrades/stats/stat_bars.h"

#include "menus/items/item_ui.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/slider.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/gauges/stat_compare_view.h"

namespace game {

// The segments share the range 0 to 1 equally, and each takes its part from what the earlier ones
// left over. With four segments the share is 0.25, so 0.6 fills them to 1, 1, 0.4 and 0. Above 1
// they are all full and the rest is dropped.
void SegmentedBar::SetValue(float value) {
  // Set in both directions, so that a bar hidden by a negative value comes back with the next
  // valid one.
  GetGameObject()->SetActive(!(value < 0));
  if (value < 0) return;
  const float share = 1 / static_cast<float>(Segments.size());
  for (const Ref<Image>& segment : Segments) {
    const float part = value <= share ? value : share;
    value -= part;
    segment->SetFillAmount(part / share);
  }
}

// Adds the table value of each selected module. Levels are clamped to the row: with the rows {10,
// 20, 30} and {5, 8}, the selections {0, 1} and {1, 7} give 20 + 8 = 28. Rows outside the table
// and empty rows add nothing.
std::int32_t StatBarView::Total(const std::vector<LevelSelection>& selections, const SlotLevelTable& table) {
  std::int32_t sum = 0;
  for (const LevelSelection& selection : selections) {
    if (selection.Row < 0 || selection.Row >= std::ssize(table.Rows)) continue;  // the table can lack a row
    const std::vector<std::int32_t>& row = table.Rows[selection.Row];
    if (row.empty()) continue;
    sum = WrapAdd(sum, At(row, std::clamp<std::ptrdiff_t>(selection.Level, 0, std::ssize(row) - 1)));
  }
  return sum;
}

// Takes the last value of the last row as the highest one instead of searching, so the table must
// be ordered that way. If that value is 30, three modules give 90.
std::int32_t StatBarView::MaximumTotal(const SlotLevelTable& table, std::int32_t count) {
  if (table.Rows.empty() || table.Rows.back().empty()) return -1;  // the table has no values
  return WrapMul(count, table.Rows.back().back());
}

float StatBarView::Fraction(const std::vector<LevelSelection>& selections, std::int32_t count,
                            const SlotLevelTable& table) {
  const std::int32_t maximum = MaximumTotal(table, count);
  if (maximum < 0) return -1;
  // Both totals are converted before the division, since dividing the integers would give 0 for a
  // total of 28 out of 90 instead of about 0.31.
  return static_cast<float>(Total(selections, table)) / static_cast<float>(maximum);
}

void StatBarView::BuildLevelKeys() {
  LevelKeys = {FirstLevelKey, SecondLevelKey, ThirdLevelKey, FourthLevelKey, FifthLevelKey};
}

void StatBarView::ShowDefaultLabels() {
  LabelText->SetContent(ToUpper(DefaultLabelKey.Text(), Culture::Current()));
  ValueText->SetContent(DefaultValueKey.Text());
}

// Levels count from 0 and are clamped to the five captions: -1 shows the first and 7 the fifth.
void StatBarView::ShowLevelLabel(std::int32_t level) {
  if (LevelKeys.empty()) BuildLevelKeys();  // a new view can be filled before its `Start`
  const LocalizedKey& key = At(LevelKeys, std::clamp<std::ptrdiff_t>(level, 0, std::ssize(LevelKeys) - 1));
  LabelText->SetContent(ToUpper(key.Text(), Culture::Current()));
  ValueText->SetContent(LevelValueKey.Text());
}

Ref<StatCompareView> StatBarList::AddBar() {
  Ref<StatCompareView> bar = Instantiate(BarPrefab);
  // A clone takes over the active state of its prefab, so it is switched on here in case the
  // prefab is inactive.
  bar->GetGameObject()->SetActive(true);
  // With `false` the row keeps its local position and scale under the new parent instead of its
  // place in the world.
  bar->GetTransform()->SetParent(Container, false);
  return bar;
}

// The `Show` methods only append, so a refresh of the list has to start here or the old rows stay
// above the new ones.
void StatBarList::Clear() { SceneObjectUtil::DestroyChildren(Container); }

void StatBarList::ShowValue(std::string_view label, std::string_view unit, float value, std::string_view format) {
  AddBar()->ShowSingle(label, unit, FormatNumber(value, format, Culture::Current()));
}

void StatBarList::ShowRange(std::string_view label, std::string_view unit, float floor, float top, float current,
                            float next, std::string_view format) {
  ShowPair(label, unit, FormatNumber(current, format, Culture::Current()),
           FormatNumber(next, format, Culture::Current()), floor, top, current, next);
}

void StatBarList::ShowPair(std::string_view label, std::string_view unit, std::string_view currentText,
                           std::string_view nextText, float floor, float top, float current, float next) {
  // Compares the numbers, not the texts: two values that differ only after rounding still get a
  // pair, even if both texts read the same.
  if (current != next) {
    AddBar()->ShowPair(label, unit, currentText, nextText, floor, top, current, next);
  } else {
    AddBar()->ShowSingle(label, unit, currentText);
  }
}

// With 5 levels, a varying stat at level 2 compares its values at 2 and 3, on a bar that runs from
// 0 to the value at 5. At level 5 there is no next level, so only the value is shown. A module
// that is not owned (-1) shows its value at level 0.
void StatBarList::ShowStats(const std::vector<StatRecord>& stats, std::int32_t level, std::int32_t levelCount) {
  for (const StatRecord& stat : stats) {
    auto valueAt = [&](std::int32_t step) { return stat.ValueAt(step, levelCount); };
    const bool isCompared = stat.IsVarying() && level != levelCount && level != -1;
    const std::int32_t shown = level == -1 ? 0 : std::min(level, levelCount);
    // A compared stat is tested at the last level, so it is listed even if it has no value yet at
    // the current level. Other stats are tested at the level shown.
    if (!stat.HasValue(isCompared ? levelCount : shown)) continue;
    if (isCompared) {
      ShowRange(stat.Label, stat.Unit, 0, valueAt(levelCount), valueAt(level), valueAt(level + 1), stat.Format);
    } else {
      ShowValue(stat.Label, stat.Unit, valueAt(shown), stat.Format);
    }
  }
}

namespace {

constexpr int BarSegments = 4;

// Used by both the rows and `StatBarHeads`, which keeps the captions above their columns. A width
// changed in just one of them would shift the two apart.
constexpr float TitleWidth = 200, ValueWidth = 72, ArrowWidth = 20;

Ref<Text> AddColumn(GameObject& line, std::string_view name, float width, TextAnchor alignment) {
  const Ref<Text> text = Ui::Label(line, name);
  text->SetAlignment(alignment);
  BoxLayout::KeepWidth(*text->GetGameObject(), width);
  return text;
}

Ref<GameObject> StatBarPrefab() {
  return Ui::Prefab("StatBar", [](GameObject& object) {
    BoxLayout::Line(object);
    ItemUi::SetHeight(object, 32);
    auto bar = object.AddComponent<StatCompareView>();
    bar->Title = AddColumn(object, "Title", TitleWidth, TextAnchor::MiddleLeft);
    bar->FirstCaption = AddColumn(object, "Current", ValueWidth, TextAnchor::MiddleRight);
    const Ref<Text> arrow = AddColumn(object, "Arrow", ArrowWidth, TextAnchor::MiddleCenter);
    arrow->SetContent("→");
    bar->SecondImage = arrow->GetGameObject();
    bar->SecondCaption = AddColumn(object, "Next", ValueWidth, TextAnchor::MiddleRight);
    bar->SecondCaption->SetColor(UiSurface::Own);
    bar->SecondPart = Ui::Child(object, "Bars", [&](GameObject& bars) {
      BoxLayout::TakeRest(bars);
      BoxLayout::KeepHeight(bars, FillBar::Thickness);
      bar->SecondSlider = FillBar::AddSlider(bars, "Next", UiSurface::Own);
      // Later siblings are drawn over earlier ones, so this slider has to be added after the one
      // for the next value. In the other order, a larger next value would cover the current one.
      bar->FirstSlider = FillBar::AddSlider(bars, "Current", FillBar::FullColor, Color::Clear);
      bar->WidthSource = bar->FirstSlider->GetComponent<RectTransform>();
      bar->WidthTarget = Ui::Picture(bars, "Gain")->GetRectTransform();
    });
  });
}

}  // namespace

Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name) {
  Ref<GameObject> object = Ui::Row(parent, name);
  object->GetComponent<HorizontalLayoutGroup>()->SetSpacing(4);
  auto bar = object->AddComponent<SegmentedBar>();
  // `SetValue` fills the segments in the order they are added here.
  for (int i = 0; i < BarSegments; ++i) bar->Segments.push_back(FillBar::AddThinBar(*object, "Segment"));
  return bar;
}

StatBarHeads StatBarHeads::AddTo(GameObject& column, std::string_view name) {
  StatBarHeads heads;
  Ui::Child(column, name, [&](GameObject& line) {
    BoxLayout::Line(line);
    // This child and "Arrow" below have no text. They hold the width of the columns that need no
    // caption, so that the two captions line up with the values in the rows.
    BoxLayout::KeepWidth(*Ui::Child(line, "Title"), TitleWidth);
    heads.Current = AddColumn(line, "Current", ValueWidth, TextAnchor::MiddleRight);
    BoxLayout::KeepWidth(*Ui::Child(line, "Arrow"), ArrowWidth);
    heads.Next = AddColumn(line, "Next", ValueWidth, TextAnchor::MiddleRight);
    heads.Next->SetColor(UiSurface::Own);
  });
  return heads;
}

Ref<StatBarList> AddStatBars(GameObject& object) {
  auto bars = object.AddComponent<StatBarList>();
  bars->BarPrefab = StatBarPrefab()->GetComponent<StatCompareView>();
  // The rows get a child of their own because `Clear` destroys all children of the container,
  // which would otherwise include other content of `object`.
  bars->Container = Ui::Column(object, "Stats")->GetTransform();
  return bars;
}

}  // namespace game
