#pragma once

#include "framework/component.h"
#include "platform/core/pattern.h"
#include "platform/ui/input_field.h"

namespace game {

/// Groups the digits of an international phone number while the player types: "7 999 123 45 67".
class PhoneNumberInput : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view NumberPrefix = "+";
  std::vector<std::string> Prefixes;  // dialling codes of the countries that can pay; the first match is used
  std::vector<int> GroupSizes{3, 3, 2, 2};
  FIELDS(Behaviour, Prefixes, GroupSizes)

  Ref<InputField> Input() const { return GetComponent<InputField>(); }
  static std::string Digits(std::string_view text);
  std::string FullNumber() const { return std::string(NumberPrefix) + Digits(Input()->Text()); }
  bool IsValid() const;
  int CountSeparatorsBeforeCaret() const;

  void OnValueChanged(const std::string& text);
  void Awake() override { Input()->OnValueChanged.AddListener(this, &PhoneNumberInput::OnValueChanged); }
  void OnEnable() override { StartCoroutine(PutCaretAtEnd()); }
  void Update() override { caretBefore = Input()->CaretPosition(); }

 private:
  Routine PutCaretAtEnd();
  bool updating = false;
  int caretBefore = 0;
};

}  // namespace game
