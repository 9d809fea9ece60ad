/*
 * Binds a texture from an object's material and stamps into it. Paint calls narrow from uv to
 * pixel to matrix, and PaintMatrix is the one place that changes pixels and sets Dirty.
 * ApplyIfDirty later uploads many stamps at once. PaintTarget::Init prepares the material first
 * and binds its texture last, so it has to run before painting. TextureSnapshot works apart from
 * this and puts saved pixels back.
 */
#include "extras/render/decals/paint/paint_target.h"

namespace game {

void PaintTexture::Set(const Ref<platform::Texture>& texture, const Vector2& scale, const Vector2& offset) {
  Ref<Texture2D> picture = dynamic_cast<Texture2D*>(texture.Pointer());
  if (!picture || scale.X == 0 || scale.Y == 0) {
    Texture = nullptr;
    return;
  }
  // A throw leaves the previous Texture, Scale and Offset in place, because they are assigned only
  // after this check.
  if (!PaintUtil::IsSupportedFormat(picture->Format())) {
    throw NotSupportedError("cannot paint into the format of the texture " + picture->Name());
  }
  Texture = picture;
  Scale = scale;
  Offset = offset;
}

void PaintTexture::SetFromMaterial(const Ref<GameObject>& object, PropertyId property, int materialIndex) {
  Ref<Material> material = PaintUtil::GetSharedMaterial(object, materialIndex);
  if (!material) return SetTexture(nullptr);
  Set(material->GetTexture(property), material->GetTextureScale(property), material->GetTextureOffset(property));
}

bool PaintTexture::Paint(const TextureStamp& stamp, const Vector2& uv) {
  return Texture && PaintAt(stamp, PaintUtil::UvToPixel(uv, Scale, Offset, Texture->Width(), Texture->Height()));
}

bool PaintTexture::PaintAt(const TextureStamp& stamp, const Vector2& pixel) {
  // The stamp's offset is in pixels and is added after the uv has wrapped, so it is neither
  // rotated with the stamp nor wrapped at the texture's border.
  return PaintMatrix(stamp, PaintUtil::StampTransform(pixel + stamp.Offset, stamp.Size, stamp.Rotation));
}

bool PaintTexture::PaintMatrix(const TextureStamp& stamp, const Matrix3x3& transform) {
  if (!Texture) return false;
  stamp.Stamp(*Texture, transform);
  return Dirty = true;
}

bool PaintTexture::PaintHit(const TextureStamp& stamp, const std::optional<SurfaceHit>& hit, int uvChannel) {
  return hit && Paint(stamp, hit->GetUv(uvChannel));
}

bool PaintTexture::PaintHits(const TextureStamp& stamp, std::span<const SurfaceHit> hits, int uvChannel) {
  bool hasPainted = false;
  // `|=` does not short-circuit, so every hit is painted even after one has succeeded.
  for (const SurfaceHit& hit : hits) hasPainted |= Paint(stamp, hit.GetUv(uvChannel));
  return hasPainted;
}

void PaintTexture::ApplyIfDirty() {
  // The flag is cleared in the same step, so a second call without new paint uploads nothing.
  // Without a texture the flag stays as it is.
  if (Texture && std::exchange(Dirty, false)) Texture->Apply();
}

static void CopyMaterial(const PaintTarget& target, const Ref<GameObject>& object) {
  // The copy already sits in the renderer's slot here, so the texture set below shows on this
  // object and leaves the shared material alone.
  Ref<Material> copy = PaintUtil::InstantiateSharedMaterial(object, target.MaterialIndex);
  Ref<Texture> texture = copy ? copy->GetTexture(target.TextureProperty) : nullptr;
  if (texture) copy->SetTexture(target.TextureProperty, Object::Instantiate(texture));
}

static void ReplaceTexture(const PaintTarget& target, const Ref<GameObject>& object) {
  // Reads the slot again, so it gets the copy if CopyMaterial ran before. Otherwise the new
  // texture goes into the shared material and shows on all its users.
  Ref<Material> material = PaintUtil::GetSharedMaterial(object, target.MaterialIndex);
  if (!material) return;
  Ref<Texture2D> texture = PaintUtil::CreateTexture(target.Width, target.Height,
                                                    PaintUtil::FormatToTextureFormat(target.Format), target.MipMaps);
  if (!texture) return;
  if (material->GetTexture(target.TextureProperty)) {
    Debug::LogWarning("The texture " + target.TextureProperty + " of " + object->Name() + " is replaced by a new one",
                      object);
  }
  PaintUtil::Fill(texture, target.ClearColor, true);
  material->SetTexture(target.TextureProperty, texture);
  if (!target.Keyword.empty()) material->EnableKeyword(target.Keyword);
}

void PaintTarget::Init(const Ref<GameObject>& object) {
  if (InstantiateMaterial) CopyMaterial(*this, object);
  if (CreateTexture) ReplaceTexture(*this, object);
  // Has to come last, since it binds whatever texture the steps above left in the material.
  Refresh(object);
}

TextureSnapshot::TextureSnapshot(const Ref<Texture2D>& texture) : Texture(texture) {
  if (!texture) return;
  Width = texture->Width();
  Height = texture->Height();
  Pixels = texture->GetPixels32();
}

void TextureSnapshot::Restore() const {
  if (!Texture) return;
  // The pixel array fits only the size at which it was taken, so a texture resized since then gets
  // its old size back first.
  if (Texture->Width() != Width || Texture->Height() != Height) Texture->Reinitialize(Width, Height);
  Texture->SetPixels32(Pixels);
  Texture->Apply();
}

}  // namespace game
