/*
 * Announces team actions on a banner with a timer and starts an animation on the view of the own
 * or the enemy side. Announce sets the timer and the text, while SendFollowUp sends a
 * TeamActionShownEvent to one of the two views, whose handler fires the trigger. When an action
 * ends, the banner moves on to another running action or hides.
 */
#include "battle/hud/messages/team_event_banner.h"

#include "battle/hud/hud_canvases.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "ui/animation/clips.h"

namespace game {

REGISTER(TeamActionComponent);
REGISTER(TeamActionMovedEvent);

void TeamEventBanner::Show(bool isEnemy, std::uint8_t team) {
  const LocalizedKey& first = isEnemy ? EnemyTeam1 : OwnTeam1;
  const LocalizedKey& second = isEnemy ? EnemyTeam2 : OwnTeam2;
  // The side picks the pair of texts and the team number the one within it: an enemy action with
  // team 2 shows EnemyTeam2. Numbers other than 1 and 2 give UnknownTeamText.
  Text->SetContent(team == 1 ? first.Text() : team == 2 ? second.Text() : std::string(UnknownTeamText));
  // Clears a hide request that is still pending, which could otherwise close the banner right
  // after it opens. TriggerHide does the reverse.
  Animator->ResetTrigger(HideTrigger);
  Animator->SetTrigger(ShowTrigger);
  Send(TeamBannerShown{});
}

void TeamEventBanner::TriggerHide() {
  Animator->ResetTrigger(ShowTrigger);
  Animator->SetTrigger(HideTrigger);
}

namespace {

class TeamEventBannerSystem : public EntityLookup {
 public:
  struct ActionNode : Node {
    Has<TeamActionComponent> Action;
    Has<TeamComponent> Team;
  };
  struct BannerNode : Node {
    Has<TeamEventBanner> Banner;
  };
  struct LocalTeamNode : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<TeamComponent> Team;
  };
  struct OwnReceiverNode : Node {
    Has<OwnActionView> View;
  };
  struct EnemyReceiverNode : Node {
    Has<EnemyActionView> View;
  };

  TeamEventBannerSystem() {
    OnArrival<&TeamEventBannerSystem::OnTeamEvent>(*this);
    On<&TeamEventBannerSystem::TellNewPlayer>();
    On<&TeamEventBannerSystem::RouteBySide>();
    On<&TeamEventBannerSystem::HideBanner>();
    On<&TeamEventBannerSystem::AnimateOwn>();
    On<&TeamEventBannerSystem::AnimateEnemy>();
  }

  void OnTeamEvent(EcsEvent&, ActionNode& side, All<EnemyReceiverNode> enemy, All<OwnReceiverNode> own,
                   All<BannerNode> display, All<LocalTeamNode> local) {
    Announce(side, *display->Banner, *local);
    SendFollowUp(side, *local, *own, *enemy);
  }
  /// Announces running actions to a player who has just joined.
  void TellNewPlayer(ComponentAddedEvent&, LocalTeamNode& local, Each<All<ActionNode>> side, All<BannerNode> display) {
    Announce(*side, *display->Banner, local);
  }
  // A moved action only animates the view of its side; the banner and its timer stay as they are.
  void RouteBySide(TeamActionMovedEvent&, ActionNode& side, All<LocalTeamNode> local, All<EnemyReceiverNode> enemy,
                   All<OwnReceiverNode> own) {
    SendFollowUp(side, *local, *own, *enemy);
  }
  /// Hides the banner, unless the action of another side is still running.
  void HideBanner(ComponentRemovedEvent&, ActionNode& ended, All<BannerNode> display, All<NodeList<ActionNode>> sides,
                  All<Optional<LocalTeamNode>> local) {
    for (ActionNode& side : sides) {
      // The ended action can still be in the list, so it is skipped by its entity. Without a local
      // player the side cannot be told, and the banner hides.
      if (local && side.Entity != ended.Entity) return Announce(side, *display->Banner, *local);
    }
    display->Banner->TriggerHide();
  }

  void AnimateOwn(TeamActionShownEvent&, OwnReceiverNode& node) { node.View->Target->SetTrigger(ShowTrigger); }
  void AnimateEnemy(TeamActionShownEvent&, EnemyReceiverNode& node) { node.View->Target->SetTrigger(ShowTrigger); }

 private:
  static void Announce(const ActionNode& side, TeamEventBanner& banner, const LocalTeamNode& local) {
    // Sets the time that is left, not the full length: with End at 130 and the clock at 100, the
    // timer starts at 30. A player who joins late thus sees the right remainder.
    banner.Timer->SetTime(side.Action->End - GameTime::Now(), true);
    // Two different teams are used here. ActingTeam decides between own and enemy, while the team
    // of the action's entity selects the text: for a local player in team 1, ActingTeam 2 on an
    // entity of team 1 shows EnemyTeam1.
    banner.Show(side.Action->ActingTeam != local.Team->Team, side.Team->Team);
  }
  // Both views are passed as plain nodes, so swapping them would still compile but animate the
  // wrong side. The handlers declare them in differing orders.
  void SendFollowUp(const ActionNode& side, const LocalTeamNode& local, const Node& own, const Node& enemy) {
    ScheduleEventOfTypeOnNode<TeamActionShownEvent>(side.Action->ActingTeam == local.Team->Team ? own : enemy);
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, TeamEventBannerSystem);

}  // namespace game
