#pragma once

#include "framework/framework.h"
#include "platform/graphics/mesh.h"

namespace game {

/// The shape of a mesh before something bends it.
struct MeshSnapshot {
  Ref<platform::Mesh> Mesh;
  std::vector<Vector3> Vertices, Normals;

  explicit MeshSnapshot(const Ref<platform::Mesh>& mesh)
      : Mesh(mesh), Vertices(mesh->Vertices()), Normals(mesh->Normals()) {}
  void Restore() const;
};

}  // namespace game
