#pragma once

#include "platform/core/core.h"
#include "platform/graphics/mesh.h"

constexpr float MapSide = 448;  // metres

/// Creates a map of 224 x 224 cells with two triangles each.
inline platform::Ref<platform::Mesh> HillMesh(float (*height)(float x, float z)) {
  constexpr int cells = 224;
  std::vector<platform::Vector3> points;
  std::vector<int> triangles;
  for (int row = 0; row <= cells; ++row) {
    for (int column = 0; column <= cells; ++column) {
      float x = (column / float(cells) - 0.5f) * MapSide, z = (row / float(cells) - 0.5f) * MapSide;
      points.emplace_back(x, height(x, z), z);
      if (row == cells || column == cells) continue;
      int a = row * (cells + 1) + column, b = a + 1, c = a + cells + 1, d = c + 1;
      triangles.insert(triangles.end(), {a, c, b, b, c, d});
    }
  }
  auto mesh = platform::New<platform::Mesh>();
  mesh->SetVertices(points);
  mesh->SetTriangles(triangles);
  return mesh;
}
