#pragma once

#include "framework/framework.h"
#include "platform/graphics/mesh.h"

namespace game {

/// A copy of a mesh's shape before it is deformed.
struct MeshSnapshot {
  Ref<platform::Mesh> Mesh;
  std::vector<Vector3> Vertices, Normals;

  explicit MeshSnapshot(const Ref<platform::Mesh>& mesh)
      : Mesh(mesh), Vertices(mesh->Vertices()), Normals(mesh->Normals()) {}
  void Restore() const;
};

}  // namespace game
