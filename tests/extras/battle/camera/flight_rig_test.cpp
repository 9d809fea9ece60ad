/*
 * Flies a camera along planned paths and checks the plan, the curve and the arrival. Build()
 * creates a rig and stores its parts in the fixture, so it must come before Fly(), which runs
 * frames until the FlightPlan component is gone and compares the carrier's pose with that plan. A
 * direct flight starts by itself, a keyed one on request. The last test asks FlightPlanner for
 * plans without flying.
 */
#include "extras/battle/camera/flight_rig.h"

#include "battle/camera/camera_world.h"
#include "framework/scene/entity_behaviour.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;

namespace {

class FlightRigTest : public testing::Test {
 protected:
  FlightRigTest() {
    pivot = Place("Pivot", {100, 0, 50});  // far from the origin
    destination = Place("Destination", {100, 4, 250});
  }
  /// Builds a rig as a map does. The camera flies as soon as the rig exists.
  template <class Flight>
  Ref<Flight> Build(const std::function<void(Flight&)>& fill) {
    Ref<GameObject> rig = GameObject::Create("Rig", [&](GameObject& rig) {
      rig.AddComponent<EntityBehaviour>()->EnableScoped = true;
      Ref<FlightRigBinding> binding = rig.AddComponent<FlightRigBinding>();
      binding->Object = &rig;
      binding->Place = Place("Start", {100, 10, 70});
      binding->LookTarget = pivot;
      // A direct flight is planned as soon as the rig exists, so its values must be set in here
      // and not on the returned component.
      fill(*rig.AddComponent<Flight>());
      object = rig.Child("Carrier",
                         [&](GameObject& carrier) {
                           camera = carrier.Child("Camera")->AddComponent<Camera>();
                           // Off at first, so that an enabled camera after Build() shows that the
                           // flight has switched it on.
                           camera->SetEnabled(false);
                         })
                   ->GetTransform();
    });
    entity = &*rig->GetComponent<EntityBehaviour>()->Entity;
    return rig->GetComponent<Flight>();
  }
  static Ref<Transform> Place(std::string name, const Vector3& position) {
    Ref<Transform> place = GameObject::Create(name)->GetTransform();
    place->SetPosition(position);
    return place;
  }
  void Fly() {
    // A copy, because the component is removed at the end of the flight and its values are still
    // needed after that.
    const FlightPlan plan = entity->GetComponentOf<FlightPlan>();
    Vector3 last = object->Position(), arcEnd = plan.ArcEnd;
    // 450 frames of 0.01 s are 4.5 s, enough for a flight of 4 s. The limit ends the loop if a
    // flight does not finish.
    for (int i = 0; i < 450 && entity->HasComponentOf<FlightPlan>(); ++i) {
      bool wasTurning = entity->HasComponentOf<FlightTurningMarker>();
      world.Frame(0.01f);
      if (wasTurning && !entity->HasComponentOf<FlightTurningMarker>()) {
        // The marker went during this frame, so the position from before the frame is compared,
        // and the tolerance allows for that step: 200 m in 4 s is about 0.5 m a frame. Heights are
        // set to 0 to leave them out.
        ExpectNear({last.X, 0, last.Z}, {arcEnd.X, 0, arcEnd.Z}, 1.2f);
        ++turns;
      }
      last = object->Position();
    }
    EXPECT_FALSE(entity->HasComponentOf<FlightPlan>());
    ExpectNear(object->Position(), plan.EndPosition, 0.001f);
    EXPECT_LT(Quaternion::Angle(object->Rotation(), plan.EndRotation), 0.1f);
  }

  // Declared first, so that it is destroyed last, after the references below.
  CameraWorld world;
  Ref<Transform> pivot, destination, object;
  Ref<Camera> camera;
  IEntity* entity;
  int turns = 0;
};

}  // namespace

TEST_F(FlightRigTest, FliesACurveAndReturns) {
  Build<DirectFlightComponent>([&](auto& flight) {
    flight.Destination = destination;
    flight.Duration = 4;
    flight.TurnRadius = 5;
  });
  ExpectNear(object->Position(), {100, 10, 70}, 0.001f);
  EXPECT_TRUE(camera->Enabled());
  const FlightPlan& plan = entity->GetComponentOf<FlightPlan>();
  // The circle touches both lines from the pivot.
  EXPECT_NEAR(Vector3::Distance(plan.ArcCentre, object->Position()), Vector3::Distance(plan.ArcCentre, plan.ArcEnd),
              0.01f);
  Fly();
  EXPECT_EQ(turns, 1);
  EXPECT_FALSE(camera->Enabled());
  // The destination is at Z 250, which is 200 m from the pivot's 50.
  EXPECT_NEAR(Vector3::Distance(object->Position(), {100, 4, 50}), 200, 0.01f);
}

TEST_F(FlightRigTest, FliesNoCurveIfThePivotIsInsideTheCircle) {
  Build<DirectFlightComponent>([&](auto& flight) {
    flight.Destination = destination;
    flight.Duration = 4;
    flight.TurnRadius = 25;  // greater than the distance to the pivot, which is 20 m
  });
  EXPECT_EQ(entity->GetComponentOf<FlightPlan>().ArcDuration, 0);
  Fly();
  EXPECT_EQ(turns, 0);
}

TEST_F(FlightRigTest, FliesToADestinationByItsKey) {
  destination->SetPose({200, 4, 70}, Quaternion::Euler(0, 90, 0));
  Ref<KeyedFlightComponent> flight = Build<KeyedFlightComponent>([&](auto& flight) {
    flight.Destinations = {{"Base", destination}};
    flight.Duration = 4;
    flight.ArcHeight = 30;
  });
  EXPECT_FALSE(entity->HasComponentOf<FlightPlan>()) << "no key was given";
  flight->Key = "Base";
  // The plan must exist when this call returns, because Fly() begins by reading it.
  world.Engine().ScheduleEventOfType<FlightRequestEvent>(*entity);
  Fly();
  EXPECT_EQ(turns, 1);
}

// If the curve and the camera turn in opposite directions, the camera turns the long way around.
TEST_F(FlightRigTest, TurnsTheCameraInTheDirectionOfTheCurve) {
  const CameraPose start({0, 0, 20}, Quaternion::Euler(0, 180, 0));
  // From 180 to 270 degrees the short way has its middle at 225, and the long way of 270 degrees
  // has it at 180 - 135 = 45. From 180 to 90 the short way is expected, with its middle at 135.
  for (auto [side, turn, middle] : {std::tuple{-200.0f, 270.0f, 45.0f}, {200.0f, 90.0f, 135.0f}}) {
    FlightPlan plan = FlightPlanner::PlanKeyed(start, {}, {{side, 0, 20}, Quaternion::Euler(0, turn, 0)}, 4);
    EXPECT_EQ(plan.AngularSpeed > 0, side < 0);
    EXPECT_NEAR(plan.MidRotation.EulerAngles().Y, middle, 0.01f);
  }
}
