/*
 * Flies a camera rig along planned paths and checks the way and its end. A test adds a flight
 * component to the rig's entity and sends a start or request event, which leaves a FlightPlan on
 * the entity. Fly() then runs frames until that plan is gone, while the tests look at the number
 * of turns, the camera's switch and the final position.
 */
#include "battle/camera_input/flight_rig.h"

#include "camera_world.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;

namespace {

class FlightRigTest : public testing::Test {
 protected:
  FlightRigTest() {
    pivot = Place("Pivot", {100, 0, 50});  // far from the world's middle
    destination = Place("Destination", {100, 4, 250});
    Ref<GameObject> rig = GameObject::Create("Rig", [&](GameObject& rig) {
      // This is the carrier below the rig, the part that moves; the camera hangs from it and
      // starts switched off, so a test can see the flight switch it on and off.
      object = rig.Child("Carrier",
                         [&](GameObject& carrier) {
                           camera = carrier.Child("Camera")->AddComponent<Camera>();
                           camera->SetEnabled(false);
                         })
                   ->GetTransform();
    });
    entity = &world.Engine().CreateEntity("Rig");
    entity->AddComponentOf<FlightRigBinding>([&](auto& binding) {
      binding.Object = rig;
      binding.Place = Place("Start", {100, 10, 70});
      binding.LookTarget = pivot;
    });
  }
  static Ref<Transform> Place(std::string name, const Vector3& position) {
    Ref<Transform> place = GameObject::Create(name)->GetTransform();
    place->SetPosition(position);
    return place;
  }
  void Fly() {
    // The plan is copied because its component is removed when the flight ends, and the end pose
    // is still needed after that.
    const FlightPlan plan = entity->GetComponentOf<FlightPlan>();
    Vector3 last = object->Position(), arcEnd = plan.ArcEnd;
    // At most 450 frames of 0.01 s run, 4.5 s for flights of 4 s, so a flight that never ends
    // fails below and does not hang.
    for (int i = 0; i < 450 && entity->HasComponentOf<FlightPlan>(); ++i) {
      bool wasTurning = entity->HasComponentOf<FlightTurningMarker>();
      world.Frame(0.01f);
      if (wasTurning && !entity->HasComponentOf<FlightTurningMarker>()) {
        // The marker vanishes during the frame, so the position from before it is compared, on the
        // ground plane only and with some room for the distance flown in one frame.
        ExpectNear({last.X, 0, last.Z}, {arcEnd.X, 0, arcEnd.Z}, 1.2f);
        ++turns;
      }
      last = object->Position();
    }
    EXPECT_FALSE(entity->HasComponentOf<FlightPlan>());
    ExpectNear(object->Position(), plan.EndPosition, 0.001f);
    EXPECT_LT(Quaternion::Angle(object->Rotation(), plan.EndRotation), 0.1f);
  }

  CameraWorld world;
  Ref<Transform> pivot, destination, object;
  Ref<Camera> camera;
  IEntity* entity;
  int turns = 0;
};

}  // namespace

TEST_F(FlightRigTest, TurnsAroundACircleAndComesBack) {
  ExpectNear(object->Position(), {100, 10, 70}, 0.001f);
  entity->AddComponentOf<DirectFlightComponent>([&](auto& flight) {
    flight.Destination = destination;
    flight.Duration = 4;
    flight.TurnRadius = 5;
  });
  world.Engine().ScheduleEventOfType<FlightStartEvent>(*entity);
  EXPECT_TRUE(camera->Enabled());
  // This reference ends with the component, so it must not be used after Fly().
  const FlightPlan& plan = entity->GetComponentOf<FlightPlan>();
  // The circle touches both rays from the pivot.
  EXPECT_NEAR(Vector3::Distance(plan.ArcCentre, object->Position()), Vector3::Distance(plan.ArcCentre, plan.ArcEnd),
              0.01f);
  Fly();
  EXPECT_EQ(turns, 1);
  EXPECT_FALSE(camera->Enabled());
  // The destination lies 250 - 50 = 200 m from the pivot on the ground plane, at a height of 4.
  EXPECT_NEAR(Vector3::Distance(object->Position(), {100, 4, 50}), 200, 0.01f);
}

TEST_F(FlightRigTest, ACircleAroundThePivotIsLeftOut) {
  entity->AddComponentOf<DirectFlightComponent>([&](auto& flight) {
    flight.Destination = destination;
    flight.Duration = 4;
    flight.TurnRadius = 25;  // the pivot is 20 m away
  });
  world.Engine().ScheduleEventOfType<FlightStartEvent>(*entity);
  // A plan without a turn has an arc that lasts no time; the flight still has to reach its end
  // pose, which Fly() checks.
  EXPECT_EQ(entity->GetComponentOf<FlightPlan>().ArcDuration, 0);
  Fly();
  EXPECT_EQ(turns, 0);
}

TEST_F(FlightRigTest, FliesToADestinationByItsKey) {
  destination->SetPose({200, 4, 70}, Quaternion::Euler(0, 90, 0));
  KeyedFlightComponent& flight = entity->AddComponentOf<KeyedFlightComponent>([&](auto& flight) {
    flight.Destinations = {{"Base", destination}};
    flight.Duration = 4;
    flight.ArcHeight = 30;
  });
  // The same event is sent twice and only the key changes in between, so the key alone decides
  // whether a plan is made.
  world.Engine().ScheduleEventOfType<FlightRequestEvent>(*entity);
  EXPECT_FALSE(entity->HasComponentOf<FlightPlan>()) << "no key was given";
  flight.Key = "Base";
  world.Engine().ScheduleEventOfType<FlightRequestEvent>(*entity);
  Fly();
  EXPECT_EQ(turns, 1);
}
