#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/camera.h"

namespace game {

/// To an object of the battle: shows a number that rises from it.
struct FloatingNumberEvent : EcsEvent, SharedMarker {
  std::int32_t Value = 0;
  Vector3 Offset;  // in the object's local space; zero means one metre above its pivot
  bool Emphasis = false, Accent = false;
  FIELDS(EcsEvent, Value, Offset, Emphasis, Accent)
};

/// On the canvas in the world: the prefab for floating numbers.
struct FloatingNumberHolder : Behaviour, IComponent {
  Ref<GameObject> LabelPrefab;  // has a WorldLabel, an Animator and a text; destroys itself
  FIELDS(Behaviour, LabelPrefab)
};

/// A label in the world that faces the camera and keeps its size on the screen.
class WorldLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view EmphasisTrigger = "Emphasis", AccentTrigger = "Accent";
  FIELDS(Behaviour)
  const Ref<platform::Camera>& Camera();       // the main camera
  void Finish() { Destroy(GetGameObject()); }  // called at the end of the animation

 private:
  Ref<platform::Camera> cachedCamera;
};

}  // namespace game
