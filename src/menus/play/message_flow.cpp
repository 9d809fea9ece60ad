/*
 * Controls the message screen, which shows either the running search or an invitation, together
 * with the play panel and the invitation cards. A picked mode is stored in the panel and checked
 * by a delayed LevelCheckEvent, which leads to the message screen, to a suggestion for the party
 * or to the list of modes. When a search or its timer ends, a delayed SearchEndedEvent decides
 * whether to leave the screen. The flag isReading separates the two uses of the screen: it keeps
 * the name of the search from replacing an invitation, and the end of a search from closing it.
 */
#include "menus/play/message_flow.h"

#include "framework/engine/iengine.h"
#include "framework/nodes/latest_node.h"
#include "framework/system.h"
#include "menus/play/action_card.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "model/battle/battle_search.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/buttons/send_on_click.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/first_click.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/text_message.h"

namespace game {

REGISTER(MessageNoteComponent);
REGISTER(ReplaceBlockedComponent);
REGISTER(MessagePanelOpenEvent);
REGISTER(ForwardEventA);
REGISTER(ForwardEventB);
REGISTER(ForwardEventC);

Ref<GameObject> NoteCard::Prefab() {
  return GameObject::Prefab("InvitationActions", [](GameObject& object) {
    const auto note = object.AddComponent<NoteCard>();
    ActionCard::Build(object, [&](GameObject& card) {
      const auto accept = EntityEvents::AddButton<NoteAcceptEvent>(card, "Confirm", "request.accept");
      const auto decline = EntityEvents::AddButton<NoteDeclineEvent>(card, "Cancel", "request.decline");
      for (const Ref<Button>& answer : {accept, decline})
        SendOnClick<MessageFlowDeleteGroupEvent>(*answer->GetGameObject());  // an answer also closes the invitation
      EntityEvents::AddButton<NotePostponeEvent>(card, "Later", "party.later");
      EntityEvents::AddButton<StateMinus4RequestEvent>(card, "Players", "party.players");
      note->Search = EntityEvents::AddButton<PanelOpenRequestEvent>(card, "Search", "party.search")->GetGameObject();
    });
    // Added after ActionCard::Build, so it misses the text style that Build applies, and the font
    // size and line breaks are set again below. PlaceHeadline keeps it from taking a cell among
    // the buttons.
    const Ref<Button> read = EntityEvents::AddButton<GroupReplaceEvent>(object, "Read");
    SendOnClick<NoteMessageEvent>(*read->GetGameObject());  // last, because the message screen replaces the card
    read->GetComponent<Image>()->SetColor(Color::Clear);
    ActionCard::PlaceHeadline(*read->GetGameObject());
    const Ref<Text> words = read->GetComponentInChildren<Text>(true);
    words->SetAlignment(TextAnchor::MiddleLeft);
    words->SetFontSize(TextSize::Plain);
    words->SetLineBreaks(false);  // the message screen shows all of a long invitation
    words->SetRichText(false);    // player names can contain markup
    Ui::Fill(*words->GetGameObject());
  });
}

// Polls for a search, so the button that leads to it is active only while one exists.
void NoteCard::Update() { Search->SetActive(!IEngine::Select<NodeWith<SearchComponent>>().empty()); }

// A missing note gives an empty text. The prefix needs a sender whose name is not empty: "Ann" and
// "Join us" become "Ann: Join us", and without a name only "Join us" is shown.
void NoteCard::ShowNote(const IEntity& invitation) {
  const auto* note = invitation.TryGetComponentOf<MessageNoteComponent>();
  const auto* sender = invitation.TryGetComponentOf<NameTextComponent>();
  const std::string text = note ? note->Text : "";
  // The child is found by name, so "Read" must match the name given to the button in Prefab.
  GetTransform()->Find("Read")->GetComponentInChildren<Text>(true)->SetContent(
      sender && !sender->Text.empty() ? FormatText("{0}: {1}", sender->Text, text) : text);
}

namespace {

struct SearchEndedEvent : EcsEvent {};

/// Opens the screen that names the search, and leaves it after the search. Updates the play panel.
class MessageFlowSystem : public EntityLookup {
 public:
  struct PanelNode : Node {
    Has<PanelStateComponent> State;
    Has<MessageTargetComponent> Message;
    Has<EntryLinkComponent> Link;
  };
  using UserNode = NodeWith<CurrentUserComponent>;
  struct LevelNode : UserNode {
    Has<SourceLevelComponent> Level;
  };
  struct SizedSearchNode : NodeWith<SearchSizeComponent> {
    Has<SearchGroupComponent> Group;
  };
  struct NamedCardNode : NodeWith<NoteCard> {
    Has<NameTextComponent> Sender;
  };
  using PickedNode = NodeWith<PickedComponent>;
  using RangeNode = NodeWith<EntryRangeComponent>;
  using Searches = All<NodeList<NodeWith<SearchComponent>>>;
  using RunningSearches = All<NodeList<RunningSearchNode>>;
  using Owned = All<NodeList<NodeWith<OwnerEntityComponent>>>;

  static constexpr float BattleDelay = 1;  // seconds to wait for the battle after the end of a search or its timer

  MessageFlowSystem() {
    On<&MessageFlowSystem::ShowWhenPresent>();
    On<&MessageFlowSystem::OpenWhenPresent>();
    On<&MessageFlowSystem::ShowSender>();
    On<&MessageFlowSystem::AskAccess>();
    On<&MessageFlowSystem::ReturnToSearch>();
    On<&MessageFlowSystem::CheckLevelAccess>();
    On<&MessageFlowSystem::ReplaceGroup>();
    On<&MessageFlowSystem::DeleteGroupA>();
    On<&MessageFlowSystem::DeleteGroupB>();
    On<&MessageFlowSystem::FindPickedMode>();
    On<&MessageFlowSystem::ResolveMessageTarget>();
    On<&MessageFlowSystem::EndReading>();
    On<&MessageFlowSystem::ShowNoteMessage>();
    On<&MessageFlowSystem::ReturnFromMessage>();
    On<&MessageFlowSystem::RefreshPanel>();
    OnLate<&MessageFlowSystem::NameSearch>();  // late, so that the panel already names the search
    On<&MessageFlowSystem::AwaitBattle>();
    On<&MessageFlowSystem::LeaveEndedSearch>();
    On<&MessageFlowSystem::Forward<NoteAcceptEvent, ForwardEventA>>();
    On<&MessageFlowSystem::Forward<NoteDeclineEvent, ForwardEventB>>();
    On<&MessageFlowSystem::Forward<NotePostponeEvent, ForwardEventC>>();
    On<&MessageFlowSystem::EnterStateMinus4>();
    On<&MessageFlowSystem::ToggleMessageState>();
    On<&MessageFlowSystem::ToggleStateMinus4>();
  }

  // A search counts as found once it has a ProgressTimerComponent. Views with UntilFound are shown
  // from the player's request until then, but not while an invitation is being read. The other
  // views are shown as long as a search exists. So a request that has no search yet activates the
  // first kind and hides the second.
  void ShowWhenPresent(ViewVisibilityEvent&, Each<NodeWith<SearchPresenceView>> view, Searches searches) {
    const auto* search = LatestOf(searches);
    const bool isFound = search && search->Entity->HasComponentOf<ProgressTimerComponent>();
    const bool isSearching = search ? !isFound : IsRequested();
    view->Its->Shown->SetActive(view->Its->UntilFound ? isSearching && !isReading : search != nullptr);
  }
  void OpenWhenPresent(PanelOpenRequestEvent&, Node&, Searches searches) {
    if (searches.empty()) return;
    ScheduleEventOfTypeOnNode<MessagePanelOpenEvent>(*LatestOf(searches));
    Menu().GoToState(ScreenState::Message, false);
  }

  // Runs when the card and the name are both on the entity, so a name that arrives after the card
  // still gets into the headline.
  void ShowSender(ComponentAddedEvent&, NamedCardNode& invitation) { invitation.Its->ShowNote(*invitation.Entity); }

  /// Returns to the running search instead of starting a second one.
  void ReturnToSearch(EntrySelectionEvent&, Node&, RunningSearches searches) {
    if (!searches.empty()) Menu().GoToState(ScreenState::Message, false);
  }
  void AskAccess(AnyOf<When<ComponentAddedEvent, PickedNode>, When<EntrySelectedNoticeEvent, RangeNode>> mode,
                 All<PanelNode> panel, RunningSearches searches) {
    if (!searches.empty()) return;
    // The delayed check reads the mode from the panel, so the mode has to be stored here first.
    panel->Link->Entry = mode.Entity->Share();
    // Delayed, because the name and the levels of a new mode can arrive after its other components.
    NewEvent(std::make_shared<LevelCheckEvent>()).AttachNode(*panel).ScheduleDelayed(0);
  }

  // Answers for the mode stored in the panel. With SecondMin 5 and SecondMax 10, a user of level 4
  // is refused and gets the list of modes. An admitted user who follows a party leader gets only a
  // message about the suggestion, and the panel does not switch to its message state.
  void CheckLevelAccess(LevelCheckEvent& event, PanelNode& panel, All<LevelNode> user,
                        All<NodeWith<ScreenStateManager>> menu) {
    const std::shared_ptr<IEntity> entry = panel.Link->Entry;
    if (!entry) return;
    event.InRange = LevelRangesComponent::Admit(*entry, user->Level->Value);
    event.Target = entry;
    // Going home comes first, because ToggleState would close the list of modes if it were already
    // open.
    menu->Its->ClearHistoryAndGoHome();
    if (!event.InRange) return menu->Its->ToggleState(ScreenState::BattleModes, true);
    const std::string mode = EntityLooks::NameOf(*entry);
    if (!PanelGateMarker::FollowsLeader(*panel.Entity, *user->Entity)) return ShowMessage(panel, mode);
    TextMessage suggestion;
    suggestion.Init(FormatText(Localization::Get("party.suggested"), mode));
    ScheduleEventOnNode(suggestion, *user);
  }

  // The old cards are deleted before anything else, so at most one is left. A requester with
  // ReplaceBlockedComponent also has the old cards closed, but gets no new one.
  void ReplaceGroup(GroupReplaceEvent&, Node& requester, Owned group) {
    DeleteAll(group);
    if (requester.Entity->HasComponentOf<ReplaceBlockedComponent>()) return;
    CreateEntity("Invitation").AddComponentOf<OwnerEntityComponent>([&](auto& made) {
      made.Owner = requester.Entity->Share();
    });
  }
  void DeleteGroupA(MessageFlowDeleteGroupEvent&, Node&, Owned group) { DeleteAll(group); }
  // The cards are also deleted when the user entity loses CurrentUserComponent.
  void DeleteGroupB(ComponentRemovedEvent&, UserNode&, Owned group) { DeleteAll(group); }

  // Takes the first picked mode. Without one, Result stays null, which ResolveMessageTarget treats
  // as no target.
  void FindPickedMode(FindTargetRequestEvent& event, Node&, All<NodeList<PickedNode>> picked) {
    if (!picked.empty()) event.Result = picked[0].Entity->Share();
  }

  // Chooses what the panel's button does: it shows the name of the picked mode, or else presses
  // the fallback button if there is one, or else toggles the list of modes.
  void ResolveMessageTarget(MessageTargetEvent&, PanelNode& panel,
                            All<Optional<NodeWith<MessageFallbackButton>>> fallback) {
    if (targetClick.MayBeDoubled()) return;  // a double click would open and close the screen of the modes
    targetClick.Happened();
    FindTargetRequestEvent find;
    ScheduleEventOnNode(find, panel);
    // Kept for ReturnFromMessage, which uses it later to choose between the list of modes and the
    // home screen.
    panel.Message->TargetFound = find.Result != nullptr;
    if (find.Result) {
      ShowMessage(panel, EntityLooks::NameOf(*find.Result));
    } else if (fallback) {
      fallback->Its->GetComponent<Button>()->OnClick.Invoke();
    } else {
      Menu().ToggleState(ScreenState::BattleModes, true);
    }
  }

  /// Updates the panel when the player closes an invitation during a search, because the message screen shows both.
  void EndReading(ScreenEvent& event, Node&, All<PanelNode> panel, Searches searches) {
    // Reset for every ScreenEvent, whatever its code, and before the panel update, because
    // NameSearch writes nothing while the flag is set.
    isReading = false;
    BackOverride::Leave(*Menu().MessageText);
    if (event.Code == static_cast<int>(ScreenCode::Message) && !searches.empty())
      ScheduleEventOfTypeOnNode<PanelUpdateEvent>(*panel);
  }

  void ShowNoteMessage(NoteMessageEvent&, NodeWith<MessageNoteComponent>& note, All<UserNode> user,
                       All<PanelNode> panel) {
    user->Entity->RemoveComponentIfPresent<PendingActionComponent>();
    // ShowMessage changes the screen, and EndReading clears the flag and the back override on a
    // screen event. Both are therefore set only afterwards.
    ShowMessage(*panel, note.Its->Text);
    isReading = true;
    BackOverride::Take(Menu().MessageText, [] { Menu().ClearHistoryAndGoHome(); });
  }

  // The panel becomes idle in any case, but the screen changes only if the menu is active and
  // still shows the message. With ResumeRequested, an invitation that is being read stays open.
  // Otherwise the player gets the list of modes if no target had been found, and the home screen
  // if one had.
  void ReturnFromMessage(MessageReturnEvent& event, Node&, All<PanelNode> panel) {
    panel->State->Switch<PanelIdleState>();
    if (!Menu().GetGameObject()->ActiveSelf() || Menu().State() != ScreenState::Message) return;
    if (event.ResumeRequested && isReading) return;
    if (event.ResumeRequested && !panel->Message->TargetFound) {
      Menu().GoToState(ScreenState::BattleModes, true);
    } else {
      Menu().ClearHistoryAndGoHome();
    }
  }

  void RefreshPanel(ComponentRemovedEvent&, NodeWith<MessageScreen>&, All<PanelNode> panel) {
    // Only the message state is ended here. Other states of the panel stay as they are.
    if (panel->Entity->HasComponentOf<PanelMessageState>()) panel->State->Switch<PanelIdleState>();
    ScheduleEventOfTypeOnNode<PanelUpdateEvent>(*panel);
  }

  /// Shows the name of the running search, unless the player is reading an invitation.
  void NameSearch(PanelRefreshEvent&, NodeWith<TimedPanelView>& panel, All<NodeList<SizedSearchNode>> searches) {
    const std::string& name = panel.Its->NameText->Content();
    if (!searches.empty() && !isReading && !name.empty()) Menu().MessageText->SetContent(name);
  }

  // The end of a search matters only to a player who is on one of these two screens. The delay
  // gives the battle time to begin, and LeaveEndedSearch then looks at the screen again, because
  // it can have changed in the meantime.
  void AwaitBattle(ComponentRemovedEvent&, AnyOf<NodeWith<SearchComponent>, NodeWith<ProgressTimerComponent>>,
                   All<PanelNode> panel) {
    const ScreenState shown = Menu().State();
    if (shown != ScreenState::Message && shown != ScreenState::EnteringBattle) return;
    NewEventOfType<SearchEndedEvent>().AttachNode(*panel).ScheduleDelayed(BattleDelay);
  }
  void LeaveEndedSearch(SearchEndedEvent&, PanelNode& panel, Searches next, All<UserNode> user) {
    // If the entering screen is still shown after the delay, the player is taken home, even if
    // another search is running.
    if (Menu().State() == ScreenState::EnteringBattle) return Menu().ClearHistoryAndGoHome();
    // A new search, or a request for one, keeps the message screen in use.
    if (!next.empty() || IsRequested()) return;
    MessageReturnEvent back;
    // A player who has joined a party sees its card at home. Other players can choose a mode again.
    back.ResumeRequested = !PanelGateMarker::FollowsLeader(*panel.Entity, *user->Entity);
    ScheduleEventOnNode(back, panel);
  }

  // Turns a click on a card into its registered counterpart on the same invitation. The pairs are
  // fixed by the registrations in the constructor.
  template <class Click, class Forwarded>
  void Forward(Click&, NodeWith<MessageNoteComponent>& invitation) {
    ScheduleEventOfTypeOnNode<Forwarded>(invitation);
  }

  void EnterStateMinus4(StateMinus4RequestEvent&, Node&) { Menu().GoToState(ScreenState::OtherPlayers, true); }
  void ToggleMessageState(MessageToggleEvent&, Node&) {
    // An invitation is on the same screen. The button then shows the search instead.
    isReading ? Menu().GoToState(ScreenState::Message, false) : Menu().ToggleState(ScreenState::Message, false);
  }
  void ToggleStateMinus4(StateMinus4ToggleEvent&, Node&) { Menu().ToggleState(ScreenState::OtherPlayers, true); }

 private:
  static ScreenStateManager& Menu() { return *ScreenStateManager::Instance(); }

  /// Whether the player waits for the server to begin a search.
  static bool IsRequested() {
    const auto requests = NodesOfType<NodeWith<SearchRequestComponent>>();
    return !requests.empty() && !requests[0].Its->IsCancelled;
  }

  // Shared by modes and invitations. It puts the panel into its message state and shows the text
  // on the message screen.
  void ShowMessage(PanelNode& panel, std::string_view text) {
    panel.State->Switch<PanelMessageState>();
    Menu().ShowMessageState(text);
    // The panel shows these two states instead of the message.
    const bool isOfflineOrSearching =
        !NodesOfType<NodeWith<OfflineComponent>>().empty() || !NodesOfType<NodeWith<SearchComponent>>().empty();
    if (isOfflineOrSearching) ScheduleEventOfTypeOnNode<PanelUpdateEvent>(panel);
  }

  void DeleteAll(const Owned& group) {
    for (Node& member : group) {
      // Deleting one entity raises an event whose handlers can delete others in the group, so each
      // is tested just before its turn.
      if (member.Entity->IsAlive()) DeleteEntityWithEvent(*member.Entity);
    }
  }

  FirstClick targetClick;
  bool isReading = false;  // the message screen shows an invitation
};
INSTALL("ModeSelectionInstaller.Install", 5, MessageFlowSystem);

}  // namespace

}  // namespace game
