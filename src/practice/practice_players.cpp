/*
 * Shows the other players of the server to one user and keeps the relations between them. `known`
 * is saved with the account and holds the relations; `others` is a snapshot of made-up players and
 * other accounts, which `Compare` rebuilds each second and whenever a search finds nothing,
 * passing on only the differences. Requests about friends reach `Relate`, which updates both
 * accounts and calls `Change`, which tells the client. `ShareAccount` has to run first, because it
 * replaces the empty `known` and fills `others`. Pointers into `others` last only until the next
 * `Compare`.
 */
#include "practice/practice_players.h"

#include <algorithm>
#include <cmath>

#include "framework/entity.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/friends_panel.h"
#include "menus/players/player_search.h"
#include "menus/players/shared_players.h"
#include "menus/players/target_popup.h"
#include "menus/ranking/leaderboard.h"
#include "menus/ranking/leaderboard_rows.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/progress_badge.h"
#include "menus/rewards/reward_popups.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "net/sharing/commands.h"
#include "net/sharing/net_client.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_player.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/list_events.h"

namespace game {
namespace {

/// Relation of another player to the user. The account is saved with these numbers.
enum class Relation : std::uint8_t { None, Friend, Asking, Asked };

// Stays in the list with `None` when a relation ends, so that `Find` can still tell a former
// friend from a stranger.
struct Acquaintance {
  EntityId Id = 0;
  Relation ToUser = Relation::None;
  RECORD(Id, ToUser)
};

/// The players who have, or had, a relation to the owner of an account.
struct Acquaintances {
  // At most one entry per id, because `Set` appends only if `Find` returns null.
  std::vector<Acquaintance> All;
  RECORD(All)

  static std::shared_ptr<Acquaintances> Of(PracticeAccount& account) {
    return account.Kept<Acquaintances>(
        [](auto& first) {
          constexpr EntityId id = PracticePlayer::FirstOther;
          // A new account begins with the friends 801 and 804, and with open requests from 803 and
          // 805.
          first.All = {{id, Relation::Friend},
                       {id + 2, Relation::Asking},
                       {id + 3, Relation::Friend},
                       {id + 4, Relation::Asking}};
        },
        0);
  }
  // The pointer leads into the vector, so the next `push_back` can invalidate it.
  Acquaintance* Find(EntityId id) {
    const auto found = std::ranges::find(All, id, &Acquaintance::Id);
    return found == All.end() ? nullptr : &*found;
  }
  Relation Get(EntityId id) {
    const Acquaintance* known = Find(id);
    return known ? known->ToUser : Relation::None;
  }
  /// Returns the relation before the change.
  Relation Set(EntityId id, Relation relation) {
    // A new entry begins with `None`, so the exchange below reports `None` for a stranger. The
    // entry is looked up again because the vector may have moved.
    if (!Find(id)) All.push_back({id});
    return std::exchange(Find(id)->ToUser, relation);
  }
};

/// Shares the other players: their ranking, the user's friends, and the search for a name.
class PlayersDesk : public PracticeOthers {
 public:
  explicit PlayersDesk(PracticePlayer& player) : PracticeOthers(player) {
    Answer<IdListEvent>([this](IdListEvent& list, auto&) {
      // A list with a target asks for players and gets an answer. Any other list gives back the
      // players that the game no longer needs.
      const auto* request = dynamic_cast<IdListTargetEvent*>(&list);
      if (request) return SharePlayers(*request);
      for (EntityId id : list.Ids) Unshare(id);
    });
    Answer<EntryPanelRelayEvent>([this](auto&, auto&) { SendNames(); });
    // These requests count only if the relation is still the first one named. Accepting a request
    // that was withdrawn a moment ago does nothing.
    Relates<EntryAcceptEvent>(Relation::Asking, Relation::Friend);
    Relates<EntryDeclineEvent>(Relation::Asking, Relation::None);
    Relates<EntryRemoveEvent>(Relation::Friend, Relation::None);
    Relates<EntryCancelEvent>(Relation::Asked, Relation::None);
    Answer<EntryRequestEvent>([this](auto& request, auto&) {
      if (request.Entity) Befriend(request.Entity->Id());
    });
    Answer<TargetActionRequestB>([this](auto& request, auto&) { Befriend(request.TargetId); });
    Answer<TargetActionRequestA>([this](auto& request, auto&) { ChangeBlock(request.TargetId); });
    Answer<TargetLookupEvent>([this](auto& question, auto&) { TellAbout(question.TargetId); });
    Answer<EntryAcceptAllEvent>([this](auto&, auto&) { AnswerAll(Relation::Friend); });
    Answer<EntryDeclineAllEvent>([this](auto&, auto&) { AnswerAll(Relation::None); });
    Answer<EntryQueryTextEvent>([this](auto& query, auto&) { Seek(query.Text); });
    Answer<EntitySelfIdEvent>([this](auto& question, auto&) { ShowProfile(question.Id); });
    Answer<EntryProfileEvent>([this](auto& question, auto&) { ShowProfile(question.Id); });
    // Only remembered here; the ranking is sent when the game opens the list, see `OnCommand`.
    Answer<FocusEntryEvent>([this](auto& wanted, auto&) { focus = wanted.EntryId; });
    Answer<NameLookupEvent>([this](auto& query, auto&) { Judge(query.Text); });
    Answer<NameQueryEvent>([this](auto& query, auto&) { Judge(query.Text); });
  }

  void ShareAccount() override {
    // Signing out unshares the entities, so counts from an earlier sign-in would make `Unshare`
    // keep players too long.
    shares.clear();
    known = Acquaintances::Of(*Player.Account);
    others = AllOthers();
  }
  void OnSecond() override { Compare(); }
  void OnAccountShared() override {
    Client.Add(Player.User(), Make<EntryActivityComponent>());
    Client.Add(Player.User(), Make<EntryInvitationsComponent>());
    // Goes through `others` and not through `known`, so the lists hold no id for which there is no
    // player now.
    TellUser(Make<EntryListsLoadedEvent>([&](auto& lists) {
      for (const OtherPlayer& other : others) {
        const Relation relation = known->Get(other.Id);
        if (relation == Relation::Friend) lists.AcceptedIds.Add(other.Id);
        if (relation == Relation::Asking) lists.PendingIds.Add(other.Id);
        if (relation == Relation::Asked) lists.AwaitingIds.Add(other.Id);
      }
    }));
  }

  /// Lets a team mate whom the user does not know ask for friendship.
  void OnBattleFought(const IdLookupTables& result) override {
    for (const ResultRecord& record : result.ListA) {
      const EntityId number = record.RecordId - PracticePlayer::FirstOther;
      // The made-up players have the ids 801 to 811, so `number` runs from 0 to 10, and people
      // from other accounts are passed over. `Find` also returns entries with `None`, so a
      // declined or removed player does not ask again.
      if (number < 0 || number >= std::ssize(PracticePlayer::Others) || known->Find(record.RecordId)) continue;
      // Returns after the first stranger, which limits a battle to one new request.
      return Change(record.RecordId, Relation::Asking);
    }
  }

  // Sends the ranking when the game adds the marker of an opened list. `focus` is taken and reset
  // at once, not after the pause, so it serves a single ranking and the next one starts at the top
  // again.
  void OnCommand(INetCommand& command) override {
    auto* added = dynamic_cast<ComponentAddCommand*>(&command);
    if (!added || !dynamic_cast<OrderedListOpenedMarker*>(added->Component.get())) return;
    // A pause makes the new list noticeable.
    Player.Later.After(0.3, [this, start = std::exchange(focus, 0)] { SendRanking(start); });
  }

  const OtherPlayer* Find(EntityId id) override {
    return Find([=](const OtherPlayer& other) { return other.Id == id; });
  }
  const OtherPlayer* Named(std::string_view name) override {
    return Find([=](const OtherPlayer& other) { return EqualsIgnoreCase(other.Name, name); });
  }

  bool IsFriend(EntityId id) const override { return known->Get(id) == Relation::Friend; }

  void Share(EntityId id) override {
    const OtherPlayer* other = Find(id);
    if (!other) return;
    // Counted even if the entity is already there, because several lists can show one player.
    // After two calls of `Share`, the first `Unshare` leaves the entity, and the second removes
    // it.
    ++shares[id];
    if (Client.Find(id)) return;
    std::vector<ComponentPointer> components{std::make_shared<PlayerGroupComponent>(id), NameOf(*other),
                                             LevelOf(*other)};
    std::ranges::copy(StateOf(*other), std::back_inserter(components));
    Player.Share(id, "other player", std::move(components));
  }
  void Unshare(EntityId id) override {
    const auto wanted = shares.find(id);
    // Ignores players who were not shared here, and otherwise takes one off the count. Only a
    // count that falls from 1 to 0 goes on to the removal.
    if (wanted == shares.end() || --wanted->second > 0) return;
    shares.erase(wanted);
    Client.Unshare(id);
  }
  void NoteInvitation(EntityId id, bool isOpen) override {
    Client.Change<EntryInvitationsComponent>(Player.User(), [=](auto& invitations) {
      // The casts to `void` give both branches the same type, which the conditional operator
      // needs.
      isOpen ? void(invitations.StartTimes[id] = WallClock::Local()) : void(invitations.StartTimes.Remove(id));
    });
    TellUser(Make<EntryInvitationsChangedEvent>());
  }

 private:
  /// Returns the made-up players, and the players of all other accounts.
  std::vector<OtherPlayer> AllOthers() const {
    // Indexes into `Others`: Comet is shown in a battle at any time, and Drifter as offline.
    constexpr int fighting = 2, away = 3;
    std::vector<OtherPlayer> all;
    for (int i = 0; i < std::ssize(PracticePlayer::Others); ++i) {
      const EntityId id = PracticePlayer::FirstOther + i;
      const auto& [name, level] = PracticePlayer::Others[i];
      all.push_back({.Id = id, .Name = name, .Level = level, .IsOnline = i != away});
      if (i != fighting) continue;
      all.back().Fighters = 5;
      // Rounds down to a multiple of 600 seconds, so a new battle seems to start every ten
      // minutes. At 1500 the start is 1200; from 1800 on it is 1800, and `Compare` notices the
      // difference.
      all.back().BattleStart = std::floor(Player.Later.Now / BattleTime) * BattleTime;
    }
    for (const auto& account : PracticeAccount::All()) {
      const auto level = account->KeptBefore<LevelComponent>();  // null if the player has never signed in
      if (!level || account == Player.Account) continue;
      all.push_back({.Id = account->IdForOthers(),
                     .Name = account->Name,
                     .Level = level->Level,
                     .IsOnline = account->User != nullptr,
                     .Account = account});
      const PracticePlayer* user = account->User;
      if (!user || !user->IsInBattle()) continue;
      all.back().Fighters = user->Battle()->CountPlayers();
      all.back().CanBeWatched = user->CanBeWatched();
    }
    return all;
  }

  template <class Match>
  const OtherPlayer* Find(const Match& match) {
    // Costs a full rebuild for an unknown player, and replaces `others`. Pointers from earlier
    // calls are then invalid, even if this search fails too.
    if (std::ranges::none_of(others, match)) Compare();  // the player may have come a moment ago
    const auto found = std::ranges::find_if(others, match);
    return found == others.end() ? nullptr : &*found;
  }

  /// Shows what has changed since the last call: other players sign in, fight, and change their names.
  void Compare() {
    std::vector<OtherPlayer> now = AllOthers();
    for (const OtherPlayer& other : now) {
      const auto before = std::ranges::find(others, other.Id, &OtherPlayer::Id);
      ServerEntity* shown = Client.Find(other.Id);
      // Players who are new or not shown need no update, since `Share` builds their entity from
      // the current snapshot.
      if (before == others.end() || !shown || *before == other) continue;
      if (other.Name != before->Name) Client.Replace(*shown, NameOf(other));
      if (other.Level != before->Level) Client.Replace(*shown, LevelOf(other));
      // The old state tells which classes to remove. `StateOf` must therefore return the same
      // classes for an unchanged snapshot, or a component would be left behind and added twice.
      for (const auto& component : StateOf(*before)) Client.Remove(*shown, ClassOf(*component));
      for (const auto& component : StateOf(other)) Client.Add(*shown, component);
    }
    // Last, because `before` points into the old list.
    others = std::move(now);
  }
  static ComponentPointer NameOf(const OtherPlayer& other) {
    return Make<NameTextComponent>([&](auto& name) { name.Text = other.Name; });
  }
  static ComponentPointer LevelOf(const OtherPlayer& other) {
    return Make<LevelComponent>([&](auto& level) { level.Level = other.Level; });
  }
  /// Returns the components that say what the player is doing.
  std::vector<ComponentPointer> StateOf(const OtherPlayer& other) const {
    const bool isFighting = other.Fighters > 0;
    std::vector<ComponentPointer> state{Make<EntryActivityComponent>([&](auto& activity) {
      if (!isFighting) return;
      activity.Kind = EntryActivity::Fighting;
      activity.Players = other.Fighters;
      // A made-up battle shows 5 of 8 players. For a person the capacity equals the number of
      // players, so no place looks free.
      activity.Capacity = other.Account ? other.Fighters : 8;
    })};
    if (other.IsOnline) state.push_back(Make<EntryOnlineMarker>());
    if (other.CanBeWatched) state.push_back(Make<EntryInBattleMarker>());
    if (!isFighting || other.Account) return state;
    state.push_back(Make<ProgressStartedMarker>());  // marks the battle as running, so that it cannot be watched
    state.push_back(Make<EntryDurationComponent>([&](auto& battle) {
      battle.Seconds = BattleTime;
      // The start lies in the past: at 1500, with a start at 1200, the offset is -300 seconds.
      battle.Start = Player.Later.In(other.BattleStart - Player.Later.Now);
    }));
    return state;
  }

  template <class E>
  void TellId(EntityId id) {
    TellUser(Make<E>([&](auto& event) { event.Id = id; }));
  }

  void SharePlayers(const IdListTargetEvent& request) {
    // The entities go out before the answer, so the game has them when it reads the target.
    for (EntityId id : request.Ids) Share(id);
    TellId<PlayersSharedEvent>(request.Target);
  }

  /// Shows a player's name and level as a reward, because rewards are visible everywhere in the menu.
  void ShowProfile(EntityId id) {
    const OtherPlayer* other = Find(id);
    if (!other) return;
    // The header comes before `RewardPopupData`, so the texts are in place when the second
    // component arrives. For Badger they are "Badger" and the word for level with a 5.
    Client.Add(Player.User(), Make<RewardPopupHeader>([&](auto& profile) {
                 profile.IconKey = "friend";
                 profile.Title = other->Name;
                 profile.Subtitle = FormatText("{0} {1}", Words("Level"), other->Level);
               }));
    Client.Add(Player.User(), Make<RewardPopupData>());
    Client.Remove<RewardPopupData, RewardPopupHeader>(Player.User());  // otherwise it would open again after a battle
  }

  /// Sends the players from `start` on, or all players if there is no such player.
  void SendRanking(EntityId start) {
    Compare();
    std::vector<OrderedEntryRecord> ranking;
    const auto add = [&](EntityId id, int level) { ranking.push_back({id, 100.0 * level, level}); };
    for (const OtherPlayer& other : others) {
      // People are always listed, and so are the made-up players 801 to 805. Falcon, 806, appears
      // only once `known` has an entry for him, whatever the relation.
      if (other.Account || other.Id < FirstUnknown || known->Find(other.Id)) add(other.Id, other.Level);
    }
    add(PracticePlayer::UserId, Player.Level());
    // Players of one level are in the same order for everybody.
    std::ranges::sort(ranking, {}, [this](const OrderedEntryRecord& record) {
      // The minus puts high levels first. The user is listed as `UserId`, which is 10 for
      // everybody, but sorted by the id that others see. With 10, users would stand at the top of
      // their level on their own screens only.
      return std::pair(-record.IntValue, record.Id == PracticePlayer::UserId ? OwnId() : record.Id);
    });
    const auto first = std::ranges::find(ranking, start, &OrderedEntryRecord::Id);
    // With the order A, B, C, D and a start at C, the game gets C and D, and a total of 2.
    if (first != ranking.end()) ranking.erase(ranking.begin(), first);
    TellUser(Make<OrderedListSnapshotEvent>([&](auto& list) {
      list.Records = ranking;
      list.Total = static_cast<std::int32_t>(ranking.size());
    }));
  }

  void SendNames() {
    // Refreshes the snapshot first, so that a name changed within the last second is sent in its
    // new form.
    Compare();
    TellUser(Make<EntryListsNamesEvent>([&](auto& names) {
      for (const OtherPlayer& other : others) {
        const Relation relation = known->Get(other.Id);
        if (relation == Relation::Friend) names.AcceptedNames.Add(other.Id, other.Name);
        if (relation == Relation::Asking) names.PendingNames.Add(other.Id, other.Name);
        if (relation == Relation::Asked) names.AwaitingNames.Add(other.Id, other.Name);
      }
    }));
  }

  template <class Request>
  void Relates(Relation before, Relation after) {
    Answer<Request>([=, this](Request& request, auto&) {
      if (request.Entity && known->Get(request.Entity->Id()) == before) Relate(request.Entity->Id(), after);
    });
  }
  /// Asks the other player to be a friend. Two players who ask each other become friends at once.
  void Befriend(EntityId id) {
    const OtherPlayer* other = Find(id);
    const Relation relation = known->Get(id);
    if (!other || relation == Relation::Friend || relation == Relation::Asked) return;
    // Looks into the other account as well, because a request from a blocked player is stored only
    // there, as `Asked`. If the user then asks that player, both become friends.
    const bool isWanted = relation == Relation::Asking ||
                          (other->Account && Acquaintances::Of(*other->Account)->Get(OwnId()) == Relation::Asked);
    Relate(id, isWanted ? Relation::Friend : Relation::Asked);
  }
  /// Changes the relation in the accounts of both players. A player does not hear of requests of blocked players.
  void Relate(EntityId id, Relation relation) {
    const OtherPlayer* other = Find(id);
    // Stops a player who has lost the account to another client, or has signed out, from writing
    // to it.
    if (!other || Player.Account->User != &Player) return;
    // Copied, and `isHeard` computed, before `Change`: that can call `Find`, which may rebuild
    // `others` and leave `other` dangling.
    const std::shared_ptr<PracticeAccount> account = other->Account;
    const bool isHeard = relation != Relation::Asked || !other->HasBlocked(Player);
    Change(id, relation);
    if (!account || !isHeard) return;
    // Only a request looks different from the other side: `Asked` here is `Asking` there. `Friend`
    // and `None` are the same for both.
    const Relation mirrored = relation == Relation::Asked ? Relation::Asking : relation;
    const PracticePlayer* user = account->User;
    // A signed-in player is told through the own desk; for anybody else only the saved data
    // changes. It calls `Change` and not `Relate`, which would write back to this side.
    user ? user->Guard([&] { user->Desk<PlayersDesk>().Change(OwnId(), mirrored); })
         : void(Acquaintances::Of(*account)->Set(OwnId(), mirrored));
  }
  // Moves a player from one list of the game to another: the removal is sent first, then the
  // addition. From `Asking` to `Friend`, these are the end of the pending request, the name, and
  // the new friend's id. An unchanged relation sends nothing.
  void Change(EntityId id, Relation after) {
    const Relation before = known->Set(id, after);
    if (before == after) return;
    if (before == Relation::Friend) TellId<AcceptedIdRemovedEvent>(id);
    if (before == Relation::Asking) TellId<PendingIdRemovedEvent>(id);
    if (before == Relation::Asked) TellId<AwaitingIdRemovedEvent>(id);
    if (after == Relation::Friend) {
      const OtherPlayer* other = Find(id);
      // The name goes ahead of the id, so that it is known when the friend appears. It is empty if
      // the player cannot be found.
      TellUser(Make<EntryAcceptedNamesEvent>([=](auto& event) { event.Names.Add(id, other ? other->Name : ""); }));
      TellId<AcceptedIdAddedEvent>(id);
    }
    if (after == Relation::Asking) TellId<PendingIdAddedEvent>(id);
    if (after == Relation::Asked) TellId<AwaitingIdAddedEvent>(id);
  }
  void AnswerAll(Relation answer) {
    // Loops over a copy, because `Relate` can replace `others` on the way.
    for (const OtherPlayer& other : std::vector(others)) {
      if (known->Get(other.Id) == Relation::Asking) Relate(other.Id, answer);
    }
  }
  // The id under which the accounts of other people store this user. `UserId` would not do, as it
  // is the same for all users.
  EntityId OwnId() const { return Player.Account->IdForOthers(); }

  bool IsBlocked(EntityId id) const { return Player.User().GetComponentOf<BlockListComponent>().Ids.Contains(id); }
  void ChangeBlock(EntityId id) {
    // Switches the block on or off. The old state is read in the capture, before the component is
    // changed.
    Client.Change<BlockListComponent>(Player.User(), [isBlocked = IsBlocked(id), id](auto& list) {
      isBlocked ? void(list.Ids.Remove(id)) : void(list.Ids.Add(id));
    });
  }
  void TellAbout(EntityId id) {
    const OtherPlayer* other = Find(id);
    if (!other) return;
    TellUser(Make<TargetLookupAnswer>([&](auto& answer) {
      answer.TargetId = id;
      answer.CopyText = other->Name;
      // For a friend this is false and `HideOption` is true. While the user's own request is open,
      // both are true, and for a stranger both are false.
      answer.StatusB = known->Get(id) == Relation::Asked;
      answer.Alternate = IsBlocked(id);
      answer.HideOption = known->Get(id) != Relation::None;
    }));
  }

  void Seek(std::string_view name) {
    const OtherPlayer* other = Named(name);
    TellUser(Make<EntryQueryReplyEvent>([&](auto& reply) {
      reply.Found = other != nullptr;
      reply.Id = other ? other->Id : 0;
    }));
  }
  /// Answers whether a player has this name. The player is shared first, because the game then looks for the entity.
  void Judge(const std::string& name) {
    const OtherPlayer* other = Named(name);
    // The test keeps repeated checks of one name from raising the count in `shares` each time.
    if (other && !Client.Find(other->Id)) Share(other->Id);
    TellUser(Make<NameQueryReplyEvent>([&](auto& reply) {
      reply.Name = name;
      // `others` leaves out the user, so the own name ends up here as well and needs an answer of
      // its own.
      if (!other) reply.Result = name == Player.Account->Name ? NameQueryResult::Yourself : NameQueryResult::NotFound;
    }));
  }

  static constexpr float BattleTime = 600;  // seconds
  /// From this id on, made-up players are in the ranking only if the user has met them.
  static constexpr EntityId FirstUnknown = PracticePlayer::FirstOther + 5;
  // Not null even before the first sign-in, so that `IsFriend` and the handlers can read it at any
  // time.
  std::shared_ptr<Acquaintances> known = std::make_shared<Acquaintances>();
  std::vector<OtherPlayer> others;  // at the last comparison
  std::map<EntityId, int> shares;   // calls of `Share` without an `Unshare`
  EntityId focus = 0;               // player at the top of the next ranking; 0: the best player
};
PRACTICE_DESK(8, PlayersDesk);

}  // namespace

// Reads the list saved with the account, so it also works while the other player is signed out.
// Made-up players, and accounts without a saved list, block nobody.
bool OtherPlayer::HasBlocked(const PracticePlayer& user) const {
  const auto blocked = Account ? Account->KeptBefore<BlockListComponent>() : nullptr;
  return blocked && blocked->Ids.Contains(user.Account->IdForOthers());
}

}  // namespace game
