#pragma once

#include "framework/framework.h"
#include "platform/core/color.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class InputField;
class RectTransform;
}  // namespace platform

namespace game {

/// Draws the caret and selection of the input field on its object as graphics, so that they bend with the canvas.
class CurvedInputCaret : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  Color CaretColor, SelectionColor;
  int CaretOffset = 2;

  bool IsFocused() const;
  float BlinkRate() const;
  void SetBlinkRate(float seconds);
  Vector2 CharacterPosition(int index) const;  // position of the caret before a character, in the text's units

  Ref<RectTransform> Caret() const { return caret; }  // null until the first focus
  void Awake() override;
  void Update() override;

 private:
  void CreateCaret();
  void UpdateCaret();
  void Blink();

  Ref<platform::InputField> field;
  Ref<RectTransform> caret;
  bool showsSelection = false;
  float blinkTimer = 0;
};

}  // namespace game
