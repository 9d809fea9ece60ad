#pragma once

#include "framework/entity.h"
#include "framework/injected.h"

namespace platform {
class Image;
class Material;
class Renderer;
class Sprite;
class Text;
}  // namespace platform

namespace game {

class ItemModelProvider;
class SpriteByKeyImage;

/// The card of a module. Its look goes by the module's slot index.
class UpgradeItemView : public Behaviour {
 public:
  static constexpr std::int64_t OwnLevel = -1;

  std::vector<Ref<Material>> SlotMaterials;
  Ref<Text> LevelText, NameText, ProgressText;
  std::vector<Color> SlotColours;
  Ref<Image> SlotImage;
  std::vector<Ref<SpriteByKeyImage>> IconImages;
  std::vector<Ref<Sprite>> SlotSprites;
  Ref<Renderer> SlotRenderer;  // of a card that has a body; may be none
  FIELDS(Behaviour, SlotMaterials, LevelText, NameText, ProgressText, SlotColours, SlotImage, IconImages, SlotSprites,
         SlotRenderer)
  std::int32_t CurrentSlot = 0;

  static inline Injected<ItemModelProvider> ModelProvider;

  static Ref<GameObject> Prefab();

  void Show(EntityId itemId, std::int64_t level, bool showName, bool showProgress);
  void ShowPreview(std::string_view iconKey, const Boxed& caption);  // without a model
  void ApplySlotLook(std::int32_t slot);

 private:
  void ShowIcon(std::string_view key, std::int32_t slot);
};

}  // namespace game
