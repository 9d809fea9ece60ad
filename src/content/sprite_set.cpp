/*
 * Indexes the stored entries by name after loading and writes the index back before storing.
 * Separately, one map shared by all callers swaps sprite names.
 */
#include "content/sprite_set.h"

#include "framework/framework.h"
#include "platform/graphics/sprite.h"

namespace game {

REGISTER(SpriteSet);

void SpriteSet::OnLoaded() {
  ByName.clear();
  for (const SpriteSetEntry& entry : Entries) {
    // Assignment lets a later entry replace an earlier one of the same name.
    if (!entry.Name.empty()) ByName[entry.Name] = entry;
  }
}

void SpriteSet::PrepareToStore() {
  Entries.clear();
  for (auto& [name, entry] : ByName) {
    if (entry.Sprite) Entries.push_back(entry);
  }
}

Ref<Sprite> SpriteSet::Find(std::string_view name) const {
  const SpriteSetEntry* found = ByName.Find(name);
  return found ? found->Sprite : Ref<Sprite>();
}

static PerRun<std::shared_ptr<const SpriteSetRegistry::Map>> current;

std::string SpriteSetRegistry::Resolve(std::string_view name) {
  // One lookup only: with a to b and b to c in the map, a gives b.
  const std::string* other = *current ? (*current)->Find(name) : nullptr;
  return other ? *other : std::string(name);
}

void SpriteSetRegistry::SetCurrent(std::shared_ptr<const Map> map) { current = std::move(map); }

}  // namespace game
