#pragma once

#include "framework/entity.h"

namespace game {

/// The ids of entities that the configuration declares: given there, or made from the path, the same on every machine.
struct ConfigEntityIds {
  static std::int32_t IdForPath(std::string_view path);
};

/// Makes the entities that the configuration lists.
class ConfiguredEntityLoader {
 public:
  static constexpr std::string_view RootPath = "entities", ListKey = "list";
  void Load();  // entries without a document at their path are passed over
  static std::int32_t IdForPath(std::string_view path) { return ConfigEntityIds::IdForPath(path); }
};

}  // namespace game
