#pragma once

#include "framework/framework.h"

namespace game {

/// Finds the class of an asset by its number in the catalogue.
struct AssetTypeRegistry {
  static std::int32_t CodeOf(const ClassInfo& type);  // 0 for Object
  static void Register(const ClassInfo& type);
  // `extension` includes the dot, such as ".png". Letter case is ignored.
  static void RegisterExtension(std::string_view extension, const ClassInfo& type);

  static const ClassInfo* TryGetType(std::int32_t code);                 // null for an unknown code
  static const ClassInfo& TypeForExtension(std::string_view extension);  // Object for an unknown extension
  static std::int32_t CodeForName(std::string_view extension) { return CodeOf(TypeForExtension(extension)); }
};

}  // namespace game
