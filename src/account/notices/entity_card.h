#pragma once

#include "content/assets/asset_request.h"
#include "framework/entity.h"
#include "platform/graphics/sprite.h"

namespace game {

// What a notice has beside its `NameTextComponent`, which is its title.

struct NoticeLinesComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Lines;
  FIELDS(PlainComponent, Lines)
};
struct NoticePictureComponent : PlainComponent, SharedMarker {
  std::string Name;  // of a texture
  FIELDS(PlainComponent, Name)
};
struct NoticeTextureComponent : LoadedAssetComponent {};  // when that is loaded

/// A notice as it is shown: a title, lines of text, and a picture that comes later.
class EntityCardModel {
 public:
  explicit EntityCardModel(IEntity& entity) : Entity(entity.Share()) {}
  const std::shared_ptr<IEntity> Entity;

  std::string Title() const;
  std::vector<std::string> Lines() const;  // one empty line when it has none
  Ref<Sprite> Picture();                   // none yet

 private:
  Ref<Sprite> cachedPicture;
};

/// A service: one model for each notice.
struct IEntityCards {
  virtual std::shared_ptr<EntityCardModel> ModelFor(IEntity& entity) = 0;

 protected:
  ~IEntityCards() = default;
};

}  // namespace game
