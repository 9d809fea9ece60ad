#pragma once

#include "content/pictures/sprite_atlas.h"

namespace platform {
class Image;
}

namespace game {

struct MissingSpriteNameError : ArgumentError {
  using ArgumentError::ArgumentError;
};

/// Shows a sprite by its key, on the image next to this component. The canvas above provides the sprites.
class SpriteByKeyImage : public Behaviour, public ISpriteRequester {
 public:
  std::string Key;                       // empty: no sprite
  std::vector<std::string> Keys, Names;  // a choice of sprites: the sprite at `Names[i]` has the key `Keys[i]`
  int SelectedIndex = -1;
  FIELDS(Behaviour, Key, Keys, Names, SelectedIndex)

  // These functions return false if the sprite is already shown.
  bool SetKey(std::string_view key);
  bool SetByName(std::string_view name);  // throws MissingSpriteNameError
  bool SetByIndex(int index);             // index in `Names`
  bool ApplySelected();                   // call after a change of SelectedIndex
  int VariantCount() const { return static_cast<int>(Keys.size()); }

  bool Refresh();  // requests the sprite; false if there is no key or no registry
  void Release();
  void ClearImage();  // also clears the preview in the editor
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
