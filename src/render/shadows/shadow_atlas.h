#pragma once

#include "framework/component.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/command_buffer.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"

namespace game {

/// How the projected shadow of an object looks.
class ShadowCasterSettings : public Behaviour, public IComponent {
 public:
  float DepthTrim = 0;  // metres cut from the side of its box that faces the light
  float Distance = 5;   // metres that the shadow reaches
  float FadeLength = 1;
  Color ShadowColor{0, 0, 0, 0.5f};
  FIELDS(Behaviour, DepthTrim, Distance, FadeLength, ShadowColor)
};

/// What throws one shadow.
struct ShadowShape {
  std::vector<Ref<Transform>> Roots;
  std::vector<Ref<Renderer>> Renderers;
  bool HasRenderers = false;

  bool Init(std::vector<Ref<Transform>> roots);
  static void CollectRenderers(const Transform& root, std::vector<Ref<Renderer>>& renderers);
  Bounds WorldBounds() const;
};

/// What shows one shadow.
struct ShadowProjection {
  Ref<platform::Projector> Projector;
  Ref<Material> CasterMaterial;
  Bounds LightBox;  // in the light's space

  void Release();
};

/// The three of them, whether an entity or an object holds them. Good for one frame step.
struct ShadowCasterView {
  Ref<ShadowCasterSettings> Settings;
  const ShadowShape* Shape;
  ShadowProjection* Projection;
};

/// One texture with a tile for each visible caster as the light sees it, blurred and projected back onto the scene.
class ShadowAtlas : public Behaviour, public IComponent {
 public:
  Ref<Shader> BlurShader, CasterShader, ProjectorShader;
  int IgnoreLayers = 0;
  int AtlasSize = 2048, TileSize = 128;  // texels
  int BlurSize = 5;                      // the blur's pass, and the border of a tile in texels
  Ref<Transform> LightTransform;         // its z points away from the light
  FIELDS(Behaviour, BlurShader, CasterShader, ProjectorShader, IgnoreLayers, AtlasSize, TileSize, BlurSize,
         LightTransform)

  static inline const PropertyId BlurDirectionId = "_BlurDirection", TileMatrixId = "_TileMatrix",
                                 ProjectionId = "_ShadowProjection";
  static inline const PropertyId TempIdA = "_ShadowCasters", TempIdB = "_ShadowHalfBlurred";

  using Casters = std::vector<ShadowCasterView>;

  Ref<RenderTexture> Atlas;
  Ref<Camera> ShadowCamera;  // draws nothing but the commands
  Ref<Material> BlurMaterialH, BlurMaterialV;
  Ref<CommandBuffer> Commands;

  static Ref<ShadowAtlas> AddTo(GameObject& object, const Ref<Transform>& light);  // with the game's shaders
  static bool IsSupported();
  static RenderTextureFormat AtlasFormat();
  static Rect TileRect(int columns, int rows, int column, int row);
  int MaxTiles() const;

  void Awake() override { Init(); }
  void Init();
  void CreateProjection(ShadowProjection& projection);
  Bounds ComputeLightBox(const Bounds& world, float depthTrim) const;
  /// The work of one frame. `visible` is empty before and after.
  void Render(Casters& visible, const Casters& casters, const Camera& view);

 private:
  Ref<Camera> CreateShadowCamera();
  Ref<Projector> CreateProjector();
  void Cull(Casters& visible, const Casters& casters, const Camera& view) const;
  void ResizeAtlas(const Casters& visible, const Casters& casters);
  void LayoutTiles(const Casters& visible) const;
  static void SetupProjector(const ShadowCasterView& caster, const Vector3& position, const Quaternion& rotation,
                             const Rect& tile);
  void RecordCommands(const Casters& visible);
  void DrawCaster(const ShadowCasterView& caster);
};

}  // namespace game
