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

// On the user.

struct KnownTextComponent : PlainComponent, SharedMarker {  // the user's mail address
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct MailConfirmedMarker : PlainComponent, SharedMarker {};
struct ResendDelayComponent : PlainComponent, SharedMarker {  // waiting time until another code can be sent
  std::int64_t Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};

/// On the session: tells the server the language of the interface.
struct LanguageTagComponent : PlainComponent, SharedMarker {
  std::string Language;
  FIELDS(PlainComponent, Language)
};

// To the user, and forwarded to the server.

struct AccountTextEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct InputAcceptedEvent : AccountTextEvent {  // asks whether the server knows this mail address
  bool Flag = false;
  FIELDS(AccountTextEvent, Flag)
};
struct TextSubmittedEvent : AccountTextEvent {};   // the new mail address
struct FieldSubmittedEvent : AccountTextEvent {};  // the code from the mail
struct SecretSubmittedEvent : EcsEvent, SharedMarker {
  std::string Encoded, DeviceId;
  FIELDS(EcsEvent, Encoded, DeviceId)
};
struct CodeRequestEvent : EcsEvent, SharedMarker {};  // requests another code for the known address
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

/// A popup whose first input field gets the focus when the popup opens.
class FieldPopup : public PopupBase, public IComponent {
 public:
  void Open() override;
};
class MailPopup : public FieldPopup {};
class CodePopup : public FieldPopup {};
class PasswordPopup : public FieldPopup {};

/// Shows one of two captions, depending on whether the user has a mail address. Needs a text on the same object.
struct TextPairComponent : Behaviour, IComponent {
  LocalizedKey WhenPresent, WhenAbsent;
  FIELDS(Behaviour, WhenPresent, WhenAbsent)
};

class HideablePanel : public Behaviour, public IComponent {
 public:
  Ref<Component> Target;
  FIELDS(Behaviour, Target)

  void Hide() { isHidden = true, SetNeeded(false); }
  void SetNeeded(bool isNeeded) { Target->GetGameObject()->SetActive(isNeeded && !isHidden); }

 private:
  bool isHidden = false;  // true after the player has hidden the panel; it then stays hidden
};

// Sent by the buttons of the forms.
struct LoginNoticeSubmitTextEvent : EcsEvent {};
struct LoginNoticeForwardAndCountEvent : EcsEvent {};
struct LoginCredentialsSubmitPasswordEvent : EcsEvent {};
struct LoginSubmitFieldEvent : EcsEvent {};
struct LoginSubmitChooseEvent : EcsEvent {};    // changes a confirmed address, or confirms a new one
struct LoginSubmitContinueEvent : EcsEvent {};  // changes the address, even if it is not confirmed
struct FormPanelCancelEvent : EcsEvent {};
struct PanelToggleHideEvent : EcsEvent {};

// Requests to open one of the popups.
struct MailPopupRequest : EcsEvent {};
struct CodePopupRequest : EcsEvent {};
struct PasswordPopupRequest : EcsEvent {};

void BuildAccountPage(GameObject& page);
void BuildAccountPopups(GameObject& parent);

}  // namespace game
