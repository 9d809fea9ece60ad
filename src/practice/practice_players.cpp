#include "practice/practice_players.h"

#include <algorithm>
#include <cmath>

#include "framework/entity.h"
#include "framework/event.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/friends_panel.h"
#include "menus/players/player_search.h"
#include "menus/players/shared_players.h"
#include "menus/players/target_popup.h"
#include "menus/ranking/leaderboard.h"
#include "menus/ranking/leaderboard_rows.h"
#include "menus/rewards/progress_badge.h"
#include "menus/rewards/reward_popups.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "net/sharing/commands.h"
#include "net/sharing/net_client.h"
#include "platform/physics/contact_messages.h"
#include "practice/practice_player.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/list_events.h"

namespace game {
namespace {

using Relation = OtherPlayer::Relations;

/// Shares the other players: their ranking, the user's friends, and the search for a name.
class PlayersDesk : public PracticeOthers {
 public:
  explicit PlayersDesk(PracticePlayer& player) : PracticeOthers(player) {
    Answer<IdListEvent>([this](IdListEvent& list, auto&) {
      const auto* request = dynamic_cast<IdListTargetEvent*>(&list);
      if (request) return SharePlayers(*request);
      for (EntityId id : list.Ids) Unshare(id);
    });
    Answer<EntryPanelRelayEvent>([this](auto&, auto&) { SendNames(); });
    Relates<EntryAcceptEvent>(OtherPlayer::Asking, OtherPlayer::Friend);
    Relates<EntryDeclineEvent>(OtherPlayer::Asking, OtherPlayer::None);
    Relates<EntryRemoveEvent>(OtherPlayer::Friend, OtherPlayer::None);
    Relates<EntryCancelEvent>(OtherPlayer::Asked, OtherPlayer::None);
    Relates<EntryRequestEvent>(OtherPlayer::None, OtherPlayer::Asked);
    Answer<TargetActionRequestB>(
        [this](auto& request, auto&) { Relate(request.TargetId, OtherPlayer::None, OtherPlayer::Asked); });
    Answer<TargetActionRequestA>([this](auto& request, auto&) { ChangeBlock(request.TargetId); });
    Answer<TargetLookupEvent>([this](auto& question, auto&) { TellAbout(question.TargetId); });
    Answer<EntryAcceptAllEvent>([this](auto&, auto&) { AnswerAll(OtherPlayer::Friend); });
    Answer<EntryDeclineAllEvent>([this](auto&, auto&) { AnswerAll(OtherPlayer::None); });
    Answer<EntryQueryTextEvent>([this](auto& query, auto&) { Seek(query.Text); });
    Answer<EntitySelfIdEvent>([this](auto& question, auto&) { ShowProfile(question.Id); });
    Answer<EntryProfileEvent>([this](auto& question, auto&) { ShowProfile(question.Id); });
    Answer<FocusEntryEvent>([this](auto& wanted, auto&) { focus = wanted.EntryId; });
    Answer<NameLookupEvent>([this](auto& query, auto&) { Judge(query.Text); });
    Answer<NameQueryEvent>([this](auto& query, auto&) { Judge(query.Text); });
  }

  void ShareAccount() override {
    shares.clear();
    const auto known = Player.Kept<Acquaintances>([](auto& known) {
      known.All = {Known(0, OtherPlayer::Friend, true), Known(1, OtherPlayer::None, true),
                   Known(2, OtherPlayer::Asking, true, 5), Known(3, OtherPlayer::Friend, false),
                   Known(4, OtherPlayer::Asking, true)};
    });
    others = {known, &known->All};
    const double now = Player.Later.Now, sinceStart = std::fmod(now, BattleTime);
    battleStart = now - sinceStart;
    Player.Later.After(BattleTime - sinceStart, [this] {
      BeginBattles();
      Player.Later.Every(BattleTime, [this] { BeginBattles(); });
    });
    for (OtherPlayer& other : *others) {
      const auto& [name, level] = At(PracticePlayer::Others, other.Id - PracticePlayer::FirstOther);
      std::tie(other.Name, other.Level) = std::tie(name, level);
    }
  }
  void OnAccountShared() override {
    Client.Add(Player.User(), Make<EntryActivityComponent>());
    Client.Add(Player.User(), Make<EntryInvitationsComponent>());
    Tell(Make<EntryListsLoadedEvent>([&](auto& lists) {
      for (const OtherPlayer& other : *others) {
        if (other.ToUser == OtherPlayer::Friend) lists.AcceptedIds.Add(other.Id);
        if (other.ToUser == OtherPlayer::Asking) lists.PendingIds.Add(other.Id);
        if (other.ToUser == OtherPlayer::Asked) lists.AwaitingIds.Add(other.Id);
      }
    }));
  }

  void OnCommand(INetCommand& command) override {
    auto* added = dynamic_cast<ComponentAddCommand*>(&command);
    if (!added || !dynamic_cast<OrderedListOpenedMarker*>(added->Component.get())) return;
    // A pause makes the new list noticeable.
    Player.Later.After(0.3, [this, start = std::exchange(focus, 0)] { SendRanking(start); });
  }

  const OtherPlayer* Find(EntityId id) const override {
    const auto found = std::ranges::find(*others, id, &OtherPlayer::Id);
    return found == others->end() ? nullptr : &*found;
  }
  const OtherPlayer* Named(std::string_view name) const override {
    const auto found = std::ranges::find_if(*others, [&](auto& other) { return EqualsIgnoreCase(other.Name, name); });
    return found == others->end() ? nullptr : &*found;
  }

  void Share(EntityId id) override {
    const OtherPlayer* other = Find(id);
    if (!other) return;
    ++shares[id];
    if (Client.Find(id)) return;
    std::vector<ComponentPointer> components{std::make_shared<PlayerGroupComponent>(id),
                                             Make<NameTextComponent>([&](auto& name) { name.Text = other->Name; }),
                                             Make<LevelComponent>([&](auto& level) { level.Level = other->Level; }),
                                             Make<EntryActivityComponent>([&](auto& activity) {
                                               if (other->Companions == 0) return;
                                               activity.Kind = EntryActivity::Fighting;
                                               activity.Players = other->Companions;
                                               activity.Capacity = 8;
                                             })};
    if (other->IsOnline) components.push_back(Make<EntryOnlineMarker>());
    if (other->Companions > 0) {  // marks the battle as running, so that it cannot be watched
      components.push_back(Make<ProgressStartedMarker>());
      components.push_back(Make<EntryDurationComponent>([this](auto& battle) {
        battle.Seconds = BattleTime;
        battle.Start = {static_cast<float>(battleStart)};
      }));
    }
    Player.Share(id, "other player", std::move(components));
  }
  void Unshare(EntityId id) override {
    const auto wanted = shares.find(id);
    if (wanted == shares.end() || --wanted->second > 0) return;
    shares.erase(wanted);
    Client.Unshare(id);
  }
  void NoteInvitation(EntityId id, bool isOpen) override {
    Client.Change<EntryInvitationsComponent>(Player.User(), [=](auto& invitations) {
      isOpen ? void(invitations.StartTimes[id] = WallClock::Local()) : void(invitations.StartTimes.Remove(id));
    });
    Tell(Make<EntryInvitationsChangedEvent>());
  }

 private:
  struct Acquaintances {
    std::vector<OtherPlayer> All;
    RECORD(All)
  };

  /// Restarts the time of the battles that other players fight.
  void BeginBattles() {
    battleStart = Player.Later.Now;
    for (const OtherPlayer& other : *others) {
      ServerEntity* shown = Client.Find(other.Id);
      if (!shown || !shown->HasComponentOf<EntryDurationComponent>()) continue;
      Client.Change<EntryDurationComponent>(*shown,
                                            [this](auto& battle) { battle.Start = {static_cast<float>(battleStart)}; });
    }
  }

  void Tell(std::shared_ptr<EcsEvent> event) {
    if (Client.Find(PracticePlayer::UserId)) Client.Send(std::move(event), {&Player.User()});
  }
  template <class E>
  void TellId(EntityId id) {
    Tell(Make<E>([&](auto& event) { event.Id = id; }));
  }

  void SharePlayers(const IdListTargetEvent& request) {
    for (EntityId id : request.Ids) Share(id);
    TellId<PlayersSharedEvent>(request.Target);
  }

  /// Shows a player's name and level as a reward, because rewards are visible everywhere in the menu.
  void ShowProfile(EntityId id) {
    const OtherPlayer* other = Find(id);
    if (!other) return;
    Client.Add(Player.User(), Make<RewardPopupHeader>([&](auto& profile) {
                 profile.IconKey = "friend";
                 profile.Title = other->Name;
                 profile.Subtitle = FormatText("{0} {1}", Words("Level"), other->Level);
               }));
    Client.Add(Player.User(), Make<RewardPopupData>());
    Client.Remove<RewardPopupData>(Player.User());  // otherwise the reward would open again after a battle
    Client.Remove<RewardPopupHeader>(Player.User());
  }

  /// Sends the players from `start` on, or all players if there is no such player.
  void SendRanking(EntityId start) {
    std::vector<OrderedEntryRecord> ranking;
    const auto place = [&](EntityId id, int level) {
      const auto better = [=](const OrderedEntryRecord& record) { return record.IntValue >= level; };
      ranking.insert(std::ranges::find_if_not(ranking, better), {id, 100.0 * level, level});
    };
    for (const OtherPlayer& other : *others) place(other.Id, other.Level);
    place(PracticePlayer::UserId, Player.User().GetComponentOf<LevelComponent>().Level);
    const auto first = std::ranges::find(ranking, start, &OrderedEntryRecord::Id);
    if (first != ranking.end()) ranking.erase(ranking.begin(), first);
    Tell(Make<OrderedListSnapshotEvent>([&](auto& list) {
      list.Records = ranking;
      list.Total = static_cast<std::int32_t>(ranking.size());
    }));
  }

  void SendNames() {
    Tell(Make<EntryListsNamesEvent>([&](auto& names) {
      for (const OtherPlayer& other : *others) {
        if (other.ToUser == OtherPlayer::Friend) names.AcceptedNames.Add(other.Id, other.Name);
        if (other.ToUser == OtherPlayer::Asking) names.PendingNames.Add(other.Id, other.Name);
        if (other.ToUser == OtherPlayer::Asked) names.AwaitingNames.Add(other.Id, other.Name);
      }
    }));
  }

  template <class Request>
  void Relates(Relation before, Relation after) {
    Answer<Request>([=, this](Request& request, auto&) {
      if (request.Entity) Relate(request.Entity->Id(), before, after);
    });
  }
  void Relate(EntityId id, Relation before, Relation after) {
    for (OtherPlayer& other : *others) {
      if (other.Id == id && other.ToUser == before) Change(other, after);
    }
  }
  bool IsBlocked(EntityId id) const { return Player.User().GetComponentOf<BlockListComponent>().Ids.Contains(id); }
  void ChangeBlock(EntityId id) {
    Client.Change<BlockListComponent>(Player.User(), [isBlocked = IsBlocked(id), id](auto& list) {
      isBlocked ? void(list.Ids.Remove(id)) : void(list.Ids.Add(id));
    });
  }
  void TellAbout(EntityId id) {
    const OtherPlayer* other = Find(id);
    if (!other) return;
    Tell(Make<TargetLookupAnswer>([&](auto& answer) {
      answer.TargetId = id;
      answer.CopyText = other->Name;
      answer.StatusB = other->ToUser == OtherPlayer::Asked;
      answer.Alternate = IsBlocked(id);
      answer.HideOption = other->ToUser != OtherPlayer::None;
    }));
  }
  void AnswerAll(Relation answer) {
    for (OtherPlayer& other : *others) {
      if (other.ToUser == OtherPlayer::Asking) Change(other, answer);
    }
  }
  void Change(OtherPlayer& other, Relation after) {
    const Relation before = std::exchange(other.ToUser, after);
    if (before == OtherPlayer::Friend) TellId<AcceptedIdRemovedEvent>(other.Id);
    if (before == OtherPlayer::Asking) TellId<PendingIdRemovedEvent>(other.Id);
    if (before == OtherPlayer::Asked) TellId<AwaitingIdRemovedEvent>(other.Id);
    if (after == OtherPlayer::Friend) TellId<AcceptedIdAddedEvent>(other.Id);
    if (after == OtherPlayer::Asked) TellId<AwaitingIdAddedEvent>(other.Id);
  }

  void Seek(std::string_view name) {
    const OtherPlayer* other = Named(name);
    Tell(Make<EntryQueryReplyEvent>([&](auto& reply) {
      reply.Found = other != nullptr;
      reply.Id = other ? other->Id : 0;
    }));
  }
  /// Answers whether a player has this name. The player is shared first, because the game then looks for the entity.
  void Judge(const std::string& name) {
    const OtherPlayer* other = Named(name);
    if (other && !Client.Find(other->Id)) Share(other->Id);
    Tell(Make<NameQueryReplyEvent>([&](auto& reply) {
      reply.Name = name;
      if (!other) reply.Result = name == Player.Account->Name ? NameQueryResult::Yourself : NameQueryResult::NotFound;
    }));
  }

  static OtherPlayer Known(int number, Relation relation, bool isOnline, int companions = 0) {
    return {PracticePlayer::FirstOther + number, relation, isOnline, companions};
  }

  static constexpr float BattleTime = 600;  // seconds
  double battleStart = 0;
  std::shared_ptr<std::vector<OtherPlayer>> others = std::make_shared<std::vector<OtherPlayer>>();  // best player first
  std::map<EntityId, int> shares;  // calls of `Share` without an `Unshare`
  EntityId focus = 0;              // player at the top of the next ranking; 0: the best player
};
PRACTICE_DESK(8, PlayersDesk);

}  // namespace
}  // namespace game
