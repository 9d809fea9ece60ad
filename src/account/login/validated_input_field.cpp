/*
 * Shows the result of a text check on an input field and applies the rules for names. Each setter
 * passes a state type to `Enter`, which switches the components on the field's entity and on its
 * hint, and then the message is updated. The state lives in those entities, not in the field
 * object.
 */
#include "account/login/validated_input_field.h"

#include "account/login/form_state.h"
#include "framework/scene/entity_behaviour.h"
#include "services/scene/entity_extensions.h"

namespace game {

namespace {

template <class Marker>
void Mark(IEntity& entity, bool isOn) {
  isOn ? entity.AddComponentIfAbsent<Marker>() : FormState::Leave<Marker>(entity);
}

void Switch(const Ref<GameObject>& object, const ClassInfo& state) {
  const auto holder = object ? object->GetComponent<EntityBehaviour>() : nullptr;
  // A hint without its own entity is skipped here.
  if (!holder || !holder->Entity) return;
  IEntity& entity = *holder->Entity;
  const ClassInfo &awaiting = ClassOf<FieldAwaitingState>(), &invalid = ClassOf<FieldInvalidState>();
  EntityExtensions::SwitchComponentType(
      entity, state, {&ClassOf<FieldNeutralState>(), &ClassOf<FieldValidState>(), &awaiting, &invalid});
  &state == &awaiting ? FormState::Leave<FormStateMarkerA>(entity) : FormState::Leave<FormStateMarkerB>(entity);
  // Invalid sets both C and D, awaiting sets D alone, and neutral and valid clear both.
  Mark<FormStateMarkerC>(entity, &state == &invalid);
  Mark<FormStateMarkerD>(entity, &state == &invalid || &state == &awaiting);
}

bool IsShown(const Ref<GameObject>& object) { return object && object->ActiveInHierarchy(); }

}  // namespace

const TextPattern& LoginForm::Anything() {
  static const TextPattern pattern("");
  return pattern;
}

const TextPattern& LoginForm::Nothing() {
  // An empty negative lookahead fails at every position, so this pattern matches no text.
  static const TextPattern pattern("(?!)");
  return pattern;
}

// Both length limits are inclusive: with a minimum of 3, a name of 3 characters passes. The
// forbidden pattern is the one rule that must not match.
bool LoginForm::IsValidName(std::string_view text) const {
  return !IsShorterThanMin(text) && !IsLongerThanMax(text) && MatchesRuleA(text) && MatchesRuleB(text) &&
         MatchesNameForm(text) && !MatchesForbidden(text) && NamePattern.IsMatch(text);
}

bool ValidatedInputField::Enter(const ClassInfo& state) const {
  // Returns false and leaves the state alone while both are hidden, and the callers that test the
  // result then keep the old message.
  if (!IsShown(Frame) && !IsShown(Hint)) return false;
  Switch(GetGameObject(), state);
  Switch(Hint, state);
  return true;
}

void ValidatedInputField::ShowMessage(std::string_view message) const {
  if (Message) Message->SetContent(message);
}

void ValidatedInputField::SetNeutral() const {
  if (Enter(ClassOf<FieldNeutralState>())) ShowMessage("");
}

void ValidatedInputField::SetValid() const {
  if (Enter(ClassOf<FieldValidState>())) ShowMessage("");
}

void ValidatedInputField::SetAwaiting(std::string_view message) const {
  if (Enter(ClassOf<FieldAwaitingState>())) ShowMessage(message);
}

// Unlike the other setters, writes the message even if the field is hidden and its state stays
// unchanged.
void ValidatedInputField::SetInvalid(std::string_view message) const {
  Enter(ClassOf<FieldInvalidState>());
  ShowMessage(message);
}

void SecretInputMask::Cover(InputField& input) {
  // The input loses its text component, so the mask alone writes to the label. Call this once for
  // each input, since a second mask would get a null label.
  input.GetGameObject()->AddComponent<SecretInputMask>()->Label = std::exchange(input.TextComponent, nullptr);
}

REGISTER(LoginForm);
REGISTER(FieldNeutralState);
REGISTER(FieldValidState);
REGISTER(FieldAwaitingState);
REGISTER(FieldInvalidState);

}  // namespace game
