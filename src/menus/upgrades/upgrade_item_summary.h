#pragma once

#include "framework/component.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class AnimatedFloatText;
class ItemModelAccessors;
class RevealPairTween;
class SegmentedBar;
class StatRowView;

/// Shows the name, level and main stats of a hull or weapon.
class UpgradeItemSummary : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleText, ValueText;
  std::vector<Ref<StatRowView>> Rows;
  Ref<AnimatedFloatText> LevelDisplay;
  Ref<Text> CaptionText;
  Ref<SegmentedBar> Bar;
  LocalizedKey CaptionKey;
  FIELDS(Behaviour, TitleText, ValueText, Rows, LevelDisplay, CaptionText, Bar, CaptionKey)
  std::shared_ptr<ItemModelAccessors> Item;

  static Ref<UpgradeItemSummary> Build(GameObject& object);
  void Show(std::shared_ptr<ItemModelAccessors> item, std::string_view captionArgument, std::int32_t level);
  void ShowMarker();
  void HideMarker();
  void SetBar(float value);
};

/// Shows a property of an item: its name and a bar.
class StatRowView : public Behaviour {
 public:
  Ref<Text> Caption;
  Ref<RevealPairTween> Bar;
  FIELDS(Behaviour, Caption, Bar)

  void Set(std::string_view caption, float fraction);
};

}  // namespace game
