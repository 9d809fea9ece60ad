#pragma once

#include "framework/entity.h"

namespace game {

/// Returns the ids of configured entities. An id is given in the configuration, or calculated from the path, so it is
/// the same on every machine.
struct ConfigEntityIds {
  static std::int32_t IdForPath(std::string_view path);
};

/// Creates the entities that the configuration lists.
class ConfiguredEntityLoader {
 public:
  static constexpr std::string_view RootPath = "entities", ListKey = "list";
  void Load();  // entries without a document are ignored
  static std::int32_t IdForPath(std::string_view path) { return ConfigEntityIds::IdForPath(path); }
};

}  // namespace game
