#pragma once

#include "framework/framework.h"

namespace platform {
class Mesh;
}

namespace game {

/// Stores a common normal for each position in the vertex colours of the object's shared mesh. Shaders that move a
/// surface outwards then leave no gaps at hard edges.
class SmoothNormalBaker : public Behaviour {
 public:
  int Mode = 1;  // 1 makes normals longer where they diverge; other values give them the length 1
  bool BakeOnStart = false, BakeRequested = false;
  FIELDS(Behaviour, Mode, BakeOnStart, BakeRequested)

  void Start() override;
  void Update() override;  // runs once for each request
  void Bake();
  void BakeMesh(Mesh& mesh) const;
};

}  // namespace game
