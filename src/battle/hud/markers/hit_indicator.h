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

/// Of the person's options: what the display shows.
struct HudDisplaySettings : PlainComponent {
  bool HitMarks = true, FloatingNumbers = true;
  FIELDS(PlainComponent, HitMarks, FloatingNumbers)
};

/// The middle of the screen, at whose edge marks show from where shots come.
struct HitIndicatorArea : Behaviour, IComponent {
  Ref<HitMarkView> MarkPrefab;
  Ref<Collider> Shape;  // its space runs from 0 to 1 across the area
  Ref<RectTransform> Canvas;
  bool FrontBack = false;  // the upper half stands for ahead and the lower one for behind
  FIELDS(Behaviour, MarkPrefab, Shape, Canvas, FrontBack)
};

/// On a weapon that may hit the player.
struct HitMarkTimeComponent : PlainComponent {
  float Time = 0;  // of its last mark
  FIELDS(PlainComponent, Time)
};
struct HitMarkSourceMarker : PlainComponent {};

/// Where a mark sits. Lengths in units of the canvas.
struct HitMarkPlacement {
  Vector3 WorldPoint;  // the source of the hit
  Vector2 EdgePoint;   // on the edge of the area's shape, in its space
  Vector3 Direction;   // to the middle; zero there
  Vector2 CanvasPoint, CanvasSize;
  float Distance = 0;  // from the middle
};

/// One mark: a flickering strip that points to the middle. Its clip moves intensity and alpha.
class HitMarkView : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Binding;
  float MinWidth = 150, MinLength = 200, MaxWidth = 300, MaxLength = 400;
  float WidthFraction = 0.1f, LengthFraction = 0.2f;  // of the canvas's smaller side
  float DistanceLengthFactor = 0.001f;
  float Intensity = 1;  // share of the length that shows
  Ref<RectTransform> Head, Tail;
  Ref<platform::Graphic> Graphic;
  int FramesPerSecond = 30, FrameCount = 6;  // the pictures stand side by side in its texture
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
  void Finish();  // called by its clip

  void Awake() override { Setup(); }
  void Update() override { Tick(); }
  void LateUpdate() override { ApplyLook(); }
  void OnDestroy() override { DeleteEntity(); }

 private:
  std::shared_ptr<IEntity> markEntity;
  Ref<Material> material;  // its own
  float length = 0, offset = 0, width = 0;
  float frameInterval = 0, frameTimer = 0, frameWidth = 0;
  int currentFrame = -1;
  HitMarkPlacement placement;
};
struct HitMarkEndedEvent : EcsEvent {};

}  // namespace game
