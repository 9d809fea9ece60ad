#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/material.h"
#include "platform/physics/collider.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace platform {
class Canvas;
}  // namespace platform

namespace game {

class HitMarkView;

class IEntity;

/// The player's options for the battle display.
struct HudDisplaySettings : PlainComponent {
  bool HitMarks = true, FloatingNumbers = true;
  FIELDS(PlainComponent, HitMarks, FloatingNumbers)
};

/// An area in the middle of the screen. Marks at its edge show from where shots come.
struct HitIndicatorArea : Behaviour, IComponent {
  Ref<HitMarkView> MarkPrefab;
  Ref<Collider> Shape;  // its local coordinates run from 0 to 1 across the area
  Ref<RectTransform> Canvas;
  // If true, marks for hits from the front are always in the upper half, marks for hits from behind in the lower half.
  bool FrontBack = false;
  FIELDS(Behaviour, MarkPrefab, Shape, Canvas, FrontBack)
};

/// On a weapon that can hit the player.
struct HitMarkTimeComponent : PlainComponent {
  float Time = 0;  // when the weapon last caused a mark
  FIELDS(PlainComponent, Time)
};
struct HitMarkSourceMarker : PlainComponent {};

/// The position of a mark. Lengths are in units of the canvas.
struct HitMarkPlacement {
  Vector3 WorldPoint;  // position of the shooter
  Vector2 EdgePoint;   // on the edge of the area's shape, in its local coordinates
  Vector3 Direction;   // towards the middle; zero if the mark is in the middle
  Vector2 CanvasPoint, CanvasSize;
  float Distance = 0;  // from the middle
};

/// One mark: a flickering strip that points to the middle. An animation changes its intensity and alpha.
class HitMarkView : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Binding;
  float MinWidth = 150, MinLength = 200, MaxWidth = 300, MaxLength = 400;
  float WidthFraction = 0.1f, LengthFraction = 0.2f;  // share of the canvas's smaller side
  float DistanceLengthFactor = 0.001f;
  float Intensity = 1;  // share of the length that is visible
  Ref<RectTransform> Head, Tail;
  Ref<platform::Graphic> Graphic;
  int FramesPerSecond = 30, FrameCount = 6;  // the frames of the animation are next to each other in the texture
  float Alpha = 0;
  FIELDS(Behaviour, Binding, MinWidth, MinLength, MaxWidth, MaxLength, WidthFraction, LengthFraction,
         DistanceLengthFactor, Intensity, Head, Tail, Graphic, FramesPerSecond, FrameCount, Alpha)

  const HitMarkPlacement& Placement() const { return placement; }
  void Init(IEntity& entity, const HitMarkPlacement& place);
  void SetPlacement(const HitMarkPlacement& place);
  void Setup();
  void Place(const HitMarkPlacement& place);
  void UpdateOffset(const HitMarkPlacement& place);
  void NextFrame();
  void Tick();
  void ApplySize();
  void ApplyLook();
  static float EdgeAngle(const Vector3& a, const Vector3& b);  // degrees, 0 to 90
  void DeleteEntity();
  void Finish();  // called at the end of the animation

  void Awake() override { Setup(); }
  void Update() override { Tick(); }
  void LateUpdate() override { ApplyLook(); }
  void OnDestroy() override { DeleteEntity(); }

 private:
  std::shared_ptr<IEntity> markEntity;
  Ref<Material> material;  // a copy for this mark only
  float length = 0, offset = 0, width = 0;
  float frameInterval = 0, frameTimer = 0, frameWidth = 0;
  int currentFrame = -1;
  HitMarkPlacement placement;
};
struct HitMarkEndedEvent : EcsEvent {};

}  // namespace game
