/*
 * Fills the ranking screen from snapshots that arrive in parts and gives each ranked player's
 * entity its position. `Begin` or `Open` subscribes from the first place or from a chosen player;
 * the view's visible range then goes out in events, and snapshots come back. `TakeSnapshot`
 * appends their records to the screen's state and requests the players, who are placed once both
 * record and entity are present, in whichever order they come. A queue of requests on the user
 * tells the first snapshot of a subscription from later parts. A list that is already open must be
 * cleared and unsubscribed before it is subscribed again.
 */
#include "menus/ranking/leaderboard.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/player_search.h"
#include "menus/players/shared_players.h"
#include "menus/ranking/leaderboard_rows.h"
#include "model/groups.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/open_requests.h"
#include "ui/lists/selection_events.h"
#include "ui/lists/virtual_list.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/text_message.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(RankedCountComponent);
REGISTER(FormerRankedCountComponent);
REGISTER(RankedCountsChangedEvent);
REGISTER(OrderedListResetEvent);
REGISTER(FocusEntryEvent);
REGISTER(ListRangeEvent);
REGISTER(OrderedListOpenedMarker);
REGISTER(OrderedListSnapshotEvent);

namespace {

/// The player at whom each requested list starts. Empty for a list that starts at the first place.
struct ListRequestsComponent : OpenRequests<std::optional<EntityId>> {};

class OrderedListSystem : public EntityLookup {
 public:
  using ScreenNode = NodeWith<OrderedListScreen>;
  // Matches after `Begin` has added the state, so its handlers can rely on the records being
  // there.
  struct StateNode : ScreenNode {
    Has<OrderedListStateComponent> State;
  };
  struct ListNode : Node {
    Has<VirtualListView> View;
    Has<OrderedListRows> Rows;
  };
  struct EntryNode : Node {
    Has<PlayerGroupComponent> Player;
    Has<NameTextComponent> Name;
  };
  using Entries = All<NodeList<EntryNode>>;
  // The user, with the chosen player and the queue of requests. `AddSelection` adds both parts.
  struct SelectionNode : NodeWith<SelectedEntryComponent> {
    Has<ListRequestsComponent> Requests;
  };

  OrderedListSystem() {
    On<&OrderedListSystem::AddSelection>();
    On<&OrderedListSystem::Begin>();
    On<&OrderedListSystem::Request>();
    On<&OrderedListSystem::Open>();
    On<&OrderedListSystem::RequestFocused>();
    On<&OrderedListSystem::AllowRequest>();
    On<&OrderedListSystem::TellRange>();
    On<&OrderedListSystem::ShowArrows>();
    On<&OrderedListSystem::Scroll>();
    On<&OrderedListSystem::TakeSnapshot>();
    OnLate<&OrderedListSystem::ForgetRequest>();  // late, because `TakeSnapshot` needs the request
    On<&OrderedListSystem::PlaceArrival>();
    On<&OrderedListSystem::End>();
    On<&OrderedListSystem::ParseCommand>();
    On<&OrderedListSystem::ShowNotice>();
  }

  void AddSelection(ComponentAddedEvent&, UserEntity& user) {
    user.Entity->AddComponentIfAbsent<SelectedEntryComponent>();
    user.Entity->AddComponentIfAbsent<ListRequestsComponent>();
  }

  void Begin(ComponentAddedEvent&, ScreenNode& screen, All<SelectionNode> user) {
    screen.Entity->AddComponentOf<OrderedListStateComponent>();
    // Enabled before the check, because `Refuses` may disable it again.
    UiExt::SetButtonInteractable(*screen.Its->RequestButton->GetTransform(), true);
    if (!Refuses(screen, *user)) Subscribe(screen, *user);
  }
  void Request(OrderedListRefreshEvent&, ScreenNode& screen, All<SelectionNode> user) {
    // A null pointer means that no request is open, and an empty id means that the whole list is
    // awaited. A click is ignored in the second case, but goes through if the latest request
    // started at player 42.
    const std::optional<EntityId>* awaited = user->Requests->Latest();
    if (awaited && !*awaited) return;  // the server has not sent the whole list yet
    if (!Refuses(screen, *user)) SendRequest({});
  }
  void RequestFocused(EntryFocusRequestEvent& request, UserEntity&) { SendRequest(request.EntryId); }
  void AllowRequest(AnyOf<When<ComponentAddedEvent, NodeWith<RankedCountComponent>>,
                          When<ComponentAddedEvent, NodeWith<FormerRankedCountComponent>>,
                          When<RankedCountsChangedEvent, UserEntity>>,
                    All<ScreenNode> screen) {
    // Enables the button without testing the new counts; `Request` tests them at the next click.
    UiExt::SetButtonInteractable(*screen->Its->RequestButton->GetTransform(), true);
  }

  /// Opens the leaderboard. If it is already open, requests the list again for the visible places.
  void Open(OrderedListRequestEvent&, NodeWith<OrderedListRequestComponent>& request, All<SelectionNode> user,
            TheMenu menu, All<Optional<StateNode>> screen, All<Optional<ListNode>> list, Entries entries) {
    // Copied before the request's entity is deleted. An empty id clears the selection, so the list
    // starts at the first place.
    user->Its->SelectedId = request.Its->FocusId;
    DeleteEntity(*request.Entity);
    // The screen isn't there yet, so the menu goes to it. `Begin` then subscribes with the id that
    // was just set.
    if (!screen || !list) return menu->Manager->GoToState(ScreenState::OtherPlayers, true);
    ListRangeEvent range;
    // Read before the view is reset, and sent after the new subscription so that the same places
    // are filled again.
    range.Range = list->View->RealisedRange;
    // Has to come before `Subscribe`: records of the old list would otherwise stay in front of the
    // new ones and shift their indexes.
    Clear(*screen, entries);
    list->View->Reset();
    // Removes the opened marker, so that `Subscribe` really adds it again instead of finding it
    // present.
    Unsubscribe(*user);
    Subscribe(*screen, *user);
    ScheduleEventOnNode(range, *user);
  }

  void TellRange(ListVisibleRangeEvent& seen, ListNode&, TheUser user) {
    ListRangeEvent range;
    range.Range = seen.Range;
    ScheduleEventOnNode(range, *user);
  }
  void ShowArrows(ListEdgeEvent&, ListNode& list, All<ScreenNode> screen) {
    screen->Its->PreviousArrow->SetActive(!list.View->AtStart);
    screen->Its->NextArrow->SetActive(!list.View->AtEnd);
  }
  void Scroll(AnyOf<OrderedListScrollBackEvent, OrderedListScrollForwardEvent> click, ScreenNode&, All<ListNode> list) {
    // Moves one row per click, backwards for -1 and forwards for 1.
    list->View->ScrollByRows(click.Is<OrderedListScrollBackEvent>() ? -1 : 1);
  }

  void TakeSnapshot(OrderedListSnapshotEvent& snapshot, SelectionNode& user, All<StateNode> screen, All<ListNode> list,
                    Entries entries) {
    OrderedListStateComponent& state = *screen->State;
    // A snapshot without a request is the next part of the visible list.
    if (const std::optional<EntityId>* start = user.Requests->Oldest()) {
      // A newer request has taken this one's place, so its records must not enter the list.
      // `ForgetRequest` still takes it off the queue.
      if (user.Requests->IsOldestReplaced()) return;
      state.BeginsInside = start->has_value();
    }
    std::string ids;
    for (const OrderedEntryRecord& record : snapshot.Records) ids += FormatText(" {0}", record.Id);
    Logger->Format(LogLevel::Info, "Leaderboard: received the entries{0}", ids);
    // Parts are appended as they arrive, so an entry's index in `Records` is also its row index.
    state.Records.insert(state.Records.end(), snapshot.Records.begin(), snapshot.Records.end());
    state.Payloads.insert(state.Payloads.end(), snapshot.Payloads.begin(), snapshot.Payloads.end());
    // Keeps both lists the same length, so that one index serves both. If 20 records come with 18
    // payloads, two empty ones are added, and the next part still lines up.
    state.Payloads.resize(state.Records.size());
    state.Total = snapshot.Total;
    // The view gets the full length at once, although the records may arrive in several parts.
    list->View->SetItemCount(state.Total);
    // In an empty list nobody is ever placed, so `Place` could not hide the waiting text.
    if (state.Total == 0) screen->Its->Waiting->SetActive(false);
    // Handles players who were present before their records came. `PlaceArrival` handles the
    // opposite order.
    for (EntryNode& entry : entries) {
      Logger->Format(LogLevel::Info, "Leaderboard: looking for {0} among the new entries", entry);
      Place(*entry.Entity, *screen);
    }
    // Passes just this part's records, because the earlier parts have their own requests.
    AskForPlayers(*screen, snapshot.Records);
  }
  void ForgetRequest(OrderedListSnapshotEvent&, SelectionNode& user) { user.Requests->RemoveOldest(); }
  void PlaceArrival(ComponentAddedEvent&, EntryNode& entry, All<StateNode> screen) {
    Logger->Format(LogLevel::Info, "Leaderboard: player {0} was shared", entry);
    Place(*entry.Entity, *screen);
  }

  // Undoes `Begin` when the screen goes. The user is optional, because their entity may already be
  // gone. The selection is reset so that the next opening starts at the first place unless a
  // player is chosen.
  void End(ComponentRemovedEvent&, StateNode& screen, Entries entries, All<Optional<SelectionNode>> user) {
    Clear(screen, entries);
    if (!user) return;
    user->Its->SelectedId.reset();
    Unsubscribe(*user);
  }

  void ParseCommand(OrderedListCommandEvent& command, TheUser user) {
    const std::string_view text = command.Text;
    auto focus = std::make_shared<EntryFocusRequestEvent>();
    // Turns a link into an event for the command's sender to schedule. The entry prefix followed
    // by 42 gives a focus on player 42. Other text, or a prefix without a valid number, leaves
    // `Result` as it was.
    if (text.starts_with(OrderedListLinks::Whole)) {
      command.Result = CreateRequest({});
    } else if (text.starts_with(OrderedListLinks::Entry) &&
               TryParseInt64(text.substr(OrderedListLinks::Entry.size()), focus->EntryId)) {
      command.Result = NewEvent(focus).AttachNode(*user);
    }
  }
  void ShowNotice(KeyedNoticeEvent& notice, UserEntity& user) {
    TextMessage message;
    message.Init(Localization::Get(notice.Key));
    ScheduleEventOnNode(message, user);
  }

 private:
  static constexpr int MinimumCount = 1;

  // Puts the focus on a fresh entity and returns the event unscheduled, so that a caller can keep
  // it for later. `Open` deletes the entity when it handles the event.
  KeptEventBuilder CreateRequest(std::optional<EntityId> focus) {
    IEntity& request = CreateEntity("OrderedListRequest");
    request.AddComponentOf<OrderedListRequestComponent>().FocusId = focus;
    return NewEventOfType<OrderedListRequestEvent>().Attach(request);
  }
  void SendRequest(std::optional<EntityId> focus) { CreateRequest(focus).Schedule(); }

  // Returns the larger of the two counts: 0 now and 120 before give 120. While either is missing
  // it returns the minimum, so the list isn't refused before both are known.
  static int CountOf(const IEntity& user) {
    const auto* now = user.TryGetComponentOf<RankedCountComponent>();
    const auto* before = user.TryGetComponentOf<FormerRankedCountComponent>();
    return now && before ? std::max(now->Count, before->Count) : MinimumCount;
  }
  bool NoticeIfBelowMinimum(const Node& user, int count) {
    // With a minimum of 1, a count of 0 is what leads to the notice.
    if (count >= MinimumCount) return false;
    KeyedNoticeEvent notice;
    notice.Kind = 2;
    notice.Key = "playersNobodyRanked";
    ScheduleEventOnNode(notice, user);
    return true;
  }
  // More than a test: on refusal it also sends the notice and disables the refresh button, which
  // `AllowRequest` enables again when the counts change.
  bool Refuses(const ScreenNode& screen, const Node& user) {
    if (!NoticeIfBelowMinimum(user, CountOf(*user.Entity))) return false;
    UiExt::SetButtonInteractable(*screen.Its->RequestButton->GetTransform(), false);
    return true;
  }

  void Subscribe(const ScreenNode& screen, const SelectionNode& user) {
    // Queued before anything is sent, so that `TakeSnapshot` can recognise the first snapshot and
    // knows whether the list starts at a player.
    user.Requests->Add(user.Its->SelectedId);
    // Stays visible until `Place` gives the first player a position or an empty list arrives.
    screen.Its->Waiting->SetActive(true);
    if (user.Its->SelectedId) {
      FocusEntryEvent focus;
      focus.EntryId = *user.Its->SelectedId;
      ScheduleEventOnNode(focus, user);
    }
    user.Entity->AddComponentIfAbsent<OrderedListOpenedMarker>();
  }
  void Unsubscribe(const Node& user) {
    Logger->Info("Leaderboard: telling the server to forget which parts it has sent");
    ScheduleEventOfTypeOnNode<OrderedListResetEvent>(user);
    // The marker may be absent, because `Begin` doesn't subscribe when the list is refused, yet
    // `End` still comes here.
    user.Entity->RemoveComponentIfPresent<OrderedListOpenedMarker>();
  }

  /// Requests the players of one part. Each part has its own entity, so that the players of earlier parts stay.
  void AskForPlayers(const StateNode& screen, const std::vector<OrderedEntryRecord>& records) {
    IEntity& part = CreateEntity("OrderedListPart");
    // Adding this component makes `EntityRequestSystem` ask for the players whom no other view has
    // requested yet.
    part.AddComponentOf<EntityIdsComponent>([&](EntityIdsComponent& wanted) {
      for (const OrderedEntryRecord& record : records) wanted.Ids.push_back(record.Id);
    });
    // Kept so that `Clear` can delete the part, which removes its ids and releases the players.
    screen.State->Parts.push_back(part.Share());
  }

  void Clear(const StateNode& screen, const Entries& entries) {
    OrderedListStateComponent& state = *screen.State;
    // Must run before the records are cleared, because `Unplace` looks the entry up in them.
    for (EntryNode& entry : entries) Unplace(*entry.Entity, state);
    state.Records.clear();
    state.Payloads.clear();
    state.Total = 0;
    // Empties `Parts` before the first deletion, so the loop runs over a list that nothing else
    // can reach.
    for (const auto& part : std::exchange(state.Parts, {})) DeleteEntity(*part);
  }

  // Returns the zero-based row of the entry, or nothing if its record hasn't arrived. The search
  // is linear, and the first match counts.
  static std::optional<int> IndexOf(const IEntity& entry, const OrderedListStateComponent& state) {
    const auto found = std::ranges::find(state.Records, entry.Id(), &OrderedEntryRecord::Id);
    return found == state.Records.end() ? std::nullopt : std::optional(static_cast<int>(found - state.Records.begin()));
  }
  // Can be called repeatedly for the same player. It does nothing while the record is missing or
  // once the player has a position, so a player who arrives before the record is simply tried
  // again with the next snapshot.
  void Place(IEntity& entry, const StateNode& screen) {
    const OrderedListStateComponent& state = *screen.State;
    Logger->Format(LogLevel::Info, "Leaderboard: looking for the place of entry {0}", entry.Id());
    const auto index = IndexOf(entry, state);
    if (!index || entry.HasComponentOf<EntryPositionComponent>()) return;
    Logger->Format(LogLevel::Info, "Leaderboard: entry {0} added", entry.Id());
    entry.AddComponent(std::make_shared<EntryPositionComponent>(state.Records[*index], *index));
    // The same index fits here, because `TakeSnapshot` keeps the payloads as long as the records.
    entry.AddComponentOf<EntryPayloadComponent>([&](auto& payload) { payload.Payload = state.Payloads[*index]; });
    screen.Its->Waiting->SetActive(false);
  }
  void Unplace(IEntity& entry, const OrderedListStateComponent& state) {
    Logger->Format(LogLevel::Info, "Leaderboard: removing entry {0} if it has a place", entry.Id());
    // A position without a record in this state is left alone.
    if (!entry.HasComponentOf<EntryPositionComponent>() || !IndexOf(entry, state)) return;
    Logger->Format(LogLevel::Info, "Leaderboard: entry {0} removed", entry.Id());
    entry.RemoveComponentOf<EntryPositionComponent>();
    entry.RemoveComponentIfPresent<EntryPayloadComponent>();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, OrderedListSystem);

}  // namespace

// Builds the screen's parts and stores in the view those that the system switches on and off.
// `rest` is a copy that shrinks with each cut, so the head and the paging row must be cut before
// the list takes what is left. From a height of 600, 40 go to the head and 56 to the paging row,
// which leaves the list at most 504.
Ref<OrderedListScreen> BuildOrderedList(GameObject& screen, GameObject& place, UiArea rest) {
  auto view = screen.AddComponent<OrderedListScreen>();
  BuildOrderedHead(rest.CutTop(40).Add(place, "Head"));
  const UiArea paging = rest.CutBottom(56, Gap::Groups);
  Ui::Child(place, "Ranking", [&](GameObject& list) {
    rest.Place(list);
    const Ref<VirtualListView> places = VirtualListView::Build(list);
    list.GetComponent<Image>()->SetColor(UiSurface::Ground);
    places->Vertical = true;
    places->MinRowLength = 64;
    places->Spacing = Gap::Small;
    places->SecondsPerRow = 0.03f;  // fast, because the list can have thousands of places
    Ui::Fill(*places->RowPrefab->GetGameObject());
    list.AddComponent<OrderedListRows>()->RowPrefab = OrderedEntryPrefab();
  });
  const Ref<Text> waiting = Ui::HiddenLabel(place, "Waiting", "rankingWaiting");
  waiting->SetAlignment(TextAnchor::MiddleCenter);
  waiting->SetColor(UiSurface::QuietText);
  view->Waiting = waiting->GetGameObject();
  // Covers the same area as the list, so the text stands where the rows will appear.
  rest.Place(*view->Waiting);
  Ui::Row(place, "Paging", [&](GameObject& row) {
    paging.Place(row);
    // Keeps the buttons at their own width; the flexible space between them takes the spare width
    // and pushes the arrows to the far end.
    row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    const auto refresh = EntityEvents::AddButton<OrderedListRefreshEvent>(row, "Refresh", "playersRefresh");
    view->RequestButton = ButtonLook::WithIcon(refresh, "refresh")->GetGameObject();
    Ui::Child(row, "Space")->AddComponent<LayoutElement>()->SetFlexibleWidth(1);
    const auto up = EntityEvents::AddButton<OrderedListScrollBackEvent>(row, "Up", "playersUp");
    view->PreviousArrow = ButtonLook::IconOnly(up, "up")->GetGameObject();
    const auto down = EntityEvents::AddButton<OrderedListScrollForwardEvent>(row, "Down", "playersDown");
    view->NextArrow = ButtonLook::IconOnly(down, "down")->GetGameObject();
  });
  return view;
}

}  // namespace game
