#pragma once

#include "render/decals/decal_mesh_builder.h"
#include "render/decals/decal_request.h"
#include "render/scenery/mesh_data_cache.h"

namespace game {

/// Beside a mesh collider that takes decals.
class DecalReceiver : public Behaviour {
 public:
  Ref<platform::Renderer> Renderer;  // its materials tell the kinds of the surface
  FIELDS(Behaviour, Renderer)
};

/// Gathers the triangles that a decal can touch.
class DecalProjector {
 public:
  static constexpr std::string_view SkipTag = "NoDecals";  // of a receiver's renderer

  explicit DecalProjector(MeshDataCache& cache) : Cache(cache) {}

  /// Appends those around the request's hit, in the world's space. False when the target has none afterwards.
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
