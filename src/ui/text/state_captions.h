#pragma once

#include "framework/component.h"
#include "platform/core/color.h"
#include "ui/text/caption.h"
#include "ui/text/localization.h"

namespace platform {
class CanvasGroup;
class Graphic;
class Text;
}  // namespace platform

namespace game {

/// Shows one of two captions.
class ToggleCaption : public LabelBehaviourBase, public IComponent {
 public:
  Ref<Text> Caption;
  LocalizedKey OnKey, OffKey;
  FIELDS(LabelBehaviourBase, Caption, OnKey, OffKey)

  void Set(bool flag);
};

/// Shows a caption with three states: normal, inactive and special.
class LocalizedStateLabel : public Behaviour, public IComponent {
 public:
  std::vector<Ref<Graphic>> Graphics;  // faint in the inactive state
  Ref<CanvasGroup> Group;
  Ref<Text> Label;
  LocalizedKey NormalCaption, InactiveCaption, SpecialCaption;
  Color NormalColor = Color::White, InactiveColor = Color::Gray;
  float InactiveAlpha = 0.6f;
  Ref<GameObject> Extra, SelectableObject;  // optional
  FIELDS(Behaviour, Graphics, Group, Label, NormalCaption, InactiveCaption, SpecialCaption, NormalColor, InactiveColor,
         InactiveAlpha, Extra, SelectableObject)

  bool Special = false;  // `ShowNormal` keeps the special caption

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
