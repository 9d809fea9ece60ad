/*
 * Keeps the user's friends and requests in a window with two tabs and applies the user's answers
 * to them. When the window's entity appears, the first system asks the server for names, and the
 * reply fills `pending`, `accepted` and `awaiting`; `SetMode` then copies the lists of the current
 * tab into the visible list. Clicks on a row go through the second system, which changes these
 * lists at once instead of waiting for the server. Later id events from the server therefore often
 * find the change already made. The third system handles the hint next to a clicked row, and the
 * builders at the end create the windows that the systems look up.
 */
#include "menus/players/friends_panel.h"

#include <algorithm>

#include "account/chat/chat_message.h"
#include "account/login/sign_in.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/entry_list_panel.h"
#include "menus/players/friend_rows.h"
#include "menus/players/player_search.h"
#include "menus/players/pointer_hint.h"
#include "menus/players/searchable_entry_list.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/entities/popup_builder.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/toast_panel.h"
#include "ui/text/color_tags.h"
#include "ui/text_input/text_focus.h"

namespace game {

REGISTER(EntryPanelRelayEvent);
REGISTER(EntryAcceptAllEvent);
REGISTER(EntryDeclineAllEvent);

// Tab listeners are added once for the life of the window, whereas the listener of the search
// field is added in `Open` and removed in `OnDisable`.
void TimedEntryPanel::Awake() {
  if (TabOneButton) TabOneButton->OnClick.AddListener(this, &TimedEntryPanel::ShowTabOne);
  if (TabTwoButton) TabTwoButton->OnClick.AddListener(this, &TimedEntryPanel::ShowTabTwo);
}

void TimedEntryPanel::Open() {
  PopupBase::Open();
  // The field is emptied before the listener is added, so that the reset does not count as typing
  // and start a search.
  SearchField->SetText("");
  SearchField->OnValueChanged.AddListener(this, &TimedEntryPanel::OnSearchTextChanged);
  SetMode(InitialMode);
  InvokeAfter(0.5f, &TimedEntryPanel::FocusSearch);
}

// Returns the window to the state before names arrived. With `loaded` false, `Update` does nothing
// until the next `FillList`, and the cancelled call can't focus the field of a closed window.
void TimedEntryPanel::OnDisable() {
  PopupBase::OnDisable();
  CancelInvoke();
  pending = accepted = awaiting = {};
  loaded = false;
  if (SearchField) SearchField->OnValueChanged.RemoveListener(this, &TimedEntryPanel::OnSearchTextChanged);
}

// Rebuilds the visible list from the stored ones. In the `Accepted` mode neither tab is selected,
// so the tab buttons keep their look. A rebuild also hides the buttons that answer all requests,
// even if it came from `FillList` and not from a click on a tab.
void TimedEntryPanel::SetMode(EntryPanelMode value) {
  mode = value;
  const bool isTabOne = mode == EntryPanelMode::AcceptedAndAwaiting, isTabTwo = mode == EntryPanelMode::Pending;
  if (isTabOne || isTabTwo) {
    if (TabOneButton) TabOneButton->GetComponent<Animator>()->SetBool(TabFlag, isTabOne);
    if (TabTwoButton) TabTwoButton->GetComponent<Animator>()->SetBool(TabFlag, isTabTwo);
  }
  // The visible list is a copy. A later change to `pending`, `accepted` or `awaiting` doesn't show
  // until the next rebuild, unless the entry is also removed from `EntryList`.
  Entries& shown = EntryList->Entries = isTabTwo ? pending : accepted;
  if (isTabOne) shown.insert(shown.end(), awaiting.begin(), awaiting.end());
  // The entries were replaced behind the filter's back, so the current filter is applied again.
  EntryList->ApplyFilter(EntryList->Filter());
  HideStreakObjects();
}

// Merges the names into the list instead of replacing it, so it can be called repeatedly and for
// several types in a row. Each call rebuilds the visible list once, after the loop.
void TimedEntryPanel::FillList(const EntryNames& names, EntryType type) {
  for (const auto& [id, name] : names) AddEntry(id, name, type);
  loaded = true;
  const Vector2 place = EntryList->Content->AnchoredPosition();
  SetMode(mode);
  // Keeps the scroll position, because the player may be reading further down.
  EntryList->Content->SetAnchoredPosition(place);
}

void TimedEntryPanel::AddEntry(EntityId id, std::string name, EntryType type) {
  Entries& list = EntriesOf(type);
  // An id that is already in the list keeps its old entry and name. Adding player 7 twice leaves
  // one entry, even if the second name differs.
  if (IndexOfId(id, list) < 0) list.push_back({id, std::move(name)});
}

int TimedEntryPanel::IndexOfId(EntityId id, const Entries& entries) {
  const auto found = std::ranges::find(entries, id, &SearchableEntry::Id);
  return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

// Takes the player out of the first list that contains the id, in the order pending, accepted,
// awaiting, and out of the visible list whichever tab is open. Use `EndRelation` when one
// particular relation has ended.
void TimedEntryPanel::RemoveEntry(EntityId id, bool animate) {
  for (Entries* list : {&pending, &accepted, &awaiting}) {
    if (const int index = IndexOfId(id, *list); index >= 0) {
      list->erase(list->begin() + index);
      break;
    }
  }
  EntryList->RemoveEntry(id, animate);
}

bool TimedEntryPanel::HasEntry(EntityId id, EntryType type) const { return IndexOfId(id, EntriesOf(type)) >= 0; }

void TimedEntryPanel::EndRelation(EntityId id, EntryType type) {
  Entries& list = EntriesOf(type);
  const int index = IndexOfId(id, list);
  // Happens after the user's own click, which has already moved or removed the entry. Returning
  // here keeps the visible row of a player who is now in another list.
  if (index < 0) return;
  list.erase(list.begin() + index);
  // Touches the visible list only if the tab shows this type. `Pending` while the first tab is
  // open gives true == false, so nothing is removed there; `Accepted` on that tab gives false ==
  // false, and the row goes.
  if ((type == EntryType::Pending) == (mode == EntryPanelMode::Pending)) EntryList->RemoveEntry(id, true);
}

void TimedEntryPanel::ResolveAllPending(bool accept) {
  // `std::exchange` empties `pending` before the loop starts, and the loop runs over the old
  // entries. Accepted players join the friends without an animated removal, and refused ones are
  // removed with it.
  for (const SearchableEntry& entry : std::exchange(pending, {})) {
    EntryList->RemoveEntry(entry.Id, !accept);
    if (accept) accepted.push_back(entry);
  }
}

void TimedEntryPanel::HideStreakObjects() {
  // Both objects are optional, and `ShowStreakObjects` uses them without a check.
  if (AcceptStreakObject && DeclineStreakObject) ShowStreakObjects(false, false);
}

void TimedEntryPanel::ShowStreakObjects(bool accept, bool decline) {
  AcceptStreakObject->SetActive(accept);
  DeclineStreakObject->SetActive(decline);
}

void TimedEntryPanel::Update() {
  if (!loaded) return;
  ShowEmptyState();
  // Each change of the text restarts the wait. With a delay of 0.3, changes at 10.0 and 10.2 lead
  // to one search, in the first frame after 10.5.
  if (searchChangedAt && SearchDelay < Clock->Time() - *searchChangedAt) {
    ApplySearch();
    searchChangedAt.reset();
  }
}

void TimedEntryPanel::ShowEmptyState() {
  const bool isEmpty = EntryList->Entries.empty();
  if (isEmpty) {
    const bool isTabOne = mode == EntryPanelMode::AcceptedAndAwaiting;
    const std::string text = (isTabOne                          ? EmptyKeyTabOne
                              : mode == EntryPanelMode::Pending ? EmptyKeyTabTwo
                                                                : EmptyKeyDefault)
                                 .Text();
    // This runs each frame, so the label is written only when the text differs.
    if (EmptyLabel->Content() != text) EmptyLabel->SetContent(text);
  }
  EmptyLabel->GetGameObject()->SetActive(isEmpty);
}

void TimedEntryPanel::OnSearchTextChanged() { searchChangedAt = Clock->Time(); }
void TimedEntryPanel::ApplySearch() { EntryList->ApplyFilter(SearchField->Text()); }
void TimedEntryPanel::FocusSearch() { SearchField->ActivateInputField(); }

void TimedEntryPanelComponent::Show() {
  Panel->Show();
  AcceptStreak = DeclineStreak = 0;
}

// An answer of the other kind starts the streak again. The comparison is `>=` and not `==`, so
// that after a change of tabs has hidden the button, the next acceptance in the same streak brings
// it back.
void TimedEntryPanelComponent::CountAccept() {
  DeclineStreak = 0;
  if (++AcceptStreak >= LongStreak) Panel->ShowAcceptStreakOnly();
}

void TimedEntryPanelComponent::CountDecline() {
  AcceptStreak = 0;
  if (++DeclineStreak >= LongStreak) Panel->ShowDeclineStreakOnly();
}

namespace {

using PanelNode = NodeWith<TimedEntryPanel>;
using StreakNode = NodeWith<TimedEntryPanelComponent>;

// Fills the window from the server's replies and follows the server's changes to the three
// relations while the window exists.
class EntryPanelFillSystem : public EntityLookup {
 public:
  EntryPanelFillSystem() {
    On<&EntryPanelFillSystem::AskForNames>();
    On<&EntryPanelFillSystem::FillLists>();
    Follows<AcceptedIdAddedEvent, AcceptedIdRemovedEvent, EntryType::Accepted>();
    Follows<PendingIdAddedEvent, PendingIdRemovedEvent, EntryType::Pending>();
    Follows<AwaitingIdAddedEvent, AwaitingIdRemovedEvent, EntryType::Awaiting>();
  }

  // The component with the streaks is added here, so its presence tells
  // `EntryPanelActionSystem::Show` that a panel already exists, and the handlers for accepting and
  // declining reach the panel through it.
  void AskForNames(ComponentAddedEvent&, PanelNode& panel, TheUser user) {
    panel.Entity->AddComponentOf<TimedEntryPanelComponent>([&](auto& streaks) { streaks.Panel = &*panel.Its; });
    ScheduleEventOfTypeOnNode<EntryPanelRelayEvent>(*user);
  }
  void FillLists(EntryListsNamesEvent& names, UserEntity&, All<PanelNode> panel) {
    panel->Its->FillList(names.AwaitingNames, EntryType::Awaiting);
    panel->Its->FillList(names.AcceptedNames, EntryType::Accepted);
    panel->Its->FillList(names.PendingNames, EntryType::Pending);
  }

  /// Asks the server for all names again, because a new entry arrives without a name.
  template <class E, EntryType Type>
  void AskForName(E& added, UserEntity& user, All<PanelNode> panel) {
    // A player whom the user has just accepted is already in the list with a name, so the server's
    // confirmation causes no second request.
    if (!panel->Its->HasEntry(added.Id, Type)) ScheduleEventOfTypeOnNode<EntryPanelRelayEvent>(user);
  }
  template <class E, EntryType Type>
  void Remove(E& removed, UserEntity&, All<PanelNode> panel) {
    panel->Its->EndRelation(removed.Id, Type);
  }

 private:
  // Binds both handlers for one relation. The type is a template argument, so an event for one
  // relation can't change the list of another.
  template <class Added, class Removed, EntryType Type>
  void Follows() {
    On<&EntryPanelFillSystem::AskForName<Added, Type>>();
    On<&EntryPanelFillSystem::Remove<Removed, Type>>();
  }
};
INSTALL("MenuFlowInstaller.Install", 8, EntryPanelFillSystem);

// Sent by the button of `RemovalQuestion` to that window's entity, and turned by `ConfirmRemove`
// into an event for the player.
struct RemovalConfirmedEvent : EcsEvent {};

/// Asks the player to confirm the removal of a friend.
class RemovalQuestion : public EntryListPanel {
 public:
  FIELDS(EntryListPanel)
  EntityId Friend = 0;
};

// Carries out the clicks in the window and in its rows: it passes the answer on to the server and
// updates the lists and the streaks without waiting for a reply.
class EntryPanelActionSystem : public EntityLookup {
 public:
  using EntryNode = NodeWith<NameTextComponent>;
  using PendingEntries = All<NodeList<NodeWith<PendingEntryMarker>>>;

  EntryPanelActionSystem() {
    On<&EntryPanelActionSystem::Show>();
    On<&EntryPanelActionSystem::Close>();
    On<&EntryPanelActionSystem::Hide>();
    On<&EntryPanelActionSystem::GiveWayToTalk>();
    On<&EntryPanelActionSystem::Accept>();
    On<&EntryPanelActionSystem::Decline>();
    On<&EntryPanelActionSystem::AskRemove>();
    On<&EntryPanelActionSystem::ConfirmRemove>();
    On<&EntryPanelActionSystem::Remove>();
    On<&EntryPanelActionSystem::Withdraw>();
    On<&EntryPanelActionSystem::ResolveAll>();
  }

  void Show(EntryPanelActionShowEvent&, Node& source, All<Optional<StreakNode>> open, TheMenu menu) {
    // The click may come from the search popup, which then makes way for the friends window.
    if (auto* search = source.Entity->TryGetComponentOf<EntryQueryPopup>()) search->Close();
    // A panel that already has its streak component is shown through it, which also resets both
    // streaks. Otherwise the panel is looked up in the menu and shown with the menu's background.
    open ? open->Its->Show() : menu->Find<TimedEntryPanel>()->Show(menu->Background());
  }
  void Close(EntryPanelActionCloseEvent&, PanelNode& panel) { panel.Its->Close(); }
  void Hide(SignedOutSignal&, All<PanelNode> panel) { panel->Its->Hide(); }
  void GiveWayToTalk(EntryMessageEvent&, Node&, All<PanelNode> panel) { panel->Its->Close(); }

  void Accept(EntryPanelActionAcceptEvent&, EntryNode& entry, TheUser user, All<StreakNode> streaks,
              PendingEntries pending) {
    TimedEntryPanel& panel = *streaks->Its->Panel;
    EntryRelationRequest::Send<EntryAcceptEvent>(*entry.Entity, *user->Entity);
    // The removal comes before the addition, because `RemoveEntry` also searches `accepted` and
    // could otherwise take out the new entry of a player who is no longer in `pending`.
    panel.RemoveEntry(entry.Entity->Id(), false);
    panel.AddEntry(entry.Entity->Id(), entry.Its->Text, EntryType::Accepted);
    // A button for all remaining requests is useful only while more than one player is marked as
    // pending. Otherwise both buttons are hidden, and the streak is left as it was.
    pending.size() > 1 ? streaks->Its->CountAccept() : panel.HideStreakObjects();
  }
  void Decline(EntryPanelActionDeclineEvent&, EntryNode& entry, TheUser user, All<StreakNode> streaks,
               PendingEntries pending) {
    TimedEntryPanel& panel = *streaks->Its->Panel;
    EntryRelationRequest::Send<EntryDeclineEvent>(*entry.Entity, *user->Entity);
    panel.RemoveEntry(entry.Entity->Id(), true);
    // With other requests pending, the streak goes 2, 4, 6, and the third refusal passes
    // `LongStreak`, which is 5. Acceptances count once and need five in a row.
    streaks->Its->CountDecline();
    // Each refusal counts twice, so that the button to decline all requests appears after three.
    pending.size() > 1 ? streaks->Its->CountDecline() : panel.HideStreakObjects();
  }
  void AskRemove(EntryPanelActionAskRemoveEvent&, EntryNode& entry, TheMenu menu) {
    const Ref<RemovalQuestion> question = menu->Find<RemovalQuestion>();
    question->Friend = entry.Entity->Id();
    // The name is stripped of markup, so that a player's name can't change the look of the
    // question.
    question->SetTitleAndShow(WithoutMarkup(entry.Its->Text), menu->Background());
  }
  void ConfirmRemove(RemovalConfirmedEvent&, NodeWith<RemovalQuestion>& question) {
    if (!question.Its->IsOpen) return;  // the window is already fading out
    question.Its->Close();
    // The question stores an id, because the player's entity may disappear while the window is
    // open. In that case nothing is sent, and the window just closes.
    if (HasEntity(question.Its->Friend))
      ScheduleEventOfType<EntryPanelActionRemoveEvent>(GetEntityById(question.Its->Friend));
  }
  void Remove(EntryPanelActionRemoveEvent&, EntryNode& entry, TheUser user, All<PanelNode> panel) {
    EntryRelationRequest::Send<EntryRemoveEvent>(*entry.Entity, *user->Entity);
    panel->Its->RemoveEntry(entry.Entity->Id(), true);
  }
  // Only updates the lists; this handler sends nothing to the server.
  void Withdraw(EntryCancelActionEvent&, EntryNode& entry, All<PanelNode> panel) {
    panel->Its->RemoveEntry(entry.Entity->Id(), true);
  }
  void ResolveAll(AnyOf<EntryPanelActionAcceptAllEvent, EntryPanelActionDeclineAllEvent> click, PanelNode& panel,
                  TheUser user) {
    const bool accept = click.Is<EntryPanelActionAcceptAllEvent>();
    // One event answers all requests, instead of one per player. The lists change right away, so a
    // later `PendingIdRemovedEvent` for one of these players finds no entry and does nothing.
    accept ? ScheduleEventOfTypeOnNode<EntryAcceptAllEvent>(*user)
           : ScheduleEventOfTypeOnNode<EntryDeclineAllEvent>(*user);
    panel.Its->ResolveAllPending(accept);
    panel.Its->HideStreakObjects();
  }
};
INSTALL("MenuFlowInstaller.Install", 9, EntryPanelActionSystem);

// Shows one shared hint at the clicked row, tells the server about the click, and hides the hint
// when its surroundings change.
class EntryHintSystem : public EntityLookup {
 public:
  using HintNode = NodeWith<PointerHint>;
  // The marker is part of the node so that its removal, when the popup is no longer open, reaches
  // `HideWithPanel` even though the panel itself still exists.
  struct OpenPanelNode : PanelNode {
    Has<PopupOpenMarker> IsOpen;
  };

  EntryHintSystem() {
    On<&EntryHintSystem::ShowHint>();
    On<&EntryHintSystem::HideWithPanel>();
    On<&EntryHintSystem::HideOnOtherScreen>();
    On<&EntryHintSystem::Forward>();
    On<&EntryHintSystem::FillAccepted>();
  }

  void ShowHint(ToastClickedEvent&, NodeWith<EntryRowLinks>& row, All<HintNode> hint) {
    hint->Its->ShowAt(row.Its->GetTransform()->Position(), {0.5f, 0}, 0);
  }
  void HideWithPanel(ComponentRemovedEvent&, OpenPanelNode&, All<HintNode> hint) { Hide(*hint->Its); }
  void HideOnOtherScreen(ScreenEvent&, Node&, All<HintNode> hint) { Hide(*hint->Its); }
  void Forward(ToastClickedEvent&, NodeWith<EntryRowLinks>& row, TheUser user) {
    EntryHintForwardEvent look;
    look.Id = row.Its->GetComponent<PopupPanel>()->SubjectId;
    ScheduleEventOnNode(look, *user);
  }
  void FillAccepted(EntryAcceptedNamesEvent& names, UserEntity&, All<PanelNode> panel) {
    // `Listed` has no list of its own: `EntriesOf` returns `accepted` for it. These names join the
    // friends, and ids that are already there are skipped.
    panel->Its->FillList(names.Names, EntryType::Listed);
  }

 private:
  static void Hide(PointerHint& hint) {
    if (hint.Bubble && !hint.Bubble->OnHidden) hint.Hide();  // a tutorial sets `OnHidden`, and hides its own hint
  }
};
INSTALL("MenuFlowInstaller.Install", 10, EntryHintSystem);

Ref<Button> AddTab(GameObject& row, std::string_view name, std::string_view key) {
  const Ref<Button> tab = ButtonLook::Tab(Ui::AddButton(row, name, key));
  // `SetMode` sets this same flag on the tab's `Animator` and expects the component to exist, so a
  // tab must be built with it.
  tab->GetGameObject()->AddComponent<Animator>()->Controller = ControlLook::ClipsFor(TimedEntryPanel::TabFlag);
  return tab;
}

/// Adds the search field with an icon. A click on the icon focuses the field, too.
Ref<InputField> AddSearch(GameObject& window) {
  constexpr float iconSize = 24;
  Ref<InputField> field;
  Ui::Child(window, "SearchLine", [&](GameObject& line) {
    UiSurface::Control(line);
    line.AddComponent<LayoutElement>()->SetPreferredHeight(48);
    line.AddComponent<Button>();
    const Ref<SpriteByKeyImage> icon = WidgetTree::Sign(line, "Icon", "search", UiSurface::QuietText);
    Ui::Place(*icon->GetGameObject(), {0, 0.5f}, {Gap::Inside + iconSize / 2, 0}, {iconSize, iconSize});
    field = Ui::Input(line, "Search", "friendsSearch");
    // Leaves room for the icon with a gap on both sides of it: two gaps plus 24.
    Ui::Inset(*field->GetGameObject(), 2 * Gap::Inside + iconSize, 0);
    field->GetGameObject()->AddComponent<InputFocusKeeper>();
    line.AddComponent<FocusChildOnClick>();
  });
  return field;
}

void BuildList(TimedEntryPanel& panel, GameObject& window) {
  panel.EntryList = SearchableEntryList::Build(window, "List");
  panel.EntryList->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredHeight(336);
  panel.EntryList->CellPrefab = EntryCellPrefab();
  // The label starts hidden. `ShowEmptyState` decides about it once names have arrived, so a list
  // that is still loading is not taken for an empty one.
  panel.EmptyLabel = Ui::HiddenLabel(*panel.EntryList->GetGameObject(), "Empty");
  panel.EmptyKeyDefault = panel.EmptyKeyTabOne = {"friendsNone"};
  panel.EmptyKeyTabTwo = {"friendsNoRequests"};
}

// Built together with the scene, because `AskRemove` expects to find the window in the menu. The
// button to keep the friend just closes it, so no event is sent.
void BuildRemovalQuestion(MenuScene& scene) {
  AddPopupWindow<RemovalQuestion>(
      *scene.Popups, "RemoveFriend", {600, 240}, [](RemovalQuestion& question, GameObject& window) {
        question.TitleLabel = Ui::Label(window, "Title");
        question.TitleKey = {"friendsRemoveQuestion"};
        EntityEvents::AddButton<RemovalConfirmedEvent>(window, "Remove", "friendsRemove");
        Ui::Action(window, "Keep", "store.cancel", Ref<PopupBase>(&question), &PopupBase::Close);
      });
}
MENU_PART(510, BuildRemovalQuestion);  // in front of the friends window

}  // namespace

Ref<TimedEntryPanel> BuildEntryPanel(GameObject& parent) {
  return AddPopupWindow<TimedEntryPanel>(parent, "Friends", {780, 700}, [](TimedEntryPanel& panel, GameObject& window) {
    FitHeight(window);
    Ui::Row(window, "Tabs", [&](GameObject& row) {
      panel.TabOneButton = AddTab(row, "Friends", "friendsTab");
      panel.TabTwoButton = AddTab(row, "Requests", "friendsRequestsTab");
      const Ref<GameObject> count = Ui::Label(*panel.TabTwoButton->GetGameObject(), "Count")->GetGameObject();
      // Covers the right 15% of the tab, over its full height.
      Ui::Span(*count, {0.85f, 0}, {1, 1});
      count->AddComponent<EntryCountLabel>();
    });
    panel.SearchField = AddSearch(window);
    BuildList(panel, window);
    Ui::Row(window, "Buttons", [&](GameObject& row) {
      // The two buttons for all requests need no hiding here, because `Open` does it through
      // `SetMode`.
      panel.AcceptStreakObject =
          EntityEvents::AddButton<EntryPanelActionAcceptAllEvent>(row, "AcceptAll", "friendsAcceptAll")
              ->GetGameObject();
      panel.DeclineStreakObject =
          EntityEvents::AddButton<EntryPanelActionDeclineAllEvent>(row, "DeclineAll", "friendsDeclineAll")
              ->GetGameObject();
      EntityEvents::AddButton<EntryPanelActionCloseEvent>(row, "Close", "panelsClose");
    });
  });
}

}  // namespace game
