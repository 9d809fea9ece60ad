#pragma once

#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

/// Shows how much the player has of several things, for the first one together with the required amount.
class RequirementCounter : public Behaviour {
 public:
  std::vector<Ref<Text>> Texts;
  std::vector<Ref<GameObject>> Markers;
  std::vector<std::int32_t> Required{0};
  std::vector<std::int64_t> Have{0};
  Color EnoughColour{0, 1, 0, 1}, ShortColour{1, 0, 0, 1};
  FIELDS(Behaviour, Texts, Markers, Required, Have, EnoughColour, ShortColour)
  bool AllMet = false;

  static std::string FormatPair(std::int32_t required, std::int64_t have) {
    return FormatText("{0} / {1}", have, required);
  }
  Color ColourFor(std::int32_t required, std::int64_t have) const {
    return have < required ? ShortColour : EnoughColour;
  }

  void Reset(std::int32_t required);
  void SetRequired(std::int32_t value);
  void SetHave(std::int64_t have);
  void SetHaveAt(std::uint8_t index, std::int64_t have);

 private:
  void SetShown(int index, bool shown);
};

/// Shows what the player has next to what is required, in a warning colour if something is missing.
class RequirementLineView : public Behaviour {
 public:
  Ref<Text> CaptionText, AmountText;
  LocalizedKey CaptionKey;
  Ref<Graphic> GraphicA, GraphicB;
  Color CaptionShortColour = Color::Red, CaptionOkColour = Color::White;
  Color AmountShortColour = Color::Red, AmountOkColour = Color::White;
  FIELDS(Behaviour, CaptionText, AmountText, CaptionKey, GraphicA, GraphicB, CaptionShortColour, CaptionOkColour,
         AmountShortColour, AmountOkColour)

  // Hides the line unless `index` is -1.
  void Set(int index, int have, int need, int needB, int extra, int haveB);
};

}  // namespace game
