/*
 * Keeps a party together, made of people and made-up players. The desks of its people point to one
 * shared PracticeParty, whose first member leads. Enter, TakeIn and Leave change the member list;
 * ShowToAll then lets each person's desk run Show, which brings the entities of that client in
 * line with the list. OnSecond watches a leading person's battle and calls the player into it or
 * follows at once, while BeginBattle does the actual entering. Proposals for a mode travel from
 * AskForMode or Propose to Hear, and wait in `proposed` for the user's answer.
 */
#include "practice/practice_party.h"

#include <algorithm>

#include "account/chat/chat_message.h"
#include "account/notices/request_events.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/players/countdown_marker.h"
#include "menus/results/best_player_card.h"
#include "menus/rooms/member_limit.h"
#include "model/battle/battle_presence.h"
#include "model/battle/battle_search.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/user/user_components.h"
#include "practice/practice_chat.h"
#include "practice/practice_invitations.h"
#include "practice/practice_modes.h"
#include "practice/practice_players.h"

namespace game {

PRACTICE_DESK(15, PartyDesk);

PartyDesk::PartyDesk(PracticePlayer& player) : PracticeDesk(player) {
  Answer<ActionForwardEvent>([this](auto&, auto&) { Leave(); });
  // This button toggles: it asks for the opposite of the mark that the user carries now.
  Answer<SlotRefreshForwardEvent>(
      [this](auto&, auto&) { GetReady(!Player.User().HasComponentOf<ActiveOptionComponent>()); });
  Answer<MenuActionRelayEvent>([this](auto&, auto&) { GetReady(true); });  // the button "Follow the leader"
  Answer<CountdownAcceptedEvent>([this](auto&, auto&) {
    EndCall();
    FollowLeader();
  });
  Answer<CountdownExpiredEvent>([this](auto&, auto&) { EndCall(); });
  Answer<EntityChosenEvent>([this](auto&, auto&) { AskForMode(); });
  Answer<PendingEntityIdEvent>([this](auto&, auto&) { AskForMode(); });  // the button "Ask again"
  Answer<ConfirmForwardEvent>([this](auto&, auto&) {
    // Takes the proposal out while reading it, so a second confirmation does not pick the mode
    // again. 0 stands for no proposal.
    ServerEntity* mode = Client.Find(std::exchange(proposed, 0));
    if (!mode) return;
    Client.Send(Make<ConditionalPickEvent>([&](auto& pick) { pick.Condition = pick.Target = mode->Share(); }), {mode});
  });
  Answer<CancelForwardEvent>([this](auto&, auto&) { proposed = 0; });
}

void PartyDesk::ShareAccount() {
  party = nullptr;
  // `shown` lists the members already put on the client by Welcome. It has to start empty, or Show
  // would take them for present and leave them out.
  shown.clear();
  hasInvited = isCalled = false;
  proposed = 0;
}

/// Invites the player after the first battle. A player who is busy then is invited after a later battle.
void PartyDesk::OnBattleFought(const IdLookupTables&) {
  constexpr double pause = 30;  // seconds for looking at the result and the news
  Player.Later.After(pause, [this] {
    // Checked when the pause is over, not when it begins, since the player may have joined a party
    // or a battle meanwhile. `hasInvited` is set only when the invitation goes out, so a busy
    // player gets another chance.
    if (hasInvited || Player.IsInBattle() || Player.IsGuided || party) return;
    hasInvited = true;
    Invite(Leader, PracticePlayer::Others[0].Name);
  });
  CallToBattle(pause);
}

void PartyDesk::Invite(EntityId asker, const std::string& name) {
  Player.Desk<InvitationDesk>().Show(
      {.Asker = asker, .Name = name, .Place = Party, .IsToParty = true, .OnAnswer = [=, this](bool isAccepted) {
         if (isAccepted && asker == Leader) Join();
       }});
}

/// Joins the party of a made-up player.
void PartyDesk::Join() {
  constexpr double pause = 20;  // seconds until the leader wants to fight
  // A second acceptance must not restart the party that the player is already in.
  if (party && party->Members[0].Id == Leader) return;
  Enter(std::make_shared<PracticeParty>(Member{.Id = Leader}));
  // Enter does not show the party itself. Show comes after it, when the list has two members,
  // because it drops a party of one.
  Show();
  CallToBattle(pause);
}

void PartyDesk::Enter(std::shared_ptr<PracticeParty> other) {
  // The order matters: the search ends, then Leave clears the old party from the client, and only
  // then is the new one set. The caller must show the party afterwards.
  PracticeSearch::Of(Player).End();
  Leave();
  isCalled = false;
  party = std::move(other);
  // Others know the player by IdForOthers, while the player's own client uses
  // PracticePlayer::UserId.
  party->Members.push_back({Player.Account->IdForOthers(), Player.Account});
  TellUser(Make<PartyJoinedEvent>());
}

// Returns true if the player is in the party at the end, also when they were there before, and
// false for an unknown id or a full party. Without a party it founds one, with this player as
// first member and so as leader.
bool PartyDesk::TakeIn(EntityId id) {
  if (std::ranges::count(Others(), id) > 0) return true;
  const OtherPlayer* other = PracticeOthers::Of(Player).Find(id);
  if (!other || (party && std::ssize(party->Members) >= Most)) return false;
  if (!party) party = std::make_shared<PracticeParty>(Member{Player.Account->IdForOthers(), Player.Account});
  // A person has a desk and possibly a search or another party to give up, so Enter runs there,
  // inside that person's Guard. A made-up player is just a new entry in the list.
  if (const PracticePlayer* person = other->User()) {
    person->Guard([&] { person->Desk<PartyDesk>().Enter(party); });
  } else {
    party->Members.push_back({id});
  }
  ShowToAll(*party);
  return true;
}

std::vector<EntityId> PartyDesk::Others() const {
  std::vector<EntityId> others;
  if (!party) return others;
  for (const Member& member : party->Members) {
    if (!IsOwn(member)) others.push_back(member.Id);
  }
  return others;
}

std::vector<EntityId> PartyDesk::MadeUpOthers() const {
  std::vector<EntityId> others = Others();
  // Drops whoever has an account or is no longer known, which leaves the made-up members.
  std::erase_if(others, [this](EntityId id) {
    const OtherPlayer* other = PracticeOthers::Of(Player).Find(id);
    return !other || other->Account;
  });
  return others;
}

EntityId PartyDesk::PartyOf(EntityId player) const {
  // The user's own party is tested first, so a named player who has joined it is not reported
  // under PartyOfOthers. 0 means no party.
  if (player == PracticePlayer::UserId ? party != nullptr : std::ranges::count(Others(), player) > 0) return Party;
  const auto isNamed = [&](std::string_view name) { return player == PracticeOthers::Of(Player).Named(name)->Id; };
  return isNamed("Comet") || isNamed("Ember") ? PartyOfOthers : 0;
}

void PartyDesk::Leave() {
  // Read before the exchange, while the party is still set. `left` then keeps the list alive while
  // the remaining desks may let go of it.
  const bool hasLed = Leads();
  const std::shared_ptr<PracticeParty> left = std::exchange(party, nullptr);
  if (!left) return;
  std::erase_if(left->Members, [this](auto& member) { return IsOwn(member); });
  // The next leader is a person, if possible.
  if (hasLed) std::ranges::stable_partition(left->Members, [](auto& member) { return member.Account != nullptr; });
  ShowToAll(*left);  // first, because `Show` can throw
  Show();
}

// Null has three meanings: there is no party, this player leads, or the leader is made up. Callers
// that need to tell them apart check `party` or Leads() themselves.
PracticePlayer* PartyDesk::LeadingPerson() const { return party && !Leads() ? party->Members[0].User() : nullptr; }

/// Notices when the leader's battle begins or ends.
void PartyDesk::OnSecond() {
  if (!party) return;
  // A battle makes an open proposal void, so the question goes away together with the stored mode.
  if (Player.IsInBattle() && std::exchange(proposed, 0) != 0) Client.Remove<PendingActionComponent>(Player.User());
  const PracticePlayer* leader = LeadingPerson();
  if (!leader) return;
  ShowLeader();
  const bool isReady = Player.User().HasComponentOf<ActiveOptionComponent>();
  if (!leader->IsInBattle()) {
    // Resets the call between the leader's battles, so that the next one calls again.
    if (std::exchange(isCalled, false)) EndCall();
  } else if (Player.Battle() == leader->Battle()) {  // perhaps through a room, without a call
    // Counts as called, so a player who leaves this battle early is not called back into it. Being
    // ready is used up by having come.
    isCalled = true;
    if (isReady) SetReady(false);
  } else if (!Player.IsInBattle() && !std::exchange(isCalled, true)) {
    isReady ? FollowLeader() : CallToBattle(0);
  }
}

void PartyDesk::ShowToAll(const PracticeParty& party) {
  for (const Member& member : std::vector(party.Members)) {  // a copy, because the last member ends the party
    const PracticePlayer* person = member.User();
    if (person) person->Guard([=] { person->Desk<PartyDesk>().Show(); });
  }
}

/// Makes the entities of the client equal to the party.
void PartyDesk::Show() {
  // A party of one is no party: this is how the last member's desk lets go after the others have
  // left.
  if (party && party->Members.size() < 2) party = nullptr;
  const std::vector<EntityId> others = Others();
  // Goes through a copy, because Dismiss erases from `shown`.
  for (EntityId id : std::vector(shown)) {
    if (std::ranges::count(others, id) == 0) Dismiss(id);
  }
  if (!party) return Close();
  // Open comes before Welcome, which may write into the party's chat channel.
  if (!Client.Find(Party)) Open();
  for (const Member& member : party->Members) {
    if (!IsOwn(member) && std::ranges::count(shown, member.Id) == 0) Welcome(member);
    ServerEntity& player = IsOwn(member) ? Player.User() : Client.Get(member.Id);
    Client.Mark<ActiveOptionComponent>(player, member.IsReady);
  }
  ShowLeader();
  const int count = static_cast<int>(party->Members.size());
  ServerEntity& entity = Client.Get(Party);
  // Open sets the count to 1 and a party here has at least two members, so the first Show always
  // gets past this line. Later calls stop here unless the size has changed.
  if (entity.GetComponentOf<CountLimitComponent>().Count == count) return;
  Client.Change<PartySizeComponent>(Player.User(), [=](auto& size) { size.Current = count; });
  Client.Change<CountLimitComponent>(entity, [=](auto& limit) { limit.Count = count; });
  Client.Send(Make<CountLimitEvent>(), {&entity});
}

void PartyDesk::Open() {
  Player.Share(Party, "party",
               {Make<PartyMarker>(), Make<UnlockedMarkerComponent>(),
                Make<CountLimitComponent>([](auto& limit) { limit.Count = 1; })});
  Client.Add(Player.User(), Make<PartyMemberMarker>());
  Client.Add(Player.User(), Make<PartySizeComponent>([](auto& size) { size.Current = 1, size.Max = Most; }));
  // The channel gets a function instead of a list, so it can ask for the members of the moment.
  PracticeChat::Of(Player).Open(ChannelTypes::Party, [this] { return Others(); });
}

void PartyDesk::Close() {
  if (!Client.Find(Party)) return;
  EndCall();
  Client.Remove<PanelLeaderComponent, PartyLeaderMarker, UnlockedMarkerComponent, PendingActionComponent,
                ActiveOptionComponent, PartySizeComponent, PartyMemberMarker>(Player.User());
  // Sent while the entity is still shared, since it is the target of the event.
  Client.Send(Make<LimitUnlockEvent>(), {&Client.Get(Party)});
  PracticeChat::Of(Player).Close(ChannelTypes::Party);
  Client.Unshare(Party);
}

void PartyDesk::Welcome(const Member& member) {
  // `shown` pairs this Share with the Unshare in Dismiss: Show welcomes only ids that are not in
  // it, and Dismiss takes them out.
  shown.push_back(member.Id);
  PracticeOthers::Of(Player).Share(member.Id);
  ServerEntity& other = Client.Get(member.Id);
  Client.Add(other, Make<PartyMemberMarker>());
  Client.Add(other, Make<LimitExtraMarker>());  // shows a label in the member's row
  if (!member.Account)
    PracticeChat::Of(Player).Tell(ChannelTypes::Party, member.Id, Leads() ? "Hello!" : "Who wants a battle?", !Leads());
}

void PartyDesk::Dismiss(EntityId id) {
  std::erase(shown, id);
  ServerEntity& other = Client.Get(id);
  Client.Remove<PartyMemberMarker, LimitExtraMarker, ActiveOptionComponent, PanelBlockMarker>(other);
  PracticeOthers::Of(Player).Unshare(id);
}

/// Shows who leads, and whether the leader is in a battle.
void PartyDesk::ShowLeader() {
  ServerEntity& user = Player.User();
  const auto* link = user.TryGetComponentOf<PanelLeaderComponent>();
  // Needs a party. Leading gives 0, so a link left over from an earlier leader is removed below.
  const EntityId leader = Leads() ? 0 : party->Members[0].Id;
  if (link && link->Leader->Id() != leader) Client.Remove<PanelLeaderComponent>(user);
  Client.Mark<PartyLeaderMarker>(user, Leads());
  Client.Mark<UnlockedMarkerComponent>(user, Leads());  // shows the button that asks the others for a battle mode
  if (Leads()) return;
  // The leader must be on the client by now, which is why Show welcomes the members before it
  // calls this.
  ServerEntity& other = Client.Get(leader);
  Client.Mark<PanelLeaderComponent>(user, true, [&](auto& leads) { leads.Leader = other.Share(); });
  if (const PracticePlayer* person = LeadingPerson()) Client.Mark<PanelBlockMarker>(other, person->IsInBattle());
}

void PartyDesk::GetReady(bool isReady) {
  if (!party) return;
  const PracticePlayer* leader = LeadingPerson();
  // With no person to wait for, the battle begins right away, whatever `isReady` says.
  if (!leader) return BeginBattle();
  SetReady(isReady);
  if (isReady && leader->IsInBattle()) FollowLeader();
}

void PartyDesk::SetReady(bool isReady) {
  // The player must be in a party, as the search result is used unchecked. The mark is in the
  // shared list, so the others see it too.
  std::ranges::find_if(party->Members, [this](auto& member) { return IsOwn(member); })->IsReady = isReady;
  ShowToAll(*party);
}

void PartyDesk::BeginBattle() {
  Client.Send(Make<LimitLockEvent>(), {&Client.Get(Party)});  // nobody can be invited any more
  Player.Later.After(1, [this] {
    // The player may have left, or the leader changed, during the second of delay, so both are
    // looked up anew.
    if (!party) return;
    const PracticePlayer* leader = LeadingPerson();
    if (leader) {
      // Watch is tried only if Follow fails. If neither works, the player stays ready.
      if (Player.Follow(*leader) || Player.Watch(*leader)) SetReady(false);  // watches if there is no place
      return;
    }
    Player.EnterBattle(Together({}));
    constexpr double pause = 15;  // seconds until the battle has started
    const std::vector<EntityId> friends = MadeUpOthers();
    if (friends.empty()) return;
    Player.Later.After(pause, [this, id = friends[0]] {
      if (party) PracticeChat::Of(Player).Tell(ChannelTypes::Party, id, "Good luck!");
    });
  });
}

PracticeRules PartyDesk::Together(PracticeRules rules) const {
  // Only made-up members are placed as friends; people come through their own desks. Without sides
  // the list is empty.
  rules.Friends = rules.HasSides() ? MadeUpOthers() : std::vector<EntityId>();
  return rules;
}

/// Asks the user to come into the leader's battle.
void PartyDesk::CallToBattle(double delay) {
  constexpr double timeToDecide = 15;  // seconds
  Player.Later.After(delay, [this] {
    ServerEntity& user = Player.User();
    // Checked after the delay. A call that is still open is not replaced, so its countdown runs
    // on.
    if (!party || Leads() || Player.IsInBattle() || user.HasComponentOf<CountdownSourceComponent>()) return;
    const PracticePlayer* leader = LeadingPerson();
    if (leader && !leader->IsInBattle()) return;  // only made-up leaders begin when a member comes
    Client.Add(user, Make<CountdownSourceComponent>([this](auto& call) {
                 call.EndTime = Player.Later.In(timeToDecide);
                 call.OtherEntityId = party->Members[0].Id;
                 // The number of members besides the user: 2 in a party of three.
                 call.Value = static_cast<std::uint8_t>(party->Members.size() - 1);
               }));
  });
}

void PartyDesk::EndCall() { Client.Remove<CountdownSourceComponent>(Player.User()); }

void PartyDesk::FollowLeader() {
  if (party && !Leads()) BeginBattle();
}

/// Asks the people in the party for a battle mode, and lets a made-up member propose one.
void PartyDesk::AskForMode() {
  constexpr EntityId modes = 4;  // the modes that all levels can play
  if (!Leads()) return;
  for (const Member& member : party->Members) {
    const PracticePlayer* person = IsOwn(member) ? nullptr : member.User();
    if (!person) continue;
    person->Guard([&] {
      PracticeChat::Of(*person).Tell(ChannelTypes::Party, Player.Account->IdForOthers(), "Which mode shall we play?");
    });
  }
  const std::vector<EntityId> others = MadeUpOthers();
  if (others.empty()) return;
  // Counting up changes both the member and the mode. With two made-up members, a count of 5 gives
  // the second one (5 % 2 = 1) and the second mode (5 % 4 = 1).
  ++proposals;
  Hear(others[proposals % others.size()], FirstMode + proposals % modes);
}

// True means that a leading person has been asked and the caller must not search by itself. A
// player who leads, has no party or follows a made-up leader gets false and may go on.
bool PartyDesk::Propose(EntityId mode) {
  const PracticePlayer* leader = LeadingPerson();
  if (!leader) return false;
  leader->Guard([&] { leader->Desk<PartyDesk>().Hear(Player.Account->IdForOthers(), mode); });
  GetReady(true);  // a member who proposes a mode will follow the leader
  return true;
}

/// Asks the user whether the party shall play the mode that a member proposes.
void PartyDesk::Hear(EntityId member, EntityId mode) {
  const ServerEntity* proposal = Client.Find(mode);
  const OtherPlayer* sender = PracticeOthers::Of(Player).Find(member);
  // Drops the proposal without an answer if the mode or the sender is unknown on this client, or a
  // battle is running.
  if (!proposal || !sender || Player.IsInBattle()) return;
  // A newer proposal replaces one that is still open, so the user's answer applies to the latest.
  proposed = mode;
  Client.Mark<PendingActionComponent>(Player.User(), true);
  const std::string& name = proposal->GetComponentOf<NameTextComponent>().Text;
  PracticeChat::Of(Player).Tell(ChannelTypes::Party, member, FormatText(Words("Let's play: {0}"), name));
}

}  // namespace game
