/*
 * Supplies what the effects share: cached materials, tracked temporary textures and common command
 * sequences. Materials are created on first request and live until Dispose, so their state carries
 * over between uses. Textures stay in the cache's list until they are released singly or together.
 */
#include "render/postfx/stack/post_fx_effect.h"

#include "platform/machine/screen.h"
#include "platform/ui/gui.h"

namespace game {

static const bool hasShader = DefineFxShaders({{"Copy"}});

Ref<Material> FxMaterialCache::Get(const std::string& shaderName) {
  if (const Ref<Material>* known = materials.Find(shaderName)) return *known;
  Ref<Shader> shader = Shader::Find(shaderName);
  // Throws before anything is stored, so a failed lookup leaves no empty entry behind.
  if (!shader) throw ArgumentError("there is no shader " + shaderName);
  Ref<Material> material = FxGraphicsUtil::NewMaterial(shader, FxHideFlags::NotSaved);
  // Keeps the part after the last slash: "A/B/Copy" becomes "Effect Copy". Without a slash, rfind
  // returns npos, and adding 1 wraps to 0, which keeps the whole name.
  material->SetName("Effect " + shaderName.substr(shaderName.rfind('/') + 1));
  return materials.Add(shaderName, material);
}

void FxMaterialCache::Dispose() {
  for (auto& [name, material] : materials) FxGraphicsUtil::DestroyIfPresent(material);
  // Emptying the map makes a later Get build a new material instead of returning a destroyed one.
  materials.clear();
}

Ref<RenderTexture> FxTextureCache::Get(const Ref<RenderTexture>& baseTexture) {
  const auto readWrite = baseTexture->IsSrgb() ? RenderTextureReadWrite::SRGB : RenderTextureReadWrite::Linear;
  return Get(FxSize::Of(baseTexture), baseTexture->Depth(), baseTexture->Format(), readWrite, baseTexture->FilterMode,
             baseTexture->WrapMode);
}

Ref<RenderTexture> FxTextureCache::Get(FxSize size, int depthBits, RenderTextureFormat format,
                                       RenderTextureReadWrite readWrite, FilterMode filter, WrapMode wrap,
                                       std::string name) {
  // The list entry holds on to the texture, so callers must not keep using it after Release or
  // ReleaseAll.
  const Ref<RenderTexture>& texture = textures.emplace_back(size, format, readWrite, depthBits);
  texture->FilterMode = filter;
  texture->WrapMode = wrap;
  texture->SetName(std::move(name));
  return texture;
}

void FxTextureCache::Release(const Ref<RenderTexture>& texture) {
  // Null is ignored, but releasing the same texture twice throws, since the first call removed it
  // from the list.
  if (texture && std::erase(textures, texture) == 0) throw ArgumentError(texture->ToText() + " is not from this cache");
}

Ref<Material> PostFxContext::PlainMaterial(std::string_view effect) const {
  Ref<Material> material = MaterialOf(effect);
  // Keywords enabled by an earlier use would otherwise still select that shader variant.
  material->ClearKeywords();
  return material;
}

void PostFxContext::DrawInCorner(const Ref<Texture>& texture) const {
  constexpr float margin = 8;
  // The viewport's X is a fraction of the screen: 0.5 on a width of 1920 gives 960 + 8 = 968.
  const Vector2 corner(Viewport().X * static_cast<float>(Screen::Width()) + margin, margin);
  Gui::DrawTexture({corner, FxSize::Of(texture).AsVector()}, texture);
}

void FxCommands::Open(CommandBuffer& buffer, PropertyId texture, FxSize size, FilterMode filter,
                      RenderTextureFormat format, RenderTextureReadWrite readWrite, int depthBits) {
  // Divided or shifted sizes can reach zero, as 5 >> 3 does, and a texture needs at least one
  // pixel each way.
  size = size.AtLeastOne();
  buffer.GetTemporaryRT(texture, size.Width, size.Height, depthBits, filter, format, readWrite);
}

void FxCommands::BlitBound(CommandBuffer& buffer, const RenderTarget& source, const RenderTarget& destination,
                           const Ref<Material>& material, int pass) {
  // Must be recorded before the blit, whose shader reads this global. The binding remains after
  // the call.
  buffer.SetGlobalTexture(Material::MainTextureProperty, source);
  buffer.Blit(source, destination, material, pass);
}

}  // namespace game
