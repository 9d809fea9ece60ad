/*
 * Shows a named sprite from the entries of `Source`, or else passes the name as a key to the
 * neighbouring SpriteByKeyImage.
 */
#include "content/pictures/named_sprite_switcher.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/image.h"

namespace game {

void NamedSpriteSwitcher::SetSpriteByName(std::string_view name) {
  if (!Source) {
    Target->GetComponent<SpriteByKeyImage>()->SetKey(name);
    return;
  }
  // The loop does not stop at a match: among entries of the same name, the last one stays.
  for (const SpriteSetEntry& entry : Source->Entries) {
    if (entry.Name == name) Target->SetSprite(entry.Sprite);
  }
}

}  // namespace game
