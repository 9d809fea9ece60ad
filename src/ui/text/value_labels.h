#pragma once

#include "framework/component.h"
#include "platform/ui/interface_of.h"
#include "ui/building/ui_tree.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Graphic;
class Text;
class Toggle;
}  // namespace platform

namespace game {

class AmountLabel;
class SpriteByKeyImage;
class StatValueLabel;

/// A number as the player's language writes it, without groups of digits.
std::string DecimalText(std::int64_t value);

class NumberLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  void SetValue(std::int32_t value);
};

class ValueLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  void SetValue(std::int64_t value);
};

/// A count behind its caption, with decorations that come and go with it.
class CountLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  LocalizedKey Caption;
  std::vector<Ref<GameObject>> Decorations;
  FIELDS(Behaviour, Text, Caption, Decorations)

  void SetCount(int count);
  void Show() { SetDecorations(true); }
  void Hide() { SetDecorations(false); }
  void SetDecorations(bool shown);
};

class RatingRow : public Behaviour, public IComponent {
 public:
  Ref<Text> Name, Value;
  Ref<SpriteByKeyImage> Icon;
  LocalizedKey Caption;
  FIELDS(Behaviour, Name, Value, Icon, Caption)

  void Set(std::string_view name, std::string_view iconKey, double rating);
};

class KeyedValueRow : public Behaviour {
 public:
  Ref<Text> ValueText, CaptionText;
  Ref<SpriteByKeyImage> Icon;
  LocalizedKey CaptionKey, SecondCaptionKey;
  FIELDS(Behaviour, ValueText, CaptionText, Icon, CaptionKey, SecondCaptionKey)

  void Set(std::int64_t value, std::string_view iconKey);
};

/// How much there is of a resource, with a hint and a badge for its price.
class ResourceCounterView : public Behaviour, public IComponent {
 public:
  Ref<Text> ValueText;
  LocalizedKey DefaultValueKey, DefaultHintKey, HintKey;
  Ref<TooltipSource> Hint;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, ValueText, DefaultValueKey, DefaultHintKey, HintKey, Hint, Amount)
  std::int64_t Value = 0;

  void SetValue(std::int64_t value);
  void SetAmount(std::int32_t amount);  // the badge is hidden unless it is above 0
  void ShowDefault();
};

/// One of two captions.
class ToggleCaption : public LabelBehaviourBase, public IComponent {
 public:
  Ref<Text> Caption;
  LocalizedKey OnKey, OffKey;
  FIELDS(LabelBehaviourBase, Caption, OnKey, OffKey)

  void Set(bool flag);
};

/// What the player has beside what is needed, in a warning colour while something is short.
class RequirementLineView : public Behaviour {
 public:
  Ref<Text> CaptionText, AmountText;
  LocalizedKey CaptionKey;
  Ref<Graphic> GraphicA, GraphicB;
  Color CaptionShortColour = Color::Red, CaptionOkColour = Color::White;
  Color AmountShortColour = Color::Red, AmountOkColour = Color::White;
  FIELDS(Behaviour, CaptionText, AmountText, CaptionKey, GraphicA, GraphicB, CaptionShortColour, CaptionOkColour,
         AmountShortColour, AmountOkColour)

  void Set(int index, int have, int need, int needB, int extra, int haveB);  // shown for the index -1 only
};

/// Content of a tooltip with a title.
class TwoTextItemView : public Behaviour, public ITooltipContent {
 public:
  Ref<Text> TitleText, BodyText;
  FIELDS(Behaviour, TitleText, BodyText)

  void SetData(const Boxed& data);  // a TitledText
  void SetContent(const Boxed& content) override { SetData(content); }
};

class TwinLabelView : public Behaviour {
 public:
  Ref<Text> FirstLabel, SecondLabel;
  FIELDS(Behaviour, FirstLabel, SecondLabel)

  void SetText(std::string_view text);
};

/// A text that stays hidden until there is something to say.
class TextReveal : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void Show(std::string_view text);
};

/// Two lines on a panel; each appears with its text.
class InfoPairView : public Behaviour {
 public:
  Ref<GameObject> FirstLine, SecondLine, Panel;
  FIELDS(Behaviour, FirstLine, SecondLine, Panel)

  std::string First() const;
  void SetFirst(std::string_view text);
  std::string Second() const;
  void SetSecond(std::string_view text);
  bool IsShown() const { return Panel->ActiveSelf(); }
  void SetShown(bool shown) { Panel->SetActive(shown); }
};

/// A stat that can be switched on.
class ToggleValueRow : public Behaviour {
 public:
  Vector2 RangeA{0, 1}, RangeB{0, 1};
  std::int32_t Number = 18;
  Ref<platform::Toggle> Toggle;
  Ref<StatValueLabel> Label;
  FIELDS(Behaviour, RangeA, RangeB, Number, Toggle, Label)

  bool IsOn() const;
  void SetIsOn(bool isOn);
  void SetTexts(std::string_view text, std::string_view first, std::string_view second);
};

}  // namespace game
