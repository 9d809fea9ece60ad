#pragma once

#include <algorithm>

#include "extras/render/decals/paint/paint_util.h"
#include "platform/graphics/mesh_filter.h"

namespace game {

/// The surface that a preview covers.
struct PreviewPlace {
  Ref<platform::Mesh> Mesh;
  int Submesh = 0;
  Ref<Transform> Target;
  float Alpha = 1;
};

/// A hidden copy of an object's mesh that shows a preview. It disappears when it is no longer drawn.
class PaintPreview : public Behaviour {
 public:
  FIELDS(Behaviour)

  static constexpr int HideAndDontSave = 61;
  static inline const PropertyId ObjectMatrixId = "_ObjectMatrix", TextureId = "_MainTex", TintId = "_Color";

  Ref<MeshRenderer> Renderer;
  Ref<MeshFilter> Filter;
  Ref<platform::Material> Material;
  int IdleFrames = 0;  // frames since the last draw

  void Update() override;
  void OnDestroy() override { Destroy(Material); }

 protected:
  bool SetUpCopy(const PreviewPlace& place, const std::string& shader,
                 const Ref<Texture>& texture);  // false if the place has no mesh
};

/// Keeps the previews of one class for later draws.
template <class Preview>
class PooledPreview : public PaintPreview {
 public:
  FIELDS(PaintPreview)

  static inline PerRun<std::vector<Ref<Preview>>> Pool;

  /// Shows a preview in this frame. The arguments are those of `Setup`.
  template <class... Look>
  static void Draw(const PreviewPlace& place, const Look&... look) {
    Take()->Setup(place, look...);
  }
  static void ReleaseAll() {
    for (const Ref<Preview>& preview : *Pool) preview->IdleFrames = 5;
  }
  static void PurgeIdle() {
    for (const Ref<Preview>& preview : std::vector(Pool->rbegin(), Pool->rend())) {
      if (preview->IdleFrames > 1) DestroyImmediate(preview->GetGameObject());
    }
  }

  void OnEnable() override { Pool->push_back(static_cast<Preview*>(this)); }
  void OnDisable() override { std::erase(*Pool, Ref(static_cast<Preview*>(this))); }

 private:
  static Ref<Preview> Take() {
    auto idle =
        std::find_if(Pool->rbegin(), Pool->rend(), [](const Ref<Preview>& each) { return each->IdleFrames > 0; });
    if (idle != Pool->rend()) return *idle;
    Ref<GameObject> object = GameObject::Create(std::string(ClassOf<Preview>().Name));
    Ref<Preview> preview = object->AddComponent<Preview>();
    object->HideFlags = preview->HideFlags = HideAndDontSave;
    return preview;
  }
};

/// Shows where a stamp would be painted.
class StampPreview : public PooledPreview<StampPreview> {
 public:
  FIELDS(PooledPreview)

  static inline const PropertyId StampMatrixId = "_StampMatrix", ResolutionId = "_Resolution", TilingId = "_Tiling",
                                 OffsetId = "_Offset";

  Ref<Texture2D> Painted;  // clear, except for the stamp
  PixelRect Stamped;       // pixels of the stamp

  /// `resolution`, `tiling` and `offset` are those of the texture that would be painted on.
  void Setup(const PreviewPlace& place, const Matrix3x3& stamp, const Vector2& resolution, const Ref<Texture2D>& brush,
             const Vector2& tiling, const Vector2& offset);
  void OnDestroy() override;
};

/// Covers an object with a texture.
class TexturePreview : public PooledPreview<TexturePreview> {
 public:
  FIELDS(PooledPreview)

  void Setup(const PreviewPlace& place, const Ref<Texture>& texture, const Vector2& scale, const Vector2& offset);
};

}  // namespace game
