#include "account/login/login_screen.h"

#include "account/login/field_checks.h"
#include "account/login/login_gate.h"
#include "account/login/sign_in.h"
#include "account/login/steam_session.h"
#include "platform/animation/animator.h"
#include "platform/machine/window.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/layout/two_state_panel.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/text_input/form_keys.h"
#include "ui/text_input/input_field_adapter.h"

namespace game {

namespace {

constexpr int LongestText = 254;  // longest valid mail address
constexpr float FormWidth = 560;

/// Fades in a field that appears later than the form.
Controller FieldClips() {
  Controller clips;
  clips.State("Rest");
  clips.State("Coming", 0.2f).On(ShowTrigger).Write(&CanvasGroup::Alpha, 0, 1).Then("Rest");
  return clips;
}

/// Shortens the visible part of the text, so that a message fits next to it.
class RoomForMessage : public Behaviour {
 public:
  Ref<Text> Message;
  Ref<RectTransform> Ground;  // background of the message
  FIELDS(Behaviour, Message, Ground)

  void LateUpdate() override {
    const float needed = Message->Content().empty() ? 0 : Message->PreferredWidth() + Gap::Inside;
    if (std::exchange(taken, needed) == needed) return;
    const auto line = GetTransform()->Find("Inside")->GetComponent<RectTransform>();
    line->SetOffsetMax({-2 - needed, line->OffsetMax().Y});
    Ground->SetOffsetMin({-2 - needed, Ground->OffsetMin().Y});
    GetComponent<InputField>()->Show();
  }

 private:
  float taken = 0;
};

/// Adds a field with its own entity. The form's button is disabled until the field is accepted.
Ref<ValidatedInputField> AddField(SubmitControl& form, std::string_view name, std::string_view key) {
  const Ref<InputField> input = Ui::Input(*form.GetGameObject(), name, key);
  const Ref<GameObject> object = input->GetGameObject();
  Ui::OwnEntity(*object);
  object->AddComponent<CanvasGroup>();
  object->AddComponent<Animator>()->Controller = FieldClips();
  object->AddComponent<InputFieldAdapter>();
  const Ref<ValidatedInputField> field = object->AddComponent<ValidatedInputField>();
  field->Input = input;
  field->Frame = object;
  const Ref<Image> ground = Ui::Picture(*object, "MessageGround");
  ground->SetColor(UiSurface::Ground);
  Ui::Span(*ground->GetGameObject(), {1, 0}, {1, 1});
  ground->GetRectTransform()->SetOffsetMin({-2, 2});
  ground->GetRectTransform()->SetOffsetMax({-2, -2});
  field->Message = Ui::Note(*object, "Message");
  field->Message->SetColor(UiSurface::Warning);
  field->Message->SetAlignment(TextAnchor::MiddleRight);
  Ui::Inset(*field->Message->GetGameObject(), Gap::Inside, Gap::Inside);
  const auto room = object->AddComponent<RoomForMessage>();
  room->Message = field->Message;
  room->Ground = ground->GetRectTransform();
  object->AddComponent<TextLimit>()->Maximum = LongestText;
  form.Fields.push_back(object);
  return field;
}

/// Adds the check before the `RequiredField`, which runs all checks of the field when it is added.
template <class Check>
Ref<Check> Require(const Ref<ValidatedInputField>& field) {
  const Ref<Check> check = field->GetGameObject()->AddComponent<Check>();
  field->GetGameObject()->AddComponent<RequiredField>();
  return check;
}

/// Sends the events of a form's buttons to the entity of the screen, instead of the form's own entity.
template <class E>
Ref<EntityEventTrigger<E>> TriggerOn(GameObject& screen) {
  return screen.AddComponent<EntityEventTrigger<E>>();
}

template <class E>
Ref<Button> AddButton(GameObject& screen, GameObject& parent, std::string_view name, std::string_view key) {
  return Ui::Action(parent, name, key, TriggerOn<E>(screen), &EntityEventTrigger<E>::Send);
}

/// Adds one of the links below a form.
template <class E>
void AddLink(GameObject& screen, GameObject& footer, std::string_view name, std::string_view key) {
  ButtonLook::Tab(AddButton<E>(screen, footer, name, key));
}

template <class E>
Ref<Toggle> AddCheckbox(GameObject& screen, GameObject& parent, std::string_view name, std::string_view key) {
  const Ref<Toggle> toggle = Ui::Checkbox(parent, name, key, true);
  toggle->OnValueChanged.Wire(TriggerOn<E>(screen), &EntityEventTrigger<E>::Send);
  return toggle;
}

Ref<AccountPanelView> AddPage(GameObject& screen, std::string_view name) {
  return Ui::Add<AccountPanelView>(screen, std::string(name) + "Page", [&](AccountPanelView& page) {
    GameObject& object = *page.GetGameObject();
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = FadeInClips();
    const Ref<GameObject> form = Ui::Column(object, name, [](GameObject& column) {
      Ui::OwnEntity(column);
      UiSurface::Window(column);
    });
    Ui::Place(*form, {0.5f, 0.5f}, {0, 0}, {FormWidth, 0});
    form->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    form->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    page.Form = form->AddComponent<SubmitControl>();
    form->AddComponent<TabNavigation>();
    page.Footer = Ui::Row(object, std::string(name) + "Links");
    page.Footer->GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    page.Footer->GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleCenter);
    Ui::Place(*page.Footer, {0.5f, 0}, {0, 64}, {1200, 48});
    object.SetActive(false);
  });
}

Ref<GameObject> AddOverlay(GameObject& screen, std::string_view name) {
  return Ui::Hidden(screen, name, [](GameObject& overlay) {
    UiSurface::Page(overlay);
    Ui::Title(overlay, "Text", "login.busy")->SetAlignment(TextAnchor::MiddleCenter);
  });
}

void AddQuestion(GameObject& page, LoginFormView& view) {
  Ui::Column(page, "Question", [&](GameObject& block) {
    block.AddComponent<CanvasGroup>();
    block.AddComponent<LayoutElement>();
    view.QuestionLabel = Ui::Label(block, "Text");
    view.FormPanel = view.QuestionLabel->GetGameObject();
    view.ExtraInput = Ui::Input(block, "Answer");
  });
}

void BuildSignIn(GameObject& screen, AccountPanelView& page) {
  const Ref<LoginFormView> view = screen.AddComponent<LoginFormView>();
  view->Submit = page.Form->GetComponent<SubmitControl>();
  GameObject& form = *page.Form->GetGameObject();
  Ui::Heading(form, "Title", "login.enter");
  const auto login = AddField(*view->Submit, "Name", "login.name"),
             password = AddField(*view->Submit, "Password", "login.password");
  for (const auto& field : {login, password}) Require<LengthField>(field)->Maximum = LongestText;
  SecretInputMask::Cover(*password->Input);
  login->GetGameObject()->AddComponent<TrimmedField>();
  view->LoginInput = login->Input;
  view->PasswordInput = password->Input;
  AddQuestion(form, *view);
  view->RememberToggle = AddCheckbox<LoginRememberChangedEvent>(screen, form, "Remember", "login.remember");
  view->MessageLabel = Ui::Label(form, "Message");
  view->MessageLabel->SetColor(UiSurface::Warning);
  view->IdleGroup = Ui::Column(form, "Idle");
  view->Submit->Button = Ui::MakeMain(AddButton<LoginStartEvent>(screen, *view->IdleGroup, "Enter", "login.enter"));
  view->SteamEntry =
      AddButton<SteamLoginStartEvent>(screen, *view->IdleGroup, "Client", "login.client")->GetGameObject();
  view->BusyGroup = Ui::HiddenLabel(form, "Busy", "login.busy")->GetGameObject();
  password->Input->OnSubmit.Wire(view->Submit->Button, &Button::OnSubmit, static_cast<BaseEventData*>(nullptr));
  AddLink<NoKnownLoginSignal>(screen, *page.Footer, "NewAccount", "login.newAccount");
  AddLink<LoginOpenRecoveryEvent>(screen, *page.Footer, "Recovery", "login.recovery");
  AddLink<LoginForgetEvent>(screen, *page.Footer, "Forget", "login.forget");
}

void BuildRegistration(GameObject& screen, AccountPanelView& page) {
  const Ref<RegistrationFormView> view = screen.AddComponent<RegistrationFormView>();
  SubmitControl& submit = *page.Form->GetComponent<SubmitControl>();
  GameObject& form = *submit.GetGameObject();
  Ui::Heading(form, "Title", "login.newAccount");
  const auto login = AddField(submit, "Name", "login.name"), password = AddField(submit, "Password", "login.password"),
             repeat = AddField(submit, "Repeat", "login.repeat"), mail = AddField(submit, "Mail", "login.mail");
  Require<NewNameField>(login);
  Require<NewPasswordField>(password)->Login = login;
  Require<RepeatedField>(repeat)->Original = password;
  mail->GetGameObject()->AddComponent<OptionalField>();
  for (const auto& field : {login, mail}) field->GetGameObject()->AddComponent<TrimmedField>();
  SecretInputMask::Cover(*password->Input);
  SecretInputMask::Cover(*repeat->Input);
  view->LoginInput = login->Input;
  view->PasswordInput = password->Input;
  view->RepeatInput = repeat->Input;
  view->ThirdInput = mail->Input;
  view->Consent = Ui::Checkbox(form, "Consent", "login.consent");
  screen.GetComponent<LoginPages>()->News = AddCheckbox<LoginNewsChangedEvent>(screen, form, "News", "login.news");
  view->MessageLabel = Ui::Label(form, "Message");
  view->MessageLabel->SetColor(UiSurface::Warning);
  submit.Button = Ui::MakeMain(AddButton<LoginRegisterEvent>(screen, form, "Create", "login.create"));
  mail->Input->OnSubmit.Wire(submit.Button, &Button::OnSubmit, static_cast<BaseEventData*>(nullptr));
  AddButton<LoginQuickRegisterEvent>(screen, form, "Quick", "login.quick");
  AddLink<ShowSignInSignal>(screen, *page.Footer, "HaveAccount", "login.haveAccount");
  AddLink<LoginOpenRulesEvent>(screen, *page.Footer, "Rules", "login.rules");
  AddLink<LoginOpenPrivacyEvent>(screen, *page.Footer, "Privacy", "login.privacy");
}

void AddHeader(GameObject& screen, LoginPages& pages) {
  Window::SetTitle(Localization::Get("login.title"));
  const Ref<GameObject> header = Ui::Column(screen, "Header");
  Ui::Place(*header, {0.5f, 1}, {0, -96}, {900, 96});
  const auto addLine = [&](const Ref<Text>& line, float size) {
    line->SetAlignment(TextAnchor::MiddleCenter);
    line->SetFontSize(size);
    return line;
  };
  pages.OwnLogo = addLine(Ui::Label(*header, "Logo", "login.title"), TextSize::Figure)->GetGameObject();
  pages.ClientLogo = addLine(Ui::Label(*header, "ClientLogo", "login.clientTitle"), TextSize::Title)->GetGameObject();
  const Ref<Text> notice = addLine(Ui::Label(*header, "Notice"), TextSize::Plain);
  Ui::OwnEntity(*notice->GetGameObject());
  notice->GetGameObject()->AddComponent<AccountValueField>()->Label = notice;
}

void BuildLogin(MenuScene& scene) {
  const Ref<GameObject> screen = BuildLoginScreen(*scene.Cover);
  Ui::Child(*scene.Cover, "LoginGate", [&](GameObject& gate) {
    Ui::OwnEntity(gate);
    gate.AddComponent<PanelObjectComponent>()->PanelObject = screen;
  });
}
MENU_PART(900, BuildLogin);

}  // namespace

void LoginPages::HideBoth() const {
  for (const auto& page : {SignIn, Registration}) page->GetGameObject()->SetActive(false);
}

Ref<GameObject> BuildLoginScreen(GameObject& parent) {
  return Ui::Hidden(parent, "Login", [](GameObject& screen) {
    Ui::OwnEntity(screen);
    UiSurface::Page(screen);
    Ui::Add<RandomPicture>(screen, "Picture", [](RandomPicture& picture) {
      picture.Sprites = {"stage_map_desert", "stage_map_forest", "stage_map_snow"};
      const Ref<Image> image = picture.GetGameObject()->AddComponent<Image>();
      image->RaycastTarget = false;
      image->SetColor({1, 1, 1, 0.4f});  // dimmed, because there is text in front of the picture
      picture.GetGameObject()->AddComponent<SpriteByKeyImage>();
    });
    const Ref<LoginPages> pages = screen.AddComponent<LoginPages>();
    AddHeader(screen, *pages);
    pages->SignIn = AddPage(screen, "SignIn");
    pages->Registration = AddPage(screen, "Register");
    const Ref<TwoStatePanel> states = screen.AddComponent<TwoStatePanel>();
    states->StateA = pages->SignIn->GetGameObject();
    states->StateB = pages->Registration->GetGameObject();
    states->Extra = pages->Registration;
    BuildSignIn(screen, *pages->SignIn);
    BuildRegistration(screen, *pages->Registration);
    screen.GetComponent<LoginFormView>()->WaitOverlay = AddOverlay(screen, "SigningIn");
    screen.GetComponent<RegistrationFormView>()->WaitOverlay = AddOverlay(screen, "Registering");
  });
}

}  // namespace game
