#pragma once

#include "framework/component.h"
#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "ui/text/localization.h"

namespace platform {
class CanvasGroup;
class Graphic;
class MeshText;
class Text;
}  // namespace platform

namespace game {

/// One text, whichever of the two text components shows it.
class TextLabelAdapter : public Behaviour {
 public:
  Ref<platform::Text> Primary;  // counts when both are set
  Ref<MeshText> Tmp;
  FIELDS(Behaviour, Primary, Tmp)

  EngineEvent<> OnTextChanged;

  std::string Text() const;
  void SetText(std::string_view text);
  platform::Color Color() const;
  void SetColor(const platform::Color& color);
  int TmpOption() const;  // the page of the mesh text; 0 and a warning without one
  void SetTmpOption(int value);
  void ClearTmpText();
  void ClearListeners() { OnTextChanged.RemoveAllListeners(); }
  void OnDestroy() override { ClearListeners(); }

 private:
  Ref<platform::Text> Label() const;
};

/// Shows the text of its object in capitals.
class UpperCaseLabel : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override { Apply(); }
  void Apply();
};

/// Fourteen labels in capitals.
class UpperCaseTextPanel : public Behaviour {
 public:
  std::vector<Ref<Text>> Labels;
  FIELDS(Behaviour, Labels)
  void SetText(int label, std::string_view text);  // from 1 on
};

/// A caption with three states.
class LocalizedStateLabel : public Behaviour, public IComponent {
 public:
  std::vector<Ref<Graphic>> Graphics;  // fade with the state
  Ref<CanvasGroup> Group;
  Ref<Text> Label;
  LocalizedKey NormalCaption, InactiveCaption, SpecialCaption;
  Color NormalColor = Color::White, InactiveColor = Color::Gray;
  float InactiveAlpha = 0.6f;
  Ref<GameObject> Extra, SelectableObject;  // may be none
  FIELDS(Behaviour, Graphics, Group, Label, NormalCaption, InactiveCaption, SpecialCaption, NormalColor, InactiveColor,
         InactiveAlpha, Extra, SelectableObject)

  bool Special = false;  // the special caption stays

  void SetAlpha(float alpha);
  void ShowNormal();
  void ShowInactive();
  void ShowSpecial();
  void ShowWithValue(std::string_view first, std::string_view second);
  void SetActive(bool value);
  void SetSelectableInteractable(bool value);
  void SetExtraVisible(bool value);
  void Awake() override { ShowInactive(); }
};

}  // namespace game
