#pragma once

#include "account/login/validated_input_field.h"

namespace game {

// Each of these, beside a `ValidatedInputField`, has it checked with every change of its text.

struct RequiredField : Behaviour, IComponent {};  // not accepted while it is empty

struct LengthField : Behaviour, IComponent {
  int Minimum = 1, Maximum = 0;
  FIELDS(Behaviour, Minimum, Maximum)
};

/// Follows the rules for names, and the server says whether it is free.
struct NewNameField : Behaviour, IComponent {};

/// Is as long as the rules say, and not the name.
struct NewPasswordField : Behaviour, IComponent {
  Ref<ValidatedInputField> Login;
  FIELDS(Behaviour, Login)
};

struct RepeatedField : Behaviour, IComponent {
  Ref<ValidatedInputField> Original;
  FIELDS(Behaviour, Original)
};

struct OptionalField : Behaviour, IComponent {};  // its pattern decides, also about an empty text
struct TrimmedField : Behaviour, IComponent {};   // loses the blanks at its ends when the editing ends

}  // namespace game
