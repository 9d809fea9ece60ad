#include "practice/practice_party.h"

#include <algorithm>

#include "account/chat/chat_message.h"
#include "account/notices/request_events.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/results/best_player_card.h"
#include "menus/rooms/member_limit.h"
#include "model/battle/battle_presence.h"
#include "model/battle/battle_search.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/user/user_components.h"
#include "practice/practice_chat.h"
#include "practice/practice_players.h"

namespace game {

PRACTICE_DESK(15, PartyDesk);

PartyDesk::PartyDesk(PracticePlayer& player) : PracticeDesk(player) {
  Answer<RequestAnswerEvent>([this](auto& answer, auto&) {
    if (answer.Accepted && answer.Ids == std::vector{Leader, Party}) Join();
  });
  Answer<ActionForwardEvent>([this](auto&, auto&) { Leave(); });
  Answer<SlotRefreshForwardEvent>([this](auto&, auto&) { BeginBattle(); });  // the button "Ready"
  Answer<MenuActionRelayEvent>([this](auto&, auto&) { BeginBattle(); });     // the button "Follow the leader"
}

/// Invites the player after the first battle. A player who is busy then is invited after a later battle.
void PartyDesk::OnBattleFought(const IdLookupTables&) {
  constexpr float pause = 30;  // seconds for looking at the result and the news
  Player.Later.After(pause, [this] {
    if (hasInvited || Player.IsInBattle() || Player.IsGuided || Client.Find(Party)) return;
    hasInvited = true;
    Invite(Leader, PracticePlayer::Others[0].Name);
  });
}

void PartyDesk::Invite(EntityId asker, const std::string& name) {
  Client.Send(Make<InviteEvent>([&](auto& invitation) {
                invitation.Ids = {asker, Party};
                invitation.Name = name;
              }),
              {&Player.User()});
}

void PartyDesk::Join() {
  if (Client.Find(Leader)) return;
  Leave();  // the player's own party
  Player.Share(Leader, "leader", {});
  Open();
  Client.Add(Player.User(), Make<PanelLeaderComponent>([&](auto& link) {
               link.Leader = std::make_shared<ServerEntity>(Leader);  // only the id is sent
             }));
  PracticeChat::Of(Player).Tell(ChannelTypes::Party, PracticePlayer::FirstOther, "Who wants a battle?", true);
  TakeIn(PracticePlayer::FirstOther);
  Client.Send(Make<PartyJoinedEvent>(), {&Player.User()});
}

bool PartyDesk::TakeIn(EntityId other) {
  if (std::ranges::find(members, other) != members.end()) return true;
  if (std::ssize(members) + 1 >= Most) return false;
  if (!Client.Find(Party)) {
    Open();
    Client.Add(Player.User(), Make<PartyLeaderMarker>());
  }
  members.push_back(other);
  PracticeOthers::Of(Player).Share(other);
  Client.Add(Client.Get(other), Make<PartyMemberMarker>());
  Client.Add(Client.Get(other), Make<LimitExtraMarker>());  // shows a label in the member's row
  Client.Change<PartySizeComponent>(Player.User(), [](auto& size) { ++size.Current; });
  ServerEntity& party = Client.Get(Party);
  Client.Change<CountLimitComponent>(party, [](auto& limit) { ++limit.Count; });
  Client.Send(Make<CountLimitEvent>(), {&party});
  PracticeChat::Of(Player).Tell(ChannelTypes::Party, other, "Hello!");
  return true;
}

EntityId PartyDesk::PartyOf(EntityId player) const {
  if (player == PracticePlayer::UserId ? !members.empty() : std::ranges::count(members, player) > 0) return Party;
  const auto isNamed = [&](std::string_view name) { return player == PracticeOthers::Of(Player).Named(name)->Id; };
  return isNamed("Comet") || isNamed("Ember") ? PartyOfOthers : 0;
}

void PartyDesk::Open() {
  Player.Share(Party, "party",
               {Make<PartyMarker>(), Make<UnlockedMarkerComponent>(),
                Make<CountLimitComponent>([](auto& limit) { limit.Count = 1; })});
  Client.Add(Player.User(), Make<PartyMemberMarker>());
  Client.Add(Player.User(), Make<PartySizeComponent>([](auto& size) { size.Current = 1, size.Max = Most; }));
  PracticeChat::Of(Player).Open(ChannelTypes::Party, [this] { return members; });
}

void PartyDesk::Leave() {
  if (!Client.Find(Party)) return;
  for (EntityId other : std::exchange(members, {})) {
    Client.Remove<PartyMemberMarker>(Client.Get(other));
    Client.Remove<LimitExtraMarker>(Client.Get(other));
    PracticeOthers::Of(Player).Unshare(other);
  }
  ServerEntity& user = Player.User();
  if (user.HasComponentOf<PanelLeaderComponent>()) Client.Remove<PanelLeaderComponent>(user);
  if (user.HasComponentOf<PartyLeaderMarker>()) Client.Remove<PartyLeaderMarker>(user);
  Client.Remove<PartySizeComponent>(user);
  Client.Remove<PartyMemberMarker>(user);
  PracticeChat::Of(Player).Close(ChannelTypes::Party);
  Client.Unshare(Party);
  Client.Unshare(Leader);
}

/// Starts the party's battle. The leader does not wait for other members.
void PartyDesk::BeginBattle() {
  Player.Later.After(1, [this] {
    if (Client.Find(Party)) Player.EnterBattle({.Friends = members});
  });
}

}  // namespace game
