#pragma once

#include "net/server/game_server.h"

namespace game {

/// Components by the names of their classes, with the values of their fields in order of declaration; those of a list
/// with commas between them. Classes that the game does not have yet are passed over, so the server is always ahead of
/// the features and never waits for them.
class NamedComponents {
 public:
  using Values = std::vector<std::string>;

  NamedComponents& Add(std::string_view name, const Values& values = {});
  NamedComponents& Join(std::string_view group, EntityId key);

  std::vector<ComponentPointer> List;
  std::vector<std::string> Mismatches;  // values that a class has no fields for
};

}  // namespace game
