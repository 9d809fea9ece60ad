/*
 * Declares rows that show a captioned number with decorations, an icon or a toggle. Their setters
 * write straight into the referenced texts and images, which have to be assigned beforehand.
 */
#pragma once

#include "framework/component.h"
#include "platform/ui/interface_of.h"
#include "ui/building/ui_tree.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
class Toggle;
}  // namespace platform

namespace game {

class SpriteByKeyImage;
class StatValueLabel;

/// Shows a caption and a count. `Hide` only hides the decorations, which can include the text.
class CountLabel : public Behaviour, public IComponent {
 public:
  // The type is qualified because the field takes over the name Text inside this class.
  Ref<platform::Text> Text;
  LocalizedKey Caption;
  // These objects are switched on and off together; SetCount switches them on as well.
  std::vector<Ref<GameObject>> Decorations;
  FIELDS(Behaviour, Text, Caption, Decorations)

  void SetCount(int count);
  void Show() { SetDecorations(true); }
  void Hide() { SetDecorations(false); }
  void SetDecorations(bool shown);
};

// Shows a name, an icon and a rating that is rounded to a whole number.
class RatingRow : public Behaviour, public IComponent {
 public:
  Ref<Text> Name, Value;
  Ref<SpriteByKeyImage> Icon;
  // Stands before the rating in Value, not before Name.
  LocalizedKey Caption;
  FIELDS(Behaviour, Name, Value, Icon, Caption)

  void Set(std::string_view name, std::string_view iconKey, double rating);
};

// Shows a captioned value and a second, fixed caption next to an icon.
class KeyedValueRow : public Behaviour {
 public:
  Ref<Text> ValueText, CaptionText;
  Ref<SpriteByKeyImage> Icon;
  // CaptionKey is written in front of the number in ValueText, while SecondCaptionKey fills
  // CaptionText alone.
  LocalizedKey CaptionKey, SecondCaptionKey;
  FIELDS(Behaviour, ValueText, CaptionText, Icon, CaptionKey, SecondCaptionKey)

  void Set(std::int64_t value, std::string_view iconKey);
};

/// Shows a stat with a toggle.
class ToggleValueRow : public Behaviour {
 public:
  Vector2 RangeA{0, 1}, RangeB{0, 1};
  std::int32_t Number = 18;
  Ref<platform::Toggle> Toggle;
  // Receives the three texts of SetTexts; the toggle has no part in them.
  Ref<StatValueLabel> Label;
  FIELDS(Behaviour, RangeA, RangeB, Number, Toggle, Label)

  bool IsOn() const;
  void SetIsOn(bool isOn);
  void SetTexts(std::string_view text, std::string_view first, std::string_view second);
};

}  // namespace game
