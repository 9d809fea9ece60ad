/*
 * Builds the small parts that the upgrade screens share: a bar of segments, and a list of
 * comparison bars. Both functions add their component to an object and connect it to newly made
 * children, so that callers get a component with its references set.
 */
#include "menus/upgrades/view_parts.h"

#include "menus/upgrades/stats/stat_bars.h"
#include "ui/gauges/stat_compare_view.h"

namespace game {
namespace {

constexpr int BarSegments = 4;

// Both values exist twice, as a caption and as a slider. The arrow and the group of sliders are
// kept as whole objects, so that each can be switched as one.
Ref<GameObject> StatBarPrefab() {
  return Ui::Prefab("StatBar", [](GameObject& object) {
    object.AddComponent<HorizontalLayoutGroup>();
    auto bar = object.AddComponent<StatCompareView>();
    bar->Title = Ui::Label(object, "Title");
    bar->FirstCaption = Ui::Label(object, "Current");
    bar->SecondImage = Ui::Picture(object, "Arrow")->GetGameObject();
    bar->SecondCaption = Ui::Label(object, "Next");
    bar->SecondPart = Ui::Child(object, "Bars", [&](GameObject& bars) {
      bar->SecondSlider = Ui::Add<Slider>(bars, "Next");
      bar->FirstSlider = Ui::Add<Slider>(bars, "Current");
      bar->WidthSource = bar->FirstSlider->GetComponent<RectTransform>();
      bar->WidthTarget = Ui::Picture(bars, "Gain")->GetRectTransform();
    });
  });
}

}  // namespace

Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name) {
  Ref<GameObject> object = Ui::Row(parent, name);
  auto bar = object->AddComponent<SegmentedBar>();
  // The list keeps the segments in the order in which they are added to the row.
  for (int i = 0; i < BarSegments; ++i) bar->Segments.push_back(Ui::Picture(*object, "Segment"));
  return bar;
}

Ref<StatBarList> AddStatBars(GameObject& object) {
  auto bars = object.AddComponent<StatBarList>();
  // The list gets only the prefab and an empty column here. No bar exists yet.
  bars->BarPrefab = StatBarPrefab()->GetComponent<StatCompareView>();
  bars->Container = Ui::Column(object, "Stats")->GetTransform();
  return bars;
}

}  // namespace game
