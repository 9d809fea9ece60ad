#pragma once

#include "model/items/module_components.h"
#include "ui/text/localization.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace game {

class SegmentedBar;
class StatBarList;

/// A fraction as a row of images that fill one after the other.
class SegmentedBar : public Behaviour {
 public:
  std::vector<Ref<Image>> Segments;
  FIELDS(Behaviour, Segments)

  void SetValue(float value);  // below 0 hides it
};

/// A module, as far as the level table is concerned.
struct LevelSelection {
  std::int32_t Row = 0, Level = 0;
};

/// The captions beside a bar of upgrades, and the sums behind such bars.
class StatBarView : public Behaviour {
 public:
  LocalizedKey FirstLevelKey, SecondLevelKey, ThirdLevelKey, FourthLevelKey, FifthLevelKey;
  LocalizedKey DefaultLabelKey, LevelValueKey, DefaultValueKey;
  Ref<Text> LabelText, ValueText;
  FIELDS(Behaviour, FirstLevelKey, SecondLevelKey, ThirdLevelKey, FourthLevelKey, FifthLevelKey, DefaultLabelKey,
         LevelValueKey, DefaultValueKey, LabelText, ValueText)
  std::vector<LocalizedKey> LevelKeys;

  static std::int32_t Total(const std::vector<LevelSelection>& selections, const SlotLevelTable& table);
  static std::int32_t MaximumTotal(const SlotLevelTable& table, std::int32_t count);
  /// Of what `count` modules can be worth; -1 when that is negative.
  static float Fraction(const std::vector<LevelSelection>& selections, std::int32_t count, const SlotLevelTable& table);

  void BuildLevelKeys();
  void ShowDefaultLabels();
  void ShowLevelLabel(std::int32_t level);

  void Start() override { BuildLevelKeys(); }
};

class StatCompareView;

/// Stats, one below the other, each with its value now and after the next upgrade.
class StatBarList : public Behaviour {
 public:
  Ref<StatCompareView> BarPrefab;
  Ref<Transform> Container;
  FIELDS(Behaviour, BarPrefab, Container)

  Ref<StatCompareView> AddBar();
  void Clear();
  void ShowValue(std::string_view label, std::string_view unit, float value, std::string_view format);
  void ShowRange(std::string_view label, std::string_view unit, float floor, float top, float current, float next,
                 std::string_view format);
  void ShowPair(std::string_view label, std::string_view unit, std::string_view currentText, std::string_view nextText,
                float floor, float top, float current, float next);
  void ShowStats(const std::vector<StatRecord>& stats, std::int32_t level, std::int32_t levelCount);  // -1: not owned
};

Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name);
/// A line whose texts stand above the two values of the bars below it.
struct StatBarHeads {
  Ref<Text> Current, Next;
  static StatBarHeads AddTo(GameObject& column, std::string_view name);
};
Ref<StatBarList> AddStatBars(GameObject& object);

}  // namespace game
