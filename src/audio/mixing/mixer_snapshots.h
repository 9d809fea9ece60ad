#pragma once

#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "framework/event.h"

namespace game {

class SoundPlayer;

/// On the prefab of a stinger, a short sound for which the others stand back.
class Stinger : public Behaviour {
 public:
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)
};

// Beside the mixer of the battle.

/// Seconds that its changes take.
struct SnapshotTimings : PlainComponent {
  float T0 = 0.25f, T1 = 0.5f, T2 = 0.5f, T3 = 0.5f, T4 = 0.5f;
  FIELDS(PlainComponent, T0, T1, T2, T3, T4)
};
/// The snapshots for what the own vehicle does.
struct SnapshotIndices : PlainComponent {
  int Driving = 0, Held = 1, Loading = 2, Over = 3;
  FIELDS(PlainComponent, Driving, Held, Loading, Over)
};
struct StingerSettings : PlainComponent {
  Ref<Stinger> Welcome;  // to the battle
  int RestoreSnapshot = 0, StingerSnapshot = 1;
  float TransitionTime = 0.2f;  // seconds
  FIELDS(PlainComponent, Welcome, RestoreSnapshot, StingerSnapshot, TransitionTime)
};

// On the own vehicle.

/// It is no wreck any more, or no ghost. One that is taken away loses these components, too, and never hears of it.
struct OwnVehicleReturnedEvent : EcsEvent {};
struct OwnVehicleSolidEvent : EcsEvent {};

struct StingerEndEvent : EcsEvent {};
struct StingerEndHandle : PlainComponent {
  ScheduledEvent End;
  bool HasEnded = false;
};

}  // namespace game
