#pragma once

#include "framework/framework.h"

namespace platform {
class Sprite;
}

namespace game {

struct SpriteSetEntry {
  std::string Name;
  Ref<platform::Sprite> Sprite;
  RECORD(Name, Sprite)
};

/// Holds sprites by name. The whole set is one asset.
class SpriteSet : public DataAsset {
 public:
  std::vector<SpriteSetEntry> Entries;  // as stored in the asset
  FIELDS(DataAsset, Entries)
  OrderedMap<std::string, SpriteSetEntry> ByName;  // if several entries have the same name, the last one is used

  void OnLoaded() override;
  // Copies the entries of `ByName` that have a sprite to `Entries`.
  void PrepareToStore();
  Ref<platform::Sprite> Find(std::string_view name) const;  // null for an unknown name
};

/// Replaces names of sprites in the whole game, so that the lighting of a map can use other sprites.
struct SpriteSetRegistry {
  using Map = OrderedMap<std::string, std::string>;

  static std::string Resolve(std::string_view name);
  static void SetCurrent(std::shared_ptr<const Map> map);  // null to use every name unchanged
};

}  // namespace game
