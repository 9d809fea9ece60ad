#pragma once

#include "framework/framework.h"

namespace game {

/// Creates a copy of all meshes below the objects with its tag; the copies only cast shadows. While the component
/// exists, the key L switches shaders between low and high detail.
class TaggedShadowCasters : public Behaviour {
 public:
  static constexpr std::string_view CasterTag = "ShadowCaster";
  static inline PerRun<bool> LowLodMode = false;

  void Start() override { CreateShadowTwins(); }
  void Update() override { UpdateLodKey(); }
  static void CreateShadowTwins();
  static void UpdateLodKey();
};

}  // namespace game
