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

/// Shows a module as a card. The colours depend on the module's slot index.
class UpgradeItemView : public Behaviour {
 public:
  static constexpr std::int64_t OwnLevel = -1;

  std::vector<Ref<Material>> SlotMaterials;
  Ref<Text> LevelText, NameText, ProgressText;
  std::vector<Color> SlotColours;
  Ref<Image> SlotImage;
  std::vector<Ref<SpriteByKeyImage>> IconImages;
  std::vector<Ref<Sprite>> SlotSprites;
  Ref<Renderer> SlotRenderer;  // for cards with a 3D model; optional
  FIELDS(Behaviour, SlotMaterials, LevelText, NameText, ProgressText, SlotColours, SlotImage, IconImages, SlotSprites,
         SlotRenderer)
  std::int32_t CurrentSlot = 0;

  static inline Injected<ItemModelProvider> ModelProvider;

  static Ref<GameObject> Prefab();

  void Show(EntityId itemId, std::int64_t level, bool showName, bool showProgress);
  void ShowPreview(std::string_view iconKey, const Boxed& caption);  // shows only an icon and a caption
  void ApplySlotLook(std::int32_t slot);

 private:
  void ShowIcon(std::string_view key, std::int32_t slot);
};

}  // namespace game
