/*
 * Offers a practice player a map and a table of battle modes, and plays out a search until the
 * player is sent into a battle. BeginSearch shares the search entity and hands timed steps to
 * Player.Later: FindPlayer for each vehicle, then FindBattle, then EnterBattle. The search entity
 * is itself the state, as IsSearching just looks for it. EndSearch takes it away and raises a
 * counter, so that waiting steps of the old search do nothing. PartyDesk can turn a choice into a
 * proposal to another leader, and adds friends to the battle's rules.
 */
#include "practice/practice_modes.h"

#include "battle/hud/score/score_feed.h"
#include "menus/play/attention_badges.h"
#include "model/battle/battle_search.h"
#include "model/battle/mode_rules.h"
#include "model/groups.h"
#include "model/items/entity_looks.h"
#include "model/rooms/battle_room_settings.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/sharing/commands.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_party.h"
#include "practice/practice_stock.h"
#include "ui/looks/entity_picture.h"

namespace game {

namespace {

/// Shares the maps and modes, and searches for a battle.
class ModeDesk : public PracticeSearch {
 public:
  explicit ModeDesk(PracticePlayer& player) : PracticeSearch(player) {
    AnswerAbout<EntryActivatedEvent>([this](auto&, EntityId mode) {
      if (!IsSearching()) BeginSearch(mode);
    });
    AnswerAbout<MapImageRequestEvent>([this](auto&, EntityId map) {
      if (map != PracticeStock::MapId) return;
      Client.Mark<IconKeyComponent>(Client.Get(map), true, [](auto& picture) { picture.Key = "practiceGround"; });
    });
    Answer<BattleReadyEvent>([this](auto&, const Targets& targets) {
      if (targets.empty() || !PracticeStock::Of(Player).IsMounted(PracticeStock::DoublePoints)) return;
      // Only this client gets the marker: others see the same entity.
      auto bonus = std::make_shared<ComponentAddCommand>();
      bonus->Entity = targets[0];
      bonus->Component = Make<ScoreBonusMarker>();
      Client.Say(bonus);
    });
    Answer<CancelSearchEvent>([this](auto&, const Targets&) { EndSearch(); });
    // Lets the player skip the countdown. The timer component is there only once FindBattle has
    // run, so an event that comes earlier is ignored. EnterBattle ends the search, so the step
    // still waiting for the end of the countdown does nothing.
    Answer<SearchReadyEvent>([this](auto&, const Targets&) {
      if (IsSearching() && Client.Get(Search).HasComponentOf<ProgressTimerComponent>()) EnterBattle();
    });
  }

  void ShareAccount() override {
    Player.Share(
        PracticeStock::MapId, "map choice",
        {Make<NameTextComponent>([this](auto& name) { name.Text = Words("Practice ground"); }), Make<MapOpenMarker>(),
         Make<PictureKeyComponent>([](auto& picture) { picture.Key = "Pictures/PracticeGround"; }),
         Make<MapModesComponent>([](auto& map) {
           map.Modes = {BattleModeKind::Teams, BattleModeKind::Flags, BattleModeKind::Points,
                        BattleModeKind::FreeForAll, BattleModeKind::LastStanding};
         })});
    for (int i = 0; i < std::ssize(modes); ++i) {
      ServerEntity& mode = Player.Share(
          FirstMode + i, "battle mode",
          {Make<NameTextComponent>([&](auto& name) { name.Text = Words(modes[i].Name); }),
           Make<IconKeyComponent>([&](auto& icon) { icon.Key = modes[i].Icon; }),
           Make<EntryRangeComponent>([](auto& range) { range.Max = 100; }), Make<EntryThresholdComponent>(),
           Make<EntryOrderComponent>([&](auto& place) { place.Order = i; }), Make<LevelRangesComponent>()});
      // A mode at or below the player's level is shared without a lock. The others also carry the
      // level they need.
      if (modes[i].Level() <= Player.Level()) continue;
      Client.Add(mode, Make<LockedMarkerComponent>());
      Client.Add(mode, Make<BadgeRankComponent>([&](auto& least) { least.Rank = modes[i].Level(); }));
    }
  }

  void End() override { EndSearch(); }

  void OnBattleFought(const IdLookupTables&) override {
    Player.Later.After(0, [this] { Unlock(); });  // ResultDesk adds the points of the battle first
  }

  void OnCommand(INetCommand& command) override {
    // The choice of a mode arrives as a command that adds a PickedComponent to the mode's entity.
    // Other commands fail one of the two casts and are ignored.
    auto* added = dynamic_cast<ComponentAddCommand*>(&command);
    if (added && dynamic_cast<PickedComponent*>(added->Component.get())) BeginSearch(added->Entity->Id());
  }

 private:
  struct Mode {
    const char *Name, *Icon;
    int Vehicles;
    BattleModeKind Kind;
    int Level() const { return PracticeRules::LevelOf(Kind); }  // required level of the player
  };
  // Entity ids: mode i has FirstMode + i, and found players count up from Member. The largest mode
  // finds 12 players and so takes 701 to 712, which must stay free of other entities.
  static constexpr EntityId FirstMode = PartyDesk::FirstMode, Search = 700, Member = 701;
  // The position in this table is the mode's number: it gives the entity id, the order in the menu
  // and ModeNumber. PartyDesk::AskForMode proposes from the first four rows, and EnterBattle
  // measures the size of a battle against row 0, so moving rows changes both.
  static constexpr Mode modes[] = {{"3 against 3", "target", 6, BattleModeKind::Teams},
                                   {"6 against 6", "hull", 12, BattleModeKind::Teams},
                                   {"Flags", "flag", 6, BattleModeKind::Flags},
                                   {"Control points", "place", 6, BattleModeKind::Points},
                                   {"Free for all", "strike", 6, BattleModeKind::FreeForAll},
                                   {"Last one standing", "shield", 6, BattleModeKind::LastStanding}};
  static constexpr float SearchSeconds = 3, CountdownSeconds = 5;

  void Unlock() {
    for (int i = 0; i < std::ssize(modes); ++i) {
      if (modes[i].Level() <= Player.Level()) Client.Remove<LockedMarkerComponent>(Client.Get(FirstMode + i));
    }
  }

  bool IsSearching() const { return Client.Find(Search) != nullptr; }

  void BeginSearch(EntityId mode) {
    // Turns the entity id back into a row of the table. Ids outside the table and modes above the
    // player's level end here, before anything is shared.
    const EntityId number = mode - FirstMode;
    if (number < 0 || number >= std::ssize(modes) || modes[number].Level() > Player.Level()) return;
    if (Player.Desk<PartyDesk>().Propose(mode)) return;  // another person leads the party, and chooses
    if (IsSearching() && Client.Get(Search).GetComponentOf<SearchSizeComponent>().ModeNumber == number) return;
    EndSearch(mode);  // the player has chosen another mode
    auto size = Make<SearchSizeComponent>([&](auto& made) {
      made.ModeNumber = static_cast<int>(number);
      made.Limit = modes[number].Vehicles;
    });
    Player.Share(Search, "search",
                 {std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId),
                  std::make_shared<SearchGroupComponent>(Search), size, Make<SearchComponent>()});
    // EndSearch leaves `kind` and `vehicles` as they are, because EnterBattle reads them after the
    // search has ended.
    kind = modes[number].Kind;
    vehicles = found = 0;
    while (vehicles < modes[number].Vehicles) {
      // Spreads the arrivals evenly over the search: with 6 vehicles they come at 0, 0.5, 1 and so
      // on up to 2.5 seconds, before FindBattle at 3. The loop also leaves `vehicles` at the size
      // of the mode.
      WhileSearching(SearchSeconds * static_cast<float>(vehicles++) / static_cast<float>(modes[number].Vehicles),
                     &ModeDesk::FindPlayer);
    }
    WhileSearching(SearchSeconds, &ModeDesk::FindBattle);
  }

  void FindPlayer() {
    Player.Share(Member + found++, "found player",
                 {std::make_shared<SearchGroupComponent>(Search), Make<SearchMemberMarker>()});
  }

  void FindBattle() {
    // The game shows the screen "Entering the battle" for the last half second.
    const GameTime begin = Player.Later.In(CountdownSeconds - 0.5);
    Client.Add(Client.Get(Search), Make<ProgressTimerComponent>([&](auto& timer) { timer.EndTime = begin; }));
    Client.Send(Make<ChoiceValueEvent>([](auto& found) { found.Value = 1; }), {&Client.Get(Search)});
    WhileSearching(CountdownSeconds, &ModeDesk::EnterBattle);
  }

  void EnterBattle() {
    EndSearch();
    // Sides get the usual number of vehicles plus what the mode has beyond row 0: nothing extra
    // for 6, and 6 more for 12. Modes without sides take `vehicles` directly.
    const int count = PracticeBattle::VehicleCount() + vehicles - modes[0].Vehicles;
    Player.EnterBattle(Player.Desk<PartyDesk>().Together(
        {.VehicleCount = ModeRules::HasSides(kind) ? count : vehicles, .Mode = kind}));
  }

  void EndSearch(EntityId next = 0) {
    if (!IsSearching()) return;
    // Steps already handed to Player.Later stay there, but carry the old count: a step made at 2
    // finds 3 here and does nothing, even if a new search has begun by then.
    ++endedSearches;
    for (int i = 0; i < std::ssize(modes); ++i) {
      ServerEntity* mode = Client.Find(FirstMode + i);
      // The mode that is chosen next keeps its PickedComponent. With the default 0, the mark goes
      // from each mode.
      if (mode && mode->Id() != next) Client.Remove<PickedComponent>(*mode);
    }
    while (found > 0) Client.Unshare(Member + --found);
    Client.Unshare(Search);
  }

  void WhileSearching(double seconds, void (ModeDesk::*step)()) {
    Player.Later.After(seconds, [this, step, ended = endedSearches] {
      if (ended == endedSearches && IsSearching()) (this->*step)();
    });
  }

  int endedSearches = 0, vehicles = 0, found = 0;
  BattleModeKind kind = {};
};
PRACTICE_DESK(7, ModeDesk);

}  // namespace

}  // namespace game
