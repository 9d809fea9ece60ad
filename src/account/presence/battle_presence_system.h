/*
 * Declares the system that watches battle, team, score, party and lobby entities and keeps a copy
 * of what it needs from them for the presence text. Handlers receive an event with the node it
 * concerns, and some also receive the list of nodes of one kind. The private const methods take no
 * arguments beyond this copy, so a handler has to store new values in the fields before it calls
 * them.
 */
#pragma once

#include "framework/system.h"
#include "model/battle/battle_presence.h"

namespace game {

struct BattleComponent;
struct FrameEvent;
struct LobbyComponent;
struct LocalPlayerComponent;
struct NameComponent;
struct ScoreChangedEvent;
struct TeamComponent;
struct TeamScoreComponent;

/// Describes the battle, its sides and its score for `RichPresence`.
class BattlePresenceSystem : public EntityLookup, public IBattlePresence {
 public:
  // `scoreText` and `lobbyText` start with these defaults, while `detailsText` starts empty.
  static constexpr std::string_view DefaultDetails = "battle", DefaultScore = "0", DefaultLobby = "In a";
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
    Has<BattleInfoComponent> Info;
  };
  struct PlayerNode : Node {
    Has<NameComponent> Name;
    Has<TeamComponent> Team;
  };
  // Inherits the name and the team, so the local player's entity also fits `PlayerNode`.
  struct OwnPlayerNode : PlayerNode {
    Has<LocalPlayerComponent> Own;
  };
  // The score component sets a side apart from a player, who has a team too.
  struct SideNode : Node {
    Has<TeamComponent> Team;
    Has<TeamScoreComponent> Score;
  };
  struct LobbyNode : Node {
    Has<LobbyComponent> Lobby;
  };
  struct PartyNode : Node {
    Has<PartySizeComponent> Size;
  };

  BattlePresenceSystem();
  ~BattlePresenceSystem() override;
  void ShowBattle(ComponentAddedEvent& event, BattleNode& battle);
  void ResetBattle(ComponentRemovedEvent& event, BattleNode& battle);
  void ShowTeam(ComponentAddedEvent& event, OwnPlayerNode& player);
  void AddMember(ComponentAddedEvent& event, PlayerNode& player, All<NodeList<PlayerNode>> players);
  void RemoveMember(ComponentRemovedEvent& event, PlayerNode& player, All<NodeList<PlayerNode>> players);
  void ShowScores(ScoreChangedEvent& event, SideNode& side, All<NodeList<SideNode>> sides);
  void ShowParty(ComponentAddedEvent& event, PartyNode& party);
  void FollowParty(FrameEvent& event, PartyNode& party);
  void ClearParty(ComponentRemovedEvent& event, PartyNode& party);
  void ShowMenuPresence(ComponentAddedEvent& event, LobbyNode& lobby);

  void ShowEndIn(float seconds) override;
  void ShowLateEnd(float seconds) override;
  void SetScore(int first, int second) override;
  void SetDetailsText(std::string_view text);
  void SetTeamNames(std::vector<std::string> names);

 private:
  void CountMembers(std::size_t count);
  // These four methods are const and return nothing: they cannot record in the fields what they
  // have composed.
  void ComposeDetails() const;
  void ComposeState() const;
  void UpdateParty() const;
  void UpdateTeamAsset() const;

  std::string detailsText, scoreText{DefaultScore}, lobbyText{DefaultLobby}, modeText, mapName, statusText, kindText;
  // Valid positions are 0 to 2 here. `SetTeamNames` takes a whole list, so its length decides
  // which positions exist.
  std::vector<std::string> teamNames{"No side", "Blue side", "Red side"};
  int playersInBattle = 0, battleSize = 0;
  int playersInParty = 0, partySize = 0;
  int teamIndex = 0;
  BattleModeKind mode = BattleModeKind::FreeForAll;
  bool isInBattle = false, endShown = false, lateEndShown = false;
};

}  // namespace game
