/*
 * Requests the asset named by an entity's picture key, to arrive in a component of its own, and
 * reads the texture back from that component.
 */
#include "ui/looks/entity_picture.h"

#include "content/assets/optional_asset.h"
#include "framework/nodes/part_of.h"
#include "platform/graphics/texture.h"

namespace game {

REGISTER(PictureKeyComponent);
REGISTER(LoadedPictureComponent);

Ref<Texture2D> EntityPicture::Of(const IEntity& entity) {
  auto* loaded = entity.TryGetComponentOf<LoadedPictureComponent>();
  return loaded ? dynamic_cast<Texture2D*>(loaded->Asset.Pointer()) : nullptr;
}

void EntityPicture::Request(IEntity& entity) {
  const std::string key = PartOf<PictureKeyComponent>(entity).Key;
  // An entity with an empty key starts no request.
  if (!key.empty()) OptionalAsset::Request(entity, key, ClassOf<LoadedPictureComponent>());
}

}  // namespace game
