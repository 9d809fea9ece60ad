#pragma once

#include "battle/hud/timers/countdown_label.h"
#include "battle/hud/timers/remaining_time.h"
#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

class Caption;

/// On the battle display: shows the last seconds of a countdown.
struct CountdownPanel : Behaviour, IComponent {
  Ref<CountdownLabel> Label;
  Ref<platform::Text> Caption;
  Ref<platform::Animator> Holder;  // has the parameter ShownFlag
  LocalizedKey Text;
  FIELDS(Behaviour, Label, Caption, Holder, Text)
};
struct TimeLimitCountdown : Behaviour, IComponent {};  // next to a CountdownPanel that counts down a time limit
struct AnnouncedCountdown : Behaviour, IComponent {};  // next to a CountdownPanel that counts down to an event
struct CountdownStateComponent : StateMachineComponent {};
struct CountdownIdleState : PlainComponent {};
struct CountdownActiveState : PlainComponent {};

// On the battle: a time limit.
struct TimerStart : PlainComponent, SharedMarker {
  TimerRecord Record;
  FIELDS(PlainComponent, Record)
};
struct TimerRunning : PlainComponent, SharedMarker {
  bool IsRunning = true;
  TimerStartRecord Start;
  FIELDS(PlainComponent, IsRunning, Start)
};
struct TimeLimit : PlainComponent, SharedMarker {
  std::int32_t Seconds = 0;
  float WarningThreshold = 10;  // seconds
  FIELDS(PlainComponent, Seconds, WarningThreshold)
};
struct TimerDisplayMarker : PlainComponent, SharedMarker {};
struct TimerTickEvent : EcsEvent {};
struct TimerTickComponent : PlainComponent {
  ScheduledEvent Ticks;
};

/// To the battle: an event starts in this number of seconds.
struct CountdownAnnouncedEvent : EcsEvent, SharedMarker {
  std::int32_t Seconds = 0;
  FIELDS(EcsEvent, Seconds)
};
struct CountdownCancelledEvent : EcsEvent, SharedMarker {};
struct CountdownRefreshEvent : EcsEvent {};  // to a CountdownPanel that becomes visible: updates its caption

/// On a slot: how long its effect lasts.
struct SlotEffectComponent : PlainComponent, SharedMarker {
  float Duration = 0;  // ms
  GameTime Start;
  FIELDS(PlainComponent, Duration, Start)
};

}  // namespace game
