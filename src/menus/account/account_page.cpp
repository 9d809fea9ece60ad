/*
 * Runs the account page in the settings and its popups for the mail address, the code sent by mail
 * and the password. A button event reaches a handler that queues the form on the user, marks it as
 * waiting and schedules a request. Handlers match each FormReplyEvent to a form by the oldest
 * queued entry, and a late handler then removes that entry. Replies must therefore arrive in the
 * order of the requests, with one entry for each. The build functions near the end create the
 * windows and attach the components by which the systems find them.
 */
#include "menus/account/account_page.h"

#include "account/login/form_reply.h"
#include "account/login/form_state.h"
#include "account/login/login_systems.h"
#include "account/login/name_check.h"
#include "account/login/sign_in.h"
#include "account/login/validated_input_field.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/account/name_change.h"
#include "menus/account/text_form.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/settings/settings_screen.h"
#include "model/items/entity_looks.h"
#include "model/session.h"
#include "model/user/user_components.h"
#include "platform/machine/preferences.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "services/boot/engine_access.h"
#include "services/config/language_setting.h"
#include "services/crypto/ciphers.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/open_requests.h"
#include "ui/layout/two_state_panel.h"
#include "ui/lists/entity_marks.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/clock_labels.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/value_notices.h"
#include "ui/text/text_label_adapter.h"
#include "ui/text_input/form_keys.h"
#include "ui/text_input/input_field_adapter.h"
#include "ui/text_input/text_input_events.h"

namespace game {

// Holds the mail address of the user. The component can be present with an empty text, which the
// captions show as no address.
REGISTER(KnownTextComponent);
REGISTER(MailConfirmedMarker);
REGISTER(ResendDelayComponent);
REGISTER(LanguageTagComponent);
// Asks whether an address can be used. AskAbout sends it for a text that still has to be checked,
// not for one that was accepted.
REGISTER(InputAcceptedEvent);
// Carries the new mail address, while FieldSubmittedEvent carries the code from the mail. Submit
// works for both because both have a Text.
REGISTER(TextSubmittedEvent);
REGISTER(FieldSubmittedEvent);
REGISTER(SecretSubmittedEvent);
REGISTER(CodeRequestEvent);
REGISTER(MailChangeCancelEvent);

namespace {

using MailNode = NodeWith<KnownTextComponent>;

// An entry stays queued after its window has closed. The reply can still arrive, and without the
// entry it would be matched to the next form.
struct SentForm {
  std::weak_ptr<IEntity> Form;  // empty if its window was closed
  Bytes PasswordHash;           // empty unless the form has sent a password
};
struct SentFormsComponent : OpenRequests<SentForm> {};

/// The user, if a form was sent.
struct SentFormsNode : UserEntity {
  Has<SentFormsComponent> Forms;

  // Looks only at the oldest entry, because replies are taken in sending order. If the mail form
  // and then the code form are queued, the first reply belongs to the mail form alone. An empty
  // queue gives false, and so does an entry whose form is gone, because lock() then returns null.
  bool IsReplyTo(const Node& form) const {
    const SentForm* sent = Forms->Oldest();
    return sent && sent->Form.lock().get() == form.Entity;
  }
};

// Call this once for each request that leads to a FormReplyEvent, before the reply can arrive.
// Each reply removes one entry, so a missing or extra entry would shift later replies to the wrong
// form. The hash stays empty for forms without a password, and Finish relies on that.
void AwaitReply(const Node& form, const Node& user, Bytes passwordHash = {}) {
  user.Entity->AddComponentIfAbsent<SentFormsComponent>();
  user.Entity->GetComponentOf<SentFormsComponent>().Add({form.Entity->Share(), std::move(passwordHash)});
}

/// To a form: the server may never answer, so the player can send again.
struct FormWaitEndedEvent : EcsEvent {
  // Shares ownership of the marker, so its address cannot be reused for a later marker while this
  // event is pending. EndWait depends on that when it compares addresses.
  std::shared_ptr<MarkedComponent> Wait;
};

/// Shows on the button whether the server still has to answer the form's text.
void ShowWaiting(const TextForm& form, bool isWaiting) {
  // Confirm sits below the button, so the search goes up to the parent and then down to the text.
  // Inactive objects are included, because EmptyField also calls this while the popup closes.
  const Ref<Transform> button = form.Confirm->GetTransform()->Parent();
  button->GetComponentInChildren<Text>(true)->SetContent(Localization::Get(isWaiting ? "panelsSending" : "panelsSend"));
}

/// Enables the button if the form has a text and does not wait for a reply.
void UpdateButton(const Node& form, const TextForm& input) {
  input.UpdateButtons();
  // On a form, MarkedComponent means that a reply is awaited. This check must come after
  // UpdateButtons, which could otherwise enable the button again during the wait.
  if (form.Entity->HasComponentOf<MarkedComponent>()) input.ButtonLeaves<FormStateMarkerF>();
}

/// Sends the text, unless the form is still waiting for the reply to the previous text.
template <class E>
void Submit(const Node& form, const TextForm& input, std::string text, const Node& user) {
  if (form.Entity->HasComponentOf<MarkedComponent>()) return;
  E event;
  event.Text = std::move(text);
  // The marker must exist before the delayed event shares it and before UpdateButton looks for it.
  form.Entity->AddComponentOf<MarkedComponent>();
  auto ended = std::make_shared<FormWaitEndedEvent>();
  ended->Wait = form.Entity->ShareComponentOf<MarkedComponent>();
  // The delayed event is not cancelled when the reply comes first. EndWait then finds no marker,
  // or the marker of a later text, and does nothing.
  EngineAccess::NewEvent(ended).AttachNode(form).ScheduleDelayed(AnswerWait::Ordinary);
  ShowWaiting(input, true);
  UpdateButton(form, input);
  AwaitReply(form, user);
  user.Entity->ScheduleEvent(event);
}

// Runs both for a reply and for a wait that has run out, so the marker may already be gone. It has
// to be removed before UpdateButton, which would otherwise keep the button disabled.
void EndWaiting(const Node& form, const TextForm& input) {
  form.Entity->RemoveComponentIfPresent<MarkedComponent>();
  ShowWaiting(input, false);
  UpdateButton(form, input);
}

/// Empties the field when its popup closes. The button then starts disabled when the popup opens again.
void EmptyField(const TextForm& form) {
  // The input field may be gone before the form is, when the whole window is destroyed.
  if (!form.Input) return;
  // The popup can close during a wait, and the button would then still say that it is sending when
  // the popup opens again.
  ShowWaiting(form, false);
  form.Input->SetText("");
}

// Keeps each caption that has two texts in step with the mail address of the user. It reacts when
// a caption appears, when the address component is added or removed, and on each reply from the
// server.
class LoginTextChoiceSystem : public EntityLookup {
 public:
  using CaptionNode = NodeWith<TextPairComponent>;
  struct MailUserNode : UserEntity {
    Has<KnownTextComponent> Mail;
  };

  LoginTextChoiceSystem() {
    On<&LoginTextChoiceSystem::ChooseText>();
    On<&LoginTextChoiceSystem::ChooseAgain>();
    On<&LoginTextChoiceSystem::FollowMail>();
    On<&LoginTextChoiceSystem::FollowLoss>();
  }

  void ChooseText(ComponentAddedEvent&, CaptionNode& caption, TheUser user) { Choose(caption, *user->Entity); }
  // Covers a text that changed inside an existing component, which neither adds nor removes one. A
  // failed reply runs this too, and simply gives the same caption if nothing changed.
  void ChooseAgain(FormReplyEvent&, UserEntity& user, Each<All<CaptionNode>> caption) {
    Choose(*caption, *user.Entity);
  }
  void FollowMail(ComponentAddedEvent&, MailUserNode& user, Each<All<CaptionNode>> caption) {
    Choose(*caption, *user.Entity);
  }
  // Shows the text for a missing address directly instead of calling Choose, so the result does
  // not depend on whether the component can still be found during its removal.
  void FollowLoss(ComponentRemovedEvent&, MailUserNode&, Each<All<CaptionNode>> caption) {
    Show(*caption, caption->Its->WhenAbsent);
  }

 private:
  static bool IsTextMissing(const IEntity& user) {
    const auto* known = user.TryGetComponentOf<KnownTextComponent>();
    return !known || known->Text.empty();
  }
  static void SetOnComponent(const Component& label, std::string_view text) {
    label.GetComponent<Text>()->SetContent(text);
  }
  static void Choose(const CaptionNode& caption, const IEntity& user) {
    Show(caption, IsTextMissing(user) ? caption.Its->WhenAbsent : caption.Its->WhenPresent);
  }
  static void Show(const CaptionNode& caption, const LocalizedKey& key) {
    const std::string text = key.Text();
    // The entity and the visible label each keep the caption, so both must get the same text.
    CaptionTextComponent::Set(*caption.Entity, text);
    SetOnComponent(*caption.Its, text);
  }
};
INSTALL("MenuPanelsInstaller.Install", 17, LoginTextChoiceSystem);

/// Asks the server whether the player can use the mail address.
void AskAbout(const ValidatedInputField& address, const Node& user) {
  // The text travels with the question, so that Apply can later tell whether the reply still fits
  // what the field holds.
  address.SetAwaiting();
  InputAcceptedEvent question;
  question.Text = address.Text();
  question.Flag = address.Check.SendFlag;
  user.Entity->ScheduleEvent(question);
}

// Checks the address while the player types. The local rules come first, and only a text that
// passes them is sent to the server. The answer arrives as one of three events, and each of them
// ends in Apply.
class LoginInputCheckSystem : public EntityLookup {
 public:
  struct FieldNode : Node {
    Has<ValidatedInputField> Field;
    Has<MailForm> IsMail;
  };

  LoginInputCheckSystem() {
    On<&LoginInputCheckSystem::ResetInput>();
    On<&LoginInputCheckSystem::CheckInput>();
    On<&LoginInputCheckSystem::ReplyNameTaken>();
    On<&LoginInputCheckSystem::ReplyNameFree>();
    On<&LoginInputCheckSystem::ReplyRejected>();
  }

  void ResetInput(ComponentAddedEvent&, FieldNode& input) {
    // Without this, a reopened field would skip the check if its first text equals the last text
    // from before.
    checked.clear();
    input.Field->SetNeutral();
  }

  void CheckInput(InputTextChangedEvent&, FieldNode& input, All<NodeWith<LoginForm>> rules, TheUser user) {
    const ValidatedInputField& field = *input.Field;
    // A field reports its text again when it loses the focus, for example to the button.
    if (std::exchange(checked, field.Text()) == field.Text()) return;
    // Reached when the player deletes a text. A new field that is still empty returns earlier,
    // because checked is empty as well, and keeps the neutral state from ResetInput.
    if (field.Text().empty()) return field.SetNeutral();
    if (!rules->Its->IsMatch(field.Text())) return field.SetInvalid(field.Check.MessageA.Text());
    AskAbout(field, *user);
  }

  // Whether a taken name is good depends on the field. If NameMustBeFree is true, a taken name is
  // refused with MessageC and a free one is accepted. If it is false, a taken name is accepted and
  // a free one is refused with MessageB.
  void ReplyNameTaken(NameTakenEvent& reply, UserEntity&, All<FieldNode> input) {
    Apply(reply, *input->Field, !input->Field->Check.NameMustBeFree, input->Field->Check.MessageC);
  }
  void ReplyNameFree(NameFreeEvent& reply, UserEntity&, All<FieldNode> input) {
    Apply(reply, *input->Field, input->Field->Check.NameMustBeFree, input->Field->Check.MessageB);
  }
  void ReplyRejected(NameRejectedEvent& reply, UserEntity&, All<FieldNode> input) {
    Apply(reply, *input->Field, false, input->Field->Check.MessageA);
  }

 private:
  static void Apply(const CheckedNameEvent& reply, const ValidatedInputField& field, bool isAccepted,
                    const LocalizedKey& otherwise) {
    // Letter case is ignored, so a reply that returns the text in another case still counts. A
    // reply about "ab" is dropped once the field holds "abc".
    if (!EqualsIgnoreCase(reply.Text, field.Text())) return;  // the reply is about an earlier text
    if (isAccepted) return field.SetValid();
    field.SetInvalid(otherwise.Text());
    // The button can be enabled while the question is still open, so a refusal has to disable it
    // here. A field without a TextForm on its object has no button to change.
    if (const auto form = field.GetComponent<TextForm>()) form->ButtonLeaves<FormStateMarkerF>();
  }

  std::string checked;  // last text of the field
};
INSTALL("MenuPanelsInstaller.Install", 8, LoginInputCheckSystem);

/// Handles the form for the mail address, and the notice about the code that was sent.
class LoginNoticeSystem : public EntityLookup {
 public:
  using NoticeNode = NodeWith<TimedValueNotice>;
  using DelayNode = NodeWith<ResendDelayComponent>;

  LoginNoticeSystem() {
    On<&LoginNoticeSystem::ShowTimedNotice>();
    On<&LoginNoticeSystem::ForwardAndCount>();
    On<&LoginNoticeSystem::SubmitText>();
    On<&LoginNoticeSystem::ApplyReply>();
    On<&LoginNoticeSystem::Empty>();
    // UpdateButtons reads FieldInvalidState, which CheckInput must first have brought up to date
    // for the new text. In the other order, the button would follow the verdict on the previous
    // text.
    On<&LoginNoticeSystem::UpdateButtons>().After<&LoginInputCheckSystem::CheckInput>();
  }

  void ShowTimedNotice(ComponentAddedEvent&, NoticeNode& notice, All<MailNode> mail, All<DelayNode> delay) {
    notice.Its->Fill(mail->Its->Text);
    notice.Its->StartCountdown(delay->Its->Seconds);
  }
  // The request goes to the entity that holds the delay, not to the user. The countdown starts
  // again from the full number of seconds.
  void ForwardAndCount(LoginNoticeForwardAndCountEvent&, NoticeNode& notice, All<DelayNode> delay) {
    ScheduleEventOfTypeOnNode<CodeRequestEvent>(*delay);
    notice.Its->StartCountdown(delay->Its->Seconds);
  }

  void SubmitText(LoginNoticeSubmitTextEvent&, FormOf<MailForm>& form, TheUser user) {
    Submit<TextSubmittedEvent>(form, *form.Form, Trim(form.Form->Text()), *user);
  }
  void ApplyReply(FormReplyEvent& reply, SentFormsNode& user, All<FormOf<MailForm>> form,
                  All<NodeWith<MailPopup>> popup) {
    if (!user.IsReplyTo(*form)) return;
    EndWaiting(*form, *form->Form);
    form->Form->FieldLeaves<FormStateMarkerB>();
    // A failed reply leaves the popup open. The question about the same address brings an answer
    // that LoginInputCheckSystem turns into the message under the field.
    if (!reply.Success) return AskAbout(form->Entity->GetComponentOf<ValidatedInputField>(), user);  // shows the reason
    const auto* known = user.Entity->TryGetComponentOf<KnownTextComponent>();
    if (known) form->Form->Input->SetText(known->Text);
    // EndWaiting may just have enabled the button for the text in the field, but that address has
    // already been accepted. Without a KnownTextComponent the popup stays open and the typed text
    // remains.
    form->Form->ButtonLeaves<FormStateMarkerF>();
    if (known) Forward(user, *popup->Its);
  }
  void Empty(ComponentRemovedEvent&, FormOf<MailForm>& form) { EmptyField(*form.Form); }
  void UpdateButtons(InputTextChangedEvent&, FormOf<MailForm>& form, All<NodeWith<LoginForm>> rules) {
    UpdateButton(form, *form.Form);
    const bool isRefused = form.Entity->HasComponentOf<FieldInvalidState>();
    // An open question does not disable the button here, so the player need not wait for the
    // answer. If the address is then refused, Apply disables the button.
    if (isRefused || !rules->Its->IsMatch(form.Form->Text())) form.Form->ButtonLeaves<FormStateMarkerF>();
  }

 private:
  /// Opens the popup for the code, because the player must confirm a new address.
  void Forward(const Node& user, MailPopup& popup) {
    // The address popup closes before the request, so that the code popup replaces it instead of
    // opening on top.
    popup.Close();
    ScheduleEventOfTypeOnNode<CodePopupRequest>(user);
  }
};
INSTALL("MenuPanelsInstaller.Install", 20, LoginNoticeSystem);

void HideHint(const TextForm& form) { form.GetComponent<InputFieldAdapter>()->SetHint(""); }

// Checks a new password, sends its hash and keeps that hash on the user. The reply is handled
// elsewhere: PanelToggleSystem ends the wait and closes the popup, and LoginSubmitSystem drops or
// saves the hash.
class LoginCredentialsSystem : public EntityLookup {
 public:
  using PasswordNode = FormOf<PasswordForm>;

  LoginCredentialsSystem() {
    On<&LoginCredentialsSystem::AllowSubmit>();
    On<&LoginCredentialsSystem::BeginWithoutHint>();
    On<&LoginCredentialsSystem::SubmitPassword>();
    On<&LoginCredentialsSystem::ClearPasswords>();
  }

  void AllowSubmit(InputTextChangedEvent&, PasswordNode& form) {
    form.Form->UpdateButtons();
    // The field can report the same text again when it loses the focus. Its hash then still equals
    // refused and the hint stays, while a changed text hides it.
    if (CredentialCodec::HashBytes(form.Form->Text()) != refused) HideHint(*form.Form);
  }
  void BeginWithoutHint(ComponentAddedEvent&, PasswordNode& form) { HideHint(*form.Form); }
  /// Clears both password fields when the popup closes.
  void ClearPasswords(ComponentRemovedEvent&, PasswordNode& form) {
    // Either field may already be gone when the window is destroyed, so each one is tested.
    for (const Ref<InputField>& field : {form.Its->Repeat, form.Form->Input}) {
      if (field) field->SetText("");
    }
  }

  void SubmitPassword(LoginCredentialsSubmitPasswordEvent&, PasswordNode& form, TheUser user,
                      All<NodeWith<ServerKeyComponent>> key, All<NodeWith<LoginForm>> rules) {
    // The hash must be taken before Accept, which empties both fields when it succeeds.
    const Bytes hash = CredentialCodec::HashBytes(form.Form->Text());
    refused = hash;
    if (!Accept(form, *rules->Its)) return;
    SecretSubmittedEvent secret;
    secret.DeviceId = DeviceId::Get();
    secret.Encoded = CredentialCodec::EncodeWithKey(key->Its->Text, hash);
    // The hash in the queue tells Finish that the reply is about a password, and about which one.
    AwaitReply(form, *user, hash);
    ScheduleEventOnNode(secret, *user);
    // The marker may still be there from an earlier password. No FormWaitEndedEvent is scheduled
    // for this form, so the marker stays until PanelToggleSystem removes it.
    form.Entity->AddComponentIfAbsent<MarkedComponent>();
    // The new hash replaces the old one before the server has answered. Finish removes it again if
    // the password is refused.
    user->Entity->RemoveComponentIfPresent<PasswordHashComponent>();
    user->Entity->AddComponentOf<PasswordHashComponent>([&](auto& kept) { kept.Hash = hash; });
  }

 private:
  /// Returns whether both passwords match and have a valid length, and then clears the form. The server cannot check
  /// the length, because it only gets a hash.
  static bool Accept(const PasswordNode& form, const LoginForm& rules) {
    const std::string& password = form.Form->Text();
    // The first fault found wins, so two different passwords are reported as different even if
    // they are also too short. An empty key means that there is no fault.
    const std::string_view fault = form.Its->Repeat->Text() != password     ? "accountPasswordsDiffer"
                                   : rules.IsShorterThanSecondMin(password) ? "field.tooShort"
                                   : rules.IsLongerThanSecondMax(password)  ? "field.tooLong"
                                                                            : "";
    // The number for the message. With limits of 8 and 20, a password of 5 characters gives
    // "field.tooShort" with 8, and one of 25 gives "field.tooLong" with 20. The message about
    // different passwords gets a number too, but is not chosen for it.
    const int limit = rules.IsShorterThanSecondMin(password) ? rules.SecondMinLength : rules.SecondMaxLength;
    form.Form->GetComponent<InputFieldAdapter>()->SetHint(fault.empty() ? ""
                                                                        : FormatText(Localization::Get(fault), limit));
    if (!fault.empty()) return false;
    form.Form->FieldLeaves<FormStateMarkerB>();
    form.Its->Repeat->SetText("");
    form.Form->Input->SetText("");
    form.Form->ButtonLeaves<FormStateMarkerF>();
    return true;
  }

  Bytes refused;  // hash of the last submitted password; its hint stays visible until the text changes
};
INSTALL("MenuPanelsInstaller.Install", 21, LoginCredentialsSystem);

// Chooses which popup opens, ends waits that have run out, and does the work after a reply that
// concerns the user rather than one window. It also removes the answered entry from the queue.
class LoginSubmitSystem : public EntityLookup {
 public:
  LoginSubmitSystem() {
    On<&LoginSubmitSystem::Choose>();
    On<&LoginSubmitSystem::Continue>();
    On<&LoginSubmitSystem::SubmitField>();
    On<&LoginSubmitSystem::EndWait>();
    On<&LoginSubmitSystem::Finish>();
    OnLate<&LoginSubmitSystem::ForgetForm>();  // late, because all other handlers need the form
  }

  void Choose(LoginSubmitChooseEvent&, TheUser user) {
    // An address that still needs its code leads to the code popup. A user without an address, or
    // with a confirmed one, gets the popup for entering an address.
    const bool isUnconfirmed =
        user->Entity->HasComponentOf<KnownTextComponent>() && !user->Entity->HasComponentOf<MailConfirmedMarker>();
    isUnconfirmed ? ScheduleEventOfTypeOnNode<CodePopupRequest>(*user)
                  : ScheduleEventOfTypeOnNode<MailPopupRequest>(*user);
  }
  void Continue(LoginSubmitContinueEvent&, NodeWith<CodePopup>& popup, TheUser user) {
    popup.Its->Close();
    ScheduleEventOfTypeOnNode<MailPopupRequest>(*user);
  }
  void SubmitField(LoginSubmitFieldEvent&, FormOf<CodeForm>& form, TheUser user) {
    Submit<FieldSubmittedEvent>(form, *form.Form, form.Form->Text(), *user);
  }
  void EndWait(FormWaitEndedEvent& ended, NodeWith<TextForm>& form) {
    // The marker belongs to a later text if the player has sent another one.
    const auto* wait = form.Entity->TryGetComponentOf<MarkedComponent>();
    if (wait == ended.Wait.get()) EndWaiting(form, *form.Its);
  }
  /// Removes the hash of a password that the server has refused. If the player stays signed in on this computer, saves
  /// the hash of a new password for the next start.
  void Finish(FormReplyEvent& reply, SentFormsNode& user, All<NodeWith<SessionComponent>> session) {
    const SentForm* sent = user.Forms->Oldest();
    // Forms for the address and the code queue an empty hash, so their replies end here.
    if (!sent || sent->PasswordHash.empty()) return;
    if (!reply.Success) {
      const auto* kept = user.Entity->TryGetComponentOf<PasswordHashComponent>();
      // The hashes are compared because a later password may have replaced this one. If A and then
      // B were sent and A is refused, the user holds B, which must stay until its own reply.
      if (kept && kept->Hash == sent->PasswordHash) user.Entity->RemoveComponentOf<PasswordHashComponent>();
      return;
    }
    // The default of 1 means that a player who has never set this preference counts as remembered.
    const bool isRemembered = PlayerPrefs::GetInt(SignInPreferences::Remember, 1) != 0;
    // Only replaces a secret that is already saved. If there is none, a password change does not
    // create one.
    if (!isRemembered || !PlayerPrefs::HasKey(SignInPreferences::SavedSecret)) return;
    SaveCredentialsEvent save;
    save.Login = PartOf<NameTextComponent>(*user.Entity).Text;
    save.Hash = sent->PasswordHash;
    ScheduleEventOnNode(save, *session);
  }
  // Runs for failed replies and for closed forms too, because each reply uses up one entry.
  // Skipping one would match the next reply to the wrong form.
  void ForgetForm(FormReplyEvent&, SentFormsNode& user) { user.Forms->RemoveOldest(); }
};
INSTALL("MenuPanelsInstaller.Install", 19, LoginSubmitSystem);

// Ends the wait of the password form, and decides when the advice to add a mail address is needed.
class PanelToggleSystem : public EntityLookup {
 public:
  using HideableNode = NodeWith<HideablePanel>;
  using Settings = All<NodeWith<LoginSettingsComponent>>;

  PanelToggleSystem() {
    On<&PanelToggleSystem::EndWaitA>();
    On<&PanelToggleSystem::EndWaitB>();
    On<&PanelToggleSystem::HidePanel>();
    On<&PanelToggleSystem::AdviseWithoutMail>();
    On<&PanelToggleSystem::EndAdvice>();
    On<&PanelToggleSystem::AdviseAgain>();
  }

  void EndWaitA(FormReplyEvent& reply, SentFormsNode& user, All<FormOf<PasswordForm>> form,
                All<NodeWith<PasswordPopup>> popup) {
    if (!user.IsReplyTo(*form)) return;
    EndWait(*form);
    if (reply.Success) popup->Its->CloseAndNotify();
  }
  // Ends the wait without looking at the queue or changing it, so a queued password entry still
  // waits for its own FormReplyEvent.
  void EndWaitB(NameRejectedEvent&, UserEntity&, All<FormOf<PasswordForm>> form) { EndWait(*form); }
  void HidePanel(PanelToggleHideEvent&, HideableNode& panel) { panel.Its->Hide(); }
  /// Advises the player to add a mail address, but only if the server has a page for password recovery.
  void AdviseWithoutMail(ComponentAddedEvent&, HideableNode& panel, TheUser user, Settings settings) {
    const bool hasMail = user->Entity->HasComponentOf<KnownTextComponent>();
    panel.Its->SetNeeded(!hasMail && !settings->Its->RecoveryUrl.empty());
  }
  void EndAdvice(ComponentAddedEvent&, MailNode&, Each<All<HideableNode>> panel) { panel->Its->SetNeeded(false); }
  // Does not ask whether the user has an address, because the component that is being removed
  // might still be found.
  void AdviseAgain(ComponentRemovedEvent&, MailNode&, Each<All<HideableNode>> panel, Settings settings) {
    panel->Its->SetNeeded(!settings->Its->RecoveryUrl.empty());
  }

 private:
  // Unlike EndWaiting, this leaves the caption of the button alone, because SubmitPassword does
  // not change it.
  static void EndWait(const FormOf<PasswordForm>& form) {
    form.Entity->RemoveComponentIfPresent<MarkedComponent>();
    form.Form->FieldLeaves<FormStateMarkerB>();
  }
};
INSTALL("MenuPanelsInstaller.Install", 15, PanelToggleSystem);

// Records the language that is set when the session component is added. A later change of the
// setting does not update the tag here.
class LanguageTagSystem : public EntityLookup {
 public:
  LanguageTagSystem() { On<&LanguageTagSystem::TagLanguage>(); }

  void TagLanguage(ComponentAddedEvent&, NodeWith<SessionComponent>& session) {
    session.Entity->RemoveComponentIfPresent<LanguageTagComponent>();  // left from an earlier sign-in
    session.Entity->AddComponentOf<LanguageTagComponent>([](auto& tag) { tag.Language = LanguageSetting::Current(); });
  }
};
INSTALL("MenuPanelsInstaller.Install", 6, LanguageTagSystem);

/// Handles the form for the code from the mail.
class FormPanelSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<TwoStatePanel>;

  FormPanelSystem() {
    On<&FormPanelSystem::ShowValueNotice>();
    On<&FormPanelSystem::StartWithForm>();
    On<&FormPanelSystem::ShowStateA>();
    On<&FormPanelSystem::ForwardBoth>();
    On<&FormPanelSystem::ApplyReply>();
    On<&FormPanelSystem::LimitLength>();
    On<&FormPanelSystem::UpdateButtons>();
    On<&FormPanelSystem::BeginWithoutHint>();
    On<&FormPanelSystem::Empty>();
  }

  void ShowValueNotice(ComponentAddedEvent&, NodeWith<FormValueNotice>& notice, All<MailNode> mail) {
    notice.Its->Fill(mail->Its->Text);
  }
  void StartWithForm(ComponentAddedEvent&, PanelNode& panel, Self<NodeWith<CodePopup>>) { panel.Its->ShowStateA(); }
  void ShowStateA(ShowSignInSignal&, PanelNode& panel) { panel.Its->ShowStateA(); }
  void ForwardBoth(FormPanelCancelEvent&, NodeWith<CodePopup>& popup, TheUser user) {
    ScheduleEventOfTypeOnNode<MailChangeCancelEvent>(*user);
    popup.Its->CloseAndNotify();
  }

  void ApplyReply(FormReplyEvent& reply, SentFormsNode& user, All<FormOf<CodeForm>> form) {
    if (!user.IsReplyTo(*form)) return;
    const TextForm& input = *form->Form;
    EndWaiting(*form, input);
    input.FieldLeaves<FormStateMarkerB>();
    input.Input->SetText("");
    // The hint about a wrong code survives the emptied field, because UpdateButtons hides it only
    // for a text that is not empty. It goes away when the player starts to type the next code.
    input.GetComponent<InputFieldAdapter>()->SetHint(reply.Success ? "" : Localization::Get("accountWrongCode"));
    // The panel is on the window and the form lies inside its first state, so the search goes
    // upwards.
    if (reply.Success) input.GetComponentInParent<TwoStatePanel>()->ShowStateB();
  }
  void LimitLength(InputTextChangedEvent&, FormOf<LengthLimitComponent>& form) {
    const int limit = form.Its->MaxLength;
    // Setting the text can report a change and run this again. That ends at once, because the cut
    // text is no longer than the limit. With a limit of 6, "1234567" becomes "123456", which
    // passes.
    if (TextLength(form.Form->Text()) > limit) form.Form->Input->SetText(TextCut(form.Form->Text(), 0, limit));
  }
  void UpdateButtons(InputTextChangedEvent&, FormOf<CodeForm>& form) {
    UpdateButton(form, *form.Form);
    // An empty text must keep the hint, because ApplyReply empties the field just before it shows
    // the message about a wrong code.
    if (!form.Form->Text().empty()) HideHint(*form.Form);
  }
  void BeginWithoutHint(ComponentAddedEvent&, FormOf<CodeForm>& form) { HideHint(*form.Form); }
  void Empty(ComponentRemovedEvent&, FormOf<CodeForm>& form) { EmptyField(*form.Form); }
};
INSTALL("MenuPanelsInstaller.Install", 16, FormPanelSystem);

void AddCloseButton(GameObject& window, PopupBase& popup) {
  Ui::Action(window, "Close", "panelsClose", Ref<PopupBase>(&popup), &PopupBase::Close);
}

void BuildMailPopup(MailPopup& popup, GameObject& window) {
  FitHeight(window);
  Ui::Heading(window, "Title", "accountMailTitle");
  auto form = TextForm::Build<LoginNoticeSubmitTextEvent>(window, "Address", "accountMail", "panelsSend");
  GameObject& object = *form->GetGameObject();
  // LoginInputCheckSystem needs MailForm and ValidatedInputField on the same entity. Without
  // either one, the address would not be checked.
  object.AddComponent<MailForm>();
  auto field = object.AddComponent<ValidatedInputField>();
  field->Input = form->Input;
  field->Frame = &object;
  // Messages about the address appear in the hint label of the input field, so the form needs no
  // label of its own for them.
  field->Message = object.GetComponent<InputFieldAdapter>()->TmpHintLabel;
  field->Check = {true, false, {"accountMailInvalid"}, {"accountMailUnknown"}, {"accountMailTaken"}};
  AddCloseButton(window, popup);
}

// Notice must have a Label and a Template. The template is only the localized pattern, and the
// text stays unfilled until a system calls Fill with the mail address.
template <class Notice>
Ref<Notice> AddNotice(GameObject& parent, std::string_view key) {
  auto label = Ui::Label(parent, "Notice");
  auto notice = label->GetGameObject()->AddComponent<Notice>();
  notice->Label = label;
  notice->Template = Localization::Get(key);
  return notice;
}

/// Adds the button that requests another code by mail. The button is disabled between two codes, and shows the
/// remaining time.
Ref<TimeLeftLabel> AddResendButton(GameObject& row) {
  return Ui::Add<TimeLeftLabel>(row, "Again", [](TimeLeftLabel& wait) {
    GameObject& column = *wait.GetGameObject();
    BoxLayout::Stack(column, 0);
    wait.Display = column.AddComponent<LayoutElement>();
    wait.Display->SetPreferredWidth(0);  // gives all buttons of the row the same width
    wait.Button = EntityEvents::AddButton<LoginNoticeForwardAndCountEvent>(column, "Resend", "accountResend");
    // No extra waiting time, because the countdown disables the button for longer.
    wait.Button->GetGameObject()->AddComponent<AnswerWait>()->Longest = 0;
    // The label for the remaining time shares the column with the button and starts hidden.
    wait.Label = Ui::HiddenLabel(column, "Left");
    wait.Label->SetAlignment(TextAnchor::MiddleCenter);
  });
}

void BuildCodePopup(CodePopup& popup, GameObject& window) {
  FitHeight(window);
  // The panel holds the form and the confirmation as two states. ApplyReply moves it to the second
  // state after a correct code.
  auto states = window.AddComponent<TwoStatePanel>();
  states->StateA = Ui::Column(window, "Asking", [](GameObject& column) {
    BoxLayout::Stack(column, 0);
    const auto notice = AddNotice<TimedValueNotice>(column, "accountCodeSent");
    GameObject& field =
        *TextForm::Build<LoginSubmitFieldEvent>(column, "Code", "accountCode", "panelsSend")->GetGameObject();
    field.AddComponent<CodeForm>();
    // LimitLength reads this value and cuts a longer text, so a seventh character disappears from
    // the field.
    field.AddComponent<LengthLimitComponent>()->MaxLength = 6;
    Ui::Row(column, "Buttons", [&](GameObject& row) {
      row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandHeight(false);
      // Connects the notice above with the button in this row, so that StartCountdown can reach
      // the button and its label.
      notice->Countdown = AddResendButton(row);
      EntityEvents::AddButton<LoginSubmitContinueEvent>(row, "OtherAddress", "accountOtherAddress");
      EntityEvents::AddButton<FormPanelCancelEvent>(row, "Cancel", "navCancel");
    });
  });
  // This state and the closing row start hidden, so the popup first shows only the form.
  states->StateB = Ui::Hidden(window, "Done", [](GameObject& done) {
    BoxLayout::KeepHeight(done, 48);
    AddNotice<FormValueNotice>(done, "accountMailConfirmed");
  });
  states->Extra = Ui::Hidden(window, "Closing", [&](GameObject& closing) {
                    BoxLayout::KeepHeight(closing, 48);
                    AddCloseButton(closing, popup);
                  })->GetTransform();
}

void BuildPasswordPopup(PasswordPopup& popup, GameObject& window) {
  FitHeight(window);
  Ui::Heading(window, "Title", "accountPasswordTitle");
  auto first = Ui::Input(window, "Password", "accountPassword");
  auto form = TextForm::Build<LoginCredentialsSubmitPasswordEvent>(window, "Repeat", "accountRepeat", "panelsSend");
  // Repeat points to the upper field, and the input of the form itself is the lower one. Accept
  // compares the two, so the names matter only for reading the code.
  form->GetGameObject()->AddComponent<PasswordForm>()->Repeat = first;
  // Puts the upper field first, although it is not part of the TextForm.
  TabNavigation::SetOrder({first, form->Input});
  SecretInputMask::Cover(*first);
  SecretInputMask::Cover(*form->Input);
  AddCloseButton(window, popup);
}

void AddAccount(MenuScene& scene) {
  // The page is only registered here with its build function, while the popups are built at once.
  SettingsScreen::Of(scene.Screen(ScreenState::Settings)).AddPage("Account", &BuildAccountPage);
  BuildAccountPopups(*scene.Popups);
}
MENU_PART(550, AddAccount);

}  // namespace

/// Adds the advice to add a mail address. The player can hide the advice.
static void AddAdvice(GameObject& column) {
  Ui::Row(column, "Advice", [&](GameObject& advice) {
    BoxLayout::Line(advice);
    const Ref<SpriteByKeyImage> icon = WidgetTree::Sign(advice, "Icon", "warning", UiSurface::Warning);
    BoxLayout::KeepWidth(*icon->GetGameObject(), 24);
    BoxLayout::TakeRest(*Ui::Label(advice, "Text", "accountMailAdvice")->GetGameObject());
    // The component sits on the column but targets only the row, so hiding the advice leaves the
    // rest of the page visible.
    column.AddComponent<HideablePanel>()->Target = advice.GetTransform();
    ButtonLook::IconOnly(EntityEvents::AddButton<PanelToggleHideEvent>(advice, "Hide", "panelsClose"), "close");
  });
}

void BuildAccountPage(GameObject& page) {
  Ui::Column(page, "Account", [](GameObject& column) {
    // The height starts at 0 and the size fitter sets it from the content. The pivot at the top
    // left keeps that corner in place, so the column grows downwards.
    Ui::Place(column, {0, 1}, {Gap::Edge, -Gap::Groups}, {600, 0})->SetPivot({0, 1});
    UiSurface::Window(column);
    BoxLayout::Stack(column);
    column.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    // Gives the column its own entity before the parts are added, because AddAdvice puts a
    // HideablePanel on the column.
    Ui::OwnEntity(column);
    AddAccountName(column);
    AddAdvice(column);
    // The button gets no text here, because LoginTextChoiceSystem chooses it from the two keys
    // below.
    const Ref<Button> mail = EntityEvents::AddButton<LoginSubmitChooseEvent>(column, "ChangeMail");
    // The component must be on the same object as the Text, because SetOnComponent looks for the
    // label there.
    const auto caption = mail->GetComponentInChildren<Text>(true)->GetGameObject()->AddComponent<TextPairComponent>();
    caption->WhenPresent = {"accountHasMail"};
    caption->WhenAbsent = {"accountHasNoMail"};
    EntityEvents::AddButton<PasswordPopupRequest>(column, "ChangePassword", "accountPasswordTitle");
    AddNameChangeButtons(column);
  });
}

void FieldPopup::Open() {
  // The base class opens the window first, so that the field is looked up and selected in an open
  // popup. A popup without an input field opens without a selection.
  PopupBase::Open();
  if (const auto first = GetComponentInChildren<InputField>()) first->Select();
}

void BuildAccountPopups(GameObject& parent) {
  AddPopupWindow<MailPopup>(parent, "MailPopup", {600, 296}, &BuildMailPopup);
  AddPopupWindow<CodePopup>(parent, "CodePopup", {760, 240}, &BuildCodePopup);
  AddPopupWindow<PasswordPopup>(parent, "PasswordPopup", {600, 296}, &BuildPasswordPopup);
  BuildNameChangePopup(parent);
}

}  // namespace game
