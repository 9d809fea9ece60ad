#include "account/login/account_forms.h"

#include <algorithm>

#include "account/login/form_state.h"
#include "account/login/name_check.h"
#include "account/login/sign_in.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"
#include "ui/lists/entity_marks.h"
#include "ui/text_input/text_input_events.h"

namespace game {

namespace {

struct FieldNode : Node {
  Has<ValidatedInputField> Field;
};
struct FormNode : Node {
  Has<SubmitControl> Submit;
};
struct StatesNode : Node {
  Has<TouchStateComponent> Touch;
  Has<FillStateComponent> Fill;
};
struct InputNode : StatesNode {
  Has<ValidatedInputField> Field;
};
struct DisplayNode : Node {
  Has<AccountValueField> Display;
};

template <class Holder, class First, class Second>
EntityStateMachine& AttachMachine(IEntity& entity) {
  EntityStateMachine& machine = entity.AddComponentOf<Holder>().Machine;
  machine.AddState<First>();
  machine.AddState<Second>();
  return machine;
}

void AttachMachines(IEntity& field) {
  AttachMachine<TouchStateComponent, EditedState, TouchedState>(field);
  AttachMachine<FillStateComponent, FilledState, EmptyState>(field);
}

class AccountMarkerSystem : public EntityLookup {
 public:
  AccountMarkerSystem() {
    On<&AccountMarkerSystem::AddMarker>();
    On<&AccountMarkerSystem::AddMarkerUnlessPresent>();
    OnLate<&AccountMarkerSystem::Reject>();  // late, after the forms were unlocked
  }

  void AddMarker(ComponentAddedEvent&, FieldNode& field) {
    FormState::Leave<FormStateMarkerB>(*field.Entity);
    AttachMachines(*field.Entity);
  }
  void AddMarkerUnlessPresent(ComponentAddedEvent&, FormNode& form) {
    if (!form.Entity->HasComponentOf<FormStateMarkerF>()) form.Entity->AddComponentIfAbsent<FormStateMarkerE>();
  }
  void Reject(LoginFailedEvent& refusal) {
    if (refusal.Code != LoginFailedEvent::WrongCredentials && refusal.Code != LoginFailedEvent::TooManyAttempts)
      throw AccountFlowException();
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, AccountMarkerSystem);

class AccountInputStateSystem : public EntityLookup {
 public:
  AccountInputStateSystem() {
    On<&AccountInputStateSystem::SetTouched>();
    On<&AccountInputStateSystem::SetFilledIfText>();
    On<&AccountInputStateSystem::SetEmptyIfNoText>();
  }

  void SetTouched(InputTextChangedEvent&, InputNode& input) { input.Touch->Machine.ChangeState<TouchedState>(); }
  void SetFilledIfText(InputTextChangedEvent&, InputNode& input) {
    if (!input.Field->Text().empty()) input.Fill->Machine.ChangeState<FilledState>();
  }
  void SetEmptyIfNoText(InputTextChangedEvent&, InputNode& input) {
    if (input.Field->Text().empty()) SetEmpty(input);
  }

 private:
  static void SetEmpty(InputNode& input) { input.Fill->Machine.ChangeState<EmptyState>(); }
};
INSTALL("AccountInstaller.RegisterSystems", 500, AccountInputStateSystem);

class AccountFieldSystem : public EntityLookup {
 public:
  struct LimitedNode : InputNode {
    Has<TextLimit> Limit;
  };
  struct SessionNode : Node {
    Has<LoginSettingsComponent> Settings;
  };

  AccountFieldSystem() {
    On<&AccountFieldSystem::AttachStates>();
    On<&AccountFieldSystem::ShowSetting>();
    On<&AccountFieldSystem::ShowSettings>();
    On<&AccountFieldSystem::ShowMessage>();
    On<&AccountFieldSystem::ValidateText>();
  }

  void AttachStates(ComponentAddedEvent&, DisplayNode& field) { AttachMachines(*field.Entity); }
  void ShowSetting(ComponentAddedEvent&, DisplayNode& field, All<SessionNode> session) {
    ShowValueOf(field, *session->Settings);
  }
  void ShowSettings(ComponentAddedEvent&, SessionNode& session, All<NodeList<DisplayNode>> fields) {
    for (DisplayNode& field : fields) ShowValueOf(field, *session.Settings);
  }

  void ShowMessage(ServerMessageEvent& event, All<NodeList<DisplayNode>> fields) {
    for (DisplayNode& field : fields) {
      if (field.Display->Value == AccountValue::ServerMessage) ShowValue(field, event.Text);
    }
  }

  void ValidateText(InputTextChangedEvent&, LimitedNode& input) {
    const std::string text = input.Field->Text();
    if (text.empty()) {
      MarkEmpty(input);
    } else {
      if (input.Limit->Maximum < TextLength(text)) input.Field->Input->SetText(TextCut(text, 0, input.Limit->Maximum));
      input.Fill->Machine.ChangeState<FilledState>();
    }
    input.Touch->Machine.ChangeState<TouchedState>();
  }

 private:
  static void ShowValueOf(DisplayNode& field, const LoginSettingsComponent& settings) {
    if (field.Display->Value == AccountValue::ServerMessage) return;
    const std::string values[] = {settings.DefaultLogin, settings.RulesUrl, settings.PrivacyUrl, settings.RecoveryUrl};
    ShowValue(field, At(values, static_cast<int>(field.Display->Value)));
  }
  static void ShowValue(DisplayNode& field, std::string_view value) {
    StatesNode& states = NodeOfEntity<StatesNode>(*field.Entity);
    states.Touch->Machine.ChangeState<EditedState>();
    field.Display->Label->SetContent(value);
    MarkEmpty(states);
  }
  static void MarkEmpty(StatesNode& field) { field.Fill->Machine.ChangeState<EmptyState>(); }
};
INSTALL("AccountInstaller.RegisterSystems", 500, AccountFieldSystem);

class AccountSubmitSystem : public EntityLookup {
 public:
  struct SentFormNode : FormNode {
    Has<MarkedComponent> Sent;
  };
  struct RefusedNode : Node {
    Has<FormStateMarkerD> Refused;
  };
  /// Everything that can lock or unlock the button of a form.
  using FormChange = AnyOf<When<ComponentAddedEvent, RefusedNode>, When<ComponentAddedEvent, FormNode>,
                           When<InputTextChangedEvent, FieldNode>, When<NameTakenEvent, Node>,
                           When<NameFreeEvent, Node>, When<NameRejectedEvent, Node>, When<LoginFailedEvent, Node>>;

  AccountSubmitSystem() {
    On<&AccountSubmitSystem::AttachFormState>();
    On<&AccountSubmitSystem::DisableSubmit>();
    // Late, after all checks of the fields.
    OnLate<&AccountSubmitSystem::RefreshSubmit>();
  }

  void AttachFormState(ComponentAddedEvent&, FormNode& form) {
    if (form.Entity->HasComponentOf<AccountFormStateComponent>()) return;
    AttachMachine<AccountFormStateComponent, FilledState, EmptyState>(*form.Entity).ChangeState<EmptyState>();
  }

  void DisableSubmit(ComponentAddedEvent&, SentFormNode& form) { form.Submit->SetOn(false); }

  void RefreshSubmit(FormChange, All<NodeList<FormNode>> forms) {
    for (FormNode& form : forms) {
      if (!form.Entity->HasComponentOf<MarkedComponent>())
        form.Submit->SetOn(std::ranges::none_of(form.Submit->Fields, &Blocks));
    }
  }

 private:
  static bool Blocks(const Ref<GameObject>& field) {
    if (!field->ActiveInHierarchy()) return false;
    const std::shared_ptr<IEntity>& entity = field->GetComponent<EntityBehaviour>()->Entity;
    return entity && entity->HasComponentOf<FormStateMarkerD>();
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, AccountSubmitSystem);

}  // namespace

void SubmitControl::SetOn(bool on) const {
  Button->SetInteractable(on);
  IEntity& form = *GetComponent<EntityBehaviour>()->Entity;
  on ? FormState::Leave<FormStateMarkerE>(form) : FormState::Leave<FormStateMarkerF>(form);
}

void AccountPanelView::Show() const {
  Form->GetGameObject()->SetActive(true);
  Footer->SetActive(true);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

void AccountPanelView::SetSent(bool isSent) const {
  GetComponent<CanvasGroup>()->Interactable = !isSent;  // so that no key presses a button below the wait overlay
  const std::shared_ptr<IEntity>& form = Form->GetComponent<EntityBehaviour>()->Entity;
  if (!form) return;  // null while the form is hidden
  isSent ? form->AddComponentIfAbsent<MarkedComponent>() : form->RemoveComponentIfPresent<MarkedComponent>();
}

REGISTER(FieldEditedMarker);
REGISTER(FieldTouchedMarker);
REGISTER(FieldFilledMarker);
REGISTER(FieldEmptyMarker);

}  // namespace game
