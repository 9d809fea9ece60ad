/*
 * Finds sprites by name for images, and loads sprite sets only as they are needed. A requester
 * registers with the registry, which asks the current variant; the variant answers from its cache
 * or a loaded set, or keeps the requester in `pending` while it loads sets in turn.
 * CanvasScalerBootstrap applies the canvas height in Update, and a change of variant requests all
 * registered sprites again. Canvases with the same registry share its current variant.
 */
#include "content/pictures/sprite_atlas.h"

#include "content/pictures/sprite_set.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/application.h"
#include "platform/ui/canvas.h"

namespace game {

REGISTER(SpriteAtlasVariant);
REGISTER(SpriteAtlasRegistry);

Ref<Sprite> SpriteAtlasVariant::Request(const Ref<ISpriteRequester>& requester) {
  const std::string name = SpriteSetRegistry::Resolve(requester->SpriteKey());
  Ref<Sprite> sprite;
  if (auto* known = cache.Find(name)) sprite = *known;
  for (std::size_t i = 0; !sprite && i < SpriteSets.size(); ++i) {
    if (auto set = SpriteSets[i]->Asset()) sprite = Cast<SpriteSet>(*set).Find(name);
  }
  if (sprite) {
    // Stored under the resolved name, so after a change of the name map a key cannot get the
    // sprite cached for its old name.
    cache[name] = sprite;
    requester->ApplySprite(sprite);
    return sprite;
  }
  // A requester waits only once, however often it asks; otherwise Deliver would apply its sprite
  // twice.
  if (std::find(pending.begin(), pending.end(), requester) == pending.end()) pending.push_back(requester);
  LoadNextSet();
  return {};
}

void SpriteAtlasVariant::LoadNextSet() {
  // A running load continues from OnSetLoaded. Once the index is past the last set, the call goes
  // on although `isLoading` is true, so that late requesters still get their null.
  if (std::exchange(isLoading, true) && nextSetIndex < SpriteSets.size()) return;
  while (nextSetIndex < SpriteSets.size() && SpriteSets[nextSetIndex]->Asset()) ++nextSetIndex;
  if (nextSetIndex == SpriteSets.size()) {  // no set has the sprites that are still requested
    // The list is emptied first, because ApplySprite can lead to Forget, which erases from
    // `pending`.
    for (const auto& requester : std::exchange(pending, {})) {
      if (requester) requester->ApplySprite(nullptr);
    }
    return;
  }
  auto& reference = SpriteSets[nextSetIndex];
  reference->OnLoaded = [this, life = std::weak_ptr(isThere)](const Ref<Object>& asset) {
    if (!life.expired()) OnSetLoaded(asset);
  };
  AssetReference::Load(reference);
}

// After a failure the index moves on, so the set is not tried again before Reset. After a success
// LoadNextSet steps over the set, as its asset is there. If nobody waits, loading pauses until a
// request finds no sprite.
void SpriteAtlasVariant::OnSetLoaded(const Ref<Object>& asset) {
  isLoading = false;
  if (asset) {
    Deliver(Cast<SpriteSet>(*asset));
  } else {
    Debug::LogError("Cannot load sprites from " + SpriteSets.at(nextSetIndex)->ToText());
    ++nextSetIndex;
  }
  if (!pending.empty()) LoadNextSet();
}

void SpriteAtlasVariant::Deliver(const SpriteSet& set) {
  std::vector<std::pair<Ref<ISpriteRequester>, Ref<Sprite>>> delivered;
  std::erase_if(pending, [&](const Ref<ISpriteRequester>& requester) {
    if (!requester) return true;
    // Resolved again at delivery, so a name map set during the load also counts for those who
    // wait.
    const std::string name = SpriteSetRegistry::Resolve(requester->SpriteKey());
    Ref<Sprite> sprite = set.Find(name);
    if (!sprite) return false;
    if (!cache[name]) cache[name] = sprite;
    delivered.emplace_back(requester, sprite);
    return true;
  });
  // Applied only after `erase_if`, since ApplySprite can change `pending` through Forget.
  for (auto& [requester, sprite] : delivered) {
    if (requester) requester->ApplySprite(sprite);
  }
}

void SpriteAtlasVariant::Reset() {
  nextSetIndex = 0;
  isLoading = false;
  pending.clear();
  cache.clear();
}

SpriteAtlasVariant* SpriteAtlasRegistry::Current() const {
  return CurrentVariant < 0 ? nullptr : At(Variants, CurrentVariant).get();
}

void SpriteAtlasRegistry::Register(const Ref<ISpriteRequester>& requester) {
  if (std::find(registered.begin(), registered.end(), requester) == registered.end()) registered.push_back(requester);
  // Until Apply has chosen by height, the first variant serves the requests.
  if (CurrentVariant == -1 && !Variants.empty()) CurrentVariant = 0;
  if (auto* variant = Current()) variant->Request(requester);
}

void SpriteAtlasRegistry::Unregister(const Ref<ISpriteRequester>& requester) {
  std::erase(registered, requester);
  if (auto* variant = Current()) variant->Forget(requester);
}

void SpriteAtlasRegistry::Apply(const Ref<Canvas>& canvas) {
  if (!canvas || !canvas->IsRootCanvas() || Variants.empty()) return;
  if (canvas->RenderMode == RenderMode::WorldSpace) {
    canvas->RenderMode = RenderMode::ScreenSpaceOverlay;
    Debug::LogWarning("A canvas with CanvasScalerBootstrap cannot be in world space; drawing it over the screen",
                      canvas);
  }
  const int height = TruncToInt32(canvas->PixelRect().Height);
  // Takes the variant with the highest MinHeight below the canvas height. With 0 and 1300, a
  // height of 1440 leaves differences of 1440 and 140, so the second is chosen; a height of
  // exactly 1300 stays with the first.
  int chosen = -1, closest = std::numeric_limits<int>::max();
  for (std::size_t i = 0; i < Variants.size(); ++i) {
    int difference = height - Variants[i]->MinHeight;
    if (difference <= 0 || difference >= closest) continue;
    chosen = static_cast<int>(i);
    closest = difference;
  }
  if (chosen < 0) return;
  if (!canvas->GetComponent<CanvasScaler>()) {  // a CanvasScaler scales the canvas itself
    // 150 percent gives a factor of 1.5 and about 66.7 reference pixels per unit: their product
    // stays 100.
    canvas->ScaleFactor = static_cast<float>(Variants[chosen]->ScalePercent) / 100;
    canvas->ReferencePixelsPerUnit = 100 / canvas->ScaleFactor;
  }
  if (chosen == CurrentVariant) return;
  SwitchVariant(chosen);
  if (Application::IsPlaying()) canvas->SendDownwards(SpriteVariantChanged());
}

void SpriteAtlasRegistry::SwitchVariant(int next) {
  // Otherwise a set that arrives late for the old variant could overwrite sprites of the new one.
  if (auto* old = Current()) old->ClearPending();
  CurrentVariant = next;
  // Loops over a copy, because ApplySprite can unregister a requester.
  for (auto& requester : std::vector(registered)) {  // images keep their old sprites until the new ones are loaded
    if (requester) Current()->Request(requester);
  }
}

void SpriteAtlasRegistry::ResetAll() {
  registered.clear();
  for (auto& variant : Variants) variant->Reset();
}

void SpriteAtlasRegistry::ClearPending() {
  for (auto& variant : Variants) variant->ClearPending();
  CurrentVariant = -1;
}

static PerRun<bool> isReset;

void CanvasScalerBootstrap::ResetStatic() { isReset = false; }

void CanvasScalerBootstrap::Awake() {
  // Only the first bootstrap with a registry resets it after ResetStatic; a later reset would drop
  // the requesters registered since.
  if (Registry && !std::exchange(*isReset, true)) Registry->ResetAll();
}

void CanvasScalerBootstrap::Update() {
  // A nested call returns here, before it has a ScopeExit, so the flag stays set for the outer
  // call.
  if (!Registry || std::exchange(isApplying, true)) return;
  ScopeExit done([this] { isApplying = false; });
  Registry->Apply(GetComponent<Canvas>());
}

}  // namespace game
