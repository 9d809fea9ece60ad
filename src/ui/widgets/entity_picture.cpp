/*
 * Requests an entity's picture by its key and hands it out once the loaded asset is on the entity.
 * An empty key sends no request, and without a loaded Texture2D the result is null.
 */
#include "ui/widgets/entity_picture.h"

#include "platform/graphics/texture.h"
#include "services/boot/engine_access.h"

namespace game {

REGISTER(PictureKeyComponent);
REGISTER(LoadedPictureComponent);

Ref<Texture2D> EntityPicture::Of(const IEntity& entity) {
  auto* loaded = entity.TryGetComponentOf<LoadedPictureComponent>();
  return loaded ? dynamic_cast<Texture2D*>(loaded->Asset.Pointer()) : nullptr;
}

void EntityPicture::Request(IEntity& entity) {
  OwnedAssetRequest request;
  request.Name = entity.GetComponentOf<PictureKeyComponent>().Key;
  if (request.Name.empty()) return;
  request.ComponentType = &ClassOf<LoadedPictureComponent>();
  EngineAccess::SendEvent(request, entity);
}

}  // namespace game
