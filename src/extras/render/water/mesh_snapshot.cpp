/*
 * Writes the saved vertices and normals back into the same mesh.
 */
#include "extras/render/water/mesh_snapshot.h"

namespace game {

void MeshSnapshot::Restore() const {
  Mesh->SetVertices(Vertices);
  Mesh->SetNormals(Normals);
}

}  // namespace game
