#include "menus/items/item_ui.h"

#include "content/sprite_by_key_image.h"
#include "platform/ui/ui.h"

namespace game {

Ref<SpriteByKeyImage> ItemUi::Icon(GameObject& parent, std::string_view name) {
  Ref<Image> image = Ui::Add<Image>(parent, name);
  image->RaycastTarget = false;
  return image->GetGameObject()->AddComponent<SpriteByKeyImage>();
}

}  // namespace game
