#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/core/color.h"
#include "platform/graphics/material.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// Scales its rectangle by a distance in metres.
class DistanceScaler : public Behaviour {
 public:
  float FarScale = 1, NearScale = 8;
  float NearDistance = 50, FarDistance = 5000;
  FIELDS(Behaviour, FarScale, NearScale, NearDistance, FarDistance)
  Ref<RectTransform> Target;

  void Start() override { Target = GetComponent<RectTransform>(); }
  float Evaluate(float distance, bool forceNear) const;
  void Apply(float distance, bool forceNear) { Target->SetLocalScale(ScaleFor(distance, forceNear)); }
  void ResetScale() { Target->SetLocalScale(Vector3::One); }

 private:
  Vector3 ScaleFor(float distance, bool forceNear) const;
};

/// Beside it on some markers; nobody reads the distances.
class MarkerDistances : public Behaviour {
  float farDistance = 35, nearDistance = 30;

 public:
  FIELDS(Behaviour, farDistance, nearDistance)
  float FarDistance() const { return farDistance; }
  float NearDistance() const { return nearDistance; }
};

/// On the canvas of the screen: the marker that the player's weapon gets.
struct AimMarkerCanvas : Behaviour, IComponent {
  Ref<GameObject> MarkerPrefab;
  Ref<RectTransform> Companion;  // goes along with the marker; may be none
  FIELDS(Behaviour, MarkerPrefab, Companion)
};

/// On the player's weapon: the marker where the end of its barrel is on the screen.
struct AimMarkerComponent : PlainComponent {
  static constexpr std::string_view PointerPath = "Pointer";     // the part that moves
  static constexpr std::string_view ReloadParameter = "Reload";  // of its animator: seconds between two shots
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
  Ref<platform::Animator> Animator;
  Ref<GameObject> Instance;
  Ref<RectTransform> Pointer;
  Ref<platform::CanvasGroup> CanvasGroup;
  Ref<DistanceScaler> ScaledElement;
  Ref<platform::Material> Material;  // the instance's own
};
struct AimMarkerMadeMarker : PlainComponent {};

/// Its colour, that of the weapon.
struct AimMarkerColor : PlainComponent, SharedMarker {
  platform::Color Color = platform::Color::White;
  FIELDS(PlainComponent, Color)
};

// What it shows: how far the weapon has reloaded, or how far away the target is.
struct ReadinessAimMarker : PlainComponent {};
struct DistanceAimMarker : PlainComponent {};

/// What the player's weapon would hit now. Written by the targeting display.
struct AimPointComponent : PlainComponent {
  Vector3 Point;
  bool HasNoTarget = true;
  FIELDS(PlainComponent, Point, HasNoTarget)
};
struct AimDirectionComponent : PlainComponent {
  Vector3 Direction = Vector3::Forward;
  FIELDS(PlainComponent, Direction)
};

}  // namespace game
