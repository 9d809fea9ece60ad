#pragma once

#include "framework/injected.h"
#include "ui/popups/popup_base.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class IEngineService;

/// Shows a question with one or two buttons.
class DialogPopup : public PopupBase {
 public:
  Ref<Text> FirstCaption, SecondCaption, TitleText, MessageText;
  Ref<Button> FirstButton, SecondButton;  // `SecondButton` agrees to the question; optional
  FIELDS(PopupBase, FirstCaption, SecondCaption, TitleText, MessageText, FirstButton, SecondButton)

  static inline Injected<IEngineService> Container;
  static inline bool (*IsGuided)() = nullptr;  // set by the tutorial: true while it guides the player

  void CloseUnlessGuided();
  void OnFirstButton();
  void Confirm();
  void SetTitle(std::string_view text);
  void SetMessage(std::string_view text);
  void SetFirstCaption(std::string_view text);
  void SetSecondCaption(std::string_view text);

  void Start() override { BindButtons(); }

 private:
  void BindButtons();
  template <class E>
  void CloseWith();
};

}  // namespace game
