/*
 * Stores sprites by name, builds sets from text and replaces names through a map. `Entries` is the
 * stored form and `ByName` the one that Find searches, so OnLoaded must run before Find, and
 * PrepareToStore before changes in `ByName` are stored.
 */
#include "content/pictures/sprite_set.h"

#include <sstream>

#include "platform/core/assets.h"
#include "platform/core/bundle_data.h"
#include "platform/graphics/sprite.h"

namespace game {

REGISTER(SpriteSet);

/// Creates a set from pairs of a name and a picture: "hull PICTURE gun PICTURE".
static Ref<Object> MakeSprites(const AssetBundle::Source& source) {
  std::istringstream words(source.Argument);
  auto set = New<SpriteSet>();
  for (std::string name, picture; words >> name;) {
    if (!(words >> picture)) throw FormatError("the sprite " + name + " has no picture");
    auto texture = New<Texture2D>(1, 1);
    texture->LoadImage(BundleData::Read(picture));
    // Measured after LoadImage, since the texture starts as 1 by 1.
    const Rect whole(0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height()));
    set->Entries.push_back({name, Sprite::Create(texture, whole, {0.5f, 0.5f})});
  }
  return set;
}
static const bool hasMaker = (AssetBundle::RegisterMaker("Sprites", MakeSprites), true);

void SpriteSet::OnLoaded() {
  ByName.clear();
  for (const SpriteSetEntry& entry : Entries) {
    // If two entries have the same name, the later one wins.
    if (!entry.Name.empty()) ByName[entry.Name] = entry;
  }
}

void SpriteSet::PrepareToStore() {
  Entries.clear();
  for (auto& [name, entry] : ByName) {
    // Names without a sprite are not stored.
    if (entry.Sprite) Entries.push_back(entry);
  }
}

Ref<Sprite> SpriteSet::Find(std::string_view name) const {
  const SpriteSetEntry* found = ByName.Find(name);
  return found ? found->Sprite : Ref<Sprite>();
}

static PerRun<std::shared_ptr<const SpriteSetRegistry::Map>> current;

std::string SpriteSetRegistry::Resolve(std::string_view name) {
  // Replaces a name once only: if the map leads from a to b and from b to c, a gives b. Without a
  // map, or for a name that it lacks, the name stays as it is.
  const std::string* other = *current ? (*current)->Find(name) : nullptr;
  return other ? *other : std::string(name);
}

void SpriteSetRegistry::SetCurrent(std::shared_ptr<const Map> map) { current = std::move(map); }

}  // namespace game
