#include "content/pictures/sprite_set.h"

#include <sstream>

#include "platform/core/assets.h"
#include "platform/core/bundle_data.h"
#include "platform/graphics/sprite.h"

namespace game {

REGISTER(SpriteSet);

/// "PICTURE 32x24 hull gun track": equal pieces of a picture, row by row from its upper left corner.
static Ref<Object> MakeSpriteSheet(const AssetBundle::Source& source) {
  std::istringstream words(source.Argument);
  std::string picture, name;
  int width = 0, height = 0;
  char by = 0;
  words >> picture >> width >> by >> height;
  if (by != 'x' || width < 1 || height < 1) throw FormatError("a sprite sheet without the size of its sprites");
  auto texture = New<Texture2D>(1, 1);
  texture->LoadImage(BundleData::Read(picture));
  auto set = New<SpriteSet>();
  for (int i = 0, columns = std::max(1, texture->Width() / width); words >> name; ++i) {
    const int left = i % columns * width, top = (i / columns + 1) * height;
    if (top > texture->Height()) throw FormatError("a sprite sheet has no place for " + name);
    const Rect area(static_cast<float>(left), static_cast<float>(texture->Height() - top), static_cast<float>(width),
                    static_cast<float>(height));
    set->Entries.push_back({name, Sprite::Create(texture, area, {0.5f, 0.5f})});
  }
  return set;
}
static const bool hasMaker = (AssetBundle::RegisterMaker("SpriteSheet", MakeSpriteSheet), true);

void SpriteSet::OnLoaded() {
  ByName.clear();
  for (const SpriteSetEntry& entry : Entries) {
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
  const std::string* other = *current ? (*current)->Find(name) : nullptr;
  return other ? *other : std::string(name);
}

void SpriteSetRegistry::SetCurrent(std::shared_ptr<const Map> map) { current = std::move(map); }

}  // namespace game
