#pragma once

#include "account/login/validated_input_field.h"
#include "platform/ui/toggle.h"
#include "ui/popups/value_notices.h"

namespace game {

class SubmitControl;

/// The form in which a player signs in.
class LoginFormView : public MenuNoticeBehaviour, public IComponent {
 public:
  Ref<InputField> LoginInput, PasswordInput;
  Ref<InputField> ExtraInput;  // for an answer that the server asks of some
  Ref<GameObject> FormPanel;   // with its question; both stand in `FormRoot`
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
  void ShowMessageA() const;  // name or password are wrong
  void ShowMessageB() const;  // too many attempts
};

/// The form in which a new player gets an account.
class RegistrationFormView : public MenuNoticeBehaviour, public IComponent {
 public:
  Ref<InputField> LoginInput, PasswordInput, RepeatInput, ThirdInput;  // the third is for a mail address
  Ref<Toggle> Consent;                                                 // to the rules; shown where they can be read
  Ref<GameObject> WaitOverlay, ExtraBlock;
  Ref<InputField> ExtraInput;
  Ref<Text> MessageLabel;
  std::string DefaultText;  // the question of the extra block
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
  void BuildMirror();  // the extra block, as a copy of the one in the sign-in form
};

/// Shows the sprite of one of its keys in the image beside it.
class RandomPicture : public Behaviour {
 public:
  std::vector<std::string> Sprites;
  FIELDS(Behaviour, Sprites)
  void OnEnable() override;
};

}  // namespace game
