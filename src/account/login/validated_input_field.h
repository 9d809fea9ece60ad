#pragma once

#include "framework/component.h"
#include "platform/core/pattern.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// The rules for texts in the forms of an account. A rule that is not configured accepts every text.
struct LoginForm : PlainComponent {
  TextPattern NamePattern = Anything(), NameRuleA = Anything(), NameRuleB = Anything(), NameFormPattern = Anything(),
              NameForbiddenPattern = Nothing(), OptionalFieldPattern = Anything(), SecondCheckPattern = Nothing();
  int NameMinLength = 0, NameMaxLength = 0, SecondMinLength = 0, SecondMaxLength = 0;  // `Second` stands for passwords
  FIELDS(PlainComponent, NamePattern, NameRuleA, NameRuleB, NameFormPattern, NameForbiddenPattern, OptionalFieldPattern,
         SecondCheckPattern, NameMinLength, NameMaxLength, SecondMinLength, SecondMaxLength)

  // Whether the text is a mail address.
  bool IsMatch(std::string_view text) const { return SecondCheckPattern.IsMatch(text); }
  bool MatchesRuleA(std::string_view text) const { return NameRuleA.IsMatch(text); }  // checks how a name begins
  bool MatchesRuleB(std::string_view text) const { return NameRuleB.IsMatch(text); }  // checks how a name ends
  bool MatchesNameForm(std::string_view text) const { return NameFormPattern.IsMatch(text); }
  bool MatchesForbidden(std::string_view text) const { return NameForbiddenPattern.IsMatch(text); }
  bool MatchesOptionalField(std::string_view text) const { return OptionalFieldPattern.IsMatch(text); }
  bool IsShorterThanMin(std::string_view text) const { return TextLength(text) < NameMinLength; }
  bool IsLongerThanMax(std::string_view text) const { return TextLength(text) > NameMaxLength; }
  bool IsShorterThanSecondMin(std::string_view text) const { return TextLength(text) < SecondMinLength; }
  bool IsLongerThanSecondMax(std::string_view text) const { return TextLength(text) > SecondMaxLength; }
  bool IsValidName(std::string_view text) const;

  static const TextPattern& Anything();
  static const TextPattern& Nothing();
};

// The state of a field after a check.
struct FieldNeutralState : PlainComponent {};
struct FieldValidState : PlainComponent {};
struct FieldAwaitingState : PlainComponent {};  // waiting for the server's answer
struct FieldInvalidState : PlainComponent {};

/// How a field handles the server's answer about its text.
struct ValidatedInputCheck {
  bool NameMustBeFree = false, SendFlag = false;
  LocalizedKey MessageA, MessageB, MessageC;  // messages for a refused, an unknown and a taken name
  RECORD(NameMustBeFree, SendFlag, MessageA, MessageB, MessageC)
};

/// An input field that shows whether its text is accepted. On the same object as the field's `EntityBehaviour`.
class ValidatedInputField : public Behaviour, public IComponent {
 public:
  Ref<InputField> Input;
  Ref<platform::Text> Message;  // optional; explains an error
  // The state changes only while `Frame` or `Hint` is visible. If `Hint` has its own entity, it gets the same state.
  Ref<GameObject> Frame, Hint;
  ValidatedInputCheck Check;
  FIELDS(Behaviour, Input, Message, Frame, Hint, Check)

  const std::string& Text() const { return Input->Text(); }
  void SetNeutral() const;
  void SetValid() const;
  void SetAwaiting(std::string_view message = "") const;
  void SetInvalid(std::string_view message) const;

 private:
  bool Enter(const ClassInfo& state) const;
  void ShowMessage(std::string_view message) const;
};

/// Hides the text of the input on the same object: shows a star for each character.
class SecretInputMask : public Behaviour {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  static void Cover(InputField& input);  // adds a mask, which takes the text component from the input
  void Awake() override { GetComponent<InputField>()->OnValueChanged.AddListener(this, &SecretInputMask::Show); }

 private:
  /// Reads the text from the input, because it may have changed again since the event.
  void Show() { Label->SetContent(std::string(TextLength(GetComponent<InputField>()->Text()), '*')); }
};

}  // namespace game
