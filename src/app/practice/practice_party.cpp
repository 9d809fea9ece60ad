/*
 * Plays one fixed party leader who invites the user some time after he closes a battle's results.
 * The invitation carries the ids of leader and party, and an accepted answer with the same two ids
 * makes Join share the party and mark the user as its member. Leave undoes that in reverse order.
 * Join and Leave both look for the shared Party entity, so repeating either changes nothing.
 */
#include "app/practice/practice_party.h"

#include "account/notices/request_events.h"
#include "menus/play/battle_search.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/results/best_player_card.h"
#include "menus/rooms/battle_room_settings.h"
#include "model/battle/battle_presence.h"
#include "model/user/user_components.h"

namespace game {

PRACTICE_DESK(15, PartyDesk);

PartyDesk::PartyDesk(PracticePlayer& player) : PracticeDesk(player) {
  Answer<RequestAnswerEvent>([this](auto& answer, auto&) {
    if (answer.Accepted && answer.Ids == std::vector{Leader, Party}) Join();
  });
  Answer<ActionForwardEvent>([this](auto&, auto&) { Leave(); });
  Answer<ResultClosedEvent>([this](auto&, auto&) { InviteLater(); });
}

void PartyDesk::InviteLater() {
  constexpr float pause = 20;  // seconds: first he sees what is new
  // Set before the pause, so that closing more results meanwhile starts no second timer.
  if (std::exchange(hasInvited, true)) return;
  Player.Later.After(pause, [this] {
    // If he is already in the next battle, the flag falls back to false and the next closed result
    // tries again. Otherwise it stays true until the account is shared anew.
    hasInvited = !Player.IsInBattle();
    if (hasInvited) Invite(Leader, PracticePlayer::Others[0].Name);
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
  if (Client.Find(Party)) return;
  ServerEntity& user = Player.User();
  Player.Share(Leader, "leader", {});
  Player.Share(Party, "party", {Make<PartyMarker>(), Make<UnlockedMarkerComponent>()});
  Client.Add(user, Make<PartyMemberMarker>());
  Client.Add(user, Make<PartySizeComponent>([](auto& size) { size.Current = 2, size.Max = 4; }));
  Client.Add(user, Make<PanelLeaderComponent>([&](auto& link) {
               link.Leader = std::make_shared<ServerEntity>(Leader);  // travels as its id
             }));
  Client.Send(Make<PartyJoinedEvent>(), {&user});
}

void PartyDesk::Leave() {
  if (!Client.Find(Party)) return;
  Client.Remove<PanelLeaderComponent>(Player.User());
  Client.Remove<PartySizeComponent>(Player.User());
  Client.Remove<PartyMemberMarker>(Player.User());
  Client.Unshare(Party);
  Client.Unshare(Leader);
}

}  // namespace game
