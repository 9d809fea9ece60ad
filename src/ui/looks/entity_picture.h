#pragma once

#include "content/assets/asset_request.h"

namespace platform {
class Texture2D;
}

namespace game {

/// The entity, a map for instance, has a picture that is loaded when somebody wants to show it.
struct PictureKeyComponent : PlainComponent, SharedMarker {
  std::string Key;  // of an asset
  FIELDS(PlainComponent, Key)
};
struct LoadedPictureComponent : LoadedAssetComponent {};

struct EntityPicture {
  static Ref<Texture2D> Of(const IEntity& entity);  // none while it is not loaded, or is no texture
  static void Request(IEntity& entity);
};

}  // namespace game
