/*
 * Builds small scenes for rendering tests and compares their geometry. Grid makes a flat mesh,
 * Shown puts a mesh into the scene with a renderer, and Wall joins the two and adds what a decal
 * needs to hit it. AreaSeenFrom and RangeOf then measure the vertices that a test gets back, and
 * EXPECT_CLOSE compares vectors and colours with a tolerance.
 */
#pragma once

#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"
#include "render/decals/decal_projector.h"

// The expected value is variadic because the commas in something like Vector3(1, 2, 3) or a braced
// list would otherwise split it. Its type picks the version of AreClose.
#define EXPECT_CLOSE(actual, ...) EXPECT_PRED2(test::AreClose<decltype(__VA_ARGS__)>, actual, (__VA_ARGS__))

namespace platform {

template <class T>
  requires std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4> ||
           std::is_same_v<T, Color>
void PrintTo(const T& value, std::ostream* out) {
  *out << value.ToText("F4");
}

}  // namespace platform

namespace test {

using namespace game;

// T can't be deduced from these parameters, so the caller has to name it, as the macro does with
// decltype.
template <class T>
bool AreClose(const std::remove_cvref_t<T>& a, const std::remove_cvref_t<T>& b) {
  if constexpr (std::is_same_v<std::remove_cvref_t<T>, Color>) {
    return Vector4::Distance(a, b) < 0.006f;  // textures store their colours in bytes
  } else {
    return (a - b).Magnitude() < 2e-4f;
  }
}

inline Ref<Material> PlainMaterial() {
  static const std::string name = "TestScenery";
  // Defines the shader only if no shader of that name is found, while each call returns a new
  // material.
  if (!Shader::Find(name))
    Shader::Define({.Name = name, .Properties = {{MeshDataCache::ValueProperty, PropertyKind::Float}}});
  return New<Material>(Shader::Find(name));
}

/// Returns a grid of cells around the origin at y = 0, facing up. The first UV set runs from 0 to 1, the second from 0
/// to 0.5.
inline Ref<Mesh> Grid(int cells, float size) {
  MeshData data;
  std::vector<int> triangles;
  for (int x = 0; x <= cells; ++x) {
    for (int z = 0; z <= cells; ++z) {
      // Vertices run along z first, so a + 1 is the next in z and c the same place in the next
      // column. For one cell, the triangles are 0, 1, 3 and 0, 3, 2, whose cross products point
      // up. The last row and column start no cell.
      const int a = x * (cells + 1) + z, c = a + cells + 1;
      if (x < cells && z < cells) triangles.insert(triangles.end(), {a, a + 1, c + 1, a, c + 1, c});
      data.Uv.push_back(Vector2(x, z) / cells);
      data.Uv2.push_back(data.Uv.back() / 2);
      data.Vertices.push_back(Vector3(data.Uv.back().X - 0.5f, 0, data.Uv.back().Y - 0.5f) * size);
    }
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(data.Vertices);
  mesh->SetNormals(std::vector(data.Vertices.size(), Vector3::Up));
  mesh->SetTangents(std::vector(data.Vertices.size(), Vector4(1, 0, 0, 1)));
  mesh->SetUv(data.Uv);
  mesh->SetUv2(data.Uv2);
  mesh->SetTriangles(triangles);
  return mesh;
}

inline Ref<MeshRenderer> Shown(const Ref<Mesh>& mesh, const Vector3& position = {},
                               const Ref<Material>& material = {}) {
  Ref<GameObject> object = GameObject::Create("Scenery");
  object->GetTransform()->SetPosition(position);
  object->AddComponent<MeshFilter>()->SetSharedMesh(mesh);
  Ref<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
  renderer->SetSharedMaterial(material ? material : PlainMaterial());
  return renderer;
}

/// A square of 10 m that receives decals. By default, it faces -z.
inline Ref<MeshRenderer> Wall(const Vector3& centre, const Vector3& euler = {-90, 0, 0}) {
  Ref<Mesh> mesh = Grid(1, 10);
  Ref<MeshRenderer> renderer = Shown(mesh, centre);
  GameObject& wall = *renderer->GetGameObject();
  wall.Layer = 23;
  wall.GetTransform()->SetEulerAngles(euler);
  wall.AddComponent<MeshCollider>()->SharedMesh = mesh;
  // The renderer, collider and receiver belong to the same object, and the collider uses the very
  // mesh that is shown.
  wall.AddComponent<DecalReceiver>()->Renderer = renderer;
  return renderer;
}

/// Returns the area of the triangles that face this side, minus that of those that face away.
inline float AreaSeenFrom(const Vector3& side, const std::vector<Vector3>& vertices, std::span<const int> triangles) {
  // Half the cross product has the length of the triangle's area, and its sign against the side
  // follows from the winding. The side must have length 1. A wall of 10 m gives 2 * 50 = 100 from
  // the front and -100 from behind.
  float area = 0;
  for (std::size_t i = 0; i < triangles.size(); i += 3) {
    const Vector3& first = At(vertices, triangles[i]);
    area += Vector3::Dot(Vector3::Cross(At(vertices, triangles[i + 1]) - first, At(vertices, triangles[i + 2]) - first),
                         side) /
            2;
  }
  return area;
}

template <class V>
std::pair<V, V> RangeOf(const std::vector<V>& values) {
  // Starts from the first value, not from zero, so a range far from the origin stays exact. The
  // list must not be empty.
  std::pair range(At(values, 0), values[0]);
  for (const V& value : values) range = {V::Min(range.first, value), V::Max(range.second, value)};
  return range;
}

}  // namespace test
