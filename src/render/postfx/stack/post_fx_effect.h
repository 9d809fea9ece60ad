#pragma once

#include "platform/graphics/command_buffer.h"
#include "render/postfx/fx_graphics.h"
#include "render/postfx/post_fx_profile.h"

namespace game {

/// Keeps one material for each shader.
class FxMaterialCache {
 public:
  Ref<Material> Get(const std::string& shaderName);  // throws ArgumentError for an unknown shader
  void Dispose();

 private:
  OrderedMap<std::string, Ref<Material>> materials;
};

/// Temporary textures that are all released after the effects of each camera.
class FxTextureCache {
 public:
  Ref<RenderTexture> Get(const Ref<RenderTexture>& baseTexture);  // returns a texture of the same kind
  Ref<RenderTexture> Get(FxSize size, int depthBits, RenderTextureFormat format,
                         RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default,
                         FilterMode filter = FilterMode::Bilinear, WrapMode wrap = WrapMode::Clamp,
                         std::string name = "Effect picture");
  void Release(const Ref<RenderTexture>& texture);  // throws ArgumentError for a texture from elsewhere
  void ReleaseAll() { textures.clear(); }
  void Dispose() { ReleaseAll(); }

 private:
  std::vector<TemporaryTexture> textures;
};

/// What the effects of a camera share in this frame.
struct PostFxContext {
  Ref<PostFxProfile> Profile;
  Ref<platform::Camera> Camera;
  FxMaterialCache* Materials = nullptr;
  FxTextureCache* Textures = nullptr;
  bool Interrupted = false;  // a debug view has replaced the picture

  void Reset() { *this = {}; }
  void Interrupt() { Interrupted = true; }

  bool IsGBufferAvailable() const { return Camera->ActualRenderingPath() == CameraPath::Deferred; }
  bool IsHdr() const { return Camera->AllowHdr; }
  int Width() const { return Camera->PixelWidth(); }
  int Height() const { return Camera->PixelHeight(); }
  FxSize Size() const { return {Width(), Height()}; }
  Rect Viewport() const { return Camera->Rect; }
  RenderTextureFormat PictureFormat() const {
    return IsHdr() ? RenderTextureFormat::DefaultHDR : RenderTextureFormat::Default;
  }
  bool ShowsView(int mode) const { return Profile->Get<DebugViewFxModel>().IsModeActive(mode); }

  Ref<Material> MaterialOf(std::string_view effect) const { return Materials->Get(FxShaderName(effect)); }
  Ref<Material> PlainMaterial(std::string_view effect) const;  // clears the material's keywords
  void DrawInCorner(const Ref<Texture>& texture) const;        // call it in OnGUI; draws at the texture's own size
};

/// Sequences of commands that several effects record.
struct FxCommands {
  static void Open(CommandBuffer& buffer, PropertyId texture, FxSize size, FilterMode filter,
                   RenderTextureFormat format = RenderTextureFormat::Default,
                   RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default, int depthBits = 0);
  /// Records a blit whose shader reads its source from the global main texture.
  static void BlitBound(CommandBuffer& buffer, const RenderTarget& source, const RenderTarget& destination,
                        const Ref<Material>& material = {}, int pass = AllPasses);
};

/// Base of the effects in the stack.
class PostFxEffect {
 public:
  virtual ~PostFxEffect() = default;
  virtual bool Active() const { return model->Enabled() && !context->Interrupted; }
  virtual int CameraFlags() const { return DepthTexture::None; }
  virtual void OnEnable() {}
  virtual void OnDisable() {}

  PostFxModel& Model() const { return *model; }
  virtual PostFxModel& ModelIn(PostFxProfile& profile) const = 0;
  void Init(PostFxContext& frame, PostFxModel& own) {
    context = &frame;
    model = &own;
  }

 protected:
  PostFxContext& Context() const { return *context; }

 private:
  PostFxContext* context = nullptr;
  PostFxModel* model = nullptr;
};

/// An effect that the camera runs while it renders.
class PostFxCommandBufferEffect : public PostFxEffect {
 public:
  virtual platform::CameraEvent CameraEvent() const = 0;
  virtual std::string BufferName() const = 0;
  virtual void Populate(CommandBuffer& buffer) = 0;
};

/// An effect that is a part of the last pass.
class PostFxCompositeEffect : public PostFxEffect {
 public:
  virtual void Prepare(Material& material) = 0;
};

/// Connects an effect with the class of its model.
template <class M, class Kind = PostFxEffect>
class EffectWithModel : public Kind {
 public:
  PostFxModel& ModelIn(PostFxProfile& profile) const final { return profile.Get<M>(); }

 protected:
  M& OwnModel() const { return static_cast<M&>(this->Model()); }
  const auto& Settings() const { return OwnModel().Settings; }
};

}  // namespace game
