/*
 * Averages the normals of vertices that share a position and writes the result into the vertex
 * colours of the mesh. Start and Update trigger Bake, which checks that a mesh exists and passes
 * it to BakeMesh. The mesh is the shared one, so the new colours replace the old ones for every
 * object that uses it.
 */
#include "extras/services/scene/smooth_normal_baker.h"

#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"

namespace game {

void SmoothNormalBaker::Start() {
  if (BakeOnStart) Bake();
}

void SmoothNormalBaker::Update() {
  if (std::exchange(BakeRequested, false)) Bake();
}

void SmoothNormalBaker::Bake() {
  const Ref<GameObject> object = GetGameObject();
  const Ref<MeshFilter> filter = GetComponent<MeshFilter>();
  if (!filter) return Debug::LogError("Cannot bake smooth normals: the object has no mesh filter", object);
  const Ref<Mesh> mesh = filter->SharedMesh();
  if (!mesh) return Debug::LogError("Cannot bake smooth normals: the mesh filter has no mesh", object);
  BakeMesh(*mesh);
  Debug::Log("Baked smooth normals into " + mesh->Name(), object);
}

void SmoothNormalBaker::BakeMesh(Mesh& mesh) const {
  // The root of this value is about 0.00001, the distance below which two vertices count as one
  // position.
  constexpr float samePlace = 9.9999994e-11f;  // squared distance
  const std::vector<Vector3> positions = mesh.Vertices(), normals = mesh.Normals();
  std::vector<Color> colors(normals.size());

  std::vector<std::vector<std::size_t>> groups;
  for (std::size_t i = 0; i < positions.size(); ++i) {
    // A vertex is compared with the first member of each group only, so a group cannot creep along
    // a chain of close vertices. The search is linear in the number of groups, which makes large
    // meshes slow to bake.
    auto group = std::find_if(groups.begin(), groups.end(), [&](const std::vector<std::size_t>& members) {
      return (positions[i] - positions[members.front()]).SqrMagnitude() < samePlace;
    });
    (group == groups.end() ? groups.emplace_back() : *group).push_back(i);
  }

  for (const std::vector<std::size_t>& members : groups) {
    Vector3 sum;
    for (std::size_t i : members) sum += At(normals, i);
    Vector3 average = sum.Normalized();
    if (Mode == 1) {
      // Moving a corner along the average has to move all its faces by the same distance.
      float cosine = 0;
      // The mean cosine tells how far the normals spread from their average. On a flat surface it
      // is 1 and the stored length is 0.5. At a cube corner with three perpendicular normals it is
      // about 0.577, so the length becomes about 0.866, and the shift along each normal is again
      // 0.866 * 0.577 = 0.5.
      for (std::size_t i : members) cosine += Vector3::Dot(normals[i], average);
      cosine /= static_cast<float>(members.size());
      if (cosine > 0) average *= 0.5f / cosine;  // opposite normals have no common direction
    }
    // Each member of the group gets the same value, so duplicated corners move together.
    // Components are stored with their sign, not mapped to the range 0 to 1.
    for (std::size_t i : members) colors[i] = {average.X, average.Y, average.Z, 1};
  }
  mesh.SetColors(std::move(colors));
}

}  // namespace game
