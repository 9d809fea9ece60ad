#include "menus/upgrades/view_parts.h"

#include "menus/upgrades/stat_bars.h"
#include "ui/core/stat_compare_view.h"

namespace game {
namespace {

constexpr int BarSegments = 4;

Ref<GameObject> StatBarPrefab() {
  return UiPrefab("StatBar", [](GameObject& object) {
    object.AddComponent<HorizontalLayoutGroup>();
    auto bar = object.AddComponent<StatCompareView>();
    bar->Title = Ui::Label(object, "Title");
    bar->FirstCaption = Ui::Label(object, "Current");
    bar->SecondImage = AddPicture(object, "Arrow")->GetGameObject();
    bar->SecondCaption = Ui::Label(object, "Next");
    bar->SecondPart = Ui::Child(object, "Bars", [&](GameObject& bars) {
      bar->SecondSlider = Ui::Add<Slider>(bars, "Next");
      bar->FirstSlider = Ui::Add<Slider>(bars, "Current");
      bar->WidthSource = bar->FirstSlider->GetComponent<RectTransform>();
      bar->WidthTarget = AddPicture(bars, "Gain")->GetRectTransform();
    });
  });
}

}  // namespace

Ref<GameObject> UiPrefab(std::string_view name, const Ui::Build& build) {
  return GameObject::Prefab(std::string(name), [&](GameObject& object) {
    Ui::Fill(object);
    build(object);
  });
}

GameObject& Area(GameObject& parent, std::string_view name, Vector2 low, Vector2 high) {
  auto rectangle = Ui::Child(parent, name)->GetComponent<RectTransform>();
  rectangle->SetAnchorMin(low);
  rectangle->SetAnchorMax(high);
  return *rectangle->GetGameObject();
}

Ref<Image> AddPicture(GameObject& parent, std::string_view name) {
  return Ui::Add<Image>(parent, name, [](Image& image) { image.RaycastTarget = false; });
}

Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name) {
  Ref<GameObject> object = Ui::Row(parent, name);
  auto bar = object->AddComponent<SegmentedBar>();
  for (int i = 0; i < BarSegments; ++i) bar->Segments.push_back(AddPicture(*object, "Segment"));
  return bar;
}

Ref<StatBarList> AddStatBars(GameObject& object) {
  auto bars = object.AddComponent<StatBarList>();
  bars->BarPrefab = StatBarPrefab()->GetComponent<StatCompareView>();
  bars->Container = Ui::Column(object, "Stats")->GetTransform();
  return bars;
}

Ref<Toggle> AddToggle(GameObject& parent, std::string_view name, std::string_view key) {
  return Ui::Add<Toggle>(parent, name, [&](Toggle& toggle) {
    toggle.GetGameObject()->AddComponent<Image>();
    Ui::Label(*toggle.GetGameObject(), "Label", key);
  });
}

}  // namespace game
