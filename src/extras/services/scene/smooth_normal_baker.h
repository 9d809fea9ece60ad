#pragma once

#include "framework/framework.h"

namespace platform {
class Mesh;
}

namespace game {

/// Writes one common normal for each position into the vertex colours of the object's shared mesh. Shaders that push a
/// surface outward then keep hard edges closed.
class SmoothNormalBaker : public Behaviour {
 public:
  int Mode = 1;  // 1: longer where the normals diverge; else of length 1
  bool BakeOnStart = false, BakeRequested = false;
  FIELDS(Behaviour, Mode, BakeOnStart, BakeRequested)

  void Start() override;
  void Update() override;  // once for each request
  void Bake();
  void BakeMesh(Mesh& mesh) const;
};

}  // namespace game
