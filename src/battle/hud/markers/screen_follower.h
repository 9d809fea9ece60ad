#pragma once

#include "framework/component.h"
#include "framework/node.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"

namespace game {

class IEntity;

/// On the canvas that stands in the world: all markers there are measured by its scale, so they grow with the display.
struct WorldCanvasComponent : Behaviour, IComponent {
  static float PixelsPerUnit();  // 1 at a height of 1080
  void Update() override { GetTransform()->SetLocalScale(Vector3::One / PixelsPerUnit()); }
};

/// A marker above something in the world: upright on the screen, of constant size, on whole pixels.
class ScreenFollower : public Behaviour, public IComponent {
 public:
  using Requires = Needs<platform::CanvasGroup>;
  float HeightOffset = 2;                                 // metres above what it follows; 1.2 once it has content
  float FadeInRate = 0.2f, FadeOutRate = 0.2f;            // alpha per second
  bool Pinned = false;                                    // seen from any distance
  Ref<EntityBehaviour> PrimaryContent, SecondaryContent;  // prefabs
  Ref<Graphic> TintGraphic;
  FIELDS(Behaviour, HeightOffset, FadeInRate, FadeOutRate, Pinned, PrimaryContent, SecondaryContent, TintGraphic)

  platform::Color Color() const { return TintGraphic->Color(); }
  void SetColor(const platform::Color& value) { TintGraphic->SetColor(value); }
  const Ref<platform::CanvasGroup>& CanvasGroup();
  float Alpha() { return CanvasGroup()->Alpha; }
  void SetAlpha(float value) { CanvasGroup()->Alpha = value; }
  const Ref<platform::Camera>& Camera();  // the main one

  void ShowPrimaryContent(IEntity& entity) { InstantiateContent(PrimaryContent)->AttachEntity(entity); }
  void ShowSecondaryContent(IEntity& entity) { InstantiateContent(SecondaryContent)->AttachEntity(entity); }
  Ref<EntityBehaviour> InstantiateContent(const Ref<EntityBehaviour>& prefab);
  void RaiseContent(float height) const;  // above its own place

 private:
  Ref<platform::CanvasGroup> cachedGroup;
  Ref<platform::Camera> cachedCamera;
  Ref<EntityBehaviour> content;
};

struct FollowerDistanceComponent : PlainComponent {
  float SqrCameraDistance = 0;  // after this frame's placement
  Vector3 LastScreenPoint;      // in whole pixels; stays while the marker trembles
  FIELDS(PlainComponent, SqrCameraDistance, LastScreenPoint)
  float Roof = 0;  // pixels from there up to the roof, above which the name stands
  float Lift = 0;  // and farther up, to leave nearer markers free
  bool HasRoom = true, IsAimedAt = false;
  Vector2 AboveRoof() const { return {LastScreenPoint.X, LastScreenPoint.Y + Roof}; }
};

struct WorldLabelScaler {
  /// Scales the target so that one unit of it covers a pixel, on a canvas with the scale of the reference.
  static void MatchScreenPixels(const Transform& reference, Transform& target, const Camera& camera);
};

}  // namespace game
