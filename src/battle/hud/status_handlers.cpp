/*
 * Turns changes of the battle's entities into calls on the widgets of the display. Scores of the
 * sides are gathered into the two team values, a team battle widens the layout and resets the
 * objective bars, and the start or end of a pause changes the status line. The system keeps
 * nothing between events: its handlers read the current components again, so a display can be
 * filled from whichever side of a pair arrives last.
 */
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/objective_bars.h"
#include "battle/hud/panel_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/team.h"
#include "framework/system.h"

namespace game {
namespace {

/// Says how the battle stands.
class BattleStatusSystem : public EntityLookup {
 public:
  using PanelNode = HudNodes::Display;
  struct SideNode : Node {
    Has<TeamComponent> Team;
    Has<TeamScoreComponent> Score;
  };
  struct ValuesNode : Node {
    Has<HudTeamValues> Values;
  };
  struct TeamBattleNode : Node {
    Has<TeamBattleMarker> IsTeamBattle;
  };
  struct WaitingBattleNode : Node {
    Has<BattleWaitingComponent> Waits;
  };
  struct WreckNode : HudNodes::OwnVehicle {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct EndedBattleNode : Node {
    Has<OutcomeRecord> Outcome;
  };
  struct WaitingStatusNode : Node {
    Has<HudWaitingStatus> Status;
  };
  struct FightStatusNode : Node {
    Has<HudFightStatus> Status;
  };
  struct PresetsNode : Node {
    Has<HudLayoutPresets> Presets;
  };
  struct ObjectiveNode : Node {
    Has<ObjectiveProgressBars> Bars;
  };

  BattleStatusSystem() {
    On<&BattleStatusSystem::UpdateTeamValues>();
    On<&BattleStatusSystem::RevealTeamValues>();
    On<&BattleStatusSystem::FillTeamValues>();
    On<&BattleStatusSystem::WidenLayout>();
    On<&BattleStatusSystem::WidenNewLayout>();
    On<&BattleStatusSystem::SayWait>();
    On<&BattleStatusSystem::SayWaitBelow>();
    On<&BattleStatusSystem::SayFight<WaitingBattleNode>>();
    On<&BattleStatusSystem::SayFight<WreckNode>>();
    On<&BattleStatusSystem::ResetObjective>();
  }

  void UpdateTeamValues(ScoreChangedEvent&, SideNode&, All<NodeList<SideNode>> sides, All<ValuesNode> display) {
    ShowTeamValues(sides, *display->Values);
  }
  // The display becomes visible with the first side that has both a team and a score. The other
  // side may still be missing then; it counts as 0 until its own arrival brings the handler here
  // again.
  void RevealTeamValues(ComponentAddedEvent&, SideNode&, All<NodeList<SideNode>> sides, All<ValuesNode> display) {
    display->Values->GetGameObject()->SetActive(true);
    ShowTeamValues(sides, *display->Values);
  }

  // The battle and its sides are there before their display.
  void FillTeamValues(ComponentAddedEvent&, ValuesNode& display, All<NodeList<SideNode>> sides) {
    ShowTeamValues(sides, *display.Values);
  }
  // Together with WidenLayout this covers both orders of arrival: whichever of the presets and the
  // team battle comes second finds the other one present.
  void WidenNewLayout(ComponentAddedEvent&, PresetsNode& display, All<TeamBattleNode>) { display.Presets->ApplyWide(); }
  void WidenLayout(ComponentAddedEvent&, TeamBattleNode&, All<PresetsNode> display) { display->Presets->ApplyWide(); }
  // Both bars are set to zero before their object is activated, so that it does not appear with
  // earlier progress.
  void ResetObjective(ComponentAddedEvent&, TeamBattleNode&, All<ObjectiveNode> display) {
    display->Bars->SetSide2Progress(0);
    display->Bars->SetSide1Progress(0);
    display->Bars->GetGameObject()->SetActive(true);
  }

  void SayWait(ComponentAddedEvent&, WaitingBattleNode&, All<PanelNode> panel, All<WaitingStatusNode> text) {
    panel->Panel->PostStatus(text->Status->Text.Text(), 0);
    panel->Panel->PlaceStatusUpper();
  }
  // Reuses the text of SayWait once the battle has an outcome, but puts the line in the lower
  // place.
  void SayWaitBelow(ComponentAddedEvent&, EndedBattleNode&, All<PanelNode> panel, All<WaitingStatusNode> text) {
    panel->Panel->PostStatus(text->Status->Text.Text(), 0);
    panel->Panel->PlaceStatusLower();
  }
  // Registered for two pauses: the battle's waiting and the wreck of the player's own vehicle. The
  // removal of either node leads to the same text.
  template <class PauseNode>
  void SayFight(ComponentRemovedEvent&, PauseNode&, All<PanelNode> panel, All<FightStatusNode> text) {
    panel->Panel->PostStatus(text->Status->Text.Text(), 0);
    panel->Panel->PlaceStatusUpper();
  }

 private:
  // The team number picks the value, so the order of the list does not matter: sides (2, 30) and
  // (1, 45) give First 45 and Second 30. A team without a side shows 0, and sides with other
  // numbers are ignored.
  static void ShowTeamValues(const NodeList<SideNode>& sides, HudTeamValues& display) {
    int first = 0, second = 0;
    for (SideNode& side : sides) {
      if (side.Team->Team == 1) first = side.Score->Score;
      if (side.Team->Team == 2) second = side.Score->Score;
    }
    display.Second->SetContent(platform::ToText(second));
    display.First->SetContent(platform::ToText(first));
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, BattleStatusSystem);

}  // namespace game
