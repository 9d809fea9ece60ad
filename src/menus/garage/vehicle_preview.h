#pragma once

#include "framework/event.h"
#include "model/vehicle/shown_vehicle.h"

namespace platform {
class Camera;
class Light;
class RenderTexture;
}  // namespace platform

namespace game {

/// Asks for a picture of a vehicle. The strings are names of assets.
struct PreviewRequest : EcsEvent {
  std::string PartA, PartB, PaintA, PaintB;  // hull, turret, and their paints
  bool UseViewA = false;                     // a close-up
  FIELDS(EcsEvent, PartA, PartB, PaintA, PaintB, UseViewA)
  Ref<RenderTexture> Texture;  // the answer; valid until the next request
};

/// On the prefab of the vehicle in a picture: the names of the parts' assets.
class PreviewPartsHolder : public Behaviour {
 public:
  std::string PartA, PartB, PaintA, PaintB;
  FIELDS(Behaviour, PartA, PartB, PaintA, PaintB)
  const std::string& NameOf(ShownPart part) const;
};
/// On a child of the `PreviewPartsHolder`: the place for one part.
class PreviewPart : public Behaviour, public IComponent {
 public:
  ShownPart Role = ShownPart::Hull;
  FIELDS(Behaviour, Role)
};
/// On a part's object: the layer for the object and all objects below it.
class PreviewLayer : public Behaviour {
 public:
  int Layer = 0;
  FIELDS(Behaviour, Layer)
};

class PreviewCamera : public Behaviour {
 public:
  Vector3 PositionA{-4.041f, 0.481f, 8.276f}, RotationA{-8.188f, -219.687f, 0.818f};
  Vector3 PositionB{-13.4f, 4.17f, 18.58f}, RotationB{9.449f, -219.436f, 0.811f};
  float FieldOfViewA = 70, FieldOfViewB = 40;
  FIELDS(Behaviour, PositionA, RotationA, PositionB, RotationB, FieldOfViewA, FieldOfViewB)
  Ref<platform::Camera> Camera;

  void ApplyViewA() { ApplyView(PositionA, RotationA, FieldOfViewA); }
  void ApplyViewB() { ApplyView(PositionB, RotationB, FieldOfViewB); }
  void SetTargetTexture(const Ref<RenderTexture>& texture);
  void Awake() override;

 private:
  void ApplyView(const Vector3& position, const Vector3& rotation, float fieldOfView);
};

/// Takes pictures of vehicles in a studio, a room that the player never sees.
class VehiclePreviewRenderer : public Behaviour, public IComponent {
 public:
  Ref<Transform> PreviewRoot;
  Ref<GameObject> PreviewPrefab;
  Ref<PreviewCamera> PreviewCameraRef;
  FIELDS(Behaviour, PreviewRoot, PreviewPrefab, PreviewCameraRef)
  Ref<Light> PreviewLight;

  void Show(const PreviewRequest& request);  // renders into the request's texture
  void Hide();
  static void ApplyPaint(const Ref<GameObject>& partA, const Ref<GameObject>& partB, const Ref<GameObject>& paintA,
                         const Ref<GameObject>& paintB);
  static void SetLayerFromComponent(const Ref<GameObject>& object);
  static void SetLayerRecursively(const Ref<GameObject>& object, int layer);
  void Awake() override;

 private:
  Ref<RenderTexture> texture;
};

/// On a view that shows a picture by the VehiclePreviewRenderer. When the view is removed, the renderer hides the
/// vehicle.
struct PreviewPicture : Behaviour, IComponent {};

void BuildVehiclePreviewStudio(GameObject& object);

}  // namespace game
