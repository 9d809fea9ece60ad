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

/// A text that its button or the cancel key closes.
class TextPopupView : public Behaviour {
 public:
  Ref<Text> Label;
  Ref<Button> CloseButton;
  FIELDS(Behaviour, Label, CloseButton)

  void ShowText(std::string_view text);
  bool Close();  // whether its entity was told
  void Hide();
  void BindButton();
  void PollCancel();

  void Awake() override { BindButton(); }
  // Late: while the key is still being answered by the back action, that must find the text open.
  void LateUpdate() override { PollCancel(); }

  static inline Injected<IEngineService> Service;
};

Ref<GameObject> TextPopupPrefab();  // inactive until it has a text

}  // namespace game
