#pragma once

#include "framework/framework.h"

namespace game {

/// What the places of a map sound like. For the build functions of maps.
struct MapSounds {
  struct Place {
    std::string Clip;
    Vector3 Centre, Size;  // metres
  };
  static void Add(GameObject& map, const std::string& elsewhere, const std::vector<Place>& places);
};

}  // namespace game
