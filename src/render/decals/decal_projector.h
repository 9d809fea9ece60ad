#pragma once

#include "render/decals/decal_mesh_builder.h"
#include "render/decals/decal_request.h"
#include "render/decals/mesh_data_cache.h"

namespace game {

/// Marks a mesh collider on the same object as a surface for decals.
class DecalReceiver : public Behaviour {
 public:
  Ref<platform::Renderer> Renderer;  // its materials define the kinds of the surface
  FIELDS(Behaviour, Renderer)
};

/// Collects the triangles that a decal can touch.
class DecalProjector {
 public:
  static constexpr std::string_view SkipTag = "NoDecals";  // a receiver whose renderer has this tag gets no decals

  explicit DecalProjector(MeshDataCache& cache) : Cache(cache) {}

  /// Appends the triangles around the hit of the request's ray, in world space. Returns false if `target` has none
  /// afterwards.
  bool Project(const DecalRequest& request, DecalMeshBuilder& target);

  static std::vector<Ref<Collider>> OverlapVolume(const DecalRequest& request);
  static bool TryGetMesh(const Ref<Collider>& collider, Ref<Mesh>& mesh);
  static bool TryGetReceiverRenderer(const GameObject& object, Ref<Renderer>& renderer);
  static bool TriangleNearSphere(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& centre,
                                 float radius);

 private:
  void Gather(const DecalRequest& request, const Transform& space, const Ref<Mesh>& mesh, const Ref<Renderer>& renderer,
              DecalMeshBuilder& target);

  MeshDataCache& Cache;
};

}  // namespace game
