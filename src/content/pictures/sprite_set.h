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

/// Sprites by name, loaded as one asset.
class SpriteSet : public DataAsset {
 public:
  std::vector<SpriteSetEntry> Entries;  // as stored
  FIELDS(DataAsset, Entries)
  OrderedMap<std::string, SpriteSetEntry> ByName;  // of several with one name the last

  void OnLoaded() override;
  void PrepareToStore();                                    // `Entries` become those of `ByName` that have a sprite
  Ref<platform::Sprite> Find(std::string_view name) const;  // none for an unknown one
};

/// Other names for sprites, for the whole game: the lighting of a map may want its own.
struct SpriteSetRegistry {
  using Map = OrderedMap<std::string, std::string>;

  static std::string Resolve(std::string_view name);
  static void SetCurrent(std::shared_ptr<const Map> map);  // none: every name means itself
};

}  // namespace game
