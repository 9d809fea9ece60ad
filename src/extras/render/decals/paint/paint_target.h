#pragma once

#include "extras/render/decals/paint/mesh_triangle_tree.h"
#include "extras/render/decals/paint/texture_stamp.h"

namespace game {

/// A texture that can be painted on. Changes are uploaded in batches.
struct PaintTexture {
  bool Dirty = false;
  Ref<Texture2D> Texture;
  Vector2 Scale = Vector2::One, Offset;  // scale and offset of the texture in its material

  /// Ignores textures other than Texture2D, and a scale of 0. Throws for an unsupported format.
  void Set(const Ref<platform::Texture>& texture, const Vector2& scale, const Vector2& offset);
  void SetTexture(const Ref<platform::Texture>& texture) { Set(texture, Vector2::One, Vector2::Zero); }
  void SetFromMaterial(const Ref<GameObject>& object, PropertyId property, int materialIndex);
  bool HasTexture() const { return Texture != nullptr; }

  // Return false if nothing was painted.
  bool Paint(const TextureStamp& stamp, const Vector2& uv);
  bool PaintAt(const TextureStamp& stamp, const Vector2& pixel);
  bool PaintMatrix(const TextureStamp& stamp, const Matrix3x3& transform);
  bool PaintHit(const TextureStamp& stamp, const std::optional<SurfaceHit>& hit, int uvChannel);
  bool PaintHits(const TextureStamp& stamp, std::span<const SurfaceHit> hits, int uvChannel);

  void ApplyIfDirty();
};

/// Selects which texture of an object is painted on.
struct PaintTarget {
  int Layer = 0;  // bit in the masks of groups
  int MaterialIndex = 0;
  std::string TextureProperty = "_MainTex";
  int UvChannel = 0;
  bool InstantiateMaterial = false;  // gives the object its own copies of material and texture
  bool CreateTexture = false;        // creates a new texture with the settings below
  int Width = 512, Height = 512;
  PaintTextureFormat Format = PaintTextureFormat::TrueColorWithAlpha;
  Color ClearColor = Color::White;
  bool MipMaps = true;
  std::string Keyword;  // enabled on the material if a texture is created
  RECORD(Layer, MaterialIndex, TextureProperty, UvChannel, InstantiateMaterial, CreateTexture, Width, Height, Format,
         ClearColor, MipMaps, Keyword)

  game::PaintTexture PaintTexture;

  void Init(const Ref<GameObject>& object);
  void Refresh(const Ref<GameObject>& object) { PaintTexture.SetFromMaterial(object, TextureProperty, MaterialIndex); }
  void Paint(const TextureStamp& stamp, const Vector2& uv) { PaintTexture.Paint(stamp, uv); }
};

/// A copy of a texture's pixels, to undo painting.
struct TextureSnapshot {
  Ref<Texture2D> Texture;
  int Width = 0, Height = 0;
  std::vector<Color32> Pixels;

  explicit TextureSnapshot(const Ref<Texture2D>& texture);
  void Restore() const;
};

}  // namespace game
