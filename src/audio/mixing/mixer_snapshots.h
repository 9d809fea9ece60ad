#pragma once

#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "framework/event.h"

namespace game {

class SoundPlayer;

/// On the prefab of a stinger: a short sound during which the other sounds are quieter.
class Stinger : public Behaviour {
 public:
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)
};

// On the entity with the battle's mixer.

/// Durations of the transitions between snapshots, in seconds.
struct SnapshotTimings : PlainComponent {
  float T0 = 0.25f;  // when the player can no longer control the vehicle
  float T1 = 0.5f;   // when the vehicle is destroyed
  float T2 = 0.5f;   // when the vehicle becomes solid, and at the end of the battle
  float T3 = 0.5f;   // when the vehicle is no longer a wreck, or can be controlled
  float T4 = 0.5f;   // when the vehicle appears
  FIELDS(PlainComponent, T0, T1, T2, T3, T4)
};
/// Indices of the snapshots for the states of the battle and of the player's vehicle.
struct SnapshotIndices : PlainComponent {
  int Driving = 0, Held = 1, Loading = 2, Over = 3;
  FIELDS(PlainComponent, Driving, Held, Loading, Over)
};
struct StingerSettings : PlainComponent {
  Ref<Stinger> Welcome;  // played when the player gets a vehicle
  int RestoreSnapshot = 0, StingerSnapshot = 1;
  float TransitionTime = 0.2f;  // seconds
  FIELDS(PlainComponent, Welcome, RestoreSnapshot, StingerSnapshot, TransitionTime)
};

// On the player's own vehicle.

/// Sent when the vehicle is no longer a wreck, or other vehicles can no longer drive through it. A vehicle that is
/// being removed never receives these events.
struct OwnVehicleReturnedEvent : EcsEvent {};
struct OwnVehicleSolidEvent : EcsEvent {};

struct StingerEndEvent : EcsEvent {};
struct StingerEndHandle : PlainComponent {
  ScheduledEvent End;
  bool HasEnded = false;
};

}  // namespace game
