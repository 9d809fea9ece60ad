#pragma once

#include "content/pictures/sprite_atlas.h"

namespace platform {
class Image;
}

namespace game {

struct MissingSpriteNameError : ArgumentError {
  using ArgumentError::ArgumentError;
};

/// Shows the sprite of a key on the image beside it. The canvas above has the sprites.
class SpriteByKeyImage : public Behaviour, public ISpriteRequester {
 public:
  std::string Key;                       // empty: no sprite
  std::vector<std::string> Keys, Names;  // what can be chosen by name or by number
  int SelectedIndex = -1;
  FIELDS(Behaviour, Key, Keys, Names, SelectedIndex)

  // False when it is shown already.
  bool SetKey(std::string_view key);
  bool SetByName(std::string_view name);  // MissingSpriteNameError
  bool SetByIndex(int index);             // of `Names`
  bool ApplySelected();                   // after a write to SelectedIndex
  int VariantCount() const { return static_cast<int>(Keys.size()); }

  bool Refresh();  // asks for the sprite; false when there is nobody to ask
  void Release();
  void ClearImage();  // with the preview
  void ClearSprite();

  const std::string& SpriteKey() const override { return Key; }
  void ApplySprite(const Ref<Sprite>& sprite) override;

  void OnEnable() override { Refresh(); }
  void OnDisable() override { Release(); }
  void OnDestroy() override;
  void OnTransformParentChanged() override;
  void OnDidApplyAnimationProperties() override { ApplySelected(); }

 private:
  Ref<Image> GetImage();

  Ref<Image> image;
  Ref<SpriteAtlasRegistry> registry;
  bool isRegistered = false;
};

}  // namespace game
