#include "content/pictures/game_sprites.h"

#include "platform/core/assets.h"

namespace game {
namespace {

constexpr std::string_view path = "GameSprites";
constexpr std::string_view sets[] = {"Icons/Menu", "Icons/Battle", "Icons/Stages", "Icons/Payments", "Icons/Marks",
                                     // If several sets have a sprite of the same name, the first set is used.
                                     "Icons/Maps", "Icons/Arsenal", "Icons/ArsenalNumbers"};

Ref<Object> MakeRegistry() {
  auto registry = New<SpriteAtlasRegistry>();
  // Screens higher than 1300 pixels show the sprites at 150 %.
  for (auto [minHeight, scale] : {std::pair(0, 100), std::pair(1300, 150)}) {
    auto variant = std::make_shared<SpriteAtlasVariant>();
    variant->MinHeight = minHeight;
    variant->ScalePercent = scale;
    for (std::string_view set : sets) variant->SpriteSets.push_back(std::make_shared<AssetReference>(std::string(set)));
    registry->Variants.push_back(std::move(variant));
  }
  return registry;
}
const bool isAdded = (Resources::Add(std::string(path), MakeRegistry), true);

}  // namespace

Ref<SpriteAtlasRegistry> GameSprites::Registry() { return Resources::Load<SpriteAtlasRegistry>(std::string(path)); }

}  // namespace game
