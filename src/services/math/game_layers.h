#pragma once

#include "services/math/bit_mask.h"

namespace game {

/// Lists the numbers of the engine's layers that the game uses. Code refers to them by their index.
inline constexpr std::array GameLayers{0,  1,  2,  4,  5,  8,  9,  10, 11, 14, 15, 16, 17,
                                       18, 20, 22, 23, 24, 25, 26, 28, 29, 30, 2,  2};

/// Names the layers by the objects on them.
struct ObjectLayers {
  static constexpr int Unseen = GameLayers[2];  // ignored by rays
  static constexpr int Display = GameLayers[4];
  static constexpr int LostTurrets = GameLayers[5];
  static constexpr int ContactSounds = GameLayers[6];
  static constexpr int Debris = GameLayers[7];
  static constexpr int Ground = GameLayers[8];    // ground and walls
  static constexpr int Triggers = GameLayers[9];  // detect objects on the layer `TriggerProxies`
  static constexpr int GroundParts = GameLayers[10];
  static constexpr int Ghosts = GameLayers[11];  // detect objects on the layer `Zones`
  static constexpr int Zones = GameLayers[12];
  static constexpr int Targets = GameLayers[13];
  static constexpr int Vehicles = GameLayers[14];
  static constexpr int Shapes = GameLayers[15];
  static constexpr int Surfaces = GameLayers[16];
  static constexpr int GhostTargets = GameLayers[17];
  static constexpr int TriggerProxies = GameLayers[19];
  static constexpr int Details = GameLayers[21];

  // Layers of the menu, which has no ground.
  static constexpr int ShowroomFloor = GameLayers[0];
  static constexpr int ShownVehicle = GameLayers[8];
  static constexpr int Studio = GameLayers[20];
  static constexpr int ShownItem = GameLayers[22];
};

/// Lists the masks for rays and other queries. Code refers to them by their index: `GameLayerMasks[0]` is the ground.
inline constexpr std::array<int, 14> GameLayerMasks = [] {
  std::array<int, 14> masks{};
  masks[0] = BitMask::FromBits({GameLayers[8]});      // ground and walls
  masks[1] = BitMask::FromBits({GameLayers[16]});     // visible surfaces, for marks and decals
  masks[2] = BitMask::FromBits({GameLayers[14]});     // vehicles
  masks[3] = BitMask::Set(masks[0], GameLayers[16]);  // masks 0 and 1
  masks[4] = BitMask::Set(masks[0], GameLayers[14]);  // masks 0 and 2
  masks[5] = masks[0];
  masks[6] = masks[3];
  masks[7] = BitMask::SetAll(masks[1], {GameLayers[13]});   // what shots hit: mask 1 and targets
  masks[8] = BitMask::FromBits({GameLayers[13]});           // targets
  masks[9] = BitMask::SetAll(masks[7], {GameLayers[17]});   // mask 7 and ghost targets
  masks[10] = BitMask::Clear(masks[9], GameLayers[16]);     // mask 9 without mask 1
  masks[11] = BitMask::Set(masks[10], GameLayers[8]);       // masks 10 and 0
  masks[12] = BitMask::SetAll(masks[1], {GameLayers[15]});  // mask 1 and the outer shapes of vehicles
  masks[13] = BitMask::FromBits({GameLayers[14], GameLayers[8]});
  return masks;
}();

/// Names the masks by their use.
struct LayerMasks {
  static constexpr int Ground = GameLayerMasks[0];    // surfaces that vehicles drive on
  static constexpr int Surfaces = GameLayerMasks[1];  // visible surfaces of the map
  static constexpr int Vehicles = GameLayerMasks[2];  // bodies of vehicles, which collide with each other
  static constexpr int Targets = GameLayerMasks[8];   // the parts of vehicles that shots hit
  static constexpr int GroundAndSurfaces = GameLayerMasks[3];
  static constexpr int GroundAndVehicles = GameLayerMasks[4];
  static constexpr int SurfacesAndTargets = GameLayerMasks[7];
  static constexpr int SurfacesTargetsAndGhosts = GameLayerMasks[9];
  static constexpr int SurfacesAndShapes = GameLayerMasks[12];  // with the outer shapes of vehicles
};

}  // namespace game
