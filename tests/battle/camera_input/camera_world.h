/*
 * Builds a battle world with a camera entity and only the systems that concern the camera, for
 * tests that look at its components. The constructor gives Install to the base class and then
 * makes the entity, which is all that exists until AddCamera adds a scene camera and a target
 * pose. Of and IsIn read that entity's components and mode markers.
 */
#pragma once

#include "battle/camera_input/camera_component.h"
#include "battle/camera_input/camera_modes.h"
#include "battle/camera_input/camera_pose.h"
#include "battle/camera_input/camera_transition.h"
#include "framework/system.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "support/battle_world.h"

namespace test {

/// A battle with a camera.
class CameraWorld : public BattleWorld {
 public:
  // Install has to be static, because the base class receives it before any member of this class
  // exists. The entity can be made only afterwards, when Engine() is ready.
  CameraWorld() : BattleWorld(&Install) { camera = &Engine().CreateEntity("Camera"); }

  /// As the battle's scene makes it ready. Tests without it add what they need.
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
  static void Install(game::IEngineService& engine) {
    for (const game::Installers::Entry& entry : game::Installers::ListOf("GameSceneSetup.RegisterSystems")) {
      // Systems are installed in the order of the registered list, not of these names. A name that
      // matches no entry is passed over silently, so a renamed system must be renamed here too or
      // the tests run without it.
      for (std::string_view name :
           {"AspectFovSystem", "CameraBookmarkSystem", "CameraCommandIssuer", "CameraPoseApplySystem",
            "CameraShakeTriggerSystem", "CameraTargetSystem", "CameraTransitionSystem", "CursorLockSystem",
            "FollowCameraSystem", "FrameSmoothingSystem", "FreeCameraSystem", "OrbitCameraSystem", "SightCameraSystem",
            "SpectatorCameraSystem"}) {
        if (entry.Name == name) entry.Install(engine);
      }
    }
  }

  game::IEntity* camera;
};

}  // namespace test
