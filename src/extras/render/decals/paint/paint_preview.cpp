/*
 * Draws previews of stamps and textures on copies of a target's mesh. `Draw` takes an idle preview
 * from the pool or creates one, and its `Setup` calls `SetUpCopy` to place the copy, assign the
 * material and reset `IdleFrames`. `Update` counts the frames since then and removes a preview
 * that is no longer drawn, so callers have to draw again in each frame.
 */
#include "extras/render/decals/paint/paint_preview.h"

#include "extras/render/decals/paint/texture_stamp.h"
#include "platform/graphics/shader.h"

namespace game {

static const std::string StampShader = Shader::Define({.Name = "StampPreview", .Queue = 3000});
static const std::string TextureShader = Shader::Define({.Name = "TexturePreview", .Queue = 3000});

void PaintPreview::Update() {
  // A draw sets the count to 0. Without another draw, two updates raise it to 2 and the third
  // destroys the object. From 1 on, the pool may hand the preview out again.
  if (IdleFrames > 1) {
    SetEnabled(false);  // disabled, so that a later draw in this frame does not reuse it
    Destroy(GetGameObject());
  } else {
    ++IdleFrames;
  }
}

bool PaintPreview::SetUpCopy(const PreviewPlace& place, const std::string& shader, const Ref<Texture>& texture) {
  if (!place.Target) return false;
  if (place.Submesh < 0) throw ArgumentRangeError("the index of a sub-mesh cannot be negative");
  if (!Renderer) Renderer = GetGameObject()->AddComponent<MeshRenderer>();
  if (!Filter) Filter = GetGameObject()->AddComponent<MeshFilter>();
  // Created once and then kept, so a preview class has to pass the same shader each time.
  if (!Material) Material = New<platform::Material>(Shader::Find(shader));
  GetTransform()->SetPose(place.Target->Position(), place.Target->Rotation());
  GetTransform()->SetLocalScale(place.Target->LossyScale());

  Material->HideFlags = HideAndDontSave;
  Material->SetMatrix(ObjectMatrixId, place.Target->LocalToWorldMatrix());
  Material->SetTexture(TextureId, texture);
  Material->SetColor(TintId, {1, 1, 1, place.Alpha});

  // Materials are matched to sub-meshes by index. For sub-mesh 2, two transparent ones come first,
  // so that only the wanted part shows the preview.
  std::vector materials(place.Submesh, PaintUtil::TransparentMaterial());
  materials.push_back(Material);
  Renderer->SetSharedMaterials(materials);
  Filter->SetSharedMesh(place.Mesh);
  IdleFrames = 0;
  return true;
}

void StampPreview::Setup(const PreviewPlace& place, const Matrix3x3& stamp, const Vector2& resolution,
                         const Ref<Texture2D>& brush, const Vector2& tiling, const Vector2& offset) {
  const int width = TruncToInt32(resolution.X), height = TruncToInt32(resolution.Y);
  if (!Painted || Painted->Width() != width || Painted->Height() != height) {
    Destroy(Painted);
    Painted = PaintUtil::CreateTexture(width, height, TextureFormat::RGBA32, false);
    PaintUtil::Fill(Painted, Color::Clear, false);
    // The old rectangle belongs to the destroyed texture and could reach beyond a smaller new one.
    Stamped = {};
  }
  if (Painted) {
    // Clears only the last stamp, because filling a large texture in each frame is slow.
    for (int x = Stamped.XMin; x < Stamped.XMax; ++x) {
      for (int y = Stamped.YMin; y < Stamped.YMax; ++y) Painted->SetPixel(x, y, Color::Clear);
    }
    // `Stamped` then receives the new stamp's rectangle, which the next call clears.
    Stamped = {};
    if (TextureStamp::ComputeBounds(*Painted, stamp, Stamped))
      TextureStamp{.Brush = brush}.Blend(*Painted, stamp, Stamped);
    // Needed even if no stamp was blended, because the previous one was cleared above.
    Painted->Apply();
  }
  // `Material` may not exist before `SetUpCopy` has succeeded, so the rest is skipped without a
  // target.
  if (!SetUpCopy(place, StampShader, Painted)) return;
  Material->SetTextureScale(TextureId, tiling);
  Material->SetTextureOffset(TextureId, offset);
  Material->SetMatrix(StampMatrixId, stamp.ToMatrix4x4());
  Material->SetVector(ResolutionId, {resolution.X, resolution.Y});
  Material->SetVector(TilingId, {tiling.X, tiling.Y});
  Material->SetVector(OffsetId, {offset.X, offset.Y});
}

void StampPreview::OnDestroy() {
  PooledPreview::OnDestroy();
  // The preview created this texture itself. `TexturePreview` shows a texture of its caller and
  // therefore does not destroy it.
  Destroy(Painted);
}

void TexturePreview::Setup(const PreviewPlace& place, const Ref<Texture>& texture, const Vector2& scale,
                           const Vector2& offset) {
  if (!SetUpCopy(place, TextureShader, texture)) return;
  Material->SetTextureScale(TextureId, scale);
  Material->SetTextureOffset(TextureId, offset);
  Material->SetColor("_Base", Color::Clear);
  Material->SetColor("_Opaque", Color::Clear);
}

}  // namespace game
