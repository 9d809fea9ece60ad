/*
 * Checks how a flag is mounted on a tank, swings behind it and is dropped. Joining the tank's
 * group links the two, and the flag is attached once the tank also has its mount. A drop point
 * gives the place where it is set down, which happens after the link to the carrier has ended.
 */
#include "fx/vehicle_model/carried_part.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "fx/vehicle_model/model_parts_world.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/light.h"

using namespace test;

namespace {

struct CarriedPartTest : SceneEffectsTest {
  CarriedPartTest() {
    tank.AddOwnGroup<VehicleGroupComponent>();
    part.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = flag; });
    part.AddComponentOf<PartOwnerLink>();
    part.AddComponent(Make<CarriedPartSettings>("Settings", [](auto& settings) { settings.CarriedHeight = 2; }));
  }
  // Brings in the parts of the tank that the mount depends on. A test may call it before or after
  // the flag joins the group. The body is kinematic, so forces and gravity do not move it and its
  // path is the one set by the test.
  void ShowTank() {
    body->IsKinematic = true;
    // Far from the origin, a swing that took the way to the mount for driving would show a yaw at
    // once.
    body->GetTransform()->SetPosition({50, 0, 50});
    tank.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
    tank.AddComponentOf<MountPointComponent>([&](auto& component) { component.Mount = mount->GetTransform(); });
    tank.AddComponentOf<PartOwnerLink>([&](auto& link) { link.Owner = tank.Share(); });
  }

  IEntity &tank = world.Engine().CreateEntity("Tank"), &part = world.Engine().CreateEntity("Flag");
  Ref<Rigidbody> body = Make<Rigidbody>("Body");
  Ref<GameObject> mount = body->GetGameObject()->Child("Mount");
  Ref<GameObject> flag = GameObject::Create("Flag", [&](GameObject& object) {
    object.Child("Cloth");
    object.AddComponent<SwingCompanion>();
    object.AddComponent<PartMaterialHolder>()->Material = NewMaterial();
    object.AddComponent<TrailingPartSwing>()->PartObject = Ref<GameObject>(&object);
  });
};

}  // namespace

TEST_F(CarriedPartTest, CarrierCanAppearLaterAndLeaveBeforeTheDrop) {
  part.JoinGroup<VehicleGroupComponent>(tank);
  world.Frame();
  ShowTank();
  EXPECT_EQ(flag->GetTransform()->Parent(), mount->GetTransform());
  // The carrier is gone before the drop point arrives, so the flag can be set down at once,
  // without a frame in between.
  world.Engine().DeleteEntity(tank);
  part.AddComponentOf<DropPointComponent>([](auto& place) { place.Position = {1, 2, 3}; });
  EXPECT_EQ(flag->GetTransform()->Position(), Vector3(1, 2, 3));
}

TEST_F(CarriedPartTest, CarriedPartTrailsBehindItsCarrierAndIsDroppedUpright) {
  ShowTank();
  Ref<TrailingPartSwing> swing = flag->GetComponent<TrailingPartSwing>();
  world.Frame();
  part.JoinGroup<VehicleGroupComponent>(tank);
  EXPECT_EQ(flag->GetTransform()->Parent(), mount->GetTransform());
  EXPECT_EQ(flag->GetTransform()->LocalPosition(), Vector3(0.5f, 0, -1));
  EXPECT_EQ(flag->GetTransform()->GetChild(0)->LocalPosition(), Vector3(0, 2, 0));
  EXPECT_EQ(flag->GetComponent<PartMaterialHolder>()->Material->GetFloat("_EffectFloat"), 0.5f);
  Run(0.5f);
  EXPECT_EQ(swing->TargetYaw, 0) << "the carrier stands still, wherever it was mounted";
  EXPECT_EQ(swing->Yaw, 0);
  // The tank backs away by 6.4 m within one second.
  for (int frame = 0; frame < 64; ++frame) {
    body->GetTransform()->Translate({0, 0, -0.1f});
    world.Frame(1 / 64.0f);
  }
  EXPECT_EQ(swing->TargetYaw, -180);
  // 180 * (1 - 1/e) is about 113.8. The sign is dropped because 180 and -180 are the same
  // direction and the swing may take either way round.
  EXPECT_LT(std::fabs(std::fabs(swing->Yaw) - 113), 5) << "1 - 1/e of the way in a second";

  // The flag is tilted by hand, as it would otherwise be upright already and the last check would
  // prove nothing.
  flag->GetTransform()->SetEulerAngles({20, 30, 40});
  part.AddComponentOf<DropPointComponent>([](auto& place) { place.Position = {1, 2, 3}; });
  world.Frame();
  EXPECT_TRUE(flag->GetTransform()->Parent()) << "the server has not yet taken it from its carrier";
  part.RemoveComponentOf<VehicleGroupComponent>();
  world.Frame();
  EXPECT_FALSE(flag->GetTransform()->Parent());
  EXPECT_EQ(flag->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_LT(Vector3::Distance(flag->GetTransform()->Up(), Vector3::Up), 1e-4f);
}
