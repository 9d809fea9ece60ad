/*
 * Translates catalogue numbers and file extensions into classes through one pair of tables, built
 * on first use and extended by the Register functions. A number is looked up among the registered
 * classes first and then among the fixed codes. The tables keep plain pointers, so a registered
 * ClassInfo must outlive them.
 */
#include "content/bundles/asset_types.h"

#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/sprite.h"

namespace game {
namespace {

struct Tables {
  std::map<std::int32_t, const ClassInfo*> ByCode;
  std::map<std::string, const ClassInfo*, std::less<>> ByExtension;

  // A later class with the same code replaces the earlier one without notice.
  void Add(const ClassInfo& type) { ByCode[AssetTypeRegistry::CodeOf(type)] = &type; }
};

// Numbers of these classes in the catalogues of earlier versions. They are not the hash of the name.
const std::map<std::int32_t, std::string_view> fixedCodes = {{1548592950, "SpriteSet"},
                                                             {1003573252, "SpriteAtlasRegistry"},
                                                             {static_cast<std::int32_t>(0x8BEF475Eu), "SceneSetAsset"},
                                                             {std::numeric_limits<std::int32_t>::min(), "DataAsset"}};

// The local static is built on the first call, so a registration during static initialisation also
// finds the tables ready.
Tables& AllTypes() {
  static Tables tables = [] {
    Tables made;
    for (const ClassInfo* type : {&ClassOf<Object>(), &ClassOf<GameObject>(), &ClassOf<Texture2D>(), &ClassOf<Sprite>(),
                                  &ClassOf<Material>(), &ClassOf<Mesh>(), &ClassOf<DataAsset>()}) {
      made.Add(*type);
    }
    made.ByExtension = {{".prefab", &ClassOf<GameObject>()},
                        {".png", &ClassOf<Texture2D>()},
                        {".jpg", &ClassOf<Texture2D>()},
                        {".mat", &ClassOf<Material>()},
                        {".asset", &ClassOf<DataAsset>()}};
    return made;
  }();
  return tables;
}

}  // namespace

std::int32_t AssetTypeRegistry::CodeOf(const ClassInfo& type) {
  // TypeForExtension falls back to Object, so CodeForName gives 0 for an unknown extension.
  if (&type == &ClassOf<Object>()) return 0;
  // Unsigned arithmetic wraps at 32 bits, and the cast can make the code negative: the name "a"
  // gives 0xE40C292C, which is -468965076. Catalogues store these codes, so a change to the hash
  // or to a class name breaks the match with them.
  std::uint32_t hash = 0x811C9DC5;  // FNV-1a
  for (unsigned char c : type.Name) hash = (hash ^ c) * 0x01000193;
  return static_cast<std::int32_t>(hash);
}

void AssetTypeRegistry::Register(const ClassInfo& type) { AllTypes().Add(type); }
void AssetTypeRegistry::RegisterExtension(std::string_view extension, const ClassInfo& type) {
  AllTypes().ByExtension[ToLower(extension)] = &type;
}

const ClassInfo* AssetTypeRegistry::TryGetType(std::int32_t code) {
  auto& types = AllTypes().ByCode;
  if (auto found = types.find(code); found != types.end()) return found->second;
  auto fixed = fixedCodes.find(code);
  // The fixed codes hold names, which are resolved at each lookup, so these classes need not be
  // registered here.
  return fixed == fixedCodes.end() ? nullptr : ClassInfo::Find(fixed->second);
}

const ClassInfo& AssetTypeRegistry::TypeForExtension(std::string_view extension) {
  auto& types = AllTypes().ByExtension;
  auto found = types.find(ToLower(extension));
  return found == types.end() ? ClassOf<Object>() : *found->second;
}

}  // namespace game
