#pragma once

#include "content/assets/asset_request.h"
#include "framework/entity.h"
#include "platform/graphics/sprite.h"

namespace game {

// On a notice. Its title is in the `NameTextComponent`.

struct NoticeLinesComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Lines;
  FIELDS(PlainComponent, Lines)
};
struct NoticePictureComponent : PlainComponent, SharedMarker {
  std::string Name;  // name of a texture
  FIELDS(PlainComponent, Name)
};
struct NoticeTextureComponent : LoadedAssetComponent {};  // added when the texture is loaded

/// The content of a notice: a title, lines of text, and a picture that can arrive later.
class EntityCardModel {
 public:
  explicit EntityCardModel(IEntity& entity) : Entity(entity.Share()) {}
  const std::shared_ptr<IEntity> Entity;

  std::string Title() const;
  std::vector<std::string> Lines() const;  // one empty line if the notice has none
  Ref<Sprite> Picture();                   // null until the texture is loaded

 private:
  Ref<Sprite> cachedPicture;
};

/// A service that has one model for each notice.
struct IEntityCards {
  virtual std::shared_ptr<EntityCardModel> ModelFor(IEntity& entity) = 0;

 protected:
  ~IEntityCards() = default;
};

}  // namespace game
