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

/// The look of an object's projected shadow.
class ShadowCasterSettings : public Behaviour, public IComponent {
 public:
  float DepthTrim = 0;  // metres removed from the side of its box that faces the light
  float Distance = 5;   // length of the shadow in metres
  float FadeLength = 1;
  Color ShadowColor{0, 0, 0, 0.5f};
  FIELDS(Behaviour, DepthTrim, Distance, FadeLength, ShadowColor)
};

/// The objects that cast one shadow.
struct ShadowShape {
  std::vector<Ref<Transform>> Roots;
  std::vector<Ref<Renderer>> Renderers;
  bool HasRenderers = false;

  bool Init(std::vector<Ref<Transform>> roots);
  static void CollectRenderers(const Transform& root, std::vector<Ref<Renderer>>& renderers);
  Bounds WorldBounds() const;
};

/// The objects that show one shadow.
struct ShadowProjection {
  Ref<platform::Projector> Projector;
  Ref<Material> CasterMaterial;
  Bounds LightBox;  // in the light's local space

  void Release();
};

/// Settings, shape and projection of one caster, with or without an entity. Valid for one step of the frame.
struct ShadowCasterView {
  Ref<ShadowCasterSettings> Settings;
  const ShadowShape* Shape;
  ShadowProjection* Projection;
};

/// A texture with a tile for each visible caster as seen from the light. It is blurred and projected onto the scene.
class ShadowAtlas : public Behaviour, public IComponent {
 public:
  Ref<Shader> BlurShader, CasterShader, ProjectorShader;
  int IgnoreLayers = 0;
  int AtlasSize = 2048, TileSize = 128;  // texels
  int BlurSize = 5;                      // index of the blur's pass, and the border of a tile in texels
  Ref<Transform> LightTransform;         // its z points away from the light
  FIELDS(Behaviour, BlurShader, CasterShader, ProjectorShader, IgnoreLayers, AtlasSize, TileSize, BlurSize,
         LightTransform)

  static inline const PropertyId BlurDirectionId = "_BlurDirection", TileMatrixId = "_TileMatrix",
                                 ProjectionId = "_ShadowProjection";
  static inline const PropertyId TempIdA = "_ShadowCasters", TempIdB = "_ShadowHalfBlurred";

  using Casters = std::vector<ShadowCasterView>;

  Ref<RenderTexture> Atlas;
  Ref<Camera> ShadowCamera;  // runs only the recorded commands
  Ref<Material> BlurMaterialH, BlurMaterialV;
  Ref<CommandBuffer> Commands;

  static Ref<ShadowAtlas> AddTo(GameObject& object, const Ref<Transform>& light);  // uses the game's shaders
  static bool IsSupported();
  static RenderTextureFormat AtlasFormat();
  static Rect TileRect(int columns, int rows, int column, int row);
  int MaxTiles() const;

  void Awake() override { Init(); }
  void Init();
  void CreateProjection(ShadowProjection& projection);
  Bounds ComputeLightBox(const Bounds& world, float depthTrim) const;
  /// Draws the shadows of one frame. `visible` is a buffer, empty before and after the call.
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
