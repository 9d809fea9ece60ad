#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/core/color.h"
#include "platform/graphics/material.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// Scales its rectangle depending on a distance in metres.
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

/// Next to a DistanceScaler on some markers. The game does not use these distances.
class MarkerDistances : public Behaviour {
  float farDistance = 35, nearDistance = 30;

 public:
  FIELDS(Behaviour, farDistance, nearDistance)
  float FarDistance() const { return farDistance; }
  float NearDistance() const { return nearDistance; }
};

/// On the screen canvas of the battle display: the prefab for the aim marker of the player's weapon.
struct AimMarkerCanvas : Behaviour, IComponent {
  Ref<GameObject> MarkerPrefab;
  Ref<RectTransform> Companion;  // moves together with the marker; can be null
  FIELDS(Behaviour, MarkerPrefab, Companion)
};

/// On the player's weapon: the marker that shows on the screen where the barrel points.
struct AimMarkerComponent : PlainComponent {
  static constexpr std::string_view PointerPath = "Pointer";  // name of the part that moves
  // Parameter of the marker's animator: seconds between two shots.
  static constexpr std::string_view ReloadParameter = "Reload";
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
  Ref<platform::Animator> Animator;
  Ref<GameObject> Instance;
  Ref<RectTransform> Pointer;
  Ref<platform::CanvasGroup> CanvasGroup;
  Ref<DistanceScaler> ScaledElement;
  Ref<platform::Material> Material;  // a copy for this marker only
};
struct AimMarkerMadeMarker : PlainComponent {};

/// On the weapon: the colour of its aim marker.
struct AimMarkerColor : PlainComponent, SharedMarker {
  platform::Color Color = platform::Color::White;
  FIELDS(PlainComponent, Color)
};

// What the marker shows: the reload of the weapon, or the distance of the target.
struct ReadinessAimMarker : PlainComponent {};
struct DistanceAimMarker : PlainComponent {};

/// The point that the player's weapon would hit now. `TargetingDisplaySystem` updates it.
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
