#pragma once

#include "model/items/module_components.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace game {

class ItemViewModel;

/// Shows a level in the caption of a button. Needs a `CanvasGroup` on the same object.
class LevelCaptionView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view LevelPlaceholder = "{level}";

  LocalizedKey CaptionA, CaptionB;
  FIELDS(Behaviour, CaptionA, CaptionB)
  bool ShowsFirst = true;

  void SetLevel(std::int32_t level, bool alternative);  // `level` starts at 0, the caption at 1
  void SetEnabled(bool on);                             // enables the button
};

/// Shows an amount that the player can get, such as "+5".
class LevelBadgeView : public Behaviour {
 public:
  Ref<Text> NumberText, SecondText;
  Ref<GameObject> Badge;
  FIELDS(Behaviour, NumberText, SecondText, Badge)

  void SetLevel(std::int64_t level);
};

/// Shows name, level, description and points of a module in a tooltip.
class UpgradeInfoView : public Behaviour, public ITooltipContent {
 public:
  Ref<Image> ProgressBar;
  Ref<Text> TitleText, DescriptionText;
  LocalizedKey LevelCaption{"upgradeLevel"};
  Ref<Text> ProgressText;
  FIELDS(Behaviour, ProgressBar, TitleText, DescriptionText, LevelCaption, ProgressText)

  static Ref<GameObject> Prefab();

  void Show(const ItemViewModel& item);  // throws ArgumentError if the item is not a module
  void SetContent(const Boxed& content) override;
};

/// The content of the tooltip with a module's stats.
struct UpgradeTooltipContent {
  std::string Name, Description;
  std::int32_t Level = -1;  // -1 if the module is not owned
  std::int32_t LevelCount = 0;
  std::vector<StatRecord> Stats;
};

/// Shows an `UpgradeTooltipContent`. Needs a `StatBarList` on the same object.
class UpgradeTooltipView : public Behaviour, public ITooltipContent {
 public:
  Ref<Text> NameText, DescriptionText, LevelCaption;
  LocalizedKey LevelWord{"upgradeLevel"};
  Ref<Text> CurrentColumn, NextColumn;
  FIELDS(Behaviour, NameText, DescriptionText, LevelCaption, LevelWord, CurrentColumn, NextColumn)

  static Ref<GameObject> Prefab();

  void Show(const Boxed& data);  // throws NullReferenceError for other content
  void SetContent(const Boxed& content) override { Show(content); }
  void SetLevelCaption(std::int32_t level) { ShowLevel(LevelCaption, level, level > 0); }
  void SetCurrentColumn(std::int32_t level) { ShowLevel(CurrentColumn, level, level != -1); }
  void SetNextColumn(std::int32_t level) { ShowLevel(NextColumn, level, level != -1); }

 private:
  void ShowLevel(const Ref<Text>& label, std::int32_t level, bool isShown) const;
};

}  // namespace game
