#pragma once

#include "framework/framework.h"

namespace game {

/// Gives all meshes below the objects with its tag a twin that only casts shadows. While it exists, the key L switches
/// shaders between little and much detail.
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
