#pragma once

#include "content/assets/asset_request.h"
#include "framework/framework.h"

namespace platform {
class Canvas;
class Sprite;
}  // namespace platform

namespace game {

class SpriteSet;

/// Receives a sprite when its set is loaded.
struct ISpriteRequester {
  virtual const std::string& SpriteKey() const = 0;
  virtual void ApplySprite(const Ref<platform::Sprite>& sprite) = 0;  // null if no set has the sprite

 protected:
  ~ISpriteRequester() = default;
};

/// Has the sprite sets for screens above a certain height. Sets are loaded one at a time, and only while a sprite is
/// missing.
class SpriteAtlasVariant : public Described {
 public:
  int MinHeight = 0;  // in pixels; the screen must be higher
  int ScalePercent = 100;
  std::vector<std::shared_ptr<AssetReference>> SpriteSets;  // if several sets have a sprite, the first set is used
  FIELDS(Described, MinHeight, ScalePercent, SpriteSets)

  Ref<platform::Sprite> Request(const Ref<ISpriteRequester>& requester);  // null if the sprite must be loaded first
  void Forget(const Ref<ISpriteRequester>& requester) { std::erase(pending, requester); }
  void ClearPending() { pending.clear(); }
  void Reset();

 private:
  void LoadNextSet();
  void OnSetLoaded(const Ref<Object>& asset);
  void Deliver(const SpriteSet& set);

  std::vector<Ref<ISpriteRequester>> pending;
  OrderedMap<std::string, Ref<platform::Sprite>> cache;
  std::size_t nextSetIndex = 0;
  bool isLoading = false;                                        // stays true when all sets are loaded
  std::shared_ptr<bool> isThere = std::make_shared<bool>(true);  // expires with this object, which a load can outlive
};

/// Gives images their sprites, in the variant for the height of the screen. Several canvases can share a registry.
class SpriteAtlasRegistry : public DataAsset {
 public:
  std::vector<std::shared_ptr<SpriteAtlasVariant>> Variants;
  FIELDS(DataAsset, Variants)
  int CurrentVariant = -1;  // -1 until a variant was chosen

  void Register(const Ref<ISpriteRequester>& requester);
  void Unregister(const Ref<ISpriteRequester>& requester);
  // Chooses the variant for the canvas's height, and scales the canvas.
  void Apply(const Ref<platform::Canvas>& canvas);
  void ResetAll();
  void ClearPending();

 private:
  void SwitchVariant(int next);
  SpriteAtlasVariant* Current() const;

  std::vector<Ref<ISpriteRequester>> registered;
};

/// Sent to the objects of a canvas when its variant has changed.
struct SpriteVariantChanged {};

/// On a root canvas: the images below get their sprites from this registry.
class CanvasScalerBootstrap : public Behaviour {
 public:
  Ref<SpriteAtlasRegistry> Registry;
  FIELDS(Behaviour, Registry)

  void Awake() override;
  void Update() override;
  static void ResetStatic();  // called when the scene changes

 private:
  bool isApplying = false;
};

}  // namespace game
