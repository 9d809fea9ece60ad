#pragma once

// Labels that show amounts, prices and counts.

#include "framework/component.h"
#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class AmountLabel;
class RectRevealClip;
class SpriteByKeyImage;

/// A number of things, and their price.
class CountedAmountRow : public Behaviour {
 public:
  LocalizedKey CaptionKey;
  Ref<Text> CaptionText;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, CaptionKey, CaptionText, Amount)
  int Number = 0, StoredAmount = 0;

  void Set(int number, int total, int amount);  // the full price, and the one to pay
};

class PricePairView : public Behaviour {
 public:
  Ref<AmountLabel> FullPriceLabel, PriceLabel;  // only the first says whether the player can pay
  FIELDS(Behaviour, FullPriceLabel, PriceLabel)

  void Set(int fullPrice, int price);
};

class LocalizedCountLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  LocalizedKey FormatKey;
  FIELDS(Behaviour, Text, FormatKey)

  void SetCount(std::int64_t count);
};

/// What the player has of some things, the first against what is required of it.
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

class TintedLabel : public Behaviour {
 public:
  static constexpr std::string_view Suffix = ":";

  Ref<Text> Label;
  PaletteColorRef NormalColour;
  FIELDS(Behaviour, Label, NormalColour)

  void SetHighlighted(bool on);
  void SetText(std::string_view value);
};

/// A reward, and how far the player has come towards it.
class AmountCaption : public Behaviour {
 public:
  Ref<Text> ProgressCaptionText, AmountCaptionText;
  LocalizedKey AmountFormatKey, SuffixKey;
  Ref<RectRevealClip> ProgressClip;
  Ref<Text> Label;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, ProgressCaptionText, AmountCaptionText, AmountFormatKey, SuffixKey, ProgressClip, Label, Icon)

  void SetAmount(std::int64_t value, bool complete);
  void SetTextAndIcon(std::string_view text, std::string_view key);
  void SetProgress(std::int64_t done, std::int64_t total);
};

/// A line with the picture of its number.
class NumberedIconRow : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Label;
  FIELDS(Behaviour, Icon, Label)

  void Set(int index, std::string_view text);  // index 0 shows "1"
};

/// An id, as in "[42]".
class PrefixedNumberLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  static std::string Write(std::int64_t number) { return FormatText("[{0}]", number); }
  void Show(std::int64_t number);
};

/// Reads the number that a label shows.
class IntFromText : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  std::int32_t Value() const;  // FormatError, OverflowError
};

}  // namespace game
