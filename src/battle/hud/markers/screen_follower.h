#pragma once

#include "framework/component.h"
#include "framework/node.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"

namespace game {

class IEntity;

/// On the canvas in the world. The scale of the canvas defines the size of its markers, so they grow with the screen.
struct WorldCanvasComponent : Behaviour, IComponent {
  static float PixelsPerUnit();  // 1 for a screen height of 1080
  void Update() override { GetTransform()->SetLocalScale(Vector3::One / PixelsPerUnit()); }
};

/// A marker above an object in the world: upright, with a constant size on the screen, aligned to whole pixels.
class ScreenFollower : public Behaviour, public IComponent {
 public:
  using Requires = Needs<platform::CanvasGroup>;
  // Metres above the vehicle's position; 1.2 once the marker has content.
  float HeightOffset = 2;
  float FadeInRate = 0.2f, FadeOutRate = 0.2f;            // alpha per second
  bool Pinned = false;                                    // visible from any distance
  Ref<EntityBehaviour> PrimaryContent, SecondaryContent;  // prefabs
  Ref<Graphic> TintGraphic;
  FIELDS(Behaviour, HeightOffset, FadeInRate, FadeOutRate, Pinned, PrimaryContent, SecondaryContent, TintGraphic)

  platform::Color Color() const { return TintGraphic->Color(); }
  void SetColor(const platform::Color& value) { TintGraphic->SetColor(value); }
  const Ref<platform::CanvasGroup>& CanvasGroup();
  float Alpha() { return CanvasGroup()->Alpha; }
  void SetAlpha(float value) { CanvasGroup()->Alpha = value; }
  const Ref<platform::Camera>& Camera();  // the main camera

  void ShowPrimaryContent(IEntity& entity) { InstantiateContent(PrimaryContent)->AttachEntity(entity); }
  void ShowSecondaryContent(IEntity& entity) { InstantiateContent(SecondaryContent)->AttachEntity(entity); }
  Ref<EntityBehaviour> InstantiateContent(const Ref<EntityBehaviour>& prefab);
  float Width() const;                    // of the content, in pixels at a screen height of 1080
  void RaiseContent(float height) const;  // moves the content up from the marker's position

 private:
  Ref<platform::CanvasGroup> cachedGroup;
  Ref<platform::Camera> cachedCamera;
  Ref<EntityBehaviour> content;
};

struct FollowerDistanceComponent : PlainComponent {
  float SqrCameraDistance = 0;  // updated when the marker is placed in each frame
  Vector3 LastScreenPoint;      // in whole pixels; movements of about one pixel are ignored
  FIELDS(PlainComponent, SqrCameraDistance, LastScreenPoint)
  float Roof = 0;  // pixels from `LastScreenPoint` up to the vehicle's roof; the name is above the roof
  float Lift = 0;  // additional pixels upwards, so that nearer markers stay visible
  bool HasRoom = true, IsAimedAt = false;
  Vector2 AboveRoof() const { return {LastScreenPoint.X, LastScreenPoint.Y + Roof}; }
};

struct WorldLabelScaler {
  /// Scales `target` so that one of its units covers one pixel, on a canvas with the scale of `reference`.
  static void MatchScreenPixels(const Transform& reference, Transform& target, const Camera& camera);
};

}  // namespace game
