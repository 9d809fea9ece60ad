/*
 * Answers what the menus ask about a fixed set of other players: their data, the ranking, friend
 * requests and name searches. The vector of players is the one shared state; each entry holds how
 * that player stands to the user. Requests that alter a relation end in Change, which stores the
 * new one and tells the client which of its lists lose or gain the id. Replies go through Tell to
 * the user's entity, so they are dropped while that entity is not shared.
 */
#include <algorithm>

#include "app/practice/practice_desk.h"
#include "app/practice/practice_player.h"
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
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "net/connection/net_client.h"
#include "net/server/game_server.h"
#include "net/sharing/commands.h"
#include "platform/physics/contact_messages.h"
#include "ui/lists/list_events.h"

namespace game {
namespace {

// Seen from the user: Asking means that the other player wants to be his friend, Asked that the
// user has sent the request.
enum class Relation { None, Friend, Asking, Asked };

struct OtherPlayer {
  EntityId Id;
  const char* Name;
  int Level;
  Relation ToUser;
  bool IsOnline;
  int Companions = 0;  // in the battle that he is in
};

/// The other players: their ranking, the user's friends, and the search for a name.
class PlayersDesk : public PracticeDesk {
 public:
  explicit PlayersDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<IdListEvent>([this](IdListEvent& list, auto&) {
      // A request that names a target asks for players to be shared. A plain list of ids releases
      // them.
      const auto* request = dynamic_cast<IdListTargetEvent*>(&list);
      request ? SharePlayers(*request) : UnsharePlayers(list);
    });
    Answer<EntryPanelRelayEvent>([this](auto&, auto&) { SendNames(); });
    // Each line names the relation that a request expects and the one it leads to. If the player
    // stands otherwise, for example because the same request came twice, nothing happens.
    Relates<EntryAcceptEvent>(Relation::Asking, Relation::Friend);
    Relates<EntryDeclineEvent>(Relation::Asking, Relation::None);
    Relates<EntryRemoveEvent>(Relation::Friend, Relation::None);
    Relates<EntryCancelEvent>(Relation::Asked, Relation::None);
    Relates<EntryRequestEvent>(Relation::None, Relation::Asked);
    // This request carries a bare id instead of an entity, so it cannot go through Relates.
    Answer<TargetActionRequestB>(
        [this](auto& request, auto&) { Relate(request.TargetId, Relation::None, Relation::Asked); });
    Answer<EntryAcceptAllEvent>([this](auto&, auto&) { AnswerAll(Relation::Friend); });
    Answer<EntryDeclineAllEvent>([this](auto&, auto&) { AnswerAll(Relation::None); });
    Answer<EntryQueryTextEvent>([this](auto& query, auto&) { Find(query.Text); });
    Answer<NameLookupEvent>([this](auto& query, auto&) { Judge(query.Text); });
    Answer<NameQueryEvent>([this](auto& query, auto&) { Judge(query.Text); });
  }

  void OnAccountShared() override {
    // Sorts the ids into the client's three lists. Players with Relation::None appear in none of
    // them. Later changes arrive one by one from Change.
    Tell(Make<EntryListsLoadedEvent>([&](auto& lists) {
      for (const OtherPlayer& other : others) {
        if (other.ToUser == Relation::Friend) lists.AcceptedIds.Add(other.Id);
        if (other.ToUser == Relation::Asking) lists.PendingIds.Add(other.Id);
        if (other.ToUser == Relation::Asked) lists.AwaitingIds.Add(other.Id);
      }
    }));
  }

  void OnCommand(INetCommand& command) override {
    // The client asks for the ranking by adding a marker component, not by an event, so the
    // commands have to be watched.
    auto* added = dynamic_cast<ComponentAddCommand*>(&command);
    if (added && dynamic_cast<OrderedListOpenedMarker*>(added->Component.get())) SendRanking();
  }

 private:
  void Tell(std::shared_ptr<EcsEvent> event) {
    if (Client.Find(PracticePlayer::UserId)) Client.Send(std::move(event), {&Player.User()});
  }
  template <class E>
  void TellId(EntityId id) {
    Tell(Make<E>([&](auto& event) { event.Id = id; }));
  }

  void SharePlayers(const IdListTargetEvent& request) {
    for (const OtherPlayer& other : others) {
      // Ids that are not among the others are passed over, and so are players whose entity is
      // already shared.
      if (!request.Ids.Contains(other.Id) || Client.Find(other.Id)) continue;
      std::vector<ComponentPointer> components{std::make_shared<PlayerGroupComponent>(other.Id),
                                               Make<NameTextComponent>([&](auto& name) { name.Text = other.Name; }),
                                               Make<LevelComponent>([&](auto& level) { level.Level = other.Level; }),
                                               Make<EntryActivityComponent>([&](auto& activity) {
                                                 // Leaves the component at its defaults for a player
                                                 // who is not in a battle. The third player has 5
                                                 // companions and is shown as fighting, with 5 of 8
                                                 // places taken.
                                                 if (other.Companions == 0) return;
                                                 activity.Kind = EntryActivity::Fighting;
                                                 activity.Players = other.Companions;
                                                 activity.Capacity = 8;
                                               })};
      if (other.IsOnline) components.push_back(Make<EntryOnlineMarker>());
      if (other.Companions > 0) {
        components.push_back(Make<EntryInBattleMarker>());
        components.push_back(Make<EntryDurationComponent>([](auto& left) { left.Seconds = 252; }));
      }
      Player.Share(other.Id, "other player", std::move(components));
    }
    // Sent even if nothing new had to be shared, so that the asker does not wait in vain.
    TellId<PlayersSharedEvent>(request.Target);
  }
  void UnsharePlayers(const IdListEvent& release) {
    for (const OtherPlayer& other : others) {
      if (release.Ids.Contains(other.Id)) Client.Unshare(other.Id);
    }
  }

  void SendRanking() {
    Tell(Make<OrderedListSnapshotEvent>([&](auto& list) {
      // The records follow the order of the vector, which therefore is the ranking. The score is
      // derived from the level: level 7 would give 700.
      for (const OtherPlayer& other : others) list.Records.push_back({other.Id, 100.0 * other.Level, other.Level});
      list.Total = static_cast<std::int32_t>(others.size());
    }));
  }

  void SendNames() {
    Tell(Make<EntryListsNamesEvent>([&](auto& names) {
      for (const OtherPlayer& other : others) {
        if (other.ToUser == Relation::Friend) names.AcceptedNames.Add(other.Id, other.Name);
        if (other.ToUser == Relation::Asking) names.PendingNames.Add(other.Id, other.Name);
        if (other.ToUser == Relation::Asked) names.AwaitingNames.Add(other.Id, other.Name);
      }
    }));
  }

  template <class Request>
  void Relates(Relation before, Relation after) {
    Answer<Request>([=, this](Request& request, auto&) {
      // The entity may be null, and such a request is ignored.
      if (request.Entity) Relate(request.Entity->Id(), before, after);
    });
  }
  void Relate(EntityId id, Relation before, Relation after) {
    for (OtherPlayer& other : others) {
      if (other.Id == id && other.ToUser == before) Change(other, after);
    }
  }
  void AnswerAll(Relation answer) {
    for (OtherPlayer& other : others) {
      if (other.ToUser == Relation::Asking) Change(other, answer);
    }
  }
  void Change(OtherPlayer& other, Relation after) {
    // The old relation is taken out first, because it decides which list loses the id; the removal
    // is told before the addition. Accepting a request sends PendingIdRemovedEvent, then
    // AcceptedIdAddedEvent, while declining it sends just the first. No event exists here for a
    // change to Asking, since no request leads to it.
    const Relation before = std::exchange(other.ToUser, after);
    if (before == Relation::Friend) TellId<AcceptedIdRemovedEvent>(other.Id);
    if (before == Relation::Asking) TellId<PendingIdRemovedEvent>(other.Id);
    if (before == Relation::Asked) TellId<AwaitingIdRemovedEvent>(other.Id);
    if (after == Relation::Friend) TellId<AcceptedIdAddedEvent>(other.Id);
    if (after == Relation::Asked) TellId<AwaitingIdAddedEvent>(other.Id);
  }

  const OtherPlayer* Named(std::string_view name) const {
    // Ignores case. The returned pointer leads into the vector, whose size stays fixed after
    // construction; null means that nobody has this name.
    const auto found = std::ranges::find_if(others, [&](auto& other) { return EqualsIgnoreCase(other.Name, name); });
    return found == others.end() ? nullptr : &*found;
  }
  void Find(std::string_view name) {
    const OtherPlayer* other = Named(name);
    Tell(Make<EntryQueryReplyEvent>([&](auto& reply) {
      reply.Found = other != nullptr;
      reply.Id = other ? other->Id : 0;
    }));
  }
  void Judge(const std::string& name) {
    Tell(Make<NameQueryReplyEvent>([&](auto& reply) {
      reply.Name = name;
      // For a name that one of the others has, the result keeps its default. The user's own name
      // is checked only when none of them has it.
      if (!Named(name))
        reply.Result = name == Player.Account->Name ? NameQueryResult::Yourself : NameQueryResult::NotFound;
    }));
  }

  static OtherPlayer Known(int number, Relation relation, bool isOnline, int companions = 0) {
    const auto& [name, level] = PracticePlayer::Others[number];
    // The number is both the index into Others and the offset of the id, so ids stay tied to names
    // even if the vector below is sorted differently.
    return {PracticePlayer::FirstOther + number, name, level, relation, isOnline, companions};
  }

  // The best come first.
  std::vector<OtherPlayer> others{Known(0, Relation::Friend, true), Known(1, Relation::None, true),
                                  Known(2, Relation::Asking, true, 5), Known(3, Relation::Friend, false),
                                  Known(4, Relation::Asking, true)};
};
PRACTICE_DESK(8, PlayersDesk);

}  // namespace
}  // namespace game
