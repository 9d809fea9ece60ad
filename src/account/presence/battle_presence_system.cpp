/*
 * Battle, score and party changes are turned into the texts and numbers of the user's rich
 * presence. Handlers store their part in fields, and the Compose and Update methods build a whole
 * line from them, so a change to a field needs a call of the matching method to become visible.
 * Battle and party share one display: a battle size above 0 takes precedence over the party. The
 * two methods that announce an end work once each until ResetBattle clears their flags.
 */
#include "account/presence/battle_presence_system.h"

#include "account/presence/rich_presence.h"
#include "battle/world/battle_progress.h"
#include "model/battle/battle.h"
#include "model/battle/mode_rules.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/session.h"

namespace game {

namespace {

RichPresence& Presence() { return RichPresence::Instance(); }

// Adds in milliseconds and cuts to whole seconds at the end. At 10400 ms, 1.7 seconds from now is
// 12100 ms and gives 12; cutting both parts first would give 11.
std::int64_t FromNow(float seconds) { return (WallClock::UnixMilliseconds() + TruncToInt64(seconds * 1000.0)) / 1000; }

}  // namespace

BattlePresenceSystem::BattlePresenceSystem() {
  On<&BattlePresenceSystem::ShowBattle>();
  On<&BattlePresenceSystem::ResetBattle>();
  On<&BattlePresenceSystem::ShowTeam>();
  On<&BattlePresenceSystem::AddMember>();
  On<&BattlePresenceSystem::RemoveMember>();
  On<&BattlePresenceSystem::ShowScores>();
  On<&BattlePresenceSystem::ShowParty>();
  On<&BattlePresenceSystem::FollowParty>();
  On<&BattlePresenceSystem::ClearParty>();
  On<&BattlePresenceSystem::ShowMenuPresence>();
}

BattlePresenceSystem::~BattlePresenceSystem() {
  // Another instance may be the current one by now, and its entry must stay.
  if (Current() == this) SetCurrent(nullptr);
}

void BattlePresenceSystem::ShowBattle(ComponentAddedEvent&, BattleNode& battle) {
  const BattleInfoComponent& info = *battle.Info;
  mode = info.Mode;
  const bool hasSides = ModeRules::HasSides(mode);
  modeText = FormatText(hasSides ? "{0} vs {0}" : "{0} player", info.Size);
  // The size counts one side if the mode has sides: 5 gives "5 vs 5" and 10 places, otherwise "5
  // player" and 5 places.
  battleSize = hasSides ? WrapMul(2, info.Size) : info.Size;
  kindText = info.IsCustom ? "Custom" : "Matchmaking";
  mapName = info.MapName;
  Presence().SetLargeText(mapName);
  Presence().SetStartTime({});
  ComposeDetails();
  ComposeState();
  UpdateParty();
  // From here on, CountMembers may rewrite the score text in modes without sides.
  isInBattle = true;
}

void BattlePresenceSystem::ResetBattle(ComponentRemovedEvent&, BattleNode&) {
  // Clearing the flags lets ShowEndIn and ShowLateEnd work again in the next battle.
  isInBattle = endShown = lateEndShown = false;
  SetDetailsText("");
  scoreText = DefaultScore;
  lobbyText = DefaultLobby;
  Presence().SetState("");
  Presence().SetEndTime({});
}

void BattlePresenceSystem::ShowTeam(ComponentAddedEvent&, OwnPlayerNode& player) {
  teamIndex = player.Team->Team;
  UpdateTeamAsset();
  if (!Current()) SetCurrent(this);
}

void BattlePresenceSystem::AddMember(ComponentAddedEvent&, PlayerNode&, All<NodeList<PlayerNode>> players) {
  CountMembers(players.size());
}

void BattlePresenceSystem::RemoveMember(ComponentRemovedEvent&, PlayerNode&, All<NodeList<PlayerNode>> players) {
  // The list still contains the player who is leaving, so 8 listed players mean 7 remaining.
  CountMembers(players.size() - 1);
}

void BattlePresenceSystem::CountMembers(std::size_t count) {
  playersInBattle = static_cast<int>(count);
  UpdateParty();
  // With sides, the score text holds the scores of both and no number of players. Otherwise "3/8"
  // becomes "3/7" when one player leaves; a text without a slash is kept whole in front of the new
  // number.
  if (!isInBattle || ModeRules::HasSides(mode)) return;
  // The text is the user's place and the number of players. Only the number has changed.
  scoreText = FormatText("{0}/{1}", scoreText.substr(0, scoreText.find('/')), count);
  ComposeDetails();
}

// The second side is written first: 4 points for side 1 and 6 for side 2 give "6:4". A side that
// is not in the list counts as 0.
void BattlePresenceSystem::ShowScores(ScoreChangedEvent&, SideNode&, All<NodeList<SideNode>> sides) {
  int first = 0, second = 0;
  for (SideNode& side : sides) {
    if (side.Team->Team == 1) first = side.Score->Score;
    if (side.Team->Team == 2) second = side.Score->Score;
  }
  scoreText = FormatText("{0}:{1}", second, first);
  ComposeDetails();
}

void BattlePresenceSystem::ShowParty(ComponentAddedEvent&, PartyNode& party) {
  playersInParty = party.Size->Current;
  partySize = party.Size->Max;
  UpdateParty();
}

/// Checks the party in each frame, because the server changes its size without an event.
void BattlePresenceSystem::FollowParty(FrameEvent&, PartyNode& party) {
  // Without this comparison the presence would be set again in each frame.
  if (party.Size->Current == playersInParty && party.Size->Max == partySize) return;
  playersInParty = party.Size->Current;
  partySize = party.Size->Max;
  UpdateParty();
}

void BattlePresenceSystem::ClearParty(ComponentRemovedEvent&, PartyNode&) {
  playersInParty = partySize = 0;
  UpdateParty();
}

void BattlePresenceSystem::ShowMenuPresence(ComponentAddedEvent&, LobbyNode&) {
  Presence().SetDetails(RichPresence::MenuDetails);
  Presence().SetState("");
  Presence().SetLargeText(RichPresence::DefaultLargeText);
  // The battle size has to be 0 before UpdateParty runs, so that it changes from the battle to the
  // party.
  playersInBattle = battleSize = teamIndex = 0;
  UpdateParty();
  UpdateTeamAsset();
  Presence().SetStartTime(FromNow(0));
}

void BattlePresenceSystem::ShowEndIn(float seconds) {
  if (std::exchange(endShown, true)) return;
  statusText.clear();
  ComposeState();
  // At zero or less, no end time is shown, but the call still counts as the one for this battle.
  Presence().SetEndTime(seconds > 0 ? RichPresence::Moment(FromNow(seconds + 1)) : std::nullopt);
}

void BattlePresenceSystem::ShowLateEnd(float seconds) {
  // Has a flag of its own, so both methods can run in one battle. They write the same status text
  // and end time, and the later call wins.
  if (std::exchange(lateEndShown, true)) return;
  statusText = "Warm-up";
  ComposeState();
  Presence().SetEndTime(FromNow(seconds + 2));
}

void BattlePresenceSystem::SetScore(int first, int second) {
  // CountMembers depends on this format, because it keeps the part before the slash.
  scoreText = FormatText("{0}/{1}", first, second);
  ComposeDetails();
}

void BattlePresenceSystem::SetDetailsText(std::string_view text) {
  detailsText = text;
  ComposeDetails();
}

void BattlePresenceSystem::SetTeamNames(std::vector<std::string> names) {
  teamNames = std::move(names);
  UpdateTeamAsset();
}

void BattlePresenceSystem::ComposeDetails() const {
  Presence().SetDetails(FormatText("{0} {1} {2} ({3}), {4}", lobbyText, modeText,
                                   detailsText.empty() ? DefaultDetails : detailsText, scoreText, mode));
}

void BattlePresenceSystem::ComposeState() const {
  std::string state;
  for (const std::string& text : {mapName, statusText, kindText}) {
    // Empty parts leave no separator behind: "Arena", an empty status and "Custom" give "Arena |
    // Custom".
    if (!text.empty()) state += (state.empty() ? "" : " | ") + text;
  }
  Presence().SetState(state);
}

void BattlePresenceSystem::UpdateParty() const {
  battleSize > 0 ? Presence().SetParty("battle", playersInBattle, battleSize)
                 : Presence().SetParty("party", playersInParty, partySize);
}

void BattlePresenceSystem::UpdateTeamAsset() const {
  // With two names, index 1 shows the second name and index 2 falls back to "Side 2". This also
  // covers the time before SetTeamNames is called.
  const bool hasName = teamIndex < std::ssize(teamNames);
  Presence().SetSmallAsset(FormatText("side{0}", teamIndex),
                           hasName ? teamNames[teamIndex] : FormatText("Side {0}", teamIndex));
}

REGISTER(BattleInfoComponent);
REGISTER(PartySizeComponent);
INSTALL("BattleInstaller.RegisterLastSystems", 900, BattlePresenceSystem);

}  // namespace game
