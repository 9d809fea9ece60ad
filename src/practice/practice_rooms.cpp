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
#include "menus/rooms/member_level_check.h"
#include "menus/rooms/room_choice.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/rooms/room_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "platform/physics/hull.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_chat.h"
#include "practice/practice_invitations.h"
#include "practice/practice_modes.h"
#include "practice/practice_party.h"
#include "practice/practice_player.h"
#include "practice/practice_players.h"
#include "practice/practice_stock.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/entity_picture.h"

namespace game {
namespace {

/// The rules and members of a room. The desks of all people in the room share this object.
struct PracticeRoom {
  struct Member {
    EntityId Id = 0;                                     // in the menus of the other members
    std::shared_ptr<PracticeAccount> Account = nullptr;  // null for a made-up player
    int Side = 1;                                        // 1 or 2; without sides, always 1
    EntityId Hull = PracticeStock::Hull, Gun = PracticeStock::Weapon;
    bool IsReady = false;
    bool Watches = false;  // when the battle begins, instead of fighting; a bot takes the place

    PracticePlayer* User() const { return Account ? Account->User : nullptr; }  // null if made up or signed out
  };
  BattleRoomSettings Settings;
  std::vector<Member> Members;  // the owner first
  bool HasCode = false;         // whether players can join with the code
  const int Number = ++Count();

  explicit PracticeRoom(const BattleRoomSettings& settings) : Settings(settings) {}
  static int& Count() {
    static PerRun<int> count = 0;
    return count;
  }

  /// Id of the room's entity, and the code with which players can join.
  EntityId Id() const { return 850 + (Number - 1) * EntityId{7'000'000}; }
  bool HasSides() const { return ModeRules::HasSides(Settings.Mode); }
  Member* Find(EntityId id) {
    const auto found = std::ranges::find(Members, id, &Member::Id);
    return found == Members.end() ? nullptr : &*found;
  }
  /// Returns the number of free places on a side. The place of the member `except` counts as free.
  int PlacesOn(int side, EntityId except = 0) const {
    const int all = HasSides() ? (Settings.PrimaryLimit + 1) / 2 : side == 1 ? Settings.PrimaryLimit : 0;
    const auto isThere = [=](const Member& member) { return member.Side == side && member.Id != except; };
    return all - static_cast<int>(std::ranges::count_if(Members, isThere));
  }
  /// Adds a member on the wanted side or, if it is full, on the other one. Returns false if the room is full.
  bool Add(Member member) {
    if (PlacesOn(member.Side) <= 0) member.Side = 3 - member.Side;
    if (PlacesOn(member.Side) <= 0) return false;
    Members.push_back(std::move(member));
    return true;
  }
  /// Whether the member fights in the battle that the owner has started, or watches it.
  bool IsFighting(const Member& member) const {
    const PracticeBattle* battle = member.User() ? member.User()->Battle() : nullptr;
    return battle && battle->Rules.Room == Number;
  }
  bool HasBattle() const {
    return std::ranges::any_of(Members, [this](auto& member) { return IsFighting(member); });
  }
  int EmptierSide() const { return PlacesOn(2) >= PlacesOn(1) ? 2 : 1; }
  /// Changes the rules. Members who have no place any more leave the room.
  void Change(const BattleRoomSettings& settings) {
    Settings = settings;
    for (Member& member : std::exchange(Members, {})) {
      if (!HasSides()) member.Side = 1;
      Add(std::move(member));
    }
  }
};

/// An open room of made-up players.
struct ListedRoom {
  EntityId Id;
  BattleModeKind Mode;
  int Capacity;
  std::vector<std::string> Left, Right;  // names of the members, on each side of the list
  int RankLimit = 0;

  bool operator==(const ListedRoom&) const = default;
};
constexpr EntityId DuelEntry = 881;
const ListedRoom ListedRooms[] = {{DuelEntry, BattleModeKind::Teams, 2, {"Badger"}, {}},
                                  {882, BattleModeKind::Teams, 8, {"Badger"}, {"Comet", "Ember"}, 5},
                                  {883, BattleModeKind::FreeForAll, 6, {"Anvil", "Comet"}, {}}};

/// Shows the room that the player has created or joined. The owner starts the battle for all members.
class RoomDesk : public PracticeDesk {
 public:
  explicit RoomDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<BattleRoomRequestEvent>([this](auto& request, auto&) { OpenOwn(request.Settings); });
    AnswerAbout<TimedEntryChoiceEvent>([this](auto& event, EntityId entry) { JoinFromList(entry, event.Choice); });
    Answer<RoomLeaveEvent>([this](auto&, auto&) { Leave(); });
    Answer<EntityActionSecondEvent>([this](auto&, auto&) { Leave(); });
    Answer<BattleReadyEvent>([this](auto&, auto&) {
      if (room && !room->IsFighting(*Own())) Leave();  // the player has found another battle
    });
    AnswerAbout<EntityActionThirdEvent>([this](auto&, EntityId guest) { HandOver(guest); });
    AnswerAbout<EntityActionFourthEvent>([this](auto&, EntityId guest) { Dismiss(guest); });
    Answer<RoomJoinEvent>([this](auto&, const Targets& targets) { GetReady(targets); });
    Answer<RoomStartEvent>([this](auto&, auto&) {
      if (IsOwner() && !room->HasBattle()) Start();
    });
    Answer<RoomSideChangeEvent>([this](auto&, const Targets& targets) { ChooseSide(targets); });
    Answer<RoomOpenRequestEvent>([this](auto&, auto&) { SellCode(); });
    Answer<RoomCodeEnteredEvent>([this](auto& entered, auto&) { JoinByCode(entered.Code); });
    AnswerAbout<EntryInviteEvent>([this](auto&, EntityId player) { Invite(player); });
    Answer<EntryActionRequest>([this](auto& request, auto&) {  // invites into the player's own room
      if (!room) OpenOwn(Rules(8));
      Invite(request.Target);
    });
    Answer<ChatInviteEvent>([this](auto& command, auto&) {
      if (const OtherPlayer* other = PracticeOthers::Of(Player).Named(command.Text)) Invite(other->Id);
    });
    Answer<InvitePlayersEvent>([this](auto& invitation, auto&) {
      for (EntityId player : invitation.Ids) Invite(player);
    });
    Answer<ChoiceFlagEvent>([this](auto&, auto&) { WatchTheBattle(); });
  }

  void ShareAccount() override {
    room = nullptr;
    shown.clear();
    shownRoom = 0;
    battles = 0;
    hasAsked = false;
    openRooms.clear();
    Player.Share(Site, "site",
                 {std::make_shared<TimedEntryGroupComponent>(Site),
                  Make<PictureKeyComponent>([](auto& picture) { picture.Key = "Pictures/PracticeGround"; }),
                  Make<NameTextComponent>([this](auto& name) { name.Text = Words("Practice ground"); })});
    for (const ListedRoom& listed : ListedRooms) {
      if (Player.Kept<LevelComponent>()->Level >= PracticeRules::LevelOf(listed.Mode)) List(listed);
    }
  }
  void OnSignOut() override { Leave(); }
  void OnStockChanged() override {
    if (!room) return;
    Equip(*Own());
    ShowToAll();
  }
  /// Notices when people fight or change their parties, and when the rooms of others change.
  void OnSecond() override {
    ListOpenRooms();
    if (room) Show();
  }

  void OnBattleFought(const IdLookupTables&) override {
    constexpr float pause = 50;  // seconds; the invitation into a party is shown first
    if (++battles >= 2) Player.Later.After(pause, [this] { AskIntoRoom(); });
  }

 private:
  using Member = PracticeRoom::Member;
  static constexpr EntityId Site = PracticePlayer::RoomSite;
  static constexpr EntityId ToEntry = 61;  // from the id of a person to the entry of the person's room

  /// Adds a room to the list, or updates it.
  void List(const ListedRoom& listed) {
    const auto describe = [&](NoticeFilter& entry) {
      entry.Participants = static_cast<int>(listed.Left.size() + listed.Right.size());
      entry.Capacity = listed.Capacity;
      entry.SideOneOpen = entry.SideTwoOpen = entry.Participants < entry.Capacity;
      entry.SideOneNames = listed.Left;
      entry.SideTwoNames = listed.Right;
      entry.ModeText = ModeRules::HasSides(listed.Mode) ? "teams" : NoticeFilter::NoOwnKey;
      entry.RankLimit = listed.RankLimit;
    };
    if (ServerEntity* known = Client.Find(listed.Id)) return Client.Change<NoticeFilter>(*known, describe);
    Player.Share(listed.Id, "open room",
                 {std::make_shared<TimedEntryGroupComponent>(Site), Make<NoticeFilter>(describe)});
  }

  /// Lists the rooms of other people that have a code.
  void ListOpenRooms() {
    std::vector<ListedRoom> open;
    for (const auto& account : PracticeAccount::All()) {
      const auto other = OpenRoomOf(*account);
      if (!other) continue;
      open.push_back({account->IdForOthers() + ToEntry, other->Settings.Mode, other->Settings.PrimaryLimit});
      for (const Member& member : other->Members) {
        const bool isLeft = member.Side == 2 || !other->HasSides();
        (isLeft ? open.back().Left : open.back().Right)
            .push_back(member.Account ? member.Account->Name : PracticeOthers::Of(Player).Find(member.Id)->Name);
      }
    }
    for (const ListedRoom& before : openRooms) {
      if (std::ranges::count(open, before.Id, &ListedRoom::Id) == 0) Client.Unshare(before.Id);
    }
    for (const ListedRoom& now : open) {
      if (std::ranges::count(openRooms, now) == 0) List(now);
    }
    openRooms = open;
  }
  /// Returns the room of another person if players can join it with its code, or null.
  std::shared_ptr<PracticeRoom> OpenRoomOf(const PracticeAccount& account) const {
    if (!account.User || account.User == &Player) return nullptr;
    const RoomDesk& owner = account.User->Desk<RoomDesk>();
    return owner.IsOwner() && owner.room->HasCode && !owner.room->HasBattle() ? owner.room : nullptr;
  }

  /// Lets Badger invite the user to a duel.
  void AskIntoRoom() {
    if (hasAsked || Player.IsInBattle() || Player.IsGuided || room) return;
    hasAsked = true;
    Player.Desk<InvitationDesk>().Show({.Asker = PracticeOthers::Of(Player).Named("Badger")->Id,
                                        .Name = "Badger",
                                        .Place = DuelEntry,
                                        .OnAnswer = [this](bool isAccepted) {
                                          if (isAccepted) JoinFromList(DuelEntry, 0);
                                        }});
  }

  static BattleRoomSettings Rules(int players, BattleModeKind mode = BattleModeKind::Teams) {
    return {.Mode = mode,
            .MapEntityId = PracticeStock::MapId,
            .PrimaryLimit = players,
            .SecondaryLimit = 10,
            .FlagC = true};
  }

  Member* Own() const { return room ? room->Find(Player.Account->IdForOthers()) : nullptr; }
  bool IsOwn(const Member& member) const { return member.Account == Player.Account; }
  bool IsOwner() const { return room && IsOwn(room->Members[0]); }
  Member OwnMember(int side) const {
    Member own{.Id = Player.Account->IdForOthers(), .Account = Player.Account, .Side = side};
    Equip(own);
    return own;
  }
  void Equip(Member& member) const {
    const PracticeStock& stock = PracticeStock::Of(Player);
    member.Hull = stock.MountedInsteadOf(PracticeStock::Hull);
    member.Gun = stock.MountedInsteadOf(PracticeStock::Weapon);
  }
  Member MadeUp(std::string_view name, int side) const {
    return {.Id = PracticeOthers::Of(Player).Named(name)->Id, .Side = side};
  }

  /// Joins a room of another person or of made-up players. The left side in the list is the second side of the room. In
  /// a duel with a made-up player, the user gets the wanted side, and the other player changes sides if necessary.
  void JoinFromList(EntityId entry, int choice) {
    const int side = choice == TimedEntryChoiceEvent::SideOne ? 2 : 1;
    for (const auto& account : PracticeAccount::All()) {
      const auto open = OpenRoomOf(*account);
      if (!open || account->IdForOthers() + ToEntry != entry) continue;
      if (!Enter(open, side)) Refuse(true);
      return;
    }
    const auto* listed = std::ranges::find(ListedRooms, entry, &ListedRoom::Id);
    if (listed == std::end(ListedRooms)) return;
    const auto joined = std::make_shared<PracticeRoom>(Rules(listed->Capacity, listed->Mode));
    for (const std::string& name : listed->Left) joined->Add(MadeUp(name, listed->Capacity == 2 ? 3 - side : 2));
    for (const std::string& name : listed->Right) joined->Add(MadeUp(name, 1));
    for (const Member& member : joined->Members) ReadyLater(joined, member.Id);
    Enter(joined, joined->HasSides() ? side : 1);
    PracticeChat::Of(Player).Tell(ChannelTypes::Room, joined->Members[0].Id, "Are you ready?", true);
  }

  /// Enters a room with the made-up members of the party. If the room is full, returns false and stays in the old room.
  bool Enter(const std::shared_ptr<PracticeRoom>& next, int side) {
    if (room == next) return true;
    if (next->PlacesOn(1) <= 0 && next->PlacesOn(2) <= 0) return false;
    PracticeSearch::Of(Player).End();
    Leave();
    next->Add(OwnMember(side));
    room = next;
    for (EntityId friendOfUser : Player.Desk<PartyDesk>().MadeUpOthers()) {
      if (!room->Find(friendOfUser) && room->PlacesOn(side) > 0) Admit(friendOfUser, side);
    }
    ShowToAll();
    return true;
  }

  /// Opens the user's own room. If it is already open, only the rules change.
  void OpenOwn(BattleRoomSettings settings) {
    // An unknown mode would fail for all members when the battle begins.
    if (settings.Mode > BattleModeKind::LastStanding || settings.Variant > RoomVariantKind::HighGravity) return;
    settings.PrimaryLimit = std::clamp(settings.PrimaryLimit, 2, 20);
    if (!IsOwner()) {
      Enter(std::make_shared<PracticeRoom>(settings), 1);
      return;
    }
    const std::shared_ptr<PracticeRoom> changed = room;
    const std::vector<Member> before = room->Members;
    changed->Change(settings);
    shownRules.clear();  // answers unchanged rules, too: the owner's game waits for an answer
    for (const Member& member : before) ShowTo(member);
  }

  void Leave() {
    const std::shared_ptr<PracticeRoom> left = std::exchange(room, nullptr);
    if (!left) return;
    std::erase_if(left->Members, [this](auto& member) { return IsOwn(member); });
    // The next owner is a person, if possible.
    std::ranges::stable_partition(left->Members, [](auto& member) { return member.Account != nullptr; });
    Show();
    for (const Member& member : std::vector(left->Members)) ShowTo(member);
  }

  void JoinByCode(EntityId code) {
    for (const auto& account : PracticeAccount::All()) {
      if (!account->User) continue;
      const std::shared_ptr<PracticeRoom> found = account->User->Desk<RoomDesk>().room;
      if (!found || !found->HasCode || found->Id() != code) continue;
      if (found->HasBattle() && found->Settings.Mode == BattleModeKind::LastStanding) return Refuse(false);
      if (!Enter(found, found->EmptierSide())) Refuse(true);
      return;
    }
    TellUser(Make<RoomUnknownEvent>());
  }
  void Refuse(bool isFull) {
    TellUser(Make<RoomRefusedEvent>([=](auto& refusal) { refusal.IsFull = isFull; }));
  }
  void SellCode() {
    if (!IsOwner() || room->HasCode || !Player.ChangeBalance({.Coins = -CodePrice})) return;
    room->HasCode = true;
    ShowToAll();
  }

  /// Invites a player into the room or, without a room, into the party. Made-up players who are online come after a
  /// moment, but not while the user is in a battle.
  void Invite(EntityId player) {
    const OtherPlayer* invited = PracticeOthers::Of(Player).Find(player);
    if (!invited) return;
    PracticeOthers::Of(Player).NoteInvitation(player, true);
    if (PracticePlayer* person = invited->User()) {
      if (!invited->HasBlocked(Player)) AskPerson(*person, player);
      return;
    }
    Player.Later.After(2, [this, player, comes = invited->IsOnline && !invited->Account] {
      Conclude(player,
               comes && !Player.IsInBattle() && (room ? TakeIn(player) : Player.Desk<PartyDesk>().TakeIn(player)));
    });
  }
  void AskPerson(const PracticePlayer& person, EntityId id) {
    const auto isOpen = [asker = Player.Account, into = room] {
      return asker->User && (!into || asker->User->Desk<RoomDesk>().room == into);
    };
    const auto answer = [=, asker = Player.Account, isToParty = !room](bool isAccepted) {
      const PracticePlayer* user = asker->User;
      if (!user) return;
      user->Guard([&] {
        auto& desk = user->Desk<RoomDesk>();
        desk.Conclude(id, isAccepted && isOpen() && (isToParty ? user->Desk<PartyDesk>().TakeIn(id) : desk.TakeIn(id)));
      });
    };
    person.Guard([&] {
      person.Desk<InvitationDesk>().Show({.Asker = Player.Account->IdForOthers(),
                                          .Name = Player.Account->Name,
                                          .Place = room ? room->Id() : PartyDesk::Party,
                                          .IsToParty = !room,
                                          .IsOpen = isOpen,
                                          .OnAnswer = answer});
    });
  }
  /// Tells the user whether the invited player comes.
  void Conclude(EntityId player, bool comes) {
    PracticeOthers::Of(Player).NoteInvitation(player, false);
    TellUser(Make<InvitationAnsweredEvent>([=](auto& answer) { answer.Player = player, answer.Accepted = comes; }));
  }

  bool TakeIn(EntityId player) {  // false if the room is full
    if (room->Find(player)) return true;
    const OtherPlayer* other = PracticeOthers::Of(Player).Find(player);
    if (const PracticePlayer* person = other ? other->User() : nullptr) {
      bool hasCome = false;
      person->Guard([&] { hasCome = person->Desk<RoomDesk>().Enter(room, room->EmptierSide()); });
      return hasCome;
    }
    if (room->PlacesOn(room->EmptierSide()) <= 0) return false;
    Admit(player, room->EmptierSide());
    ShowToAll();
    PracticeChat::Of(Player).Tell(ChannelTypes::Room, player, "Hello!");
    return true;
  }
  void Admit(EntityId madeUp, int side) {
    room->Add({.Id = madeUp, .Side = side});
    ReadyLater(room, madeUp);
  }
  void ReadyLater(const std::shared_ptr<PracticeRoom>& of, EntityId madeUp) {
    Player.Later.After(3, [this, of, madeUp] {
      Member* member = of->Find(madeUp);
      if (!member || room != of) return;
      member->IsReady = true;
      ShowToAll();
    });
  }

  void HandOver(EntityId guest) {
    if (!IsOwner() || !room->Find(guest)) return;
    const auto chosen = std::ranges::find(room->Members, guest, &Member::Id);
    std::rotate(room->Members.begin(), chosen, chosen + 1);
    ShowToAll();
  }
  void Dismiss(EntityId guest) {
    const Member* found = IsOwner() ? room->Find(guest) : nullptr;
    if (!found || IsOwn(*found)) return;
    const Member dismissed = *found;
    std::erase_if(room->Members, [=](auto& member) { return member.Id == guest; });
    ShowToAll();
    ShowTo(dismissed);
  }

  void ChooseSide(const Targets& targets) {
    const auto* side = targets.empty() ? nullptr : targets[0]->TryGetComponentOf<TeamComponent>();
    if (!room || !side || room->PlacesOn(side->Team, Own()->Id) <= 0) return;
    Own()->Side = side->Team;
    Own()->Watches = false;
    ShowToAll();
  }
  /// Whether the battle of the room runs without the user, who can fight in it or watch it.
  bool IsOutside() const { return room->HasBattle() && !room->IsFighting(*Own()); }
  /// Lets the user fight in the running battle of the room. Returns false if there is none with a free place.
  bool JoinTheBattle() {
    if (!IsOutside()) return false;
    const PracticeRules rules = RulesFor(*room, Own()->Side);
    const bool hasPlace = std::ranges::any_of(room->Members, [&](const Member& member) {
      return room->IsFighting(member) && member.User()->Battle()->HasPlaceFor(rules);
    });
    if (hasPlace) Player.EnterBattle(rules);
    return hasPlace;
  }
  /// Notes that a guest is ready, on the side that the guest has chosen. A made-up owner then starts the battle. If the
  /// battle already runs, the user joins it.
  void GetReady(const Targets& targets) {
    if (!room || (IsOwner() && !IsOutside())) return;
    ChooseSide(targets);
    if (JoinTheBattle() || IsOwner()) return ShowToAll();
    Own()->IsReady = true;
    ShowToAll();
    if (room->Members[0].Account) return;
    constexpr double pause = 5;  // seconds
    PracticeChat::Of(Player).Tell(ChannelTypes::Room, room->Members[0].Id, "The battle begins in five seconds");
    Player.Later.After(pause, [this, begun = room] {
      if (room == begun && Own()->IsReady && !begun->Members[0].Account) Start();
    });
  }

  /// Notes that a guest only wants to watch, or shows the running battle. Refuses if the owner is made up, because
  /// nobody else would fight.
  void WatchTheBattle() {
    if (!room || (IsOwner() && !IsOutside())) return;
    for (const Member& member : room->Members) {
      if (room->IsFighting(member) && Player.Watch(*member.User())) return;
    }
    if (!room->Members[0].Account) return Client.Send(Make<RoomChoiceRefusedEvent>(), {&Client.Get(room->Id())});
    Own()->Watches = Own()->IsReady = true;
    ShowToAll();
  }

  /// Starts the battle for all members. The owner always fights. Only a made-up owner closes the room.
  void Start() {
    const std::shared_ptr<PracticeRoom> begun = room;
    const std::vector<Member> members = begun->Members;
    for (Member& member : begun->Members) {  // for the next battle
      member.IsReady &= !member.Account;
      member.Watches = false;
    }
    const PracticePlayer* owner = members[0].User();
    for (const Member& member : members) {
      PracticePlayer* person = member.User();
      if (!person) continue;
      person->Guard([&] {
        if (!owner) {
          person->Desk<RoomDesk>().room = nullptr;
          person->Desk<RoomDesk>().Show();
        }
        if (member.Watches && owner && owner != person) return void(person->Watch(*owner));
        person->EnterBattle(RulesFor(*begun, member.Side));
      });
    }
  }
  static PracticeRules RulesFor(const PracticeRoom& begun, int side) {
    constexpr float gravities[] = {9.81f, 5, 15};  // m/s², by `Variant`
    const BattleRoomSettings& settings = begun.Settings;
    PracticeRules rules{.VehicleCount = settings.PrimaryLimit,
                        .Team = side,
                        .Length = 60.0 * std::clamp(settings.SecondaryLimit, 1, 60),
                        .Gravity = gravities[static_cast<int>(settings.Variant)],
                        .HurtsFriends = settings.FlagA,
                        .DestroysAtBorder = settings.FlagB,
                        .CountsModules = settings.FlagC,
                        .Mode = settings.Mode,
                        .Room = begun.Number};
    for (const Member& member : begun.Members) {
      const bool isFriend = begun.HasSides() && member.Side == side;
      if (!member.Account) (isFriend ? rules.Friends : rules.Foes).push_back(member.Id);
    }
    return rules;
  }

  void ShowToAll() {
    for (const Member& member : std::vector(room->Members)) ShowTo(member);
  }
  static void ShowTo(const Member& member) {
    const PracticePlayer* person = member.User();
    if (person) person->Guard([=] { person->Desk<RoomDesk>().Show(); });
  }

  /// Makes the entities of the client equal to the room.
  void Show() {
    if (!Own()) room = nullptr;  // the owner has dismissed the user
    if (!room || shownRoom != room->Id()) Hide();
    if (!room) return;
    if (shownRoom == 0) ShareRoom();
    for (EntityId id : std::vector(shown)) {
      if (!room->Find(id)) HideMember(id);
    }
    ShowRights();
    for (const Member& member : room->Members) {
      if (!IsOwn(member)) ShowMember(member);
    }
    ShowMember(*Own());  // last, because the game announces later members
    ShowSides();
    // After the members, because the game lists only as many members as the rules allow.
    if (shownRules != room->Settings.ToText()) ShowRules();
  }

  void ShareRoom() {
    shownRoom = room->Id();
    Player.Share(shownRoom, "room", {InRoom()});
    PracticeChat::Of(Player).Open(ChannelTypes::Room, [this] { return shown; });
    ShowRules();
  }
  void ShowRules() {
    shownRules = room->Settings.ToText();
    ServerEntity& entity = Client.Get(shownRoom);
    Client.Remove<RequiredLevelComponent, RoomSettingsComponent>(entity);
    Client.Mark<RequiredLevelComponent>(
        entity, true, [&](auto& least) { least.Level = PracticeRules::LevelOf(room->Settings.Mode); });
    Client.Mark<RoomSettingsComponent>(entity, true, [&](auto& shown) { shown.Settings = room->Settings; });
  }
  void Hide() {
    if (shownRoom == 0) return;
    for (EntityId id : std::vector(shown)) HideMember(id);
    PracticeChat::Of(Player).Close(ChannelTypes::Room);
    for (int part = 3; part >= 0; --part) Client.Unshare(shownRoom + part);  // the user, the sides, the room
    shownRoom = 0;
    if (ServerEntity* user = Client.Find(PracticePlayer::UserId))  // null if the player has signed out
      Client.Remove<RoomPartyComponent, CanInviteMarker>(*user);
  }
  void HideMember(EntityId id) {
    std::erase(shown, id);
    Client.Unshare(MemberOf(id));
    PracticeOthers::Of(Player).Unshare(id);
  }

  /// Shows what the user can do: the owner invites and starts the battle, a guest chooses a side.
  void ShowRights() {
    ServerEntity& entity = Client.Get(shownRoom);
    Client.Mark<RoomOwnerMarker>(entity, IsOwner());
    Client.Mark<ProgressStartedMarker>(entity, room->HasBattle());
    Client.Mark<CanInviteMarker>(Player.User(), IsOwner());
    Client.Mark<RoomCodePriceComponent>(entity, IsOwner(), [](auto& code) { code.Price = CodePrice; });
    // The rooms in the list are open to all players.
    Client.Mark<RoomOpenMarker>(entity, room->HasCode || !room->Members[0].Account);
    Client.Mark<JoinPermissionComponent>(entity, IsOutside() || (!IsOwner() && !Own()->IsReady),
                                         [](auto& permission) { permission.Allowed = true; });
  }

  void ShowMember(const Member& member) {
    const EntityId id = IsOwn(member) ? shownRoom + 3 : MemberOf(member.Id);
    const EntityId player = IsOwn(member) ? PracticePlayer::UserId : member.Id;
    if (!Client.Find(id)) {
      if (!IsOwn(member)) {
        PracticeOthers::Of(Player).Share(player);
        shown.push_back(player);
      }
      Player.Share(id, "member of a room",
                   {InRoom(), Side(member.Side), Vehicle(member),
                    Make<RoomMemberComponent>([&](auto& shown) { shown.UserId = player; })});
    }
    ServerEntity& entity = Client.Get(id);
    if (entity.GetComponentOf<TeamComponent>().Team != member.Side) Client.Replace(entity, Side(member.Side));
    const auto& vehicle = entity.GetComponentOf<ItemPairComponent>();
    if (vehicle.First != member.Hull || vehicle.Second != member.Gun) Client.Replace(entity, Vehicle(member));
    const bool leads = &member == &room->Members[0], watches = member.Watches && !leads;
    Client.Mark<MemberLeadsMarker>(entity, leads);
    ShowParty(entity, player);
    const bool isFighting = room->IsFighting(member);
    // To the guests, the owner is always ready: the battle begins when the owner wants it.
    const bool isReady = !watches && !isFighting && (member.IsReady || (!IsOwn(member) && member.Account && leads));
    if (isReady == entity.HasComponentOf<MemberReadyMarker>() &&
        isFighting == entity.HasComponentOf<ProgressStartedMarker>() &&
        watches == entity.HasComponentOf<MemberWatchesMarker>())
      return;
    Client.Mark<ProgressStartedMarker>(entity, isFighting);
    Client.Mark<MemberWatchesMarker>(entity, watches);
    Client.Mark<MemberReadyMarker>(entity, isReady);
    Client.Mark<ActiveOptionComponent>(entity, isReady);
    if (isFighting) return Client.Send(Make<SlotThirdEvent>(), {&entity});
    isReady ? Client.Send(Make<SlotSecondEvent>(), {&entity}) : Client.Send(Make<SlotStateEvent>(), {&entity});
  }
  /// Shows which members belong to a party. The user's party counts if another of its members is in the room.
  void ShowParty(ServerEntity& entity, EntityId player) {
    const PartyDesk& desk = Player.Desk<PartyDesk>();
    const bool isTogether = std::ranges::any_of(desk.Others(), [this](EntityId id) { return room->Find(id); });
    const EntityId party = player != PracticePlayer::UserId || isTogether ? desk.PartyOf(player) : 0;
    const auto name = [=](auto& shown) { shown.PartyId = party; };
    const auto* before = entity.TryGetComponentOf<RoomPartyComponent>();
    if (before && before->PartyId != party) Client.Remove<RoomPartyComponent>(entity);
    if (player == PracticePlayer::UserId) Client.Mark<RoomPartyComponent>(Player.User(), party != 0, name);
    Client.Mark<RoomPartyComponent>(entity, party != 0, name);
  }

  /// Shows the sides of the room, and marks those that the user cannot join.
  void ShowSides() {
    for (int side = 1; side <= 2; ++side) {
      const EntityId id = shownRoom + side;
      if (!room->HasSides()) {
        Client.Unshare(id);
        continue;
      }
      if (!Client.Find(id)) {
        Player.Share(id, "side of a room", {InRoom(), Side(side), Make<RoomSideMarker>(), Make<TeamScoreComponent>()});
      }
      Client.Mark<SideFullMarker>(Client.Get(id), room->PlacesOn(side, Own()->Id) <= 0);
    }
  }

  EntityId MemberOf(EntityId guest) const { return shownRoom + 4 + guest - PracticePlayer::FirstOther; }
  ComponentPointer InRoom() const { return std::make_shared<RoomGroupComponent>(shownRoom); }
  static ComponentPointer Side(int side) {
    return Make<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(side); });
  }
  static ComponentPointer Vehicle(const Member& member) {
    return Make<ItemPairComponent>([&](auto& vehicle) { vehicle.First = member.Hull, vehicle.Second = member.Gun; });
  }

  static constexpr std::int64_t CodePrice = 100;  // coins

  std::shared_ptr<PracticeRoom> room;  // null without a room
  std::vector<EntityId> shown;         // other members that the game knows
  EntityId shownRoom = 0;              // id of the room's entity; 0 without a room
  std::string shownRules;
  std::vector<ListedRoom> openRooms;  // rooms of other people in the list
  int battles = 0;                    // since the player signed in
  bool hasAsked = false;
};
PRACTICE_DESK(10, RoomDesk);

}  // namespace
}  // namespace game
