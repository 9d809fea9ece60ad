/*
 * Runs two player searches: a window that looks up a name and offers actions for the player found,
 * and a form that takes a name or a number and asks the leaderboard to show that player. Both
 * systems send events on the user's entity and continue when a reply event arrives there. By then
 * the field may hold another text, so names are compared before an answer counts. The window keeps
 * its player in FoundId, which the button handlers read; the form keeps its checked text in
 * NameQueryTexts. The builders at the end create the objects that the systems look up by name or
 * component.
 */
#include "menus/players/player_search.h"

#include "account/login/form_state.h"
#include "framework/system.h"
#include "menus/account/text_form.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friends_panel.h"
#include "menus/players/shared_players.h"
#include "model/groups.h"
#include "model/items/entity_looks.h"
#include "model/user/user_components.h"
#include "platform/ui/input_field.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/open_requests.h"
#include "ui/menu/screen_requests.h"
#include "ui/popups/popup_window.h"
#include "ui/text_input/delayed_text_event.h"
#include "ui/text_input/input_field_adapter.h"
#include "ui/text_input/text_input_events.h"

namespace game {

REGISTER(EntryQueryTextEvent);
REGISTER(EntryByIdEvent);
REGISTER(EntryRequestSentEvent);
REGISTER(EntitySelfIdEvent);
REGISTER(EntryQueryReplyEvent);
REGISTER(NameQueryEvent);
REGISTER(NameLookupEvent);
REGISTER(NameQueryReplyEvent);

// Text and SetText go through the InputField on the same object, so this component must sit beside
// one; BuildEntryQuery adds it to the form's own object.
const std::string& EntryQueryInput::Text() const { return GetComponent<InputField>()->Text(); }
void EntryQueryInput::SetText(std::string_view text) const { GetComponent<InputField>()->SetText(text); }

namespace {

struct OpenQueriesComponent : OpenRequests<std::string> {};  // names that the server is looking for
struct QueryWaitEndedEvent : EcsEvent {};                    // the server may never answer, so the player can ask again

class EntryQuerySystem : public EntityLookup {
 public:
  using QueryNode = FormOf<EntryQueryInput>;
  using PopupNode = NodeWith<EntryQueryPopup>;

  EntryQuerySystem() {
    On<&EntryQuerySystem::Open>();
    On<&EntryQuerySystem::Submit>();
    On<&EntryQuerySystem::EndWait>();
    On<&EntryQuerySystem::OnReply>();
    On<&EntryQuerySystem::ShowFound>();
    // Runs after OnReply for the same event. OnReply reads the oldest open query, and removing it
    // earlier would compare the reply with the query after it.
    OnLate<&EntryQuerySystem::ForgetQuery>();
    On<&EntryQuerySystem::Clear>();
    On<&EntryQuerySystem::Request>();
    On<&EntryQuerySystem::ShowProfile>();
    On<&EntryQuerySystem::Forward<EntryAcceptActionEvent, EntryAcceptEvent>>();
    On<&EntryQuerySystem::Forward<EntryDeclineActionEvent, EntryDeclineEvent>>();
    On<&EntryQuerySystem::Forward<EntryRemoveActionEvent, EntryRemoveEvent>>();
    On<&EntryQuerySystem::Forward<EntryCancelActionEvent, EntryCancelEvent>>();
  }

  void Open(EntryQueryOpenEvent&, TheMenu menu) {
    auto popup = menu->Find<EntryQueryPopup>();
    popup->FoundId = 0;
    popup->Result->SetActive(false);
    popup->Show(menu->Background());
    const auto input = popup->GetComponentInChildren<EntryQueryInput>();
    // LastSent is emptied before the field, so a change event for the empty text finds both equal
    // and Clear returns early. FoundId, the result row and the hint are therefore reset here
    // directly.
    input->LastSent.clear();
    input->SetText("");
    input->GetComponent<InputFieldAdapter>()->SetHint("");
    input->GetComponent<InputFieldAdapter>()->FocusNextFrame();
  }
  void Submit(EntryQuerySubmitEvent&, QueryNode& query, TheUser user) {
    EntryQueryTextEvent question;
    // LastSent and the open query hold the same untrimmed text. Clear compares the field with the
    // first, OnReply with the second.
    question.Text = query.Its->LastSent = query.Its->Text();
    user->Entity->AddComponentIfAbsent<OpenQueriesComponent>();
    user->Entity->GetComponentOf<OpenQueriesComponent>().Add(question.Text);
    ScheduleEventOnNode(question, *user);
    query.Form->ButtonLeaves<FormStateMarkerF>();
    query.Form->FieldLeaves<FormStateMarkerA>();
    NewEventOfType<QueryWaitEndedEvent>().AttachNode(query).ScheduleDelayed(AnswerWait::Ordinary);
  }
  void EndWait(QueryWaitEndedEvent&, QueryNode& query) {
    query.Form->UpdateButtons();
    query.Form->FieldLeaves<FormStateMarkerB>();
  }
  void OnReply(EntryQueryReplyEvent& reply, NodeWith<OpenQueriesComponent>& user, All<QueryNode> query,
               All<PopupNode> popup) {
    // Replies carry no name, so they are matched to queries by order. After asking for "Ann" and
    // then "Bob", the first reply belongs to "Ann"; with "Bob" in the field it is dropped here,
    // ForgetQuery removes "Ann", and the next reply is compared with "Bob".
    const std::string* asked = user.Its->Oldest();
    if (!asked || *asked != query->Its->Text()) return;  // the player has changed the text since the request
    query->Form->ButtonLeaves<FormStateMarkerE>();
    query->Form->FieldLeaves<FormStateMarkerB>();
    query->Form->GetComponent<InputFieldAdapter>()->SetHint(reply.Found ? "" : Localization::Get("playersNotFound"));
    popup->Its->Result->SetActive(false);
    if (!reply.Found) return;
    EntryByIdEvent shown;
    shown.Id = popup->Its->FoundId = reply.Id;
    popup->Entity->RemoveComponentIfPresent<EntityIdComponent>();
    popup->Entity->AddComponentOf<EntityIdComponent>([&](auto& wanted) { wanted.Id = reply.Id; });
    CaptionTextComponent::Set(*popup->Entity, query->Its->Text());
    popup->Its->Result->GetTransform()->Find("Player")->GetComponent<Text>()->SetContent(query->Its->Text());
    ScheduleEventOnNode(shown, user);
    OfferActions(*popup->Its->Result, user.Entity->TryGetComponentOf<EntryListsComponent>(), reply.Id);
    // If the entity is not here yet, the row stays hidden. FoundId is already set, so ShowFound
    // can turn the row on when the player's name component arrives.
    if (HasEntity(reply.Id)) popup->Its->Result->SetActive(true);
  }
  /// Shows the found player when the server has shared the entity, because the buttons need it.
  void ShowFound(ComponentAddedEvent&, NodeWith<NameTextComponent>& player, All<PopupNode> popup) {
    if (popup->Its->FoundId == player.Entity->Id()) popup->Its->Result->SetActive(true);
  }
  void ForgetQuery(EntryQueryReplyEvent&, NodeWith<OpenQueriesComponent>& user) { user.Its->RemoveOldest(); }
  /// Hides the found player when the name changes, because the buttons apply to that player.
  void Clear(InputTextChangedEvent&, QueryNode& query, All<PopupNode> popup) {
    query.Form->UpdateButtons();
    // The event can arrive with the text unchanged. A result for the text last sent then stays,
    // while one more typed letter drops it.
    if (query.Its->Text() == query.Its->LastSent) return;
    popup->Its->FoundId = 0;
    popup->Its->Result->SetActive(false);
    query.Form->GetComponent<InputFieldAdapter>()->SetHint("");
  }

  void Request(EntryRequestActionEvent&, PopupNode& popup, TheUser user) {
    if (!popup.Its->IsOpen || !HasEntity(popup.Its->FoundId)) return;  // the window fades out, or the player has left
    EntryRelationRequest::Send<EntryRequestEvent>(GetEntityById(popup.Its->FoundId), *user->Entity);
    ScheduleEventOfTypeOnNode<EntryRequestSentEvent>(*user);
    popup.Its->Close();
  }
  void ShowProfile(EntryQueryProfileEvent&, PopupNode& popup) {
    EntitySelfIdEvent profile;
    profile.Id = popup.Its->FoundId;
    if (HasEntity(profile.Id)) ScheduleEvent(profile, GetEntityById(profile.Id));
  }
  template <class Action, class Request>
  void Forward(Action&, PopupNode& popup, TheUser user) {
    // The id is taken out of FoundId before anything is sent, so a second click on the row no
    // longer has this player to act on.
    const EntityId player = std::exchange(popup.Its->FoundId, 0);
    if (HasEntity(player)) EntryRelationRequest::Send<Request>(GetEntityById(player), *user->Entity);
    popup.Its->Result->SetActive(false);
  }

 private:
  // Picks the buttons from the user's lists. Without a lists component only Add is shown; an id in
  // PendingIds brings up Accept and Decline. The names must match the children that
  // BuildEntryQuery puts in the row, and the Profile button is left as it is.
  static void OfferActions(const GameObject& result, const EntryListsComponent* lists, EntityId id) {
    const bool isPending = lists && lists->PendingIds.Contains(id);
    const auto show = [&](std::string_view name, bool isShown) {
      result.GetTransform()->Find(name)->GetGameObject()->SetActive(isShown);
    };
    show("Add", !lists || !lists->Lists(id));
    show("Accept", isPending);
    show("Decline", isPending);
    show("Remove", lists && lists->AcceptedIds.Contains(id));
    show("Cancel", lists && lists->AwaitingIds.Contains(id));
  }
};
INSTALL("MenuFlowInstaller.Install", 4, EntryQuerySystem);

// When the text settles, Lookup asks the server, and OnReply files the text as accepted or
// refused. Reset throws that verdict away when the text changes, and Submit acts on the text.
class NameOrIdQuerySystem : public EntityLookup {
 public:
  using QueryNode = FormOf<NameQueryTexts>;
  struct PlayerNode : NodeWith<PlayerGroupComponent> {
    Has<NameTextComponent> Name;
  };
  // Submit and OnReply both test for this prefix, so a text is treated as a number in both or in
  // neither.
  static constexpr std::string_view IdPrefix = "#";

  NameOrIdQuerySystem() {
    On<&NameOrIdQuerySystem::Submit>();
    On<&NameOrIdQuerySystem::ResolveId>();
    On<&NameOrIdQuerySystem::Lookup>();
    On<&NameOrIdQuerySystem::Reset>();
    On<&NameOrIdQuerySystem::ClearInput>();
    On<&NameOrIdQuerySystem::OnReply>();
  }

  void Submit(NameOrIdQuerySubmitEvent&, QueryNode& query, TheUser user, All<NodeList<PlayerNode>> players) {
    // A copy is needed, because the field is emptied below while the text is still compared with
    // the players' names.
    const std::string text = Trim(query.Form->Text());
    if (text.starts_with(IdPrefix)) {
      Logger->Format(LogLevel::Info, "Searching for the player number {0}", text);
      KeyRequestEvent request;
      request.Key = text.substr(IdPrefix.size());
      return ScheduleEventOnNode(request, query);
    }
    Logger->Format(LogLevel::Info, "Searching for the player name {0}", text);
    NameQueryEvent question;
    question.Text = text;
    ScheduleEventOnNode(question, *user);
    query.Form->ButtonLeaves<FormStateMarkerF>();
    query.Form->Input->SetText("");
    // Players already present here are searched too, ignoring case. The first match becomes the
    // focus request and ends the loop, so a second player of the same name adds no request.
    for (PlayerNode& player : players) {
      if (!EqualsIgnoreCase(player.Name->Text, text)) continue;
      EntryFocusRequestEvent focus;
      focus.EntryId = player.Entity->Id();
      return ScheduleEventOnNode(focus, *user);
    }
  }
  /// Turns a player's number into a request to show the player in the leaderboard.
  void ResolveId(TextLinkEvent& link, QueryNode&, TheUser user) {
    auto focus = std::make_shared<EntryFocusRequestEvent>();
    // A text that is no 64-bit integer leaves link.Result as it was. "123" gives an event with
    // EntryId 123, attached to the user.
    if (TryParseInt64(link.Text, focus->EntryId)) link.Result = NewEvent(focus).AttachNode(*user);
  }
  void Lookup(TextSettledEvent&, QueryNode& query, TheUser user) {
    NameLookupEvent lookup;
    lookup.Text = Trim(query.Form->Text());
    if (lookup.Text.empty()) return;
    Wait(query);
    Logger->Format(LogLevel::Info, "Checking the player name {0}", lookup.Text);
    ScheduleEventOnNode(lookup, *user);
  }
  /// Forgets the last answer if the text has changed. The event also arrives with the same text, when typing ends.
  void Reset(InputTextChangedEvent&, QueryNode& query) {
    const std::string text = Trim(query.Form->Text());
    if (text != query.Its->SubmittedText) query.Its->SubmittedText.clear();
    // With "Ann" accepted, typing a space gives "Ann ", which trims to "Ann" and keeps the answer.
    // An empty text must go on, because AcceptedText and RefusedText are empty while nothing has
    // been checked and would match it.
    if (!text.empty() && (text == query.Its->AcceptedText || text == query.Its->RefusedText)) return;
    query.Its->AcceptedText.clear();
    query.Its->RefusedText.clear();
    query.Form->GetComponent<InputFieldAdapter>()->SetHint("");
    Wait(query);
    Logger->Format(LogLevel::Info, "The text of the player search {0} has changed", query.Entity->Id());
  }
  void ClearInput(ComponentAddedEvent&, QueryNode& query) {
    query.Form->Input->SetText("");
    query.Form->GetComponent<DelayedTextEvent>()->Bind(*query.Entity);
  }

  void OnReply(NameQueryReplyEvent& reply, UserEntity&, All<QueryNode> query) {
    const TextForm& form = *query->Form;
    const std::string text = Trim(form.Text());
    Logger->Format(LogLevel::Info, "The server answers the player search: {0}", reply.Result);
    if (text.starts_with(IdPrefix)) {
      Logger->Format(LogLevel::Info, "No check needed: {0} is a player number", text);
    } else {
      form.GetComponent<InputFieldAdapter>()->SetHint(text.empty() ? "" : ErrorOf(*query->Its, reply.Result));
      // A reply about an older text must not decide the present one. Case is ignored, so an answer
      // for "ann" counts for "Ann".
      if (!EqualsIgnoreCase(reply.Name, text)) return;
      if (reply.Result != NameQueryResult::Success) {
        query->Its->RefusedText = text;
        form.FieldLeaves<FormStateMarkerB>();
        return form.ButtonLeaves<FormStateMarkerF>();
      }
    }
    query->Its->AcceptedText = text;
    form.FieldLeaves<FormStateMarkerD>();
    form.ButtonLeaves<FormStateMarkerE>();
    // Enter may come before the answer. With "Ann" stored by NameQueryTexts::Enter, the accepting
    // reply finds the same text and submits it now. The exchange empties SubmittedText, so a later
    // reply does not submit it again.
    if (!text.empty() && std::exchange(query->Its->SubmittedText, {}) == text)
      ScheduleEventOfTypeOnNode<NameOrIdQuerySubmitEvent>(*query);
  }

 private:
  /// Returns the message for a result. Returns an empty text for a result of a newer server that has no message.
  std::string ErrorOf(const NameQueryTexts& texts, NameQueryResult result) {
    const LocalizedKey* key = texts.Errors.Find(ToText(result));
    if (!key) Logger->Format(LogLevel::Warn, "The player search has no message for the result {0}", result);
    return key ? key->Text() : "";
  }
  static void Wait(const QueryNode& query) {
    query.Form->FieldLeaves<FormStateMarkerA>();
    query.Form->ButtonLeaves<FormStateMarkerF>();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, NameOrIdQuerySystem);

}  // namespace

Ref<EntryQueryPopup> BuildEntryQuery(GameObject& parent) {
  return AddPopupWindow<EntryQueryPopup>(
      parent, "AddFriend", {600, 264}, [](EntryQueryPopup& popup, GameObject& window) {
        FitHeight(window);
        Ui::Heading(window, "Title", "friendsAdd");
        TextForm::Build<EntryQuerySubmitEvent>(window, "Name", "friendsName", "playersFind")
            ->GetGameObject()
            ->AddComponent<EntryQueryInput>();
        // OfferActions and OnReply find these children by name, so renaming one here means
        // renaming it there too.
        popup.Result = Ui::Row(window, "Result", [](GameObject& row) {
          BoxLayout::KeepHeight(row, 48);
          // The label repeats text typed by the player, so markup in it has to appear as plain
          // characters.
          Ui::Label(row, "Player")->SetRichText(false);
          EntityEvents::AddButton<EntryQueryProfileEvent>(row, "Profile", "friendsProfile");
          BoxLayout::KeepWidth(
              *EntityEvents::AddButton<EntryRequestActionEvent>(row, "Add", "friendsAsk")->GetGameObject(), 184);
          EntityEvents::AddButton<EntryAcceptActionEvent>(row, "Accept", "friendsAccept");
          EntityEvents::AddButton<EntryDeclineActionEvent>(row, "Decline", "friendsDecline");
          EntityEvents::AddButton<EntryRemoveActionEvent>(row, "Remove", "friendsRemove");
          EntityEvents::AddButton<EntryCancelActionEvent>(row, "Cancel", "friendsCancel");
        });
        Ui::Row(window, "Buttons", [&](GameObject& row) {
          row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandHeight(false);
          EntityEvents::AddButton<EntryPanelActionShowEvent>(row, "Friends", "friendsTab");
          Ui::Action(row, "Close", "panelsClose", Ref<PopupBase>(&popup), &PopupBase::Close);
        });
      });
}

Ref<TextForm> BuildNameQuery(GameObject& parent) {
  auto form = TextForm::Build<NameOrIdQuerySubmitEvent>(parent, "Find", "playersQuery", "playersFind");
  auto texts = form->GetGameObject()->AddComponent<NameQueryTexts>();
  // NotFound, for example, gets the key "playersNotFound". Success gets a key as well, because
  // OnReply looks up a message before it tests the result.
  for (NameQueryResult result : AllOf<NameQueryResult>())
    texts->Errors.Add(ToText(result), {"players" + ToText(result)});
  form->Input->OnSubmit.Wire(texts, &NameQueryTexts::Enter);
  form->GetGameObject()->AddComponent<DelayedTextEvent>();
  return form;
}

}  // namespace game
