#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/camera.h"

namespace game {

/// A number rises from a battle object.
struct FloatingNumberEvent : EcsEvent, SharedMarker {
  std::int32_t Value = 0;
  Vector3 Offset;  // in the object's space; zero: a metre above its pivot
  bool Emphasis = false, Accent = false;
  FIELDS(EcsEvent, Value, Offset, Emphasis, Accent)
};

/// On the canvas in the world.
struct FloatingNumberHolder : Behaviour, IComponent {
  Ref<GameObject> LabelPrefab;  // with a WorldLabel, an Animator and a text; goes away by itself
  FIELDS(Behaviour, LabelPrefab)
};

/// Faces the camera and keeps its size on the screen.
class WorldLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view EmphasisTrigger = "Emphasis", AccentTrigger = "Accent";
  FIELDS(Behaviour)
  const Ref<platform::Camera>& Camera();       // the main one
  void Finish() { Destroy(GetGameObject()); }  // called by its clip

 private:
  Ref<platform::Camera> cachedCamera;
};

}  // namespace game
