#pragma once

#include "model/items/module_components.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace game {

class ItemViewModel;

/// A level in words, on a button with a canvas group.
class LevelCaptionView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view LevelPlaceholder = "{level}";

  LocalizedKey CaptionA, CaptionB;
  FIELDS(Behaviour, CaptionA, CaptionB)
  bool ShowsFirst = true;

  void SetLevel(std::int32_t level, bool alternative);  // shown from 1
  void SetEnabled(bool on);                             // its button
};

/// How much of something is to be had.
class LevelBadgeView : public Behaviour {
 public:
  Ref<Text> NumberText, SecondText;
  Ref<GameObject> Badge;
  FIELDS(Behaviour, NumberText, SecondText, Badge)

  void SetLevel(std::int64_t level);
};

/// The tooltip of a module: name, level, description and points.
class UpgradeInfoView : public Behaviour, public ITooltipContent {
 public:
  Ref<Image> ProgressBar;
  Ref<Text> TitleText, DescriptionText;
  LocalizedKey LevelCaption{"upgradeLevel"};
  Ref<Text> ProgressText;
  FIELDS(Behaviour, ProgressBar, TitleText, DescriptionText, LevelCaption, ProgressText)

  static Ref<GameObject> Prefab();

  void Show(const ItemViewModel& item);  // ArgumentError for one that is no module
  void SetContent(const Boxed& content) override;
};

/// The content of the tooltip with a module's stats.
struct UpgradeTooltipContent {
  std::string Name, Description;
  std::int32_t Level = -1;  // -1: not owned
  std::int32_t LevelCount = 0;
  std::vector<StatRecord> Stats;
};

/// Shows it, with the list of stat bars on its object.
class UpgradeTooltipView : public Behaviour, public ITooltipContent {
 public:
  Ref<Text> NameText, DescriptionText, LevelCaption;
  LocalizedKey LevelWord{"upgradeLevel"};
  Ref<Text> CurrentColumn, NextColumn;
  FIELDS(Behaviour, NameText, DescriptionText, LevelCaption, LevelWord, CurrentColumn, NextColumn)

  static Ref<GameObject> Prefab();

  void Show(const Boxed& data);  // NullReferenceError for other content
  void SetContent(const Boxed& content) override { Show(content); }
  void SetLevelCaption(std::int32_t level) { ShowLevel(LevelCaption, level, level > 0); }
  void SetCurrentColumn(std::int32_t level) { ShowLevel(CurrentColumn, level, level != -1); }
  void SetNextColumn(std::int32_t level) { ShowLevel(NextColumn, level, level != -1); }

 private:
  void ShowLevel(const Ref<Text>& label, std::int32_t level, bool isShown) const;
};

}  // namespace game
