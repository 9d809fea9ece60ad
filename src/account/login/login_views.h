#pragma once

#include "account/login/validated_input_field.h"
#include "platform/ui/toggle.h"
#include "ui/popups/value_notices.h"

namespace game {

class SubmitControl;

/// The form to sign in.
class LoginFormView : public MenuNoticeBehaviour, public IComponent {
 public:
  Ref<InputField> LoginInput, PasswordInput;
  Ref<InputField> ExtraInput;  // for the answer to a question that the server asks only some players
  Ref<GameObject> FormPanel;   // label with the server's question
  Ref<Toggle> RememberToggle;
  Ref<Text> MessageLabel, QuestionLabel;
  Ref<GameObject> IdleGroup, BusyGroup, WaitOverlay, SteamEntry;
  Ref<SubmitControl> Submit;
  FIELDS(MenuNoticeBehaviour, LoginInput, PasswordInput, ExtraInput, FormPanel, RememberToggle, MessageLabel,
         QuestionLabel, IdleGroup, BusyGroup, WaitOverlay, SteamEntry, Submit)

  const std::string& LoginText() const { return LoginInput->Text(); }
  const std::string& PasswordText() const { return PasswordInput->Text(); }
  const std::string& ExtraText() const { return ExtraInput->Text(); }
  bool Remember() const { return RememberToggle->IsOn(); }
  const std::string& MessageText() const { return MessageLabel->Content(); }
  Ref<GameObject> FormRoot() const { return FormPanel->GetTransform()->Parent()->GetGameObject(); }

  void SetBusy(bool busy) const;
  void SetWaiting(bool on) const { WaitOverlay->SetActive(on); }
  void ResetLayout() const;
  void ShowComposedMessage(std::string_view detail, std::string_view value) const;
  void ShowMessageA() const;  // says that the name or the password is wrong
  void ShowMessageB() const;  // says that there were too many attempts
};

/// The form to register a new account.
class RegistrationFormView : public MenuNoticeBehaviour, public IComponent {
 public:
  Ref<InputField> LoginInput, PasswordInput, RepeatInput, ThirdInput;  // `ThirdInput` is for a mail address
  // The player's consent to the rules. Hidden if the server has no page with the rules.
  Ref<Toggle> Consent;
  Ref<GameObject> WaitOverlay, ExtraBlock;
  Ref<InputField> ExtraInput;
  Ref<Text> MessageLabel;
  std::string DefaultText;  // question that `ExtraBlock` shows when it is created
  FIELDS(MenuNoticeBehaviour, LoginInput, PasswordInput, RepeatInput, ThirdInput, Consent, WaitOverlay, ExtraBlock,
         ExtraInput, MessageLabel, DefaultText)

  const std::string& LoginText() const { return LoginInput->Text(); }
  const std::string& PasswordText() const { return PasswordInput->Text(); }
  const std::string& ThirdText() const { return ThirdInput->Text(); }
  bool ExtraBlockShown() const { return ExtraBlock && ExtraBlock->ActiveInHierarchy(); }
  std::string ExtraText() const { return ExtraInput ? ExtraInput->Text() : ""; }
  bool Confirmed() const { return !Consent || !Consent->GetGameObject()->ActiveSelf() || Consent->IsOn(); }

  static void SetInputShown(const InputField& input, bool shown);
  static Ref<ValidatedInputField> InputState(const InputField& input) {
    return input.GetComponent<ValidatedInputField>();
  }
  void ShowRefusal(bool isTooOften) const;
  void BuildMirror();  // creates `ExtraBlock` as a copy of the question in the sign-in form
};

/// Shows a random sprite in the image on the same object.
class RandomPicture : public Behaviour {
 public:
  std::vector<std::string> Sprites;
  FIELDS(Behaviour, Sprites)
  void OnEnable() override;
};

}  // namespace game
