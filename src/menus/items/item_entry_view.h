#pragma once

#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Selectable;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// What the entries of items and offers have in common.
class BonusEntryView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> KindIcon;
  Ref<Text> BonusTextA, BonusTextB;
  Ref<Text> GroupedNumberText;   // may be none
  Ref<Selectable> ActionButton;  // likewise
  FIELDS(Behaviour, KindIcon, BonusTextA, BonusTextB, GroupedNumberText, ActionButton)
  Boxed PrimaryData, SecondaryData;  // for the callbacks of the screen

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

/// An item with its title, its picture and two or three values.
class ItemEntryView : public BonusEntryView {
 public:
  static constexpr std::string_view DroppedFromTitle = "<br>";

  Ref<Text> Title;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> ValueText;
  FIELDS(BonusEntryView, Title, Icon, ValueText)

  struct Content {
    int KindIndex = 0;
    std::optional<std::string> Title;  // none: it stays
    Color TitleColor = Color::White;
    bool Emphasise = false;
    std::string IconKey;
    int A = 0, B = 0, C = 0;
    bool TwoValues = false;  // without C
  };
  void Setup(const Content& content, const Extras& extras);
  void SetTitleAndValue(std::string_view text, std::string_view value);
};

/// An entry with a tint, and an icon for its number.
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
