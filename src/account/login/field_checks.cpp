#include "account/login/field_checks.h"

#include "account/login/form_state.h"
#include "account/login/name_check.h"
#include "framework/engine/engine.h"
#include "framework/needs/config.h"
#include "framework/system.h"
#include "model/session.h"
#include "ui/text_input/text_input_events.h"

namespace game {

namespace {

void Refuse(const ValidatedInputField& field, std::string_view key) { field.SetInvalid(Localization::Get(key)); }
void Refuse(const ValidatedInputField& field, std::string_view key, int length) {
  field.SetInvalid(FormatText(Localization::Get(key), length));
}

void CheckLengthOf(const ValidatedInputField& field, int minimum, int maximum) {
  const int length = TextLength(field.Text());
  if (length == 0) return field.SetNeutral();
  if (length < minimum) return Refuse(field, "field.tooShort", minimum);
  length <= maximum ? field.SetValid() : Refuse(field, "field.tooLong", maximum);
}

/// On the field of a new name, once the server was asked about the name.
struct NameAskedForComponent : PlainComponent {
  std::string Text;  // the name that the server was asked about
  FIELDS(PlainComponent, Text)
};

class FieldCheckSystem : public EntityLookup {
 public:
  struct AnyFieldNode : Node {
    Has<ValidatedInputField> Field;
  };
  template <class Role>
  struct FieldNode : AnyFieldNode {
    Has<Role> Its;
  };
  struct RulesNode : Node {
    Has<LoginForm> Rules;
  };
  struct SessionNode : Node {
    Has<SessionComponent> Session;
  };
  using NameNode = FieldNode<NewNameField>;

  FieldCheckSystem() {
    On<&FieldCheckSystem::CheckLength>();
    On<&FieldCheckSystem::CheckPasswords>();
    On<&FieldCheckSystem::CheckRepetitions>();
    On<&FieldCheckSystem::CheckOptional>();
    On<&FieldCheckSystem::CheckComposition>();
    OnLate<&FieldCheckSystem::CheckAvailability>();
    OnLate<&FieldCheckSystem::HoldBackWhileEmpty>();
    On<&FieldCheckSystem::NameTaken>();
    On<&FieldCheckSystem::NameFree>();
    On<&FieldCheckSystem::NameRejected>();
    On<&FieldCheckSystem::CheckWhenShown>();
    On<&FieldCheckSystem::TrimText>();
  }

  void CheckLength(InputTextChangedEvent&, FieldNode<LengthField>& input) {
    CheckLengthOf(*input.Field, input.Its->Minimum, input.Its->Maximum);
  }

  void CheckPasswords(InputTextChangedEvent&, AnyFieldNode& changed,
                      All<NodeList<FieldNode<NewPasswordField>>> passwords, All<RulesNode> form) {
    for (auto& password : passwords) {
      const ValidatedInputField &field = *password.Field, &login = *password.Its->Login;
      if (password.Entity != changed.Entity && (&login != &*changed.Field || field.Text().empty())) continue;
      const bool isName = !field.Text().empty() && field.Text() == login.Text();
      isName ? Refuse(field, "field.sameAsLogin")
             : CheckLengthOf(field, form->Rules->SecondMinLength, form->Rules->SecondMaxLength);
    }
  }

  void CheckRepetitions(InputTextChangedEvent&, AnyFieldNode& changed,
                        All<NodeList<FieldNode<RepeatedField>>> repetitions) {
    for (auto& repetition : repetitions) {
      const ValidatedInputField &field = *repetition.Field, &original = *repetition.Its->Original;
      if (field.Text().empty()) {
        if (repetition.Entity == changed.Entity) field.SetNeutral();
      } else if (repetition.Entity == changed.Entity || &original == &*changed.Field) {
        field.Text() == original.Text() ? field.SetValid() : Refuse(field, "field.mismatch");
      }
    }
  }

  void CheckOptional(InputTextChangedEvent&, FieldNode<OptionalField>& input, All<RulesNode> form) {
    form->Rules->MatchesOptionalField(input.Field->Text()) ? input.Field->SetNeutral()
                                                           : Refuse(*input.Field, "field.noAddress");
  }

  void CheckComposition(InputTextChangedEvent&, NameNode& name, All<RulesNode> form) {
    const std::string& text = name.Field->Text();
    if (IsAskedFor(name)) return;
    name.Entity->RemoveComponentIfPresent<NameAskedForComponent>();
    if (text.empty()) return name.Field->SetNeutral();
    if (!form->Rules->MatchesRuleA(text)) return Refuse(*name.Field, "field.badStart");
    if (!form->Rules->MatchesRuleB(text)) return Refuse(*name.Field, "field.badEnd");
    form->Rules->MatchesForbidden(text) ? Refuse(*name.Field, "field.forbidden") : name.Field->SetNeutral();
  }

  void CheckAvailability(InputTextChangedEvent&, NameNode& name, All<RulesNode> form, All<SessionNode> session) {
    const std::string& text = name.Field->Text();
    if (text.empty() || IsAskedFor(name) || name.Entity->HasComponentOf<FieldInvalidState>()) return;
    if (!form->Rules->MatchesNameForm(text)) return Refuse(*name.Field, "field.badForm");
    if (form->Rules->IsShorterThanMin(text)) return Refuse(*name.Field, "field.tooShort", form->Rules->NameMinLength);
    if (form->Rules->IsLongerThanMax(text)) return Refuse(*name.Field, "field.tooLong", form->Rules->NameMaxLength);
    name.Field->SetAwaiting(Localization::Get("field.checking"));
    name.Entity->AddComponentOf<NameAskedForComponent>([&](auto& asked) { asked.Text = text; });
    NameCheckEvent question;
    question.Text = text;
    ScheduleEventOnNode(question, *session);
  }

  void TrimText(InputEditEndedEvent&, FieldNode<TrimmedField>& input) {
    if (const std::string text = Trim(input.Field->Text()); text != input.Field->Text())
      input.Field->Input->SetText(text);
  }

  void NameTaken(NameTakenEvent& answer, SessionNode&, All<NameNode> name) {
    if (answer.Text == name->Field->Text()) Refuse(*name->Field, "field.taken");
  }
  void NameFree(NameFreeEvent& answer, SessionNode&, All<NameNode> name) {
    if (answer.Text == name->Field->Text()) name->Field->SetValid();
  }

  void NameRejected(NameRejectedEvent& answer, SessionNode&, All<NameNode> name) {
    if (answer.Text == name->Field->Text()) Refuse(*name->Field, "field.rejected");
  }

  void HoldBackWhileEmpty(AnyOf<InputTextChangedEvent, ComponentAddedEvent>, FieldNode<RequiredField>& input) {
    if (input.Field->Text().empty()) input.Entity->AddComponentIfAbsent<FormStateMarkerD>();
  }

  /// Checks the text of a field that is shown again, because its new entity does not have the old result.
  void CheckWhenShown(ComponentAddedEvent&, AnyOf<FieldNode<RequiredField>, FieldNode<OptionalField>> shown) {
    const AnyFieldNode& input = shown;
    input.Field->SetNeutral();
    if (!input.Field->Text().empty()) ScheduleEventOfTypeOnNode<InputTextChangedEvent>(input);
  }

 private:
  /// Whether the server was already asked about the text. A field reports its text again when it loses the focus, and a
  /// second question would lock the button.
  static bool IsAskedFor(const NameNode& name) {
    const auto* asked = name.Entity->TryGetComponentOf<NameAskedForComponent>();
    return asked && asked->Text == name.Field->Text();
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, FieldCheckSystem);

void CreateFormRules(IEngineService& engine) {
  engine.GetEngine()
      .CreateEntity("LoginForm")
      .AddComponent(Injected<IConfigProvider>()->GetConfig("account")->GetObjectOf<LoginForm>());
}
INSTALL("AccountInstaller.CreateEntities", 500, &CreateFormRules);

}  // namespace

}  // namespace game
