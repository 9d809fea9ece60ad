#pragma once

#include "framework/component.h"
#include "platform/core/color.h"
#include "ui/building/ui_tree.h"
#include "ui/text/localization.h"

namespace platform {
class CanvasGroup;
class Graphic;
class Text;
}  // namespace platform

namespace game {

/// One of two captions.
class ToggleCaption : public LabelBehaviourBase, public IComponent {
 public:
  Ref<Text> Caption;
  LocalizedKey OnKey, OffKey;
  FIELDS(LabelBehaviourBase, Caption, OnKey, OffKey)

  void Set(bool flag);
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
