#pragma once

#include "framework/framework.h"

namespace game {

/// Adds background sounds to the places of a map. For the build functions of maps.
struct MapSounds {
  struct Place {
    std::string Clip;
    Vector3 Centre, Size;  // metres
  };
  static void Add(GameObject& map, const std::string& elsewhere, const std::vector<Place>& places);
};

}  // namespace game
