#pragma once

#include "framework/framework.h"

namespace game {

/// What can stand on a map, beside vehicles. For the build functions of maps.
struct BattleObjectPrefabs {
  /// Gives the map's root a library with everything that the game itself knows by its key.
  static void AddLibrary(GameObject& map);

  // What a server names for a box: its model, and what all boxes of its kind have.
  static Ref<GameObject> Crate();
  static Ref<GameObject> CrateKind();
};

}  // namespace game
