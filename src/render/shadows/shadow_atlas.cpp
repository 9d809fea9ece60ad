/*
 * Draws casters as seen from the light into the tiles of one texture, blurs it, and lets a
 * projector per caster throw its tile onto the scene. Render runs the steps in a fixed order: Cull
 * stores the light boxes and fills `visible`, ResizeAtlas provides enough tiles, LayoutTiles turns
 * positions in `visible` into tiles and matrices, and RecordCommands writes what the shadow camera
 * then runs. Init must come first; without a supported texture format it leaves Commands empty,
 * and Render does nothing.
 */
#include "render/shadows/shadow_atlas.h"

#include <algorithm>

#include "platform/graphics/drawing.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/system_info.h"
#include "render/bounds_drawing.h"

namespace game {

REGISTER(ShadowAtlas);
REGISTER(ShadowCasterSettings);

static const std::string BlurShaderName = Shader::Define(
    {.Name = "ShadowBlur", .Passes = 8, .Properties = {{"_BlurDirection", PropertyKind::Color, Color::Clear}}});
static const std::string CasterShaderName = Shader::Define({.Name = "ShadowTile"});
static const std::string ProjectorShaderName =
    Shader::Define({.Name = "ShadowProjector",
                    .Properties = {{"_MainTex", PropertyKind::Texture},
                                   {"_Color", PropertyKind::Color, Color::Black},
                                   {"_ShadowProjection", PropertyKind::Vector, Vector4::One}}});

static constexpr auto AfterForwardOpaque = static_cast<CameraEvent>(11);

bool ShadowShape::Init(std::vector<Ref<Transform>> roots) {
  Roots = std::move(roots);
  Renderers.clear();
  for (const Ref<Transform>& root : Roots) CollectRenderers(*root, Renderers);
  return HasRenderers = !Renderers.empty();
}

void ShadowShape::CollectRenderers(const Transform& root, std::vector<Ref<Renderer>>& renderers) {
  std::ranges::copy(root.GetComponentsInChildren<MeshRenderer>(true), std::back_inserter(renderers));
  std::ranges::copy(root.GetComponentsInChildren<SkinnedMeshRenderer>(true), std::back_inserter(renderers));
}

Bounds ShadowShape::WorldBounds() const {
  std::optional<Bounds> bounds;
  for (const Ref<Renderer>& renderer : Renderers) {
    if (!renderer) continue;
    // Starts from the first renderer that still exists, since an empty box would stretch the
    // result to the origin. With no renderer left, the box is empty.
    if (!bounds) bounds = renderer->Bounds();
    bounds->Encapsulate(renderer->Bounds());
  }
  return bounds.value_or(Bounds());
}

void ShadowProjection::Release() {
  if (Projector) {
    // The materials do not go away with the projector's object, so they are destroyed on their
    // own. The caster material is outside the condition because the projector may already be gone
    // with its atlas.
    Object::Destroy(Projector->Material);
    Object::Destroy(Projector->GetGameObject());
  }
  Object::Destroy(CasterMaterial);
  Projector = nullptr;
  CasterMaterial = nullptr;
}

Ref<ShadowAtlas> ShadowAtlas::AddTo(GameObject& object, const Ref<Transform>& light) {
  Ref<ShadowAtlas> atlas = object.AddComponent<ShadowAtlas>();
  atlas->BlurShader = Shader::Find(BlurShaderName);
  atlas->CasterShader = Shader::Find(CasterShaderName);
  atlas->ProjectorShader = Shader::Find(ProjectorShaderName);
  atlas->LightTransform = light;
  return atlas;
}

static bool Supports(RenderTextureFormat format) {
  return SystemInfo::SupportsRenderTextureFormat(static_cast<int>(format));
}

bool ShadowAtlas::IsSupported() { return Supports(RenderTextureFormat::R8) || Supports(RenderTextureFormat::ARGB32); }

RenderTextureFormat ShadowAtlas::AtlasFormat() {
  return Supports(RenderTextureFormat::R8) ? RenderTextureFormat::R8 : RenderTextureFormat::ARGB32;
}

Rect ShadowAtlas::TileRect(int columns, int rows, int column, int row) {
  const Vector2 grid(columns, rows);
  return {Vector2(column, row) / grid, Vector2::One / grid};
}

int ShadowAtlas::MaxTiles() const {
  // With 2048 and 128 texels this is 16 tiles a side, 256 in all.
  const int side = Divide(AtlasSize, TileSize);
  return side * side;
}

void ShadowAtlas::Init() {
  if (!IsSupported()) return Destroy(GetGameObject());
  Commands = New<CommandBuffer>();
  BlurMaterialH = New<Material>(BlurShader);
  BlurMaterialH->SetColor(BlurDirectionId, {1, 0, 0, 0});
  BlurMaterialV = New<Material>(BlurShader);
  BlurMaterialV->SetColor(BlurDirectionId, {0, 1, 0, 0});
  ShadowCamera = CreateShadowCamera();
  ShadowCamera->AddCommandBuffer(AfterForwardOpaque, Commands);
}

Ref<Camera> ShadowAtlas::CreateShadowCamera() {
  Ref<GameObject> object = GameObject::Create("Shadow camera");
  object->GetTransform()->SetParent(GetTransform());
  Ref<Camera> camera = object->AddComponent<Camera>();
  camera->Depth = -10;
  camera->RenderingPath = CameraPath::VertexLit;
  camera->ClearFlags = CameraClear::Nothing;
  camera->BackgroundColor = Color::White;
  camera->CullingMask = 0;
  camera->Orthographic = true;
  camera->SetEnabled(false);
  return camera;
}

Ref<Projector> ShadowAtlas::CreateProjector() {
  Ref<Projector> projector = GetGameObject()->Child("Shadow projector")->AddComponent<Projector>();
  projector->Orthographic = true;
  projector->IgnoreLayers = IgnoreLayers;
  projector->Material = New<Material>(ProjectorShader);
  projector->Material->SetMainTexture(Atlas);
  projector->SetEnabled(false);  // disabled until it is placed
  return projector;
}

void ShadowAtlas::CreateProjection(ShadowProjection& projection) {
  projection.Projector = CreateProjector();
  projection.CasterMaterial = New<Material>(CasterShader);
}

Bounds ShadowAtlas::ComputeLightBox(const Bounds& world, float depthTrim) const {
  const Bounds box = BoundsDrawing::TransformBounds(world, LightTransform->WorldToLocalMatrix());
  Vector3 size = box.Size();
  // The border leaves room for the blur, so that a shadow does not run into the next tile. With
  // BlurSize 5 it is 12 texels, which leaves 116 of 128 for the shape: a longer side of 11.6 gives
  // texels of 0.1 and grows by 1.2 to 12.8, the whole tile.
  const int border = 2 * BlurSize + 2;
  const float texel = std::max(size.X, size.Y) / static_cast<float>(TileSize - border), step = 2 * texel;
  size += Vector3(1, 1, 0) * (static_cast<float>(border) * texel);
  float& shorter = size.X > size.Y ? size.Y : size.X;
  shorter += (std::ceil((shorter - 0.01f) / step) * step - shorter) * 0.5f;
  // The trim comes off the near side and the far end stays: a box from 8 to 12 with a trim of 1
  // becomes 9 to 12, with its centre at 10.5.
  size.Z -= depthTrim;
  return {{box.Center.X, box.Center.Y, box.Center.Z + box.Extents.Z - size.Z * 0.5f}, size};
}

void ShadowAtlas::Render(Casters& visible, const Casters& casters, const Camera& view) {
  if (!Commands) return;  // shadows are not supported, and the atlas is about to be destroyed
  // Clears the buffer on early returns too, so that its pointers do not outlast the frame.
  ScopeExit forget([&] { visible.clear(); });
  Cull(visible, casters, view);
  ResizeAtlas(visible, casters);
  if (!Atlas) return;
  LayoutTiles(visible);
  RecordCommands(visible);
  ShadowCamera->Render();
}

void ShadowAtlas::Cull(Casters& visible, const Casters& casters, const Camera& view) const {
  // The product takes points from the light's space to the view's clip space, so the planes come
  // out in the light's space and can be tested against the light boxes directly.
  const std::array<Plane, 6> planes = GeometryUtility::CalculateFrustumPlanes(
      view.ProjectionMatrix() * view.WorldToCameraMatrix() * LightTransform->LocalToWorldMatrix());
  int tilesLeft = MaxTiles();
  for (const ShadowCasterView& caster : casters) {
    const bool hasTile = tilesLeft-- > 0;
    if (!caster.Shape->HasRenderers) continue;
    const Bounds box = caster.Projection->LightBox =
        ComputeLightBox(caster.Shape->WorldBounds(), caster.Settings->DepthTrim);
    // The box is lengthened away from the light by the shadow's length, so a caster outside the
    // view still counts when its shadow may reach into it.
    const Vector3 reach(0, 0, caster.Settings->Distance);
    const bool isVisible =
        hasTile && GeometryUtility::TestPlanesAABB(planes, {box.Center + reach / 2, box.Size() + reach});
    // A projector left on would show a tile that may now belong to another caster.
    caster.Projection->Projector->SetEnabled(isVisible);
    if (isVisible) visible.push_back(caster);
  }
}

void ShadowAtlas::ResizeAtlas(const Casters& visible, const Casters& casters) {
  auto edgeFor = [&](const Casters& some) {
    return Mathf::NextPowerOfTwo(TruncToInt32(std::ceil(std::sqrt(some.size()))) * TileSize);
  };
  const int width = Atlas ? Atlas->Width() : 0, needed = edgeFor(visible);
  // Five visible casters need 3 tiles a side, 384 texels, rounded up to 512. A larger texture is
  // kept up to twice the size that all casters would need, so that it is not replaced whenever the
  // visible number changes.
  if (width >= needed && width <= 2 * edgeFor(casters)) return;
  Destroy(Atlas);
  Atlas = nullptr;
  if (!visible.empty()) {
    Atlas = New<RenderTexture>(needed, needed, 0, AtlasFormat(), RenderTextureReadWrite::Linear);
    Atlas->FilterMode = FilterMode::Bilinear;
    Atlas->UseMipMap = false;
  }
  // Hidden casters are included, because their materials refer to the destroyed texture too.
  for (const ShadowCasterView& caster : casters) caster.Projection->Projector->Material->SetMainTexture(Atlas);
}

void ShadowAtlas::LayoutTiles(const Casters& visible) const {
  const Quaternion rotation = LightTransform->Rotation();
  // Leads from the shadow camera's space through the world to the light's axes with z negated.
  // That is why the centre's z is added, not subtracted, in the translation below.
  const Matrix4x4 cameraToLight =
      Matrix4x4::TRS(Vector3::Zero, rotation, {1, 1, -1}).Inverse() * ShadowCamera->CameraToWorldMatrix();
  const int columns = Atlas->Width() / TileSize, rows = Atlas->Height() / TileSize;
  for (int i = 0; i < std::ssize(visible); ++i) {
    const int column = i % columns, row = i / columns;
    const auto [centre, half] = visible[i].Projection->LightBox;
    SetupProjector(visible[i], LightTransform->TransformPoint(centre), rotation, TileRect(columns, rows, column, row));

    // The projection covers the whole atlas, and maps the caster's square to its tile.
    const float s = std::max(half.X, half.Y);
    // With 4 columns, column 1 spans -3s to 5s; the caster's square from -s to s then lies between
    // 0.25 and 0.5 of the width, which is tile 1.
    const Matrix4x4 projection = Matrix4x4::Ortho(-(2 * column + 1) * s, (2 * columns - 2 * column - 1) * s,
                                                  -(2 * row + 1) * s, (2 * rows - 2 * row - 1) * s, -half.Z, half.Z);
    const Matrix4x4 tile = projection * Matrix4x4::Translate({-centre.X, -centre.Y, centre.Z}) * cameraToLight;
    visible[i].Projection->CasterMaterial->SetMatrix(TileMatrixId, Graphics::GetGPUProjectionMatrix(tile, true));
  }
}

void ShadowAtlas::SetupProjector(const ShadowCasterView& caster, const Vector3& position, const Quaternion& rotation,
                                 const Rect& tile) {
  const ShadowCasterSettings& settings = *caster.Settings;
  const Vector3 half = caster.Projection->LightBox.Extents;
  Projector& projector = *caster.Projection->Projector;
  projector.GetTransform()->SetPose(position, rotation);
  projector.OrthographicSize = std::max(half.X, half.Y);
  projector.AspectRatio = half.X / half.Y;
  // The projector stands in the middle of the box, so the near plane is negative: a half depth of
  // 1 and a Distance of 5 give -1 to 6.
  projector.NearClipPlane = -half.Z;
  projector.FarClipPlane = half.Z + settings.Distance;

  // The 0.01 keeps a flat caster's depth above zero, as it is a divisor below. A length of 0 gives
  // a large factor and no division by zero.
  const float depth = 2 * half.Z + 0.01f;
  auto depthIn = [&](float length) { return length > 0 ? depth / length : 100000; };
  Material& material = *projector.Material;
  material.SetVector(ProjectionId, {half.X / half.Y, (depth + settings.Distance) / depth, depthIn(settings.Distance),
                                    depthIn(settings.FadeLength)});
  material.SetMainTextureOffset(tile.Position());
  material.SetMainTextureScale(tile.Size());
  material.SetColor(settings.ShadowColor);
}

void ShadowAtlas::RecordCommands(const Casters& visible) {
  auto open = [&](PropertyId target, int depth) {
    Commands->GetTemporaryRT(target, Atlas->Width(), Atlas->Height(), depth, FilterMode::Point, Atlas->Format(),
                             RenderTextureReadWrite::Linear);
  };
  Commands->Clear();
  // Drawing the casters uses a depth buffer; the target of the first blur step needs none.
  open(TempIdA, 16);
  Commands->SetRenderTarget(TempIdA);
  Commands->ClearRenderTarget(true, true, Color::Black, 0);
  for (const ShadowCasterView& caster : visible) DrawCaster(caster);
  open(TempIdB, 0);
  // BlurSize picks the pass, so it must stay below the 8 passes of the shader.
  Commands->Blit(TempIdA, TempIdB, BlurMaterialH, BlurSize);
  Commands->ReleaseTemporaryRT(TempIdA);
  Commands->Blit(TempIdB, Atlas, BlurMaterialV, BlurSize);
  Commands->ReleaseTemporaryRT(TempIdB);
}

void ShadowAtlas::DrawCaster(const ShadowCasterView& caster) {
  for (const Ref<Renderer>& renderer : caster.Shape->Renderers) {
    // A renderer may have been destroyed since Init collected it.
    if (renderer) Commands->DrawRenderer(renderer, caster.Projection->CasterMaterial);
  }
}

}  // namespace game
