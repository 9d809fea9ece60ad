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

/// Shows the canvas on its object bent to a cylinder, a ring or a sphere. Positive angles bend the edges towards the
/// viewer. Every graphic below needs a `CurvedGraphicWarp`, which `AddWarpComponentsToChildren` adds.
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
  bool RaycastEnabled = true;   // false: the pointer ignores the canvas
  bool OwnLayerOnly = true;     // ignores colliders of other layers
  bool UseBoxColliders = true;  // for cylinders; false uses one mesh collider
  FIELDS(UIBehaviour, shape, quality, buildColliders, angle, keepProportions, verticalAngle, ringFill,
         ringOuterDiameter, ringFlipped, RaycastEnabled, OwnLayerOnly, UseBoxColliders)

  static constexpr int SegmentsPerTurn = 24;

  int Angle() const { return angle; }  // degrees that the whole width covers; never 0
  void SetAngle(int value);
  CurveShape Shape() const { return shape; }
  void SetShape(CurveShape value) { Set(shape, value); }
  float Quality() const { return quality; }  // higher values divide graphics into smaller pieces
  void SetQuality(float value) { Set(quality, value); }
  bool KeepProportions() const { return keepProportions; }  // true: the width is the arc; false: the chord
  void SetKeepProportions(bool value) { Set(keepProportions, value); }
  int VerticalAngle() const { return verticalAngle; }  // for spheres without KeepProportions
  void SetVerticalAngle(int value) { Set(verticalAngle, value); }
  float RingFill() const { return ringFill; }  // share of the radius that the canvas covers
  void SetRingFill(float value) { Set(ringFill, value); }
  int RingOuterDiameter() const { return ringOuterDiameter; }
  void SetRingOuterDiameter(int value) { Set(ringOuterDiameter, value); }
  bool RingFlipped() const { return ringFlipped; }  // true: the upper edge is on the inside
  void SetRingFlipped(bool value) { Set(ringFlipped, value); }
  bool BuildColliders() const { return buildColliders; }
  void SetBuildColliders(bool value);

  float Radius() const;
  float ComputeRadius() const;
  float SphereVerticalAngle(const Vector2& size) const;
  CurvedSurface Surface(const Vector2& size, float radius) const;
  Vector2 TessellationSize(bool ignoreQuality) const;  // largest size of a piece of a bent graphic

  // Convert points of the flat canvas to a bent one, in the canvas's local space. Functions that name a shape use that
  // shape, the other functions use the canvas's own.
  Vector3 CylinderPoint(const Vector3& point) const;
  Vector3 VerticalCylinderPoint(const Vector3& point) const;
  Vector3 RingPoint(const Vector3& point) const;
  Vector3 SpherePoint(const Vector3& point) const;
  Vector3 CanvasToCurvedLocal(const Vector3& point) const;
  Vector3 CanvasToCurvedWorld(const Vector3& point) const;
  Vector3 CurvedNormal(const Vector3& point) const;  // in world space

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
  mutable float radius = 0;  // 0 until it is calculated
};

/// Adds the components that bent graphics need to everything below its object.
class CurvedWarpInstaller : public Behaviour {
 public:
  FIELDS(Behaviour)
  void AddWarpComponentsToChildren() { CurvedCanvas::AddWarpComponentsTo(*GetGameObject()); }
};

}  // namespace game
