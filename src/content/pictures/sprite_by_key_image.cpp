/*
 * Keeps an image in step with a sprite key, through the registry of the canvas above. A change of
 * key runs Release, sets `Key` and runs Refresh; the registry answers through ApplySprite, at once
 * or after a load. `registry` remembers where the component registered, so Release reaches the
 * right one even after a move to another canvas.
 */
#include "content/pictures/sprite_by_key_image.h"

#include "platform/machine/application.h"
#include "platform/ui/image.h"

namespace game {

Ref<Image> SpriteByKeyImage::GetImage() {
  if (!image) image = GetComponent<Image>();
  return image;
}

bool SpriteByKeyImage::SetKey(std::string_view key) {
  if (key == Key) return false;
  const std::string next(key);
  // Refresh does not register an empty key, so without this step a component whose key is cleared
  // would stay registered.
  Release();
  Key = next;
  Refresh();
  return true;
}

bool SpriteByKeyImage::SetByName(std::string_view name) {
  auto found = std::find(Names.begin(), Names.end(), name);
  if (found == Names.end()) throw MissingSpriteNameError("the image has no sprite named " + std::string(name));
  int index = static_cast<int>(found - Names.begin());
  // False if the new name has the same key as before; SelectedIndex still moves to that name.
  bool hasChanged = SetKey(At(Keys, index));
  SelectedIndex = index;
  return hasChanged;
}

bool SpriteByKeyImage::SetByIndex(int index) { return SetByName(std::string(At(Names, index))); }

bool SpriteByKeyImage::ApplySelected() {
  if (SelectedIndex >= 0 && SelectedIndex < VariantCount() && Keys[SelectedIndex] != Key) {
    Release();
    Key = Keys[SelectedIndex];
  }
  return Refresh();
}

bool SpriteByKeyImage::Refresh() {
  const bool isPlaying = Application::IsPlaying();
  if (auto shown = GetImage(); shown && isPlaying) {
    if (Key.empty()) shown->SetSprite(nullptr);
    if (!shown->Sprite()) shown->SetEnabled(false);  // hidden until a sprite is set
  }
  if (Key.empty()) return false;
  auto provider = GetComponentInParent<CanvasScalerBootstrap>();
  if (!provider || !provider->Registry) return false;
  registry = provider->Registry;
  // Set before Register, which can call ApplySprite at once: if there is no image, that calls
  // Release, which needs the flag to unregister.
  isRegistered = true;
  registry->Register(Ref<ISpriteRequester>(this));
  return true;
}

void SpriteByKeyImage::Release() {
  if (std::exchange(isRegistered, false) && registry) registry->Unregister(Ref<ISpriteRequester>(this));
}

void SpriteByKeyImage::ApplySprite(const Ref<Sprite>& sprite) {
  auto shown = GetImage();
  if (!shown) return Release();
  if (!Application::IsPlaying()) return shown->SetOverrideSprite(sprite);
  shown->SetSprite(sprite);
  // A null sprite, the answer when no set has the key, hides the image.
  shown->SetEnabled(sprite != nullptr);
}

void SpriteByKeyImage::ClearImage() {
  auto shown = GetImage();
  if (!shown) return;
  shown->SetSprite(nullptr);
  shown->SetOverrideSprite(nullptr);
}

void SpriteByKeyImage::ClearSprite() {
  if (auto shown = GetImage()) shown->SetSprite(nullptr);
}

void SpriteByKeyImage::OnDestroy() {
  Release();
  ClearImage();
}

void SpriteByKeyImage::OnTransformParentChanged() {
  // A disabled component can wait: OnEnable requests the sprite from the canvas that it is under
  // by then.
  if (!IsActiveAndEnabled()) return;
  Release();  // the new canvas may have other sprites
  Refresh();
}

}  // namespace game
