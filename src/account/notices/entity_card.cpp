/*
 * Provides the content of notices from the components on their entities. A service keeps one model
 * for each living entity, and the system requests a notice's texture when its picture component is
 * added. The model reads title and lines afresh at each call, but keeps the sprite once it is
 * made.
 */
#include "account/notices/entity_card.h"

#include "content/assets/optional_asset.h"
#include "framework/engine/engine.h"
#include "framework/system.h"
#include "model/user/user_components.h"
#include "platform/graphics/texture.h"

namespace game {

std::string EntityCardModel::Title() const {
  const auto* name = Entity->TryGetComponentOf<NameTextComponent>();
  return name ? name->Text : "";
}

std::vector<std::string> EntityCardModel::Lines() const {
  const auto* text = Entity->TryGetComponentOf<NoticeLinesComponent>();
  // A vector of size 1 holds one empty string, so callers can read the first line without a check.
  return text ? text->Lines : std::vector<std::string>(1);
}

Ref<Sprite> EntityCardModel::Picture() {
  const auto* loaded = Entity->TryGetComponentOf<NoticeTextureComponent>();
  // Returns null while the texture is missing, so callers have to ask again later. After the first
  // success the same sprite is returned.
  if (cachedPicture || !loaded) return cachedPicture;
  const Ref<Texture2D> texture(dynamic_cast<Texture2D*>(loaded->Asset.Pointer()));
  if (!texture) return nullptr;  // the asset is not a texture
  const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  // The sprite covers the whole texture and has its pivot in the centre.
  return cachedPicture = Sprite::Create(texture, whole, {0.5f, 0.5f});
}

namespace {

class EntityCardSystem : public EntityLookup, public IEntityCards {
 public:
  struct NoticeNode : Node {
    Has<NoticePictureComponent> Picture;
  };

  EntityCardSystem() { On<&EntityCardSystem::RequestPicture>(); }

  std::shared_ptr<EntityCardModel> ModelFor(IEntity& entity) override {
    // Removes the models of dead entities, because ids are reused.
    std::erase_if(models, [](const auto& entry) { return !entry.second->Entity->IsAlive(); });
    // A new id gets a null entry here, which the next line fills. The model shares ownership of
    // its entity, so the cleanup above can still ask a dead one whether it is alive.
    std::shared_ptr<EntityCardModel>& model = models[entity.Id()];
    if (!model) model = std::make_shared<EntityCardModel>(entity);
    return model;
  }

  void RequestPicture(ComponentAddedEvent&, NoticeNode& notice) {
    // A picture that is already available needs no request. Otherwise the loaded texture arrives
    // as a `NoticeTextureComponent`, which the next call of `Picture` turns into a sprite.
    if (ModelFor(*notice.Entity)->Picture()) return;
    OptionalAsset::Request(*notice.Entity, notice.Picture->Name, ClassOf<NoticeTextureComponent>());
  }

 private:
  std::map<EntityId, std::shared_ptr<EntityCardModel>> models;
};

void InstallEntityCards(IEngineService& engine) {
  IEntityCards& cards = engine.RegisterSystem<EntityCardSystem>();
  // The deleter is empty, because the engine owns the system.
  ServiceRegistry::Instance().Register(std::shared_ptr<IEntityCards>(&cards, [](auto*) {}));
}
INSTALL("MenuScreensInstaller.Install", 900, &InstallEntityCards);

}  // namespace

REGISTER(NoticeLinesComponent);
REGISTER(NoticePictureComponent);
REGISTER(NoticeTextureComponent);

}  // namespace game
