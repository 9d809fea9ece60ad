#pragma once

#include "framework/framework.h"

namespace game {

/// The classes of assets behind the numbers in the catalogue.
struct AssetTypeRegistry {
  static std::int32_t CodeOf(const ClassInfo& type);  // 0 for Object
  static void Register(const ClassInfo& type);
  static void RegisterExtension(std::string_view extension, const ClassInfo& type);  // ".png", in any letter case

  static const ClassInfo* TryGetType(std::int32_t code);                 // none for an unknown one
  static const ClassInfo& TypeForExtension(std::string_view extension);  // Object for an unknown one
  static std::int32_t CodeForName(std::string_view extension) { return CodeOf(TypeForExtension(extension)); }
};

}  // namespace game
