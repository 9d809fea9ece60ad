#pragma once

#include "account/login/validated_input_field.h"

namespace game {

// On the same object as a `ValidatedInputField`: each class checks the field whenever its text changes.

struct RequiredField : Behaviour, IComponent {};  // the form cannot be sent while the field is empty

struct LengthField : Behaviour, IComponent {
  int Minimum = 1, Maximum = 0;
  FIELDS(Behaviour, Minimum, Maximum)
};

/// Checks the rules for names, and asks the server whether the name is free.
struct NewNameField : Behaviour, IComponent {};

/// Checks the length of the password, and that it differs from the login name.
struct NewPasswordField : Behaviour, IComponent {
  Ref<ValidatedInputField> Login;
  FIELDS(Behaviour, Login)
};

struct RepeatedField : Behaviour, IComponent {
  Ref<ValidatedInputField> Original;
  FIELDS(Behaviour, Original)
};

/// Accepts every text that matches `OptionalFieldPattern`. The field can be empty if the pattern allows it.
struct OptionalField : Behaviour, IComponent {};
struct TrimmedField : Behaviour, IComponent {};  // removes spaces at both ends of the text after editing

}  // namespace game
