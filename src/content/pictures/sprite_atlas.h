#pragma once

#include "content/assets/asset_request.h"
#include "framework/framework.h"

namespace platform {
class Canvas;
class Sprite;
}  // namespace platform

namespace game {

class SpriteSet;

/// Whatever waits for a sprite.
struct ISpriteRequester {
  virtual const std::string& SpriteKey() const = 0;
  virtual void ApplySprite(const Ref<platform::Sprite>& sprite) = 0;  // none: there is no such sprite

 protected:
  ~ISpriteRequester() = default;
};

/// The sprite sets for screens above one height. They are loaded one at a time, and only while somebody waits.
class SpriteAtlasVariant : public Described {
 public:
  int MinHeight = 0;  // pixels; the screen is higher
  int ScalePercent = 100;
  std::vector<std::shared_ptr<AssetReference>> SpriteSets;  // earlier ones take precedence
  FIELDS(Described, MinHeight, ScalePercent, SpriteSets)

  Ref<platform::Sprite> Request(const Ref<ISpriteRequester>& requester);  // none: it comes later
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
  bool isLoading = false;                                        // stays set when all sets are there
  std::shared_ptr<bool> isThere = std::make_shared<bool>(true);  // for loads that end after it
};

/// Gives images their sprites, in the variant that fits the screen. Canvases share it.
class SpriteAtlasRegistry : public DataAsset {
 public:
  std::vector<std::shared_ptr<SpriteAtlasVariant>> Variants;
  FIELDS(DataAsset, Variants)
  int CurrentVariant = -1;  // none yet

  void Register(const Ref<ISpriteRequester>& requester);
  void Unregister(const Ref<ISpriteRequester>& requester);
  void Apply(const Ref<platform::Canvas>& canvas);  // chooses the variant for its height, and scales it
  void ResetAll();
  void ClearPending();

 private:
  void SwitchVariant(int next);
  SpriteAtlasVariant* Current() const;

  std::vector<Ref<ISpriteRequester>> registered;
};

/// Sent down a canvas when its variant has changed.
struct SpriteVariantChanged {};

/// On a root canvas: the images below it get their sprites from this registry.
class CanvasScalerBootstrap : public Behaviour {
 public:
  Ref<SpriteAtlasRegistry> Registry;
  FIELDS(Behaviour, Registry)

  void Awake() override;
  void Update() override;
  static void ResetStatic();  // with every change of the scene

 private:
  bool isApplying = false;
};

}  // namespace game
