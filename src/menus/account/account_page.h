#pragma once

#include "account/login/credential_codec.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class InputField;
}  // namespace platform

namespace game {

class TextLabelAdapter;

// On the user.

struct KnownTextComponent : PlainComponent, SharedMarker {  // his mail address
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct MailConfirmedMarker : PlainComponent, SharedMarker {};
struct ResendDelayComponent : PlainComponent, SharedMarker {  // until another code can be sent
  std::int64_t Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};

/// On the session: tells the server the language of the interface.
struct LanguageTagComponent : PlainComponent, SharedMarker {
  std::string Language;
  FIELDS(PlainComponent, Language)
};

// To the user, and so to the server.

struct AccountTextEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct InputAcceptedEvent : AccountTextEvent {  // it looks like a mail address: is it known?
  bool Flag = false;
  FIELDS(AccountTextEvent, Flag)
};
struct TextSubmittedEvent : AccountTextEvent {};   // the new mail address
struct FieldSubmittedEvent : AccountTextEvent {};  // the code that was sent there
struct SecretSubmittedEvent : EcsEvent, SharedMarker {
  std::string Encoded, DeviceId;
  FIELDS(EcsEvent, Encoded, DeviceId)
};
struct CodeRequestEvent : EcsEvent, SharedMarker {};  // a code for the known address, once more
struct MailChangeCancelEvent : EcsEvent, SharedMarker {};

// The forms and their popups.

struct MailForm : Behaviour, IComponent {};
struct CodeForm : Behaviour, IComponent {};
struct PasswordForm : Behaviour, IComponent {
  Ref<InputField> Repeat;
  FIELDS(Behaviour, Repeat)
};
struct LengthLimitComponent : Behaviour, IComponent {
  std::int32_t MaxLength = 0;
  FIELDS(Behaviour, MaxLength)
};

/// One types on at once when it opens.
class FieldPopup : public PopupBase, public IComponent {
 public:
  void Open() override;
};
class MailPopup : public FieldPopup {};
class CodePopup : public FieldPopup {};
class PasswordPopup : public FieldPopup {};

/// A caption that depends on whether the user has a mail address; its object has the text.
struct TextPairComponent : Behaviour, IComponent {
  LocalizedKey WhenPresent, WhenAbsent;
  FIELDS(Behaviour, WhenPresent, WhenAbsent)
};

struct AccountNameLabel : Behaviour, IComponent {
  Ref<TextLabelAdapter> Label;
  FIELDS(Behaviour, Label)
};

class TwoStatePanel : public Behaviour, public IComponent {
 public:
  Ref<Component> Extra;  // comes with the second state
  Ref<GameObject> StateA, StateB;
  FIELDS(Behaviour, Extra, StateA, StateB)

  void ShowStateA() { Show(false); }
  void ShowStateB() { Show(true); }

 private:
  void Show(bool isSecond);
};

class HideablePanel : public Behaviour, public IComponent {
 public:
  Ref<Component> Target;
  FIELDS(Behaviour, Target)

  void Hide() { isHidden = true, SetNeeded(false); }
  void SetNeeded(bool isNeeded) { Target->GetGameObject()->SetActive(isNeeded && !isHidden); }

 private:
  bool isHidden = false;  // by the player, for good
};

// Their buttons.
struct LoginNoticeSubmitTextEvent : EcsEvent {};
struct LoginNoticeForwardAndCountEvent : EcsEvent {};
struct LoginCredentialsSubmitPasswordEvent : EcsEvent {};
struct LoginSubmitFieldEvent : EcsEvent {};
struct LoginSubmitChooseEvent : EcsEvent {};    // changes a confirmed address, or confirms one
struct LoginSubmitContinueEvent : EcsEvent {};  // changes it in any case
struct FormPanelCancelEvent : EcsEvent {};
struct PanelToggleHideEvent : EcsEvent {};

// To the page: which popup opens.
struct MailPopupRequest : EcsEvent {};
struct CodePopupRequest : EcsEvent {};
struct PasswordPopupRequest : EcsEvent {};

void BuildAccountPage(GameObject& page);
void BuildAccountPopups(GameObject& parent);

}  // namespace game
