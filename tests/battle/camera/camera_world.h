#pragma once

#include <gtest/gtest.h>

#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/camera_transition.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "framework/system.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "support/battle_world.h"

namespace test {

/// A battle with a camera.
class CameraWorld : public BattleWorld {
 public:
  CameraWorld()
      : BattleWorld(
            [](game::IEngineService& engine) { game::Installers::Run("GameSceneSetup.RegisterSystems", engine); }) {}

  /// Adds the camera as the battle's scene does. Tests that don't call this add their own components.
  platform::Transform& AddCamera() {
    auto object = platform::GameObject::Create("Camera", [](platform::GameObject& object) {
      object.Tag = "MainCamera";
      object.AddComponent<platform::Camera>();
    });
    camera->AddComponentOf<game::CameraComponent>(
        [&](auto& component) { component.Camera = object->template GetComponent<platform::Camera>(); });
    camera->AddComponentOf<game::CameraTargetPose>();
    return *object->GetTransform();
  }
  game::IEntity& Camera() { return *camera; }
  template <class T>
  T& Of() {
    return camera->GetComponentOf<T>();
  }
  template <class Mode>
  bool IsIn() {
    return camera->HasComponentOf<Mode>();
  }

 private:
  // Initialised after the BattleWorld base, so Engine() can already be used here. The entity is
  // there from the start, while its camera components come from AddCamera or from the test.
  game::IEntity* camera = &Engine().CreateEntity("Camera");
};

// The tolerance is a straight-line distance, not one for each axis. It is exclusive, so a
// tolerance of 0 would fail even for equal points.
inline void ExpectNear(const platform::Vector3& actual, const platform::Vector3& expected, float tolerance) {
  EXPECT_LT(platform::Vector3::Distance(actual, expected), tolerance)
      << actual.ToText("F3") << " for " << expected.ToText("F3");
}

/// A target for cameras without a vehicle: a turret at the origin that points along the Z axis.
struct StandIn {
  explicit StandIn(BattleWorld& world, const platform::Vector3& position = {})
      : Entity(world.Engine().CreateEntity("Stand-in")) {
    using namespace platform;
    // The position is set on the body, and the turret below it moves along. Body and turret must
    // exist before the components that refer to them are added.
    Body = GameObject::Create("Body", [&](GameObject& body) {
      body.AddComponent<BoxCollider>();
      body.GetTransform()->SetPosition(position);
    });
    Turret = Body->Child("Mount")->Child("Turret", [](GameObject& turret) { turret.AddComponent<MeshRenderer>(); });
    Entity.AddComponentOf<game::GameObjectComponent>([&](auto& view) { view.GameObject = Turret; });
    Entity.AddComponentOf<game::HullRendererComponent>(
        [&](auto& hull) { hull.Renderer = Turret->GetComponent<Renderer>(); });
    Entity.AddComponentOf<game::BodyCollidersComponent>(
        [&](auto& colliders) { colliders.BoundsCollider = Body->GetComponent<BoxCollider>(); });
  }
  void Watch() { game::CameraTarget::Watch(Entity); }

  // Refers to an entity of the world's engine, so a StandIn must be declared after its world and
  // not be used once that is gone.
  game::IEntity& Entity;
  platform::Ref<platform::GameObject> Body, Turret;
};

}  // namespace test
