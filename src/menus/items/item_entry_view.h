#pragma once

#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Selectable;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// Base of the entries that show items and offers.
class BonusEntryView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> KindIcon;
  Ref<Text> BonusTextA, BonusTextB;
  Ref<Text> GroupedNumberText;   // optional
  Ref<Selectable> ActionButton;  // optional
  FIELDS(Behaviour, KindIcon, BonusTextA, BonusTextB, GroupedNumberText, ActionButton)
  Boxed PrimaryData, SecondaryData;  // values that the screen needs in its callbacks

  struct Extras {
    std::int32_t Number = 0;
    std::int64_t BonusA = 0, BonusB = 0;
    Boxed Primary, Secondary;
    bool Locked = false;
  };
  void SetLocked(bool isLocked);

 protected:
  void ShowExtras(const Extras& extras);
};

/// Shows the title, the picture and two or three values of an item.
class ItemEntryView : public BonusEntryView {
 public:
  static constexpr std::string_view DroppedFromTitle = "<br>";

  Ref<Text> Title;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> ValueText;
  FIELDS(BonusEntryView, Title, Icon, ValueText)

  struct Content {
    int KindIndex = 0;
    std::optional<std::string> Title;  // without a value, the shown title stays
    Color TitleColor = Color::White;
    bool Emphasise = false;
    std::string IconKey;
    int A = 0, B = 0, C = 0;
    bool TwoValues = false;  // shows only A and B
  };
  void Setup(const Content& content, const Extras& extras);
  void SetTitleAndValue(std::string_view text, std::string_view value);
};

/// Shows an entry with a tint, and with an icon that depends on a number.
class NumberedEntryView : public BonusEntryView {
 public:
  Ref<Text> LineText, FirstNumberText, SecondNumberText;
  Ref<Graphic> Tint;
  LocalizedKey CountTemplate{"items.entry_count"};
  Ref<Text> CountText;
  FIELDS(BonusEntryView, LineText, FirstNumberText, SecondNumberText, Tint, CountTemplate, CountText)

  struct Content {
    int IconNumber = 0;
    std::string Line;
    int FirstNumber = 0, SecondNumber = 0;
    Color Tint = Color::White;
  };
  void Setup(const Content& content, const Extras& extras);
  void SetCountText(std::int64_t count);
};

}  // namespace game
