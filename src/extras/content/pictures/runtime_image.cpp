/*
 * Passes sprites on to the image of a view, and ties a slot to an entity.
 */
#include "extras/content/pictures/runtime_image.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/image.h"

namespace game {

Ref<Sprite> RuntimeImageView::Sprite() const { return Image->Sprite(); }
void RuntimeImageView::SetSprite(const Ref<platform::Sprite>& sprite) { Image->SetSprite(sprite); }

void RuntimeImageSlot::Bind(IEntity& entity, std::int64_t value) {
  // Set before the entity is attached, so code that runs during attachment reads the new value.
  SlotValue = value;
  Binder->AttachEntity(entity);
}

void RuntimeImageSlot::Unbind() { Binder->DeleteEntity(); }

}  // namespace game
