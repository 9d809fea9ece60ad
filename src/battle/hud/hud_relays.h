#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/extras/state_machine.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/gui.h"
#include "platform/ui/text.h"
#include "ui/gauges/download_bar.h"

namespace platform {
struct Input;
}  // namespace platform

namespace game {

class IEntity;
class IInputService;

// On the display.
struct StatusView : Behaviour, IComponent {};    // shows while there is an objective
struct StatusNotice : Behaviour, IComponent {};  // goes when the battle begins
struct RemainderView : Behaviour, IComponent {};
struct CounterTimeFormat : Behaviour, IComponent {};  // its numbers are seconds

/// What the status line says now. Shared with anything.
struct StatusTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
/// How many of the participants are left.
struct ParticipantCountComponent : PlainComponent, SharedMarker {
  std::int32_t Present = 0, Score = 0;
  FIELDS(PlainComponent, Present, Score)
};
struct ScoreLimitComponent : PlainComponent, SharedMarker {  // on the battle
  std::int32_t Score = 0;
  FIELDS(PlainComponent, Score)
};

/// Moves its bar with the download beside it.
class TimedFillRelay : public Behaviour {
 public:
  Ref<TimedFillBar> Bar;
  FIELDS(Behaviour, Bar)
  void Start() override;
  void Pass(const DownloadProgress& progress) const { Bar->Tick(progress); }
};

/// Tells its entity that the player pressed the key of the screenshots.
class KeyActionRelay : public Behaviour, public GuiListener {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
  void Attach(IEntity& entity) { Entity = entity.Share(); }
  void Detach() { Entity = nullptr; }
  void OnGUI() override;
  static inline Injected<IInputService> Input;
};
struct KeyActionEvent : EcsEvent {};

/// To the battle: count the participants anew.
struct ParticipantsChangedEvent : EcsEvent {};
/// From the server, to a player: his ParticipantCountComponent has new values.
struct ParticipantCountChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
