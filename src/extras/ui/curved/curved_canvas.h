#pragma once

#include "extras/ui/curved/curve_math.h"
#include "extras/ui/input/world_ui_input_module.h"
#include "platform/core/geometry.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Camera;
class Canvas;
}  // namespace platform

namespace game {

/// Shows the canvas of its object bent over a cylinder, a ring or a sphere. Positive angles bend the edges towards the
/// viewer. Every graphic below needs a `CurvedGraphicWarp`: see `AddWarpComponentsToChildren`.
class CurvedCanvas : public UIBehaviour {
  CurveShape shape = CurveShape::Cylinder;
  float quality = 1;
  bool buildColliders = true;
  int angle = 90;
  bool keepProportions = true;
  int verticalAngle = 90;
  float ringFill = 0.5f;
  int ringOuterDiameter = 1000;
  bool ringFlipped = false;

 public:
  bool RaycastEnabled = true;   // off: the pointer does not find it
  bool OwnLayerOnly = true;     // only colliders of its own layer count
  bool UseBoxColliders = true;  // for cylinders, in place of one mesh
  FIELDS(UIBehaviour, shape, quality, buildColliders, angle, keepProportions, verticalAngle, ringFill,
         ringOuterDiameter, ringFlipped, RaycastEnabled, OwnLayerOnly, UseBoxColliders)

  static constexpr int SegmentsPerTurn = 24;

  int Angle() const { return angle; }  // degrees, of the whole width; never 0
  void SetAngle(int value);
  CurveShape Shape() const { return shape; }
  void SetShape(CurveShape value) { Set(shape, value); }
  float Quality() const { return quality; }  // more makes the pieces of the graphics smaller
  void SetQuality(float value) { Set(quality, value); }
  bool KeepProportions() const { return keepProportions; }  // the width becomes the arc, otherwise the chord
  void SetKeepProportions(bool value) { Set(keepProportions, value); }
  int VerticalAngle() const { return verticalAngle; }  // of a sphere that does not keep its proportions
  void SetVerticalAngle(int value) { Set(verticalAngle, value); }
  float RingFill() const { return ringFill; }  // how much of its radius the canvas covers
  void SetRingFill(float value) { Set(ringFill, value); }
  int RingOuterDiameter() const { return ringOuterDiameter; }
  void SetRingOuterDiameter(int value) { Set(ringOuterDiameter, value); }
  bool RingFlipped() const { return ringFlipped; }  // the upper edge lies inside
  void SetRingFlipped(bool value) { Set(ringFlipped, value); }
  bool BuildColliders() const { return buildColliders; }
  void SetBuildColliders(bool value);

  float Radius() const;
  float ComputeRadius() const;
  float SphereVerticalAngle(const Vector2& size) const;
  CurvedSurface Surface(const Vector2& size, float radius) const;
  Vector2 TessellationSize(bool ignoreQuality) const;  // of the largest piece of a bent graphic

  // From the flat canvas to the bent one, in the canvas's own space. Other shapes give zero.
  Vector3 CylinderPoint(const Vector3& point) const;
  Vector3 VerticalCylinderPoint(const Vector3& point) const;
  Vector3 RingPoint(const Vector3& point) const;
  Vector3 SpherePoint(const Vector3& point) const;
  Vector3 CanvasToCurvedLocal(const Vector3& point) const;
  Vector3 CanvasToCurvedWorld(const Vector3& point) const;
  Vector3 CurvedNormal(const Vector3& point) const;  // in the world

  bool RaycastToCanvasSpace(const Ray& ray, Vector2& position) const;
  void Click();
  std::vector<Ref<GameObject>> ObjectsUnderPointer() const;
  std::vector<Ref<GameObject>> ObjectsAtScreenPosition(const Vector2& position, const Ref<Camera>& camera = {}) const;
  std::vector<Ref<GameObject>> ObjectsHitByRay(const Ray& ray) const;

  void Rebuild(int newAngle);
  void MarkWarpsDirty(bool tessellate);
  void RefreshChildGraphics();
  void AddWarpComponentsToChildren() { AddWarpComponentsTo(*GetGameObject()); }
  static void AddWarpComponentsTo(const GameObject& root);

  static WorldUiInputModule::ControlMethods ControlMethod();
  static void SetControlMethod(WorldUiInputModule::ControlMethods value);
  static bool GazeClickEnabled() { return WorldUiInputModule::Instance()->GazeClickEnabled; }
  static void SetGazeClickEnabled(bool value) { WorldUiInputModule::Instance()->GazeClickEnabled = value; }
  static float GazeFillDuration() { return WorldUiInputModule::Instance()->GazeFillDuration(); }
  static void SetGazeFillDuration(float value) { WorldUiInputModule::Instance()->SetGazeFillDuration(value); }
  static float GazeFillDelay() { return WorldUiInputModule::Instance()->GazeFillDelay(); }
  static void SetGazeFillDelay(float value) { WorldUiInputModule::Instance()->SetGazeFillDelay(value); }

  void Awake() override;
  void Start() override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    Rebuild(angle);
  }
  Vector2 CurrentSize() const;
  Vector2 savedSize;
  mutable float radius = 0;  // 0: not known yet
};

/// Adds what bent graphics need to everything below its object.
class CurvedWarpInstaller : public Behaviour {
 public:
  FIELDS(Behaviour)
  void AddWarpComponentsToChildren() { CurvedCanvas::AddWarpComponentsTo(*GetGameObject()); }
};

}  // namespace game
