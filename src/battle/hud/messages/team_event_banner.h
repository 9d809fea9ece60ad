#pragma once

#include "battle/hud/timers/timer_view.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

/// Announces an action of a side that takes some time.
class TeamEventBanner : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view AlternateTrigger = "Alternate", UnknownTeamText = "-";

  Ref<HudTimerView> Timer;
  Ref<platform::Animator> Animator;
  Ref<platform::Text> Text;
  LocalizedKey EnemyTeam2, OwnTeam2, EnemyTeam1, OwnTeam1;  // by the acting side and the side that it affects
  FIELDS(Behaviour, Timer, Animator, Text, EnemyTeam2, OwnTeam2, EnemyTeam1, OwnTeam1)

  void Show(bool isEnemy, std::uint8_t team);
  void TriggerHide();
  void TriggerAlternate() { Animator->SetTrigger(AlternateTrigger); }
};
struct TeamBannerShown {};  // message to the banner's own object

/// On the side that the action affects.
struct TeamActionComponent : PlainComponent, SharedMarker {
  std::uint8_t ActingTeam = 0;
  GameTime End;
  FIELDS(PlainComponent, ActingTeam, End)
};
struct TeamActionMovedEvent : EcsEvent, SharedMarker {};  // to the affected side: the action has made progress

/// To an OwnActionView or an EnemyActionView: lets this view flash.
struct TeamActionShownEvent : EcsEvent {};
struct OwnActionView : Behaviour, IComponent {
  Ref<Animator> Target;
  FIELDS(Behaviour, Target)
};
struct EnemyActionView : Behaviour, IComponent {
  Ref<Animator> Target;
  FIELDS(Behaviour, Target)
};

}  // namespace game
