/*
 * Records rendering commands as closures and plays them back later in the same order. Arguments
 * are captured by value when a command is recorded, while targets and sources given as a property
 * or built-in number are resolved to textures only at playback, through the run that is passed to
 * Execute. Buffers that share a run therefore see each other's temporary textures. Commands that
 * need the camera's size or target read the current camera, so one must be rendering during
 * playback.
 */
#include "platform/graphics/command_buffer.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"

namespace platform {
namespace {

// These numbers must agree with the factories in the header: Camera() passes 2 and GBuffer(layer)
// passes 10 + layer, so layers 0 to 7 are recognised.
constexpr int cameraTarget = 2, firstGBuffer = 10, lastGBuffer = 17;

}  // namespace

RenderTarget RenderTarget::BuiltIn(int number) {
  RenderTarget place;
  place.builtIn = number;
  return place;
}

// Releases what no command closed, including the G-buffer textures that Find created.
BufferRun::~BufferRun() {
  for (auto& [property, temporary] : temporaries) RenderTexture::ReleaseTemporary(temporary);
}

void BufferRun::Open(PropertyId property, const Ref<RenderTexture>& temporary) {
  // Reopening a property first releases its earlier texture. Otherwise the assignment below would
  // drop it from the map and it would not be released.
  Close(property);
  temporary->SetName(std::string(property.Name()));
  temporaries[property.Id] = temporary;
  Shader::SetGlobalTexture(property, temporary);
}

void BufferRun::Close(PropertyId property) {
  auto open = temporaries.find(property.Id);
  if (open == temporaries.end()) return;
  RenderTexture::ReleaseTemporary(open->second);
  temporaries.erase(open);
}

Ref<Texture> BufferRun::Find(const RenderTarget& place) {
  if (place.builtIn >= firstGBuffer && place.builtIn <= lastGBuffer) {
    int layer = place.builtIn - firstGBuffer;
    // The negative key keeps layers apart from properties: GBuffer(2) has the number 12, thus
    // layer 2 and key -3. The lookup inserts a null entry at first, and the texture made for it
    // serves later requests of the same run.
    auto& texture = temporaries[-1 - layer];
    if (!texture) {
      auto camera = Camera::Current();
      texture = RenderTexture::GetTemporary(camera->PixelWidth(), camera->PixelHeight());
      texture->SetName("GBuffer" + std::to_string(layer));
    }
    return texture;
  }
  // The built-in number is tested before the property because such a place has property 0 as well.
  // A default place has neither and yields its null texture, which means the screen when used as a
  // target.
  if (place.builtIn == cameraTarget) return Camera::Current()->TargetTexture;
  if (place.property == 0) return place.texture;
  auto open = temporaries.find(place.property);
  // An open temporary texture hides a global one with the same property.
  return open == temporaries.end() ? Shader::GetGlobalTexture(place.property) : Ref<Texture>(open->second);
}

Ref<RenderTexture> BufferRun::FindTarget(const RenderTarget& place) {
  // Null stays null, and a texture that is not a RenderTexture becomes null too.
  return Ref<RenderTexture>(dynamic_cast<RenderTexture*>(Find(place).Pointer()));
}

void CommandBuffer::GetTemporaryRT(PropertyId property, int width, int height, int depth, FilterMode filter,
                                   RenderTextureFormat format, RenderTextureReadWrite readWrite) {
  Add([=](BufferRun& run) {
    auto camera = Camera::Current();
    // Width and height are replaced separately and at playback: -1 × 64 gives the camera's width
    // at that time and 64 rows.
    auto texture = RenderTexture::GetTemporary(width == -1 ? camera->PixelWidth() : width,
                                               height == -1 ? camera->PixelHeight() : height, depth, format, readWrite);
    texture->FilterMode = filter;
    run.Open(property, texture);
  });
}

void CommandBuffer::ReleaseTemporaryRT(PropertyId property) {
  // Does nothing if the property is not open at that time.
  Add([=](BufferRun& run) { run.Close(property); });
}

void CommandBuffer::SetRenderTarget(const RenderTarget& target) {
  Add([=](BufferRun& run) { Graphics::SetRenderTarget(run.FindTarget(target)); });
}

void CommandBuffer::SetRenderTarget(const std::vector<RenderTarget>& colors, const RenderTarget& depth) {
  Add([=](BufferRun& run) {
    std::vector<RenderBuffer> buffers;
    for (const RenderTarget& color : colors) buffers.push_back({run.FindTarget(color)});
    Graphics::SetRenderTarget(buffers, {run.FindTarget(depth), true});
  });
}

void CommandBuffer::ClearRenderTarget(bool depth, bool color, const Color& value, float depthValue) {
  Add([=](BufferRun&) { Graphics::Clear(depth, color, value); });
}

DrawRecord CommandBuffer::Recorded(DrawRecord record) const {
  record.Label = Name();
  // The copy sets the record's shader, which tells DrawLog::Add not to read the material again at
  // playback. Without recording, the copy would be wasted work.
  if (DrawLog::Recording) record.TakeMaterial();
  return record;
}

void CommandBuffer::Blit(const RenderTarget& source, const RenderTarget& destination, const Ref<Material>& material,
                         int pass) {
  // Recorded runs now, as part of the capture, but the source and destination are looked up at
  // playback, when temporary textures exist.
  Add([=, record = Recorded({.Kind = DrawKind::Blit, .Material = material, .Pass = pass})](BufferRun& run) {
    // The captured record is const and may be played again, so the source goes into a copy.
    DrawRecord drawn = record;
    drawn.Source = run.Find(source);
    Graphics::BlitTo(std::move(drawn), run.FindTarget(destination));
  });
}

void CommandBuffer::DrawMesh(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int subMesh,
                             int pass) {
  Add([record = Recorded({.Kind = DrawKind::Mesh,
                          .Material = material,
                          .Pass = pass,
                          .Mesh = mesh,
                          .SubMesh = subMesh,
                          .Matrix = matrix})](BufferRun&) { Graphics::DrawIntoTargets(record); });
}

void CommandBuffer::DrawRenderer(const Ref<Renderer>& renderer, const Ref<Material>& material, int subMesh, int pass) {
  Add([record = Recorded(
           {.Kind = DrawKind::Renderer, .Material = material, .Pass = pass, .Renderer = renderer, .SubMesh = subMesh})](
          BufferRun&) {
    // A renderer that is null at playback is skipped.
    if (record.Renderer) Graphics::DrawIntoTargets(record);
  });
}

void CommandBuffer::SetGlobalFloat(PropertyId property, float value) {
  Add([=](BufferRun&) { Shader::SetGlobalFloat(property, value); });
}
void CommandBuffer::SetGlobalVector(PropertyId property, const Vector4& value) {
  Add([=](BufferRun&) { Shader::SetGlobalVector(property, value); });
}
void CommandBuffer::SetGlobalTexture(PropertyId property, const RenderTarget& value) {
  // Resolved at playback, so the value can be a temporary texture that an earlier command of the
  // run opened.
  Add([=](BufferRun& run) { Shader::SetGlobalTexture(property, run.Find(value)); });
}

void CommandBuffer::Execute(BufferRun& run) const {
  // Loops over a copy, so that a change to this buffer during playback cannot invalidate the loop.
  for (const Command& command : std::vector(commands)) command(run);
}

}  // namespace platform
