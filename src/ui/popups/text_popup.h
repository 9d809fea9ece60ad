#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class IEngineService;

struct TextPopupClosedEvent : EcsEvent {};

/// Shows a text until the player clicks the button or presses the cancel key.
class TextPopupView : public Behaviour {
 public:
  Ref<Text> Label;
  Ref<Button> CloseButton;
  FIELDS(Behaviour, Label, CloseButton)

  void ShowText(std::string_view text);
  bool Close();  // returns whether the popup has an entity, which then gets a TextPopupClosedEvent
  void Hide();
  void BindButton();
  void PollCancel();

  void Awake() override { BindButton(); }
  // In LateUpdate, because the back action handles the same key in Update and must find the text open.
  void LateUpdate() override { PollCancel(); }

  static inline Injected<IEngineService> Service;
};

Ref<GameObject> TextPopupPrefab();  // inactive until a text is shown

}  // namespace game
