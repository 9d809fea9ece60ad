/*
 * Implements the drawing helpers that the effects share: pooled textures that release themselves,
 * full-screen drawing, and format and material utilities. A typical pass takes a TemporaryTexture,
 * draws a source into it through a material and passes it on or filters it again. The white
 * texture and the quad are created on first use and then shared by all callers, who must not
 * change them.
 */
#include "render/postfx/fx_graphics.h"

#include "platform/machine/quality.h"
#include "platform/machine/screen.h"
#include "platform/machine/system_info.h"

namespace game {
namespace {

PerRun<Ref<Texture2D>> whiteTexture;
PerRun<Ref<Mesh>> fullScreenQuad;

}  // namespace

FxSize FxSize::OfScreen() { return {Screen::Width(), Screen::Height()}; }

TemporaryTexture::TemporaryTexture(FxSize size, RenderTextureFormat format, RenderTextureReadWrite readWrite,
                                   int depthBits)
    : Ref(RenderTexture::GetTemporary(size.AtLeastOne().Width, size.AtLeastOne().Height, depthBits, format,
                                      readWrite)) {}

// The parameter takes the old texture in the swap and releases it when it is destroyed. The swap
// names the base type on purpose: swapping whole TemporaryTexture objects would call this operator
// again without end.
TemporaryTexture& TemporaryTexture::operator=(TemporaryTexture other) {
  std::swap<Ref<RenderTexture>>(*this, other);
  return *this;
}

TemporaryTexture TemporaryTexture::Drawn(const Ref<Texture>& source, FxSize size, RenderTextureFormat format,
                                         const Ref<Material>& material, int pass) {
  TemporaryTexture result(size, format);
  Graphics::Blit(source, result, material, pass);
  return result;
}

// The assignment releases the old texture only after Drawn has finished reading from it.
void TemporaryTexture::Filter(const Ref<Material>& material, int pass) {
  *this = Drawn(*this, FxSize::Of(*this), Get().Format(), material, pass);
}

bool FxGraphicsUtil::IsLinearColorSpace() { return *QualitySettings::ActiveColorSpace == 1; }
bool FxGraphicsUtil::SupportsComputeEffects() {
  return *SystemInfo::GraphicsShaderLevel >= 50 && *SystemInfo::SupportsComputeShaders;
}
bool FxGraphicsUtil::Supports(RenderTextureFormat format) {
  return SystemInfo::SupportsRenderTextureFormat(static_cast<int>(format));
}
// The order of the list is the order of preference, since the first supported format wins.
RenderTextureFormat FxGraphicsUtil::FirstSupported(std::initializer_list<RenderTextureFormat> formats) {
  auto found = std::find_if(formats.begin(), formats.end(), Supports);
  return found == formats.end() ? RenderTextureFormat::Default : *found;
}

Ref<Texture2D> FxGraphicsUtil::WhiteTexture() {
  Ref<Texture2D>& texture = *whiteTexture;
  if (!texture) {
    texture = New<Texture2D>(1, 1, TextureFormat::ARGB32, false);
    texture->SetPixel(0, 0, Color::White);
    texture->Apply();
  }
  return texture;
}

Ref<Mesh> FxGraphicsUtil::FullScreenQuad() {
  Ref<Mesh>& quad = *fullScreenQuad;
  if (!quad) {
    quad = New<Mesh>();
    // Corners in the order bottom left, top right, bottom right, top left, from -1 to 1. The two
    // triangles share the diagonal between the first two and have the same winding.
    quad->SetVertices({{-1, -1, 0}, {1, 1, 0}, {1, -1, 0}, {-1, 1, 0}});
    quad->SetUv({{0, 0}, {1, 1}, {1, 0}, {0, 1}});
    quad->SetTriangles({0, 1, 2, 1, 0, 3});
    quad->RecalculateNormals();
    quad->RecalculateBounds();
  }
  return quad;
}
// Resets the shared reference too, so the next call of FullScreenQuad builds a new mesh.
void FxGraphicsUtil::DisposeQuad() { DestroyLater(*fullScreenQuad); }

void FxGraphicsUtil::DrawFullScreen(const Ref<Material>& material, int pass) {
  DrawnShape strip{.Topology = Topology::TriangleStrip};
  // A strip forms its triangles from corners 0, 1, 2 and 1, 2, 3, so this order covers the whole
  // square. Positions run from 0 to 1, unlike those of FullScreenQuad, and serve as texture
  // coordinates too.
  for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
    strip.Vertices.push_back({Vector3(corner, 0.1f), corner});
  }
  Graphics::DrawShape(material, pass, strip);
}

void FxGraphicsUtil::ClearAndDraw(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                                  const Ref<Material>& material, int pass, bool clearColor) {
  // Remembers the active target before it is changed and puts it back on every way out, also after
  // an exception.
  ScopeExit restore([before = RenderTexture::Active()] { RenderTexture::SetActive(before); });
  RenderTexture::SetActive(destination);
  Graphics::Clear(false, clearColor, Color::Clear);
  material->SetMainTexture(source);
  DrawFullScreen(material, pass);
}

void FxGraphicsUtil::ClearTarget(const Ref<RenderTexture>& target, const Color& color) {
  Graphics::SetRenderTarget(target);
  Graphics::Clear(false, true, color);
}

// With 200 x 100 pixels, M00 = 1, M11 = 2 and M20 = M21 = 0, the result is (-0.01, -0.01, 1, 0.5).
// Pixel x times the first value plus the third then runs from 1 at x = 0 to -1 at x = 200. The
// size, M00 and M11 must not be zero.
Vector4 FxGraphicsUtil::ProjectionInfo(const Matrix4x4& projection, FxSize size) {
  const Vector2 pixels = size.AsVector();
  return {-2 / (pixels.X * projection.M00), -2 / (pixels.Y * projection.M11), (1 - projection.M20) / projection.M00,
          (1 + projection.M21) / projection.M11};
}

Ref<Material> FxGraphicsUtil::NewMaterial(const Ref<Shader>& shader, int hideFlags) {
  Ref<Material> material = New<Material>(shader);
  material->HideFlags = hideFlags;
  return material;
}

void FxGraphicsUtil::DestroyIfPresent(const Ref<Object>& object) {
  if (object) Object::Destroy(object);
}

// Builds the names with FxShaderName, so FxShader finds each shader by the same effect name.
bool DefineFxShaders(std::initializer_list<FxShaderLine> lines) {
  for (const FxShaderLine& line : lines) Shader::Define({.Name = FxShaderName(line.Effect), .Passes = line.Passes});
  return true;
}

}  // namespace game
