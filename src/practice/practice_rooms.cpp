#include <algorithm>

#include "account/chat/chat_commands.h"
#include "account/chat/chat_message.h"
#include "account/notices/request_events.h"
#include "battle/world/battle_progress.h"
#include "framework/entity.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/play/mode_selection.h"
#include "menus/players/friend_popup.h"
#include "menus/players/player_actions_popup.h"
#include "menus/results/best_player_card.h"
#include "menus/rooms/room_choice.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/rooms/room_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "net/sharing/commands.h"
#include "platform/physics/hull.h"
#include "practice/practice_chat.h"
#include "practice/practice_invitations.h"
#include "practice/practice_party.h"
#include "practice/practice_player.h"
#include "practice/practice_players.h"
#include "practice/practice_stock.h"
#include "ui/looks/entity_picture.h"

namespace game {
namespace {

/// Manages the room that the player has created or joined. Playing in the room starts a practice battle with its rules.
class RoomDesk : public PracticeDesk {
 public:
  explicit RoomDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<BattleRoomRequestEvent>([this](auto& request, auto&) { OpenOwn(request.Settings); });
    Answer<TimedEntryChoiceEvent>([this](auto& event, const Targets& targets) {
      if (!targets.empty()) Join(targets[0]->Id() == DuelEntry, event.Choice);
    });
    Answer<RoomLeaveEvent>([this](auto&, auto&) { Close(); });
    Answer<EntityActionSecondEvent>([this](auto&, auto&) { Close(); });
    Answer<BattleReadyEvent>([this](auto&, auto&) { Close(); });  // the player has found another battle
    Answer<EntityActionThirdEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) HandOver(targets[0]->Id());
    });
    Answer<EntityActionFourthEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) Dismiss(targets[0]->Id());
    });
    Answer<ActionForwardEvent>([this](auto&, auto&) { LeaveParty(); });
    Answer<RoomJoinEvent>([this](auto&, const Targets& targets) { Play(targets); });
    Answer<RoomStartEvent>([this](auto&, auto&) { Play({}); });
    Answer<RoomSideChangeEvent>([this](auto&, const Targets& targets) {
      ServerEntity* member = Client.Find(Member);
      if (!member || targets.empty() || !targets[0]->HasComponentOf<TeamComponent>()) return;
      Client.Remove<TeamComponent>(*member);
      Client.Add(*member, Side(targets[0]->Id()));
    });
    // No code is valid, because all rooms of other players are in the list.
    Answer<RoomCodeEnteredEvent>([this](auto&, auto&) { Client.Send(Make<RoomUnknownEvent>(), {&Player.User()}); });
    Answer<EntryInviteEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) Invite(targets[0]->Id());
    });
    Answer<EntryActionRequest>([this](auto& request, auto&) {  // invites into the player's own room
      if (!Client.Find(Room)) OpenOwn(Rules(8));
      Invite(request.Target);
    });
    Answer<ChatInviteEvent>([this](auto& command, auto&) {
      if (const OtherPlayer* other = PracticeOthers::Of(Player).Named(command.Text)) Invite(other->Id);
    });
    Answer<InvitePlayersEvent>([this](auto& invitation, auto&) {
      for (EntityId player : invitation.Ids) Invite(player);
    });
    Answer<MountItemEvent>([this](auto&, auto&) {
      ServerEntity* member = Client.Find(Member);
      if (!member) return;
      Client.Remove<ItemPairComponent>(*member);
      Client.Add(*member, OwnVehicle());
    });
    Answer<ChoiceFlagEvent>([this](auto&, auto&) {  // a request to watch is refused, because no battle is running
      if (Client.Find(Room)) Client.Send(Make<RoomChoiceRefusedEvent>(), {&Client.Get(Room)});
    });
  }

  void ShareAccount() override {
    guests.clear();
    battles = 0;
    hasAsked = false;
    Player.Share(Site, "site",
                 {std::make_shared<TimedEntryGroupComponent>(Site),
                  Make<PictureKeyComponent>([](auto& picture) { picture.Key = "Pictures/PracticeGround"; }),
                  Make<NameTextComponent>([this](auto& name) { name.Text = Words("Practice ground"); })});
    ShareEntry(DuelEntry, [](NoticeFilter& duel) {
      duel.SideOneNames = {"Badger"};
      duel.Participants = 1, duel.Capacity = 2;
    });
    ShareEntry(TeamEntry, [](NoticeFilter& teams) {
      teams.Participants = 3;
      teams.SideOneNames = {"Badger"}, teams.SideTwoNames = {"Comet", "Ember"};
      teams.RankLimit = 5;
    });
  }

  void OnBattleFought(const IdLookupTables&) override {
    constexpr float pause = 50;  // seconds; the invitation into a party is shown first
    if (++battles >= 2) Player.Later.After(pause, [this] { AskIntoRoom(); });
  }

 private:
  static constexpr EntityId Room = 850, FirstSide = 851, SecondSide = 852, Member = 853, Site = 880, DuelEntry = 881,
                            TeamEntry = 882;
  struct Place {
    EntityId Player, Side;
  };

  void ShareEntry(EntityId id, void (*fill)(NoticeFilter&)) {
    Player.Share(id, "open room",
                 {std::make_shared<TimedEntryGroupComponent>(Site), Make<NoticeFilter>([&](auto& entry) {
                    entry.Participants = 2, entry.Capacity = 8;
                    entry.SideOneOpen = entry.SideTwoOpen = true;
                    entry.ModeText = "teams";
                    fill(entry);
                  })});
  }

  /// Lets Badger invite the user to a duel.
  void AskIntoRoom() {
    if (hasAsked || Player.IsInBattle() || Player.IsGuided || Client.Find(Room)) return;
    hasAsked = true;
    Player.Desk<InvitationDesk>().Show({.Asker = PracticeOthers::Of(Player).Named("Badger")->Id,
                                        .Name = "Badger",
                                        .Place = DuelEntry,
                                        .OnAnswer = [this](bool isAccepted) {
                                          if (isAccepted) Join(true, 0);
                                        }});
  }

  static BattleRoomSettings Rules(int players) {
    return {.MapEntityId = PracticeStock::MapId, .PrimaryLimit = players, .SecondaryLimit = 10, .FlagC = true};
  }

  /// Joins a room from the list. The left side in the list is the second side of the room.
  void Join(bool isDuel, int choice) {
    PracticeOthers& others = PracticeOthers::Of(Player);
    const EntityId side = choice == TimedEntryChoiceEvent::SideOne ? SecondSide : FirstSide;
    std::vector<Place> present{{others.Named("Badger")->Id, isDuel && side == SecondSide ? FirstSide : SecondSide}};
    for (const char* name : {"Comet", "Ember"}) {  // a party of two
      if (!isDuel) present.push_back({others.Named(name)->Id, FirstSide});
    }
    Open(Rules(isDuel ? 2 : 8), false, side, present);
  }

  /// Invites a player. Made-up players who are online come after a moment: into the room or, without a room, into the
  /// party. Nobody of them comes while the user is in a battle. People are asked, and come into the party.
  void Invite(EntityId player) {
    const OtherPlayer* invited = PracticeOthers::Of(Player).Find(player);
    if (!invited) return;
    PracticeOthers::Of(Player).NoteInvitation(player, true);
    if (PracticePlayer* person = invited->User()) {
      if (!invited->HasBlocked(Player)) AskPerson(*person, player);
      return;
    }
    Player.Later.After(2, [this, player, comes = invited->IsOnline] {
      Conclude(player, comes && !Player.IsInBattle() &&
                           (Client.Find(Room) ? TakeIn(player) : Player.Desk<PartyDesk>().TakeIn(player)));
    });
  }
  void AskPerson(const PracticePlayer& person, EntityId id) {
    person.Desk<InvitationDesk>().Show({.Asker = Player.Account->IdForOthers(),
                                        .Name = Player.Account->Name,
                                        .Place = PartyDesk::Party,
                                        .IsToParty = true,
                                        .OnAnswer = [asker = Player.Account, id](bool isAccepted) {
                                          if (!asker->User) return;
                                          auto& desk = asker->User->Desk<RoomDesk>();
                                          desk.Conclude(id, isAccepted && asker->User->Desk<PartyDesk>().TakeIn(id));
                                        }});
  }
  /// Tells the user whether the invited player comes.
  void Conclude(EntityId player, bool comes) {
    PracticeOthers::Of(Player).NoteInvitation(player, false);
    Client.Send(Make<InvitationAnsweredEvent>([=](auto& answer) { answer.Player = player, answer.Accepted = comes; }),
                {&Player.User()});
  }
  bool IsHere(EntityId player) const { return std::ranges::count(guests, player) > 0; }
  bool TakeIn(EntityId player) {  // false if the room is full
    if (IsHere(player)) return true;
    const auto free = [this](EntityId side) { return PlacesOfASide() - CountOn(side, true); };
    const EntityId side = free(SecondSide) >= free(FirstSide) ? SecondSide : FirstSide;
    if (free(side) <= 0) return false;
    Admit(player, side);
    return true;
  }
  void Admit(EntityId player, EntityId side, bool isLeader = false) {
    PracticeOthers::Of(Player).Share(player);
    guests.push_back(player);
    ShareMember(MemberOf(player), player, side, isLeader);
    MarkFullSides();
    PracticeChat::Of(Player).Tell(ChannelTypes::Room, player, "Hello!");
    Player.Later.After(3, [this, id = MemberOf(player)] {
      ServerEntity* member = Client.Find(id);
      if (!member || member->HasComponentOf<MemberReadyMarker>()) return;
      Client.Add(*member, Make<MemberReadyMarker>());
      Client.Add(*member, Make<ActiveOptionComponent>());
      Client.Send(Make<SlotStateEvent>(), {member});
    });
  }

  int PlacesOfASide() const {
    return (Client.Get(Room).GetComponentOf<RoomSettingsComponent>().Settings.PrimaryLimit + 1) / 2;
  }
  std::uint8_t TeamOf(EntityId member) const { return Client.Get(member).GetComponentOf<TeamComponent>().Team; }
  int CountOn(EntityId side, bool withUser) const {
    const auto isThere = [=, this](EntityId member) { return TeamOf(member) == side - Room; };
    const auto count = std::ranges::count_if(guests, [&](EntityId guest) { return isThere(MemberOf(guest)); });
    return static_cast<int>(count) + (withUser && Client.Find(Member) && isThere(Member));
  }
  /// Marks the sides that the user cannot join. The user's own place does not count.
  void MarkFullSides() {
    for (EntityId id : {FirstSide, SecondSide}) {
      ServerEntity& side = Client.Get(id);
      const bool isFull = CountOn(id, false) >= PlacesOfASide();
      if (isFull == side.HasComponentOf<SideFullMarker>()) continue;
      isFull ? Client.Add(side, Make<SideFullMarker>()) : Client.Remove<SideFullMarker>(side);
    }
  }
  static EntityId MemberOf(EntityId guest) { return Member + 1 + guest - PracticePlayer::FirstOther; }

  void ShareMember(EntityId id, EntityId player, EntityId side, bool isLeader) {
    std::vector<ComponentPointer> components{
        InRoom(), Side(side),
        player == PracticePlayer::UserId ? OwnVehicle() : Vehicle(PracticeStock::Hull, PracticeStock::Weapon),
        Make<RoomMemberComponent>([&](auto& member) { member.UserId = player; })};
    if (isLeader) components.push_back(Make<MemberLeadsMarker>());
    const EntityId party = Player.Desk<PartyDesk>().PartyOf(player);
    const bool isAlone = player == PracticePlayer::UserId && !Player.User().HasComponentOf<RoomPartyComponent>();
    if (party != 0 && !isAlone) components.push_back(InParty(party));
    Player.Share(id, "member of a room", std::move(components));
  }

  static ComponentPointer Vehicle(EntityId hull, EntityId gun) {
    return Make<ItemPairComponent>([=](auto& vehicle) { vehicle.First = hull, vehicle.Second = gun; });
  }
  ComponentPointer OwnVehicle() const {
    const PracticeStock& stock = PracticeStock::Of(Player);
    return Vehicle(stock.MountedInsteadOf(PracticeStock::Hull), stock.MountedInsteadOf(PracticeStock::Weapon));
  }

  static ComponentPointer InParty(EntityId id) {
    return Make<RoomPartyComponent>([=](auto& party) { party.PartyId = id; });
  }
  /// Removes the party of the user. Its members stay in the room.
  void LeaveParty() {
    std::vector<EntityId> members{PracticePlayer::UserId, Member};
    std::ranges::transform(guests, std::back_inserter(members), &RoomDesk::MemberOf);
    for (EntityId id : members) {
      ServerEntity* member = Client.Find(id);
      const auto* party = member ? member->TryGetComponentOf<RoomPartyComponent>() : nullptr;
      if (party && party->PartyId == PartyDesk::Party) Client.Remove<RoomPartyComponent>(*member);
    }
  }
  static ComponentPointer InRoom() { return std::make_shared<RoomGroupComponent>(Room); }
  static ComponentPointer Side(EntityId side) {
    return Make<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(side - Room); });
  }

  /// Opens the user's own room. If it is already open, only the rules change: guests stay, on their side if possible.
  void OpenOwn(const BattleRoomSettings& settings) {
    const ServerEntity* room = Client.Find(Room);
    if (!room || !room->HasComponentOf<RoomOwnerMarker>()) return Open(settings, true, FirstSide, {});
    std::vector<Place> present;
    for (EntityId guest : guests) present.push_back({guest, Room + TeamOf(MemberOf(guest))});
    Open(settings, true, Room + TeamOf(Member), present);
  }

  /// Opens a room with the players who are present, and with the user's party. If another player owns the room, the
  /// first guest leads.
  void Open(BattleRoomSettings settings, bool isOwner, EntityId ownSide, const std::vector<Place>& present) {
    Close();
    if (!ModeRules::HasSides(settings.Mode)) settings.Mode = BattleModeKind::Teams;  // rooms have sides
    std::vector<ComponentPointer> components{
        InRoom(), Make<RoomSettingsComponent>([&](auto& room) { room.Settings = settings; })};
    if (isOwner) {
      components.push_back(Make<RoomOwnerMarker>());
      Client.Add(Player.User(), Make<CanInviteMarker>());
    } else {
      // A room from the list is open to all players.
      components.insert(components.end(), {Permission(), Make<RoomOpenMarker>()});
    }
    Player.Share(Room, "room", std::move(components));
    for (EntityId id : {FirstSide, SecondSide})
      Player.Share(id, "side of a room", {InRoom(), Side(id), Make<RoomSideMarker>(), Make<TeamScoreComponent>()});
    const auto isFull = [&](EntityId side) { return CountOn(side, false) + (side == ownSide) >= PlacesOfASide(); };
    for (const auto& [player, side] : present) {
      const EntityId other = side == FirstSide ? SecondSide : FirstSide;
      const EntityId place = isFull(side) ? other : side;
      if (!isFull(place)) Admit(player, place, !isOwner && guests.empty());
    }
    const std::vector<EntityId> party = Player.Desk<PartyDesk>().MadeUpOthers();
    for (EntityId friendOfUser : party) {
      if (!IsHere(friendOfUser) && !isFull(ownSide)) Admit(friendOfUser, ownSide);
    }
    if (std::ranges::any_of(party, [this](EntityId player) { return IsHere(player); }))
      Client.Add(Player.User(), InParty(PartyDesk::Party));
    ShareMember(Member, PracticePlayer::UserId, ownSide, isOwner);  // last, because the game announces later members
    PracticeChat::Of(Player).Open(ChannelTypes::Room, [this] { return guests; });
    if (!guests.empty()) PracticeChat::Of(Player).Tell(ChannelTypes::Room, guests[0], "Are you ready?", true);
  }

  /// Allows a member who doesn't own the room to join the battle.
  static ComponentPointer Permission() {
    return Make<JoinPermissionComponent>([](auto& permission) { permission.Allowed = true; });
  }
  bool IsOwnRoomOf(EntityId guest) const {
    const ServerEntity* room = Client.Find(Room);
    return room && room->HasComponentOf<RoomOwnerMarker>() && IsHere(guest);
  }
  void HandOver(EntityId guest) {
    if (!IsOwnRoomOf(guest)) return;
    Client.Remove<RoomOwnerMarker>(Client.Get(Room));
    Client.Add(Client.Get(Room), Permission());
    Client.Remove<MemberLeadsMarker>(Client.Get(Member));
    Client.Add(Client.Get(MemberOf(guest)), Make<MemberLeadsMarker>());
    Client.Remove<CanInviteMarker>(Player.User());
  }
  void Dismiss(EntityId guest) {
    if (!IsOwnRoomOf(guest)) return;
    std::erase(guests, guest);
    Client.Unshare(MemberOf(guest));
    PracticeOthers::Of(Player).Unshare(guest);
    MarkFullSides();
  }

  /// Starts the battle, on the side that the player has chosen now or earlier.
  void Play(const Targets& targets) {
    if (!Client.Find(Room)) return;
    const IEntity* side = Client.Find(Member);
    if (!targets.empty() && targets[0]->HasComponentOf<TeamComponent>()) side = targets[0].get();
    PracticeRules rules = RulesOf(Client.Get(Room).GetComponentOf<RoomSettingsComponent>().Settings,
                                  side->GetComponentOf<TeamComponent>());
    for (EntityId guest : guests) (TeamOf(MemberOf(guest)) == rules.Team ? rules.Friends : rules.Foes).push_back(guest);
    Close();
    Player.EnterBattle(rules);
  }
  static PracticeRules RulesOf(const BattleRoomSettings& settings, const TeamComponent& side) {
    constexpr float gravities[] = {9.81f, 5, 15};  // m/s², by `Variant`
    return {.VehicleCount = std::clamp(settings.PrimaryLimit, 2, 20),
            .Team = side.Team,
            .Length = 60.0 * std::clamp(settings.SecondaryLimit, 1, 60),
            .Gravity = gravities[static_cast<int>(settings.Variant)],
            .HurtsFriends = settings.FlagA,
            .DestroysAtBorder = settings.FlagB,
            .CountsModules = settings.FlagC,
            .Mode = settings.Mode};
  }
  void Close() {
    for (EntityId guest : std::exchange(guests, {})) {
      Client.Unshare(MemberOf(guest));
      PracticeOthers::Of(Player).Unshare(guest);
    }
    PracticeChat::Of(Player).Close(ChannelTypes::Room);
    for (EntityId id : {Member, SecondSide, FirstSide, Room}) Client.Unshare(id);
    ServerEntity* user = Client.Find(PracticePlayer::UserId);  // null if the player has signed out
    if (user && user->HasComponentOf<RoomPartyComponent>()) Client.Remove<RoomPartyComponent>(*user);
    if (user && user->HasComponentOf<CanInviteMarker>()) Client.Remove<CanInviteMarker>(*user);
  }

  std::vector<EntityId> guests;
  int battles = 0;  // since the player signed in
  bool hasAsked = false;
};
PRACTICE_DESK(10, RoomDesk);

}  // namespace
}  // namespace game
