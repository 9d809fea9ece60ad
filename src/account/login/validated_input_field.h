#pragma once

#include "platform/core/pattern.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// The rules for what is typed into the forms of an account. Those that are not configured let everything pass.
struct LoginForm : PlainComponent {
  TextPattern NamePattern = Anything(), NameRuleA = Anything(), NameRuleB = Anything(), NameFormPattern = Anything(),
              NameForbiddenPattern = Nothing(), OptionalFieldPattern = Anything(), SecondCheckPattern = Nothing();
  int NameMinLength = 0, NameMaxLength = 0, SecondMinLength = 0, SecondMaxLength = 0;  // the second are of passwords
  FIELDS(PlainComponent, NamePattern, NameRuleA, NameRuleB, NameFormPattern, NameForbiddenPattern, OptionalFieldPattern,
         SecondCheckPattern, NameMinLength, NameMaxLength, SecondMinLength, SecondMaxLength)

  bool IsMatch(std::string_view text) const { return SecondCheckPattern.IsMatch(text); }  // a mail address
  bool MatchesRuleA(std::string_view text) const { return NameRuleA.IsMatch(text); }      // how a name begins
  bool MatchesRuleB(std::string_view text) const { return NameRuleB.IsMatch(text); }      // how it ends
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

// A field has one of these once it was checked.
struct FieldNeutralState : PlainComponent {};
struct FieldValidState : PlainComponent {};
struct FieldAwaitingState : PlainComponent {};  // the server is asked
struct FieldInvalidState : PlainComponent {};

/// How a field that asks the server takes the answer.
struct ValidatedInputCheck {
  bool NameMustBeFree = false, SendFlag = false;
  LocalizedKey MessageA, MessageB, MessageC;  // refused, unknown, taken
  RECORD(NameMustBeFree, SendFlag, MessageA, MessageB, MessageC)
};

/// An input with a verdict on its text. It stands beside the `EntityBehaviour` of the field's entity.
class ValidatedInputField : public Behaviour, public IComponent {
 public:
  Ref<InputField> Input;
  Ref<platform::Text> Message;  // of an error; may be none
  Ref<GameObject> Frame, Hint;  // a field of which neither shows keeps its state; the hint may have an entity too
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

/// Shows a star for each character of the input on its object, which has no text component of its own.
class SecretInputMask : public Behaviour {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  static void Cover(InputField& input);  // takes its text component over
  void Awake() override { GetComponent<InputField>()->OnValueChanged.AddListener(this, &SecretInputMask::Show); }

 private:
  /// The input may have changed once more since it told of its text.
  void Show() { Label->SetContent(std::string(TextLength(GetComponent<InputField>()->Text()), '*')); }
};

}  // namespace game
