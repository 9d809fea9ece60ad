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

/// Shows a fraction as a row of images that fill one after the other.
class SegmentedBar : public Behaviour {
 public:
  std::vector<Ref<Image>> Segments;
  FIELDS(Behaviour, Segments)

  void SetValue(float value);  // a negative value hides the bar
};

/// The row and column of a module in the `SlotLevelTable`.
struct LevelSelection {
  std::int32_t Row = 0, Level = 0;
};

/// Shows the captions next to an upgrade bar, and calculates the bar's value.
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
  /// Returns the modules' total, divided by the highest total of `count` modules. Returns -1 if the table has no
  /// values.
  static float Fraction(const std::vector<LevelSelection>& selections, std::int32_t count, const SlotLevelTable& table);

  void BuildLevelKeys();
  void ShowDefaultLabels();
  void ShowLevelLabel(std::int32_t level);

  void Start() override { BuildLevelKeys(); }
};

class StatCompareView;

/// Lists stats, each with its current value and its value after the next upgrade.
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
  // Level -1 means that the module is not owned.
  void ShowStats(const std::vector<StatRecord>& stats, std::int32_t level, std::int32_t levelCount);
};

Ref<SegmentedBar> AddSegmentedBar(GameObject& parent, std::string_view name);
/// The captions above the current and the next values of a `StatBarList`.
struct StatBarHeads {
  Ref<Text> Current, Next;
  static StatBarHeads AddTo(GameObject& column, std::string_view name);
};
Ref<StatBarList> AddStatBars(GameObject& object);

}  // namespace game
