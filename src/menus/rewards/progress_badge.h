#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
}  // namespace platform

namespace game {

class FillBar;
class SpriteByKeyImage;
class Track;

struct EntryDurationComponent : PlainComponent, SharedMarker {
  float Seconds = 0;
  GameTime Start;  // the time runs only while the entity has a ProgressStartedMarker
  FIELDS(PlainComponent, Seconds, Start)
};

/// Shows a series of victories with its bonus, or the pause after a broken series.
class ProgressBadgeView : public Behaviour, public IComponent {
 public:
  Color PositiveColor = {0.4f, 1, 0.4f}, EmptyColor = Color::Gray, ProgressColor = Color::White;
  LocalizedKey FormOneKey, FormManyKey, FormFewKey;
  Ref<Text> LevelText, BonusAText, BonusBText, StatusText, RomanText;
  LocalizedKey LevelFormatKey, NegativeFormatKey, BonusAFormatKey, BonusBFormatKey, EmptyStatusKey;
  std::vector<LocalizedKey> StatusKeys;  // texts for a running and for a complete series
  Ref<SpriteByKeyImage> Icon;
  std::vector<std::string> IconKeys;  // ordered from the least progress to the most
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
  float Bonus = 1;           // factor
  std::int32_t Penalty = 0;  // number of battles until a new series can start
  FIELDS(PlainComponent, Reached, Needed, Bonus, Penalty)
};

/// Shows the remaining time of its entity.
class FillBarHolder : public Behaviour, public IComponent {
 public:
  Ref<FillBar> Bar;
  Ref<Text> Label;
  FIELDS(Behaviour, Bar, Label)

  float Fill() const;
  void SetFill(float value);
};

/// Sets the width of its bar to a share of the parent's width.
class SizeFillBar : public Behaviour {
 public:
  Ref<GameObject> Source;  // optional; default is the first image below this object
  FIELDS(Behaviour, Source)
  Ref<RectTransform> Bar, Track;
  float Fill = 1;

  void SetFill(float share);  // throws ArgumentError outside of 0 to 1
  void Awake() override;
};

}  // namespace game
