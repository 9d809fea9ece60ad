#pragma once

#include "battle/camera/camera_pose.h"
#include "framework/engine/event_builder.h"

namespace game {

/// A flight around a circle beside a pivot, then straight to the destination. Seconds, metres and degrees.
struct FlightPlan : PlainComponent {
  float StartTime = 0, Duration = 0;
  Vector3 ArcCentre;
  float AngularSpeed = 0;  // clockwise seen from above
  float ArcDuration = 0;   // 0: no circle
  Vector3 ArcEnd;          // where the straight way begins
  float StraightDuration = 0;
  Quaternion StartRotation, MidRotation, EndRotation;
  Vector3 StartPosition, EndPosition;
  ScheduledEvent ArcDoneHandle, FlightDoneHandle;
};

struct FlightPlanner {
  /// Leaves the pivot, turns around, and comes back towards it, to as far from it as the destination is.
  static FlightPlan PlanDirect(const CameraPose& start, const Vector3& pivot, const Vector3& destination,
                               float duration, float turnRadius);
  /// Turns on its way past the pivot, and takes over the destination's pose.
  static FlightPlan PlanKeyed(const CameraPose& start, const Vector3& pivot, const CameraPose& destination,
                              float duration);
};

// On the entity that flies.

struct FlyingObjectComponent : PlainComponent {
  Ref<Transform> Object, Pivot;
  FIELDS(PlainComponent, Object, Pivot)
};
class DirectFlightComponent : public Behaviour, public IComponent {
 public:
  Ref<Transform> Destination;
  float Duration = 1, TurnRadius = 0;
  FIELDS(Behaviour, Destination, Duration, TurnRadius)
};
class KeyedFlightComponent : public Behaviour, public IComponent {
 public:
  OrderedMap<std::string, Ref<Transform>> Destinations;
  std::string Key;  // of the next one
  float Duration = 1;
  float ArcHeight = 0;  // above the pivot
  FIELDS(Behaviour, Destinations, Key, Duration, ArcHeight)
};
struct FlightTurningMarker : PlainComponent {};  // still on the circle

struct FlightRequestEvent : EcsEvent {};  // to a keyed one
struct FlightStartEvent : EcsEvent {};    // a direct one starts by it
struct FlightArcDoneEvent : EcsEvent {};
struct FlightDoneEvent : EcsEvent {};
struct FlightMovedEvent : EcsEvent {};  // in every frame

/// Turns the object around its pivot, looking at it.
struct FlightOrbitEvent : EcsEvent {
  float Angle = 0;
};

/// On a rig in the scene: its camera becomes one that flies. The first flight begins when the rig stands.
class FlightRigBinding : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Object;
  Ref<Transform> Place, LookTarget;  // where the flight begins, and the pivot
  FIELDS(Behaviour, Object, Place, LookTarget)
};

}  // namespace game
