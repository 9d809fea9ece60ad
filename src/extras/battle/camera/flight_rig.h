#pragma once

#include "battle/camera/camera_pose.h"
#include "framework/engine/event_builder.h"

namespace game {

/// A flight along a curve next to a pivot, then straight to the destination. Times are in seconds, lengths in metres
/// and angles in degrees.
struct FlightPlan : PlainComponent {
  float StartTime = 0, Duration = 0;
  Vector3 ArcCentre;
  float AngularSpeed = 0;  // clockwise when seen from above
  float ArcDuration = 0;   // 0: the flight has no curve
  Vector3 ArcEnd;          // start of the straight part
  float StraightDuration = 0;
  Quaternion StartRotation, MidRotation, EndRotation;
  Vector3 StartPosition, EndPosition;
  ScheduledEvent ArcDoneHandle, FlightDoneHandle;
};

struct FlightPlanner {
  /// Flies away from the pivot, turns, and returns towards the pivot. Ends as far from the pivot as the destination is.
  static FlightPlan PlanDirect(const CameraPose& start, const Vector3& pivot, const Vector3& destination,
                               float duration, float turnRadius);
  /// Flies past the pivot in a curve, and ends in the pose of the destination.
  static FlightPlan PlanKeyed(const CameraPose& start, const Vector3& pivot, const CameraPose& destination,
                              float duration);
};

// On the flying entity.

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
  std::string Key;  // key of the next destination
  float Duration = 1;
  float ArcHeight = 0;  // metres above the pivot
  FIELDS(Behaviour, Destinations, Key, Duration, ArcHeight)
};
struct FlightTurningMarker : PlainComponent {};  // while the object flies along the curve

struct FlightRequestEvent : EcsEvent {};  // starts a flight by KeyedFlightComponent
struct FlightStartEvent : EcsEvent {};    // starts a flight by DirectFlightComponent
struct FlightArcDoneEvent : EcsEvent {};
struct FlightDoneEvent : EcsEvent {};
struct FlightMovedEvent : EcsEvent {};  // sent in every frame of a flight

/// To a flying entity: moves its object around the pivot by `Angle`, and turns the object towards the pivot.
struct FlightOrbitEvent : EcsEvent {
  float Angle = 0;
};

/// On a rig in the scene: lets the camera of the rig fly. The first flight begins when the rig has been created.
class FlightRigBinding : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Object;
  Ref<Transform> Place, LookTarget;  // where the flight starts, and the pivot that it goes around
  FIELDS(Behaviour, Object, Place, LookTarget)
};

}  // namespace game
