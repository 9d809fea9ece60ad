#pragma once

#include "framework/framework.h"

namespace game {

/// Builds the objects on a map, except for vehicles. Functions that build a map use this class.
struct BattleObjectPrefabs {
  /// Gives the map's root a library with all prefabs that the game finds by their keys.
  static void AddLibrary(GameObject& map);

  // The server names two prefabs for a box: its model, and the parts that all boxes of its kind have.
  static Ref<GameObject> Crate();
  static Ref<GameObject> CrateKind();
};

}  // namespace game
