#pragma once

#include "content/assets/asset_request.h"

namespace platform {
class Texture2D;
}

namespace game {

/// On an entity with a picture, such as a map. The picture is loaded on request.
struct PictureKeyComponent : PlainComponent, SharedMarker {
  std::string Key;  // name of an asset
  FIELDS(PlainComponent, Key)
};
struct LoadedPictureComponent : LoadedAssetComponent {};

struct EntityPicture {
  /// Returns null until the picture is loaded, or if the asset is not a texture.
  static Ref<Texture2D> Of(const IEntity& entity);
  static void Request(IEntity& entity);
};

}  // namespace game
