/*
 * Plans flights as a horizontal curve followed by a straight line, and plays them back frame by
 * frame. Adding a flight component to a flying object schedules the event that leads to a plan.
 * The plan is itself a component: adding it schedules the events for the end of the curve and the
 * end of the flight, and removing it cancels them. In between, separate handlers set position,
 * rotation and height. A second system prepares the camera of a rig and switches it with the start
 * and done events.
 */
#include "extras/battle/camera/flight_rig.h"

#include "battle/camera/camera_component.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "services/loop/game_time.h"
#include "services/math/bezier.h"

namespace game {

REGISTER(FlyingObjectComponent);
REGISTER(DirectFlightComponent);
REGISTER(KeyedFlightComponent);
REGISTER(FlightRigBinding);

// Drops the height, so that the planners measure distances and angles on the ground plane only.
static Vector3 Flat(const Vector3& v) { return {v.X, 0, v.Z}; }

/// Plans a curve along a circle that touches two lines from the pivot. `out` and `back` are the directions of the
/// lines. `distance` is the distance from the pivot to the points where the circle touches them.
static void PlanWay(FlightPlan& plan, const Vector3& pivot, const Vector3& out, const Vector3& back, float distance,
                    float sweep, float straightLength) {
  float half = Vector3::Angle(out, back) * Mathf::Deg2Rad / 2;
  float arcLength = std::tan(half) * distance * sweep;
  // A curve longer than the straight part is left out. This also covers lines in opposite
  // directions, where the tangent is huge or negative, and a start at the pivot, where the length
  // is 0.
  bool hasArc = arcLength > 0 && arcLength <= straightLength;
  float length = straightLength + (hasArc ? arcLength : 0);
  // Both parts share the duration in proportion to their lengths. With a radius of 10 and a
  // quarter circle, the curve is 15.7 long; with a straight part of 20 and 3.57 seconds in all,
  // the curve takes 1.57 seconds at about 57 degrees per second.
  float secondsPerMetre = length > 0 ? plan.Duration / length : 0;
  Vector3 centre = Flat(pivot) + (out + back).Normalized() * (distance / std::cos(half));
  plan.ArcCentre = {centre.X, plan.StartPosition.Y, centre.Z};
  // Without a curve, the straight part begins where the object starts.
  plan.ArcEnd = hasArc ? Flat(pivot) + back * distance + Vector3::Up * plan.StartPosition.Y : plan.StartPosition;
  plan.ArcDuration = hasArc ? secondsPerMetre * arcLength : 0;
  plan.AngularSpeed = hasArc ? sweep * Mathf::Rad2Deg / plan.ArcDuration : 0;
  plan.StraightDuration = secondsPerMetre * straightLength;
}

static FlightPlan Begin(const CameraPose& start, float duration) {
  FlightPlan plan;
  plan.StartTime = GameTime::Now().Seconds;
  plan.Duration = duration;
  plan.StartPosition = start.Position;
  plan.StartRotation = start.Rotation;
  return plan;
}

FlightPlan FlightPlanner::PlanDirect(const CameraPose& start, const Vector3& pivot, const Vector3& destination,
                                     float duration, float turnRadius) {
  FlightPlan plan = Begin(start, duration);
  // Must stay unnormalized until its length has been read as the distance.
  Vector3 out = Flat(start.Position - pivot);
  float distance = out.Magnitude(), endDistance = Flat(destination - pivot).Magnitude();
  // If the pivot is inside the circle, no line from the pivot touches the circle. The angle is then 180 degrees, and
  // the flight has no curve.
  float angle = distance > 0 ? 2 * std::asin(std::min(turnRadius / distance, 1.0f)) : 0;
  out.Normalize();
  Vector3 back = Quaternion::AngleAxis(angle * Mathf::Rad2Deg, Vector3::Up) * out;
  // Only the distance and the height of the destination count here. The direction comes from the
  // turn, so the flight can end beside the destination.
  Vector3 end = pivot + back * endDistance;
  // The object leaves along one line and comes back along the other, so it takes the long way
  // round the circle. A distance of 10 and a turn radius of 6 give an angle of about 74 degrees
  // and a sweep of about 254.
  PlanWay(plan, pivot, out, back, distance, angle + Mathf::Pi, std::fabs(endDistance - distance));
  plan.EndPosition = {end.X, destination.Y, end.Z};
  plan.EndRotation = Quaternion::LookRotation(pivot - plan.EndPosition);
  plan.MidRotation = Quaternion::Slerp(start.Rotation, plan.EndRotation, 0.5f);
  return plan;
}

FlightPlan FlightPlanner::PlanKeyed(const CameraPose& start, const Vector3& pivot, const CameraPose& destination,
                                    float duration) {
  FlightPlan plan = Begin(start, duration);
  Vector3 out = Flat(start.Position - pivot), back = Flat(destination.Position - pivot).Normalized();
  float distance = out.Magnitude();
  out.Normalize();
  float turn = Vector3::Cross(out, back).Y;  // above 0 if the destination is clockwise from the start
  float straightLength = Vector3::Distance(Flat(pivot) + back * distance, Flat(destination.Position));
  PlanWay(plan, pivot, out, back, distance, Mathf::Pi - Vector3::Angle(out, back) * Mathf::Deg2Rad, straightLength);
  // The object first flies towards the pivot. To reach a destination clockwise from the start, it turns anticlockwise.
  if (turn > 0) plan.AngularSpeed = -plan.AngularSpeed;
  plan.EndPosition = destination.Position;
  plan.EndRotation = destination.Rotation;
  plan.MidRotation = Quaternion::Slerp(start.Rotation, destination.Rotation, 0.5f);
  bool turnsBack = Vector3::Cross(start.Rotation * Vector3::Forward, destination.Rotation * Vector3::Forward).Y > 0;
  // Moves the middle rotation to the opposite side, so that the view turns anticlockwise too. From
  // yaw 0 to yaw 90 the middle is 45, which becomes 225, the same as -135. The two halves then
  // turn by -135 degrees each and still end at 90.
  if (turn < 0 && turnsBack) plan.MidRotation = Quaternion::Euler(0, 180, 0) * plan.MidRotation;
  return plan;
}

namespace {

/// Moves objects along their planned flights.
class FlightMotionSystem : public EntityLookup {
 public:
  struct ObjectNode : Node {
    Has<FlyingObjectComponent> Flying;
  };
  struct DirectNode : ObjectNode {
    Has<DirectFlightComponent> Flight;
  };
  struct KeyedNode : ObjectNode {
    Has<KeyedFlightComponent> Flight;
  };
  struct PlanNode : ObjectNode {
    Has<FlightPlan> Plan;
  };
  // The marker decides between this node and StraightNode, so only one of Turn and Straight moves
  // an object at a time.
  struct TurningNode : PlanNode {
    Has<FlightTurningMarker> IsTurning;
  };
  struct StraightNode : PlanNode {
    Lacks<FlightTurningMarker> HasTurned;
  };
  struct DirectPlanNode : PlanNode {
    Has<DirectFlightComponent> Flight;
  };
  struct KeyedPlanNode : PlanNode {
    Has<KeyedFlightComponent> Flight;
  };

  FlightMotionSystem() {
    On<&FlightMotionSystem::BeginDirect>();
    On<&FlightMotionSystem::BeginKeyed>();
    On<&FlightMotionSystem::PlanDirect>();
    On<&FlightMotionSystem::PlanKeyed>();
    On<&FlightMotionSystem::ScheduleMilestones>();
    On<&FlightMotionSystem::CancelMilestones>();
    On<&FlightMotionSystem::Turn>();
    On<&FlightMotionSystem::Straight>();
    // Rotation and height are late handlers. They replace the rotation that Turn causes and the
    // height that Straight sets.
    OnLate<&FlightMotionSystem::Rotate>();
    OnLate<&FlightMotionSystem::HeightLinear>();
    OnLate<&FlightMotionSystem::HeightArc>();
    On<&FlightMotionSystem::FixArcEnd>();
    On<&FlightMotionSystem::SnapToEnd>();
    On<&FlightMotionSystem::OrbitStep>();
  }

  void BeginDirect(ComponentAddedEvent&, DirectNode& node) { ScheduleEventOfTypeOnNode<FlightStartEvent>(node); }
  void BeginKeyed(ComponentAddedEvent&, KeyedNode& node) { ScheduleEventOfTypeOnNode<FlightRequestEvent>(node); }

  void PlanDirect(FlightStartEvent&, DirectNode& node) {
    const DirectFlightComponent& flight = *node.Flight;
    SetPlan(node, FlightPlanner::PlanDirect(PoseOf(*node.Flying->Object), node.Flying->Pivot->Position(),
                                            flight.Destination->Position(), flight.Duration, flight.TurnRadius));
  }
  // Does nothing unless exactly one keyed object gets the request and its key has a destination.
  // The start event is sent only after these checks, so a request that fails them does not switch
  // on the rig's camera.
  void PlanKeyed(FlightRequestEvent&, NodeList<KeyedNode> nodes) {
    if (nodes.size() != 1) return;
    KeyedNode& node = nodes[0];
    const Ref<Transform>* destination = node.Flight->Destinations.Find(node.Flight->Key);
    if (!destination) return;
    ScheduleEventOfTypeOnNode<FlightStartEvent>(node);
    SetPlan(node, FlightPlanner::PlanKeyed(PoseOf(*node.Flying->Object), node.Flying->Pivot->Position(),
                                           PoseOf(**destination), node.Flight->Duration));
  }

  // Reads the durations from the plan, so the plan must be filled in when it is added. The marker
  // is set only for a flight with a curve; otherwise the straight part begins at once.
  void ScheduleMilestones(ComponentAddedEvent&, PlanNode& node) {
    FlightPlan& plan = *node.Plan;
    if (plan.ArcDuration > 0) {
      node.Entity->AddComponentIfAbsent<FlightTurningMarker>();
      plan.ArcDoneHandle = NewEventOfType<FlightArcDoneEvent>().AttachNode(node).ScheduleDelayed(plan.ArcDuration);
    }
    plan.FlightDoneHandle = NewEventOfType<FlightDoneEvent>().AttachNode(node).ScheduleDelayed(plan.Duration);
  }
  // Keeps the timed events of a replaced plan from ending the next flight early. The curve's
  // handle is empty if the flight had no curve, so each handle is checked. The references make
  // sure that the plan's own handles are used.
  void CancelMilestones(ComponentRemovedEvent&, PlanNode& node) {
    for (ScheduledEvent& handle : {std::ref(node.Plan->ArcDoneHandle), std::ref(node.Plan->FlightDoneHandle)}) {
      if (handle) handle.Task().Cancel();
    }
    node.Entity->RemoveComponentIfPresent<FlightTurningMarker>();
  }

  void Turn(FrameEvent& event, TurningNode& node) {
    node.Flying->Object->RotateAround(node.Plan->ArcCentre, Vector3::Up, node.Plan->AngularSpeed * event.DeltaTime);
  }
  void Straight(FrameEvent&, StraightNode& node) {
    const FlightPlan& plan = *node.Plan;
    // The cube root makes the object start fast and slow down: after an eighth of the time it has
    // covered half of the way.
    float share = std::cbrt(Share(Elapsed(plan) - plan.ArcDuration, plan.StraightDuration));
    node.Flying->Object->SetPosition(Vector3::Lerp(plan.ArcEnd, plan.EndPosition, share));
  }
  void Rotate(FrameEvent&, PlanNode& node) {
    const FlightPlan& plan = *node.Plan;
    // Uses the time of the whole flight, curve included. The middle rotation is reached after an
    // eighth of it, which is 0.5 seconds in a flight of 4 seconds.
    float share = std::cbrt(Share(Elapsed(plan), plan.Duration));
    PhysicsUtil::SetRotationSafe(*node.Flying->Object,
                                 share < 0.5f ? Quaternion::Slerp(plan.StartRotation, plan.MidRotation, 2 * share)
                                              : Quaternion::Slerp(plan.MidRotation, plan.EndRotation, 2 * share - 1));
  }
  void HeightLinear(FrameEvent&, DirectPlanNode& node) {
    const FlightPlan& plan = *node.Plan;
    SetHeight(node, Mathf::Lerp(plan.StartPosition.Y, plan.EndPosition.Y, Share(Elapsed(plan), plan.Duration)));
  }
  void HeightArc(FrameEvent&, KeyedPlanNode& node) {
    const FlightPlan& plan = *node.Plan;
    // The curve is pulled towards the middle height but doesn't reach it. With 2 at both ends and
    // 10 in the middle, the highest point is (2 + 2 * 10 + 2) / 4 = 6.
    SetHeight(node, Bezier::Quadratic(Share(Elapsed(plan), plan.Duration), plan.StartPosition.Y,
                                      node.Flying->Pivot->Position().Y + node.Flight->ArcHeight, plan.EndPosition.Y));
  }

  void FixArcEnd(FlightArcDoneEvent&, TurningNode& node) {
    // The frame steps of the turn rarely stop exactly at the planned point. Starting the straight
    // part from the real position avoids a jump. Removing the marker then hands the object over to
    // Straight.
    node.Plan->ArcEnd = node.Flying->Object->Position();
    node.Entity->RemoveComponentOf<FlightTurningMarker>();
  }
  // The last frame can fall short of the end, so the exact pose is set here. The plan is removed
  // last, because the lines before it still read it.
  void SnapToEnd(FlightDoneEvent&, PlanNode& node) {
    node.Flying->Object->SetPosition(node.Plan->EndPosition);
    PhysicsUtil::SetRotationSafe(*node.Flying->Object, node.Plan->EndRotation);
    node.Entity->RemoveComponentOf<FlightPlan>();
  }

  // Needs no plan. RotateAround also turns the object by the same angle, so it still faces the
  // pivot after the step.
  void OrbitStep(FlightOrbitEvent& event, ObjectNode& node) {
    Vector3 pivot = node.Flying->Pivot->Position();
    node.Flying->Object->LookAt(pivot);
    node.Flying->Object->RotateAround(pivot, Vector3::Up, event.Angle);
  }

 private:
  static CameraPose PoseOf(const Transform& place) { return {place.Position(), place.Rotation()}; }
  // Removes the old plan first, so that its events are cancelled and the new plan counts as added
  // and gets its own.
  static void SetPlan(ObjectNode& node, const FlightPlan& plan) {
    node.Entity->RemoveComponentIfPresent<FlightPlan>();
    node.Entity->AddComponentOf<FlightPlan>([&](FlightPlan& added) { added = plan; });
  }
  static float Elapsed(const FlightPlan& plan) { return GameTime::Now().Seconds - plan.StartTime; }
  // A part without duration counts as finished, which avoids a division by zero.
  static float Share(float time, float duration) { return duration > 0 ? Mathf::Clamp01(time / duration) : 1; }
  void SetHeight(PlanNode& node, float height) {
    Transform& object = *node.Flying->Object;
    object.SetPosition({object.Position().X, height, object.Position().Z});
    ScheduleEventOfTypeOnNode<FlightMovedEvent>(node);
  }
};

/// The camera of a rig. It has a class of its own, because the battle must have only one `CameraComponent`.
struct FlightCameraComponent : CameraComponent {};

/// Lets the camera of a rig fly, and enables the camera only during a flight.
class FlightRigSystem : public EntityLookup {
 public:
  struct RigNode : Node {
    Has<FlightRigBinding> Rig;
  };
  struct CameraNode : Node {
    Has<FlyingObjectComponent> Flying;
    Has<FlightCameraComponent> Camera;
  };
  FlightRigSystem() {
    On<&FlightRigSystem::Build>();
    On<&FlightRigSystem::EnableCamera>();
    On<&FlightRigSystem::DisableCamera>();
  }

  // Moves the parent of the camera, not the camera itself, so the camera must have a parent. The
  // search includes inactive objects. The position is set before LookAt, which depends on it, and
  // the pose is ready before the flying component lets a flight begin.
  void Build(ComponentAddedEvent&, RigNode& node) {
    const FlightRigBinding& rig = *node.Rig;
    if (!rig.Object) return;
    Ref<Camera> camera = rig.Object->GetComponentInChildren<Camera>(true);
    Ref<Transform> carrier = camera->GetTransform()->Parent();
    carrier->SetPosition(rig.Place->Position());
    carrier->LookAt(rig.LookTarget->Position());
    node.Entity->AddComponentOf<FlightCameraComponent>([&](auto& component) { component.Camera = camera; });
    node.Entity->AddComponentOf<FlyingObjectComponent>([&](auto& flying) {
      flying.Object = carrier;
      flying.Pivot = rig.LookTarget;
    });
  }
  void EnableCamera(FlightStartEvent&, CameraNode& node) { SetEnabled(*node.Camera, true); }
  // A plan that is replaced in flight sends no done event, so the camera stays on for the next
  // flight.
  void DisableCamera(FlightDoneEvent&, CameraNode& node) { SetEnabled(*node.Camera, false); }

 private:
  static void SetEnabled(CameraComponent& camera, bool value) {
    if (camera.Enabled() != value) camera.SetEnabled(value);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, FlightMotionSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, FlightRigSystem);

}  // namespace game
