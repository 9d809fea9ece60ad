#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
}  // namespace platform

namespace game {

class FillBar;
class SpriteByKeyImage;
class Track;

/// A series of successes with its rewards, or the pause that the player has earned instead.
class ProgressBadgeView : public Behaviour, public IComponent {
 public:
  Color PositiveColor = {0.4f, 1, 0.4f}, EmptyColor = Color::Gray, ProgressColor = Color::White;
  LocalizedKey FormOneKey, FormManyKey, FormFewKey;
  Ref<Text> LevelText, BonusAText, BonusBText, StatusText, RomanText;
  LocalizedKey LevelFormatKey, NegativeFormatKey, BonusAFormatKey, BonusBFormatKey, EmptyStatusKey;
  std::vector<LocalizedKey> StatusKeys;  // under way, complete
  Ref<SpriteByKeyImage> Icon;
  std::vector<std::string> IconKeys;  // from the least progress to the most
  std::string EmptyIconKey;
  FIELDS(Behaviour, PositiveColor, EmptyColor, ProgressColor, FormOneKey, FormManyKey, FormFewKey, LevelText,
         BonusAText, BonusBText, StatusText, RomanText, LevelFormatKey, NegativeFormatKey, BonusAFormatKey,
         BonusBFormatKey, EmptyStatusKey, StatusKeys, Icon, IconKeys, EmptyIconKey)

  static Ref<ProgressBadgeView> Build(GameObject& object);
  void ShowLevel(std::int32_t level);
  void ShowProgress(float share);
  void ShowBonusA(float factor) { ShowBonus(*BonusAText, BonusAFormatKey, factor); }
  void ShowBonusB(float factor) { ShowBonus(*BonusBText, BonusBFormatKey, factor); }
  std::string PluralText(std::int32_t count) const;

 private:
  void ShowBonus(Text& label, const LocalizedKey& format, float factor) const;
};

/// On the user.
struct SeriesComponent : PlainComponent, SharedMarker {
  std::int32_t Reached = 0, Needed = 0;
  float Bonus = 1;           // a factor
  std::int32_t Penalty = 0;  // battles until a new series can begin
  FIELDS(PlainComponent, Reached, Needed, Bonus, Penalty)
};

/// Shows how much time of its entity is left.
class FillBarHolder : public Behaviour, public IComponent {
 public:
  Ref<FillBar> Bar;
  Ref<Text> Label;
  FIELDS(Behaviour, Bar, Label)

  float Fill() const;
  void SetFill(float value);
};

/// A bar that is as wide as its share of the rectangle above it.
class SizeFillBar : public Behaviour {
 public:
  Ref<GameObject> Source;  // the first image below unless it is set
  FIELDS(Behaviour, Source)
  Ref<RectTransform> Bar, Track;
  float Fill = 1;

  void SetFill(float share);  // ArgumentError outside of 0 to 1
  void Awake() override;
};

}  // namespace game
