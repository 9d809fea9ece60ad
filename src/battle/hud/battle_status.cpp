/*
 * Keeps the status line and the team scores of the HUD in step with the battle. Changes of the
 * battle post local texts, and a ServerStatusNode posts the text of the server. All of them use
 * the number 0, under which WithdrawStatus later looks up what is shown. When a server text goes,
 * that handler picks the text that fits the current state. The scores take a separate path, and
 * are read anew from all sides at each change.
 */
#include "battle/hud/battle_status.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/score/participant_standing.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/team.h"
#include "platform/animation/animator.h"

namespace game {

REGISTER(StatusTextComponent);

void HudStatusLabel::SetText(std::string_view text) {
  // Posting the same text again ends here, so the change animation plays only for new words.
  if (CurrentText == text) return;
  GetComponent<Text>()->SetContent(text);
  CurrentText = text;
  GetComponent<Animator>()->SetTrigger(ChangeTrigger);
}

// Plays no animation. Because the stored text is emptied too, SetText can show the same words
// again afterwards.
void HudStatusLabel::Clear() {
  CurrentText = "";
  GetComponent<Text>()->SetContent("");
}

namespace {

/// Shows the state of the battle, or a text from the server, on the status line.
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
  using TeamBattleNode = NodeWith<TeamBattleMarker>;
  using WaitingBattleNode = NodeWith<BattleWaitingComponent>;
  struct WreckNode : HudNodes::OwnVehicle {
    Has<DestroyedComponent> IsDestroyed;
  };
  using EndedBattleNode = NodeWith<OutcomeRecord>;
  // Lets SayFight fill a display that becomes ready in the middle of a battle, when no wait or
  // wreck ends that would bring up the text.
  struct RunningBattleNode : Node {
    Has<BattleStartedComponent> HasStarted;
    Lacks<BattleWaitingComponent> IsNotWaiting;
    Lacks<OutcomeRecord> IsNotOver;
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
  struct ServerStatusNode : Node {
    Has<StatusTextComponent> Status;
  };
  struct OutNode : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<ParticipantOutMarker> IsOut;
  };
  struct TextsNode : WaitingStatusNode {
    Has<HudFightStatus> Fight;
    Has<HudEndedStatus> Ended;
    Has<HudDestroyedStatus> Destroyed;
  };

  BattleStatusSystem() {
    On<&BattleStatusSystem::UpdateTeamValues>();
    OnArrival<&BattleStatusSystem::RevealTeamValues>(*this);
    OnArrival<&BattleStatusSystem::WidenLayout>(*this);
    OnArrival<&BattleStatusSystem::SayWait>(*this);
    OnArrival<&BattleStatusSystem::SayEndBelow>(*this);
    On<&BattleStatusSystem::SayFight>();
    OnArrival<&BattleStatusSystem::PostStatus>(*this);
    On<&BattleStatusSystem::WithdrawStatus>();
  }

  void UpdateTeamValues(ScoreChangedEvent&, SideNode&, All<NodeList<SideNode>> sides, All<ValuesNode> display) {
    ShowTeamValues(sides, *display->Values);
  }
  // Unlike a change of score, the arrival of a side also switches the display on. While the other
  // side is absent, its score shows as 0.
  void RevealTeamValues(EcsEvent&, SideNode&, All<NodeList<SideNode>> sides, All<ValuesNode> display) {
    display->Values->GetGameObject()->SetActive(true);
    ShowTeamValues(sides, *display->Values);
  }
  void WidenLayout(EcsEvent&, TeamBattleNode&, All<PresetsNode> display) { display->Presets->ApplyWide(); }

  void SayWait(EcsEvent&, WaitingBattleNode&, All<PanelNode> panel, All<WaitingStatusNode> text) {
    panel->Panel->PostStatus(text->Status->Text.Text(), 0);
    panel->Panel->PlaceStatusUpper();
  }
  void SayEndBelow(EcsEvent&, EndedBattleNode&, All<PanelNode> panel, All<NodeWith<HudEndedStatus>> text) {
    panel->Panel->PostStatus(text->Its->Text.Text(), 0);
    panel->Panel->PlaceStatusLower();
  }
  /// Shows the text for a running battle, or the server's text if there is one.
  void SayFight(AnyOf<When<ComponentRemovedEvent, WaitingBattleNode>, When<ComponentRemovedEvent, WreckNode>,
                      When<DisplayReadyEvent, RunningBattleNode>>,
                All<PanelNode> panel, All<FightStatusNode> text, All<NodeList<ServerStatusNode>> posted,
                All<Optional<OutNode>> out) {
    // A player who is out of the battle keeps his present text, and only its place changes.
    if (!out) panel->Panel->PostStatus(LastOf(posted).value_or(text->Status->Text.Text()), 0);
    panel->Panel->PlaceStatusUpper();
  }
  void PostStatus(EcsEvent&, ServerStatusNode& status, All<PanelNode> panel) {
    panel->Panel->PostStatus(status.Status->Text, 0);
  }
  /// Replaces a removed text of the server with another one, or with the state of the battle. If the player is out of
  /// the battle, the old text stays until the end.
  void WithdrawStatus(ComponentRemovedEvent&, ServerStatusNode& gone, All<PanelNode> panel, All<TextsNode> texts,
                      All<NodeList<ServerStatusNode>> posted, All<Optional<EndedBattleNode>> ended,
                      All<Optional<WaitingBattleNode>> waiting, All<Optional<WreckNode>> wreck,
                      All<Optional<OutNode>> out) {
    // After the display was hidden and shown again, only the label still has the text.
    const auto shown = panel->Panel->Statuses.find(0);
    // Compares by content. If another text has taken the place of the removed one, the line is
    // already right and must stay as it is.
    const bool isShown = shown != panel->Panel->Statuses.end()
                             ? shown->second == gone.Status->Text
                             : panel->Panel->StatusLabel->CurrentText == gone.Status->Text;
    if (!isShown) return;
    // The list may still contain the entity whose text is being removed, so it is named here to be
    // left out.
    const std::optional<std::string> other = LastOf(posted, gone.Entity);
    if (out && !other && !ended) return;
    // The order decides when several states hold at once: a wreck in a battle that is over gets
    // the text for the end, not the one for destruction. Another text of the server still goes
    // before all of these.
    const LocalizedKey& text = ended     ? texts->Ended->Text
                               : waiting ? texts->Status->Text
                               : wreck   ? texts->Destroyed->Text
                                         : texts->Fight->Text;
    panel->Panel->PostStatus(other.value_or(text.Text()), 0);
  }

 private:
  // Runs through the whole list, so the last text in its order wins. The result is empty if no
  // entity but `gone` has one, and the callers then fall back to a local text.
  static std::optional<std::string> LastOf(const NodeList<ServerStatusNode>& posted, const IEntity* gone = nullptr) {
    std::optional<std::string> text;
    for (const ServerStatusNode& status : posted) {
      if (status.Entity != gone) text = status.Status->Text;
    }
    return text;
  }
  // Goes by team number and not by the order of the list. If team 2 with 3 points comes before
  // team 1 with 5, First still shows 5 and Second 3. Sides with other numbers are ignored.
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
