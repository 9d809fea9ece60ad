/*
 * Holds references to the parts of item info displays, with small methods that change or read
 * them. The classes have no per-frame code, so a display keeps what its last caller set.
 */
#pragma once

#include "ui/looks/color_palette.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// An icon, a value and a text. Each is visible once it is set.
class ItemInfoRowView : public Behaviour {
 public:
  Ref<GameObject> IconObject, ValueObject;
  Ref<Text> TextElement, ValueText;
  PaletteColorRef FirstColour, SecondColour;
  // SetColor colours the text without updating this value.
  Color StoredColour = Color::White;
  Ref<GameObject> ShownObject;
  FIELDS(Behaviour, IconObject, ValueObject, TextElement, ValueText, FirstColour, SecondColour, StoredColour,
         ShownObject)

  void ShowIcon(std::string_view key);
  void ShowValue(std::string_view text);
  void ShowText(std::string_view text);
  void SetColor(const Color& colour);
  // This is the object's own flag, so it can be true while an inactive parent hides the row.
  bool IsShown() const { return ShownObject->ActiveSelf(); }
  void SetShown(bool shown) { ShownObject->SetActive(shown); }
  Color ColourA() const { return PaletteColorRef::ColorChecked(FirstColour); }
  Color ColourB() const { return PaletteColorRef::ColorChecked(SecondColour); }
};

// Pairs a text with two palette colours. It applies neither colour itself: a caller reads one and
// sets it on the label.
class TwoColourLabel : public Behaviour {
 public:
  Ref<Text> Label;
  PaletteColorRef FirstColour, SecondColour;
  FIELDS(Behaviour, Label, FirstColour, SecondColour)

  Color ColourA() const { return PaletteColorRef::ColorChecked(FirstColour); }
  Color ColourB() const { return PaletteColorRef::ColorChecked(SecondColour); }
};

class FourTextPanel : public Behaviour {
 public:
  Ref<GameObject> Moved;
  Ref<Text> TextA, TextB, TextC, TextD;
  FIELDS(Behaviour, Moved, TextA, TextB, TextC, TextD)

  void ResetPosition();  // throws InvalidCastError if `Moved` has no RectTransform
};

}  // namespace game
