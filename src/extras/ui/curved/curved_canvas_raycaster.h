#pragma once

#include "framework/framework.h"
#include "platform/ui/raycaster.h"

namespace platform {
class Mesh;
}

namespace game {

class CurvedCanvas;

/// Finds the graphics under the pointer on a bent canvas: casts a ray at colliders of the bent surface, and converts
/// the hit to a position on the flat canvas.
class CurvedCanvasRaycaster : public GraphicRaycaster {
 public:
  using Requires = Needs<Canvas>;
  bool DebugDraw = false;
  bool StrictHits = true;  // objects in front of the canvas hide it
  FIELDS(GraphicRaycaster, DebugDraw, StrictHits)

  void Raycast(PointerEventData& data, std::vector<RaycastResult>& results) override;

  /// Finds where a ray hits the surface, on the flat canvas or on the screen. Returns false and zero if it misses.
  bool Hit(const Ray& ray, Vector2& position, bool canvasSpace) const;
  std::vector<Ref<GameObject>> ObjectsHitByRay(const Ray& ray) const;  // sorted from front to back
  std::vector<Ref<GameObject>> ObjectsAtScreenPosition(const Vector2& position, const Ref<Camera>& camera = {}) const;
  std::vector<Ref<GameObject>> ObjectsUnderPointer() const;
  void Click();  // clicks all objects under the pointer
  static bool ShouldStartDrag(const Vector2& pressed, const Vector2& now, float threshold, bool useThreshold);
  void ResetGazeTimer();

  void CreateColliders();
  void RebuildColliders() { CreateColliders(); }
  Ref<GameObject> ColliderContainer() const { return colliderContainer; }  // parent of the box colliders

  void Awake() override;
  void Start() override { CreateColliders(); }
  void Update() override;

 private:
  Ray PointerRay(const PointerEventData& data, bool& selects) const;
  int HitLayerMask() const;
  bool IsSurface(const GameObject& hit) const;
  Vector2 FlatPosition(const Vector3& local) const;
  Vector2 FlatOnRing(const Vector3& local) const;
  Vector2 FlatOnSphere(const Vector3& local) const;
  void UpdateSelection(PointerEventData& data);

  void ProcessGaze();
  std::vector<Ref<GameObject>> SelectablesUnderPointer() const;

  std::array<Vector3, 4> LocalCorners() const;  // bottom left, top left, top right, bottom right
  int PointsAlongBend() const;
  Vector3 Bend(const Vector3& point, bool vertical) const;
  Ref<GameObject> CreateBoxColliders(bool vertical);
  Ref<Mesh> CreateCylinderColliderMesh(bool vertical) const;
  Ref<Mesh> CreateSphereColliderMesh() const;
  void SetupMeshCollider(const Ref<Mesh>& mesh);

  Ref<Canvas> canvas;
  Ref<CurvedCanvas> settings;
  std::shared_ptr<std::vector<Ref<GameObject>>> objectsUnderPointer;
  Vector2 lastPosition;
  Ref<GameObject> colliderContainer;
  std::vector<Ref<GameObject>> gazeCurrent, gazePrevious;
  float gazeStart = 0;  // time at which the gaze reached its object, in seconds
  bool gazeClicked = false, pointerUpdated = false;
};

}  // namespace game
