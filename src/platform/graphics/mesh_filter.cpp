/*
 * Copies a shared mesh the first time Mesh() is called, and returns that same copy until
 * SetSharedMesh assigns another mesh.
 */
#include "platform/graphics/mesh_filter.h"

#include "platform/core/game_object.h"

namespace platform {

Ref<Mesh> MeshFilter::Mesh() {
  if (mesh && !isOwn) {
    auto source = mesh;
    mesh = Instantiate(source);
    mesh->SetName(source->Name() + " (own)");
    isOwn = true;
  }
  return mesh;
}

void MeshFilter::SetSharedMesh(const Ref<platform::Mesh>& value) {
  mesh = value;
  isOwn = value && !value->IsContent() && !GetGameObject()->IsPrefab();
}

}  // namespace platform
