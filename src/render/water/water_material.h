/*
 * Names what water code and water shaders share, and declares helpers that switch keywords and
 * look up a surface's material. Keywords come in groups of which one is meant to be on, so they
 * are switched through Choose or UseMode rather than singly.
 */
#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Shader properties of water.
struct WaterShaderIds {
  static inline const PropertyId Reflection = "_Reflection", Refraction = "_Refraction";
  static inline const PropertyId ReflectionColor = "_ReflectionColor", SunDirection = "_SunDirection";
  static inline const PropertyId TerrainDepth = "_TerrainDepth", TerrainScale = "_TerrainScale";
  static inline const PropertyId WaveSpeed = "_WaveSpeed", WaveScale = "_WaveScale";
  static inline const PropertyId WaveOffset = "_WaveOffset", WaveScales = "_WaveScales";
  static inline const std::string ModeTag = "WaterMode";  // "Reflective" or "Refractive"
};

/// Global keywords of the water shaders.
struct WaterKeywords {
  // The values are indices into Modes, so both must keep the same order.
  enum : int { Simple, Reflective, Refractive };
  static inline const std::array<std::string, 3> Modes{"WATER_SIMPLE", "WATER_REFLECTIVE", "WATER_REFRACTIVE"};
  static inline const std::string Depth = "WATER_DEPTH_ON", NoDepth = "WATER_DEPTH_OFF";
  static inline const std::string First = "WATER_FLAT", Second = "WATER_DISPLACED";

  static void Choose(const std::string& on, const std::string& off);
  static void UseMode(int mode);
  static void UseFirst() { Choose(First, Second); }
  static void UseSecond() { Choose(Second, First); }
  // Reads the state at the moment of the call; call it again after the behaviour is enabled or
  // disabled.
  static void ApplyForBehaviour(const Behaviour& behaviour) { behaviour.Enabled() ? UseSecond() : UseFirst(); }
};

/// Finds and prepares the material of a water surface.
struct WaterMaterial {
  static Ref<Material> Of(const ComponentSearch& water);
  static bool IsBeingShown(const Behaviour& water);
};

}  // namespace game
