/*
 * Turns what a camera sees into vertices and batches on a draw list. AddView sets the order:
 * background, objects in the world, effects over the finished picture, then canvases. SceneView
 * first collects its objects as parts with a queue and a distance, and AddInOrder moves their
 * batches to the list once everything is sorted. Vertices go straight into the shared list, and a
 * batch refers to them by its first index and count. A batch therefore has to be made right after
 * its vertices, before others are appended. Places are in target coordinates, where X and Y run
 * from -W to W.
 */
#include "platform/picture/scene_picture.h"

#include <algorithm>

#include "platform/graphics/camera.h"
#include "platform/graphics/camera_view.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/light.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/screen_grade.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/quality.h"
#include "platform/physics/physics.h"
#include "platform/picture/canvas_picture.h"
#include "platform/picture/draw_list.h"
#include "platform/picture/mesh_look.h"
#include "platform/picture/scene_lights.h"

namespace platform {
namespace {

// Parts are sorted by these numbers. Shadows at 2490 are drawn before parts with higher queues,
// and the fog at 2999 just before the transparent ones.
constexpr int ShadowQueue = 2490, TransparentQueue = 3000, StretchedParticles = 1;

// Converts the camera's area from shares of the target, 0 to 1, to target coordinates, -1 to 1. A
// right half from 0.5 to 1 becomes 0 to 1.
ClipArea ClipOf(const CameraView& view) {
  return {2 * view.Area.XMin() - 1, 2 * view.Area.YMin() - 1, 2 * view.Area.XMax() - 1, 2 * view.Area.YMax() - 1};
}

// ---- background

/// Fills the camera's area at the far plane, with colours from bottom to top.
struct Background {
  DrawList& List;
  ClipArea Clip;
  Blending Blend = Blending::Solid;
  bool WritesDepth = true;

  // Splits the area into `parts` by `parts` cells of two triangles. `colorAt` gets target
  // coordinates, not shares of the camera's area, so a camera with a small area sees just its
  // section of the pattern.
  void Add(const std::function<Color(float, float)>& colorAt, int parts) {
    std::size_t first = List.Vertices.size();
    auto corner = [&](int x, int y) {
      float u = static_cast<float>(x) / static_cast<float>(parts),
            v = static_cast<float>(y) / static_cast<float>(parts);
      // Z equals W, which is the far plane: with WritesDepth, this also resets the depth of the
      // area.
      Vector4 place(Mathf::Lerp(Clip.Left, Clip.Right, u), Mathf::Lerp(Clip.Bottom, Clip.Top, v), 1, 1);
      return DrawVertex{place, {}, colorAt(place.X, place.Y)};
    };
    for (int y = 0; y < parts; ++y) {
      for (int x = 0; x < parts; ++x) {
        const std::array corners{corner(x, y), corner(x + 1, y), corner(x + 1, y + 1), corner(x, y + 1)};
        // For grading, a white tint means brightness 1 and saturation 1. Cells with four such
        // corners would cost time for each pixel and change none.
        auto changesNothing = [](const DrawVertex& vertex) { return vertex.Tint == Color::White; };
        if (Blend == Blending::Graded && std::ranges::all_of(corners, changesNothing)) continue;
        for (std::size_t i : {0, 1, 2, 0, 2, 3}) List.Vertices.push_back(corners[i]);
      }
    }
    List.Batches.push_back({.First = first,
                            .Count = List.Vertices.size() - first,
                            .Blend = Blend,
                            .TestsDepth = false,
                            .WritesDepth = WritesDepth,
                            .Clip = Clip});
  }
};

Color SkyAt(float height) {  // `height` is the vertical part of the direction, from -1 to 1
  constexpr Color ground{0.42f, 0.46f, 0.48f}, horizon{0.74f, 0.83f, 0.9f}, zenith{0.27f, 0.47f, 0.74f};
  // Below the horizon, the factor reaches 1 at a height of -0.125, so the haze is a narrow band.
  // Above it, the root makes the colour change fastest near the horizon: a height of 0.25 is
  // already halfway to the zenith.
  return height < 0 ? Color::Lerp(horizon, ground, -8 * height) : Color::Lerp(horizon, zenith, std::sqrt(height));
}

void AddBackground(DrawList& list, const CameraView& view, const Color& light) {
  Background background = {list, ClipOf(view)};
  Color plain = view.BackgroundColor;
  switch (view.ClearFlags) {
    case CameraClear::Nothing:
      return;
    case CameraClear::Depth:
      // Blending a clear colour keeps the existing pixels, while the batch still writes the far
      // depth. Later objects are thus not hidden by what an earlier camera drew.
      background.Blend = Blending::Blended;
      return background.Add([](float, float) { return Color::Clear; }, 1);
    case CameraClear::Skybox:
      // With a sky, the gradient below the switch is drawn. Without one, the background colour
      // dimmed by the scene's light takes its place; the default case uses that colour undimmed.
      if (view.Sky) break;
      plain = plain * light;
      [[fallthrough]];
    default:
      return background.Add([&](float, float) { return plain; }, 1);
  }
  const Matrix4x4 toWorld = view.WorldToTarget().Inverse(), camera = view.WorldToCamera.Inverse();
  // The last column of the inverted camera matrix is the camera's position.
  const Vector3 eye(camera.M03, camera.M13, camera.M23);
  background.Add(
      [&](float x, float y) {
        const Vector4 place = toWorld * Vector4(x, y, -1, 1);  // a mirror's near plane can be behind the camera
        // This is the direction from the eye to the point, multiplied by W, which saves a
        // division. The factor also matters for its sign: for a point behind the eye W is
        // negative, and the product turns the direction forwards again.
        const Vector3 way = Vector3(place) - eye * place.W;
        return SkyAt(way.Normalized().Y) * light;
      },
      12);
}

/// Changes saturation, brightness and corners of everything that was drawn before.
void AddGrade(DrawList& list, const CameraView& view, const ScreenGrade& grade) {
  // Without this, a grade that changes nothing would still add a batch. The negated comparison
  // also treats a vignette that is not a number as none.
  if (grade.Saturation == 1 && grade.Exposure == 0 && !(grade.Vignette > 0)) return;
  constexpr float gamma = 2.2f;
  // Exposure counts doublings of the light before gamma. After gamma, one doubling is a factor of
  // 2^(1/2.2), about 1.37.
  const float brightness = std::exp2(grade.Exposure / gamma);
  Background{list, ClipOf(view), Blending::Graded, false}.Add(
      [&](float x, float y) {
        constexpr float start = 0.5f;  // changes only the corners
        // The result is 0 inside the circle that touches the edges of the target and 1 in its
        // corners. At (1, 0.5) it is (0.625 - 0.5) / 0.5 = 0.25, which is squared below for a soft
        // start.
        const float corner = std::max((x * x + y * y) / 2 - start, 0.0f) / (1 - start);
        const float light = brightness * (1 - Mathf::Clamp01(grade.Vignette) * corner * corner);
        // Alpha carries the saturation here, not an opacity.
        return Color(light, light, light, std::max(grade.Saturation, 0.0f));
      },
      12);
}

/// Returns one triangle that covers everything that was drawn before. The camera's area is its lower left half, from
/// (0, 0) to (1, 1).
template <class Corner>
DrawBatch Over(DrawList& list, const CameraView& view, DrawBatch batch, const Corner& cornerAt) {
  // The batch starts at the current end of the list. It is returned instead of added, so that the
  // fog can be sorted among the objects.
  batch.First = list.Vertices.size(), batch.Count = 3;
  batch.TestsDepth = batch.WritesDepth = false;
  const ClipArea clip = batch.Clip = ClipOf(view);
  // The long side of this triangle runs through (1, 1), so it contains the whole area; Clip cuts
  // off the rest. A single triangle has no inner diagonal where two halves would meet.
  for (const Vector2 place : {Vector2::Zero, Vector2(2, 0), Vector2(0, 2)}) {
    DrawVertex corner = cornerAt(place);
    // Overwrites whatever place `cornerAt` has set; its other values are kept. W is 1 at the three
    // corners, so perspective does not distort values between them.
    corner.Place = {clip.Left + (clip.Right - clip.Left) * place.X, clip.Bottom + (clip.Top - clip.Bottom) * place.Y, 1,
                    1};
    list.Vertices.push_back(corner);
  }
  return batch;
}
template <class Corner>
void AddOver(DrawList& list, const CameraView& view, DrawBatch batch, const Corner& cornerAt) {
  list.Batches.push_back(Over(list, view, std::move(batch), cornerAt));
}

void SmoothEdges(DrawList& list, const CameraView& view) {
  AddOver(list, view, {.Blend = Blending::Smoothed}, [](const Vector2&) { return DrawVertex{}; });
}

DrawBatch FogOver(DrawList& list, const CameraView& view, const DistanceFog& look) {
  const Matrix4x4& lens = view.CameraToTarget;
  // The two numbers are the inverse distances at depth 1 and depth -1, that is 1 / far and 1 /
  // near. For near 1 and far 3, M22 is -2 and M23 is -3, which gives 1/3 and 1. Between them, the
  // inverse distance is linear in depth.
  DrawBatch batch{.Blend = Blending::Fogged, .Fog = {look, (lens.M22 + 1) / lens.M23, (lens.M22 - 1) / lens.M23}};
  const ClipArea area = ClipOf(view);
  return Over(list, view, batch, [&](const Vector2& place) {
    const float x = area.Left + (area.Right - area.Left) * place.X,
                y = area.Bottom + (area.Top - area.Bottom) * place.Y;
    // The tint holds no colour but the ray through this corner: how far it goes sideways and up
    // per unit of distance ahead. With M00 = 2 and M02 = 0, the right edge at x = 1 gives 0.5.
    return DrawVertex{.Tint = {(x + lens.M02) / lens.M00, (y + lens.M12) / lens.M11, 0}};
  });
}

/// Separates red and blue towards the sides, like a simple lens.
void AddFringes(DrawList& list, const CameraView& view) {
  constexpr float most = 2.0f / 255;  // pixels at the edge
  // The shift falls from `most` at the left edge through 0 in the middle to -`most` at the right
  // edge, so the two sides separate in opposite directions.
  AddOver(list, view, {.Blend = Blending::Fringed},
          [](const Vector2& place) { return DrawVertex{.Tint = {most * (1 - 2 * place.X), 0, 0, 0}}; });
}

/// Adds film grain, different in each row and frame.
void AddGrain(DrawList& list, const CameraView& view) {
  AddOver(list, view, {.Blend = Blending::Grained}, [](const Vector2& place) {
    // The whole part changes with the frame and the fraction with the row: frame 100 gives values
    // from 4 at the bottom to 5 at the top. The remainder keeps the number small, so that a float
    // still has enough digits for the rows.
    return DrawVertex{.Tint = {static_cast<float>(Time::FrameCount() % 97) + 1 + place.Y, 0, 0, 0}};
  });
}

// ---- objects in the world

class SceneView {
 public:
  // Keeps references to the list, the view and the lights, which have to outlive this object.
  SceneView(DrawList& list, const CameraView& view, const SceneLights& lights, float glow)
      : list(list),
        view(view),
        lights(lights),
        glow(glow),
        toTarget(view.WorldToTarget()),
        toWorld(view.WorldToCamera.Inverse()) {}

  /// Adds fog in front of solid objects and the sky. Transparent objects are drawn later, so that effects stay bright.
  void AddFog(const DistanceFog& look) {
    // M32 is 0 for an orthographic lens, for which the inverse distances in FogOver do not hold.
    // Call this before AddAll, which sorts the parts and hands them over.
    const bool isPerspective = view.CameraToTarget.M32 != 0;
    if (look.Density > 0 && isPerspective) parts.push_back({TransparentQueue - 1, 0, FogOver(list, view, look)});
  }

  // Call this once per object: AddInOrder moves the batches out of `parts` but does not empty it.
  void AddAll() {
    for (auto& renderer : Object::FindObjectsOfType<MeshRenderer>()) AddStill(*renderer);
    for (auto& renderer : Object::FindObjectsOfType<SkinnedMeshRenderer>()) AddBent(*renderer);
    for (auto& line : Object::FindObjectsOfType<LineRenderer>()) AddLine(*line);
    for (auto& particles : Object::FindObjectsOfType<ParticleSystem>()) AddParticles(*particles);
    for (auto& projector : Object::FindObjectsOfType<Projector>()) AddShadow(*projector);
    for (const PlacedMesh& mesh : Graphics::PlacedMeshes()) {
      // A placed mesh without a camera is meant for all cameras that show its layer.
      bool isSeen = view.Shows(mesh.Layer) && (!mesh.Camera || mesh.Camera == view.Camera);
      if (isSeen && mesh.Mesh && mesh.Material)
        AddMesh(*mesh.Mesh, mesh.SubMesh, mesh.Matrix, *mesh.Material, mesh.Layer);
    }
    AddInOrder();
  }

 private:
  // A batch that waits for sorting. Distance is measured from the eye to the middle of the object,
  // not to its nearest point.
  struct Part {
    int Queue;
    float Distance;
    DrawBatch Batch;
  };

  bool Shows(const Renderer& renderer) const {
    return renderer.Enabled && renderer.ShadowCastingMode != ShadowCasting::ShadowsOnly &&
           view.Shows(*renderer.GetGameObject()) && !renderer.SharedMaterials().empty();
  }

  bool IsInView(const Renderer& renderer) const {
    const Bounds box = renderer.Bounds();
    // A distance of 0 sets no limit for the layer.
    float reach = view.LayerCullDistances[static_cast<std::size_t>(renderer.GetGameObject()->Layer & 31)];
    if (reach > 0 && Vector3::Distance(box.Center, Eye()) > reach) return false;
    // An object is dropped only if one side has all eight corners beyond it. A box around the
    // whole view has corners beyond different sides; their bits cancel out and it is kept. Some
    // boxes near a corner of the view are kept although they cannot be seen, which costs time but
    // loses nothing.
    int outside = ~0;  // bits of the sides that all corners are beyond
    for (int i = 0; i < 8; ++i) {
      Vector3 corner =
          box.Center + Vector3::Scale(box.Extents, {i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f});
      Vector4 place = toTarget * Vector4(corner, 1);
      // Compares with W instead of dividing by it, because W can be zero or negative for corners
      // beside or behind the eye.
      outside &= (place.X < -place.W) | (place.X > place.W) << 1 | (place.Y < -place.W) << 2 |
                 (place.Y > place.W) << 3 | (place.Z < -place.W) << 4 | (place.Z > place.W) << 5;
    }
    return outside == 0;
  }

  void AddStill(const MeshRenderer& renderer) {
    if (!Shows(renderer)) return;
    auto filter = renderer.GetComponent<MeshFilter>();
    if (filter && filter->SharedMesh()) AddParts(renderer, *filter->SharedMesh(), renderer.LocalToWorldMatrix());
  }

  void AddBent(const SkinnedMeshRenderer& renderer) {
    // AddParts checks the view again, but checking here saves bending a mesh that is out of view.
    if (!Shows(renderer) || !renderer.SharedMesh || !IsInView(renderer)) return;
    if (renderer.Bones.empty()) return AddParts(renderer, *renderer.SharedMesh, renderer.LocalToWorldMatrix());
    // One mesh serves all bent renderers in turn. This works because AddMesh copies the corners
    // into the list before the next renderer overwrites them.
    static PerRun<Ref<Mesh>> bent;
    if (!*bent) bent = New<Mesh>();
    renderer.BakeMesh(*bent);
    auto place = renderer.GetTransform();
    // The scale is left out, so the baked corners must already contain it.
    AddParts(renderer, **bent, Matrix4x4::TRS(place->Position(), place->Rotation(), Vector3::One));
  }

  /// Additional materials cover the last part of the mesh. They are skipped, because the rasteriser does not support
  /// these effects.
  void AddParts(const Renderer& renderer, const Mesh& mesh, const Matrix4x4& matrix) {
    if (!IsInView(renderer)) return;
    auto materials = renderer.SharedMaterials();
    // Sub meshes and materials are paired by index, and the shorter list decides: three materials
    // on two sub meshes draw two parts.
    materials.resize(std::min(materials.size(), mesh.Data().SubMeshes.size()));
    for (std::size_t i = 0; i < materials.size(); ++i) {
      if (materials[i]) AddMesh(mesh, static_cast<int>(i), matrix, *materials[i], renderer.GetGameObject()->Layer);
    }
  }

  void AddMesh(const Mesh& mesh, int subMesh, const Matrix4x4& matrix, const Material& material, int layer) {
    const MeshData& data = mesh.Data();
    // Placed meshes bring their own index, which can be out of range.
    if (subMesh < 0 || subMesh >= mesh.SubMeshCount()) return;
    const SubMesh& part = data.SubMeshes[static_cast<std::size_t>(subMesh)];
    if (part.Topology != Topology::Triangles || part.Indices.empty()) return;
    MeshLook look(material);
    if (look.Tint.A <= 0) return;
    if (look.IsShaded) look.Tint = look.Tint * lights.FromAllSides(layer);

    const std::size_t first = list.Vertices.size();
    const Matrix4x4 place = toTarget * matrix;
    corners.resize(data.Vertices.size());
    // `corners` keeps values of the previous mesh, so an entry counts only once its flag is set.
    // The list has no indices: a square with indices 0, 1, 2, 0, 2, 3 gets six vertices, but just
    // four are calculated.
    isMade.assign(data.Vertices.size(), false);  // one part of a mesh uses only some of its corners
    for (int index : part.Indices) {
      const auto i = static_cast<std::size_t>(index);
      DrawVertex& corner = corners[i];
      if (isMade[i]) {
        list.Vertices.push_back(corner);
        continue;
      }
      isMade[i] = true;
      // Assigning a whole vertex also resets the texture place and tint left from an earlier mesh.
      corner = {place * Vector4(data.Vertices[i], 1)};
      if (!data.Uv.empty()) {
        corner.Uv = data.Uv[i] * look.UvScale + look.UvOffset;
        // The two halves of the texture scroll separately, chosen by the scaled U: 0.3 moves by X
        // and 1.2 by Y.
        corner.Uv.Y += corner.Uv.X < 1 ? look.TrackScroll.X : look.TrackScroll.Y;
      }
      corner.Tint = data.Colors.empty() ? look.Tint : look.Tint * data.Colors[i];
      // Here the alpha of the vertex colour is a time, so the product from the line above must be
      // replaced.
      if (look.HoldsEnd && !data.Colors.empty()) corner.Tint.A = look.Tint.A * OpacityOfMark(data.Colors[i].A);
      if (look.IsLit && !data.Normals.empty()) {
        Light(corner, matrix.MultiplyPoint3x4(data.Vertices[i]), matrix.MultiplyVector(data.Normals[i]), layer);
      }
      list.Vertices.push_back(corner);
    }
    // Without normals each triangle gets its own, so a shared corner can need several colours.
    // That is why this works on the copies in the list and not on `corners`.
    if (look.IsLit && data.Normals.empty()) LightFaces(data, part, matrix, first, layer);
    const Vector3 middle = matrix.MultiplyPoint3x4(mesh.Bounds().Center);
    AddPart(look.Queue, look, first, middle);
    if (look.HoldsEnd) parts.back().Batch.IsRepeated = false;  // the texture of a mark must not repeat
    if (look.Pattern.Texture && look.Pattern.Strength > 0 && !data.Uv.empty()) {
      // The pattern starts from the mesh's own texture places, so offset and scrolling of the base
      // do not move it. The tint keeps the light of the base.
      AddLayer({.Texture = look.Pattern.Texture}, look, part, first, middle, [&](DrawVertex& corner, std::size_t i) {
        corner.Uv = data.Uv[i] * look.Pattern.UvScale;
        corner.Tint.A *= look.Pattern.Strength;
      });
    }
    if (look.Mirror.Texture && look.Mirror.Strength > 0) {
      AddLayer({.Texture = look.Mirror.Texture, .IsMirror = true}, look, part, first, middle,
               [&](DrawVertex& corner, std::size_t) { corner.Tint = {1, 1, 1, look.Mirror.Strength}; });
    }
    if (look.Sweep.Texture) {
      constexpr float width = 0.3f;  // share of the whole length
      const Bounds box = mesh.Bounds();
      const Vector3 ahead(std::sin(look.Sweep.Angle), 0, std::cos(look.Sweep.Angle));
      // The middle of the band runs from -0.15 to 1.15, so it is completely off the mesh at
      // progress 0 and 1.
      const float light = Mathf::Lerp(-width / 2, 1 + width / 2, look.Sweep.Progress);
      AddLayer({.Texture = look.Sweep.Texture, .Blend = Blending::Added, .IsRepeated = false}, look, part, first,
               middle, [&](DrawVertex& corner, std::size_t i) {
                 const float place = Vector3::Dot(data.Vertices[i] - box.Center, ahead) / box.Size().Z + 0.5f;
                 // Maps the band to V from 0 to 1. With the band at 0.5, a corner at 0.35 gets 0
                 // and one at 0.65 gets 1. The texture must not repeat, or more bands would
                 // follow.
                 corner.Uv = {0.5f, (place - light) / width + 0.5f};
                 corner.Tint = {1, 1, 1, look.Tint.A};
               });
    }
  }

  /// Returns the opacity of a mark that fades out after `end`, in units of 10,000 s since the scene was loaded.
  static float OpacityOfMark(float end) {
    constexpr float fadeSeconds = 2;
    // An end of 0.01 means 100 s: the mark is fully visible until then, half visible at 101 s and
    // gone at 102 s.
    return Mathf::Clamp01((end * 10000 - Time::TimeSinceLevelLoad()) / fadeSeconds + 1);
  }

  struct Layer {
    std::shared_ptr<const Picture> Texture;
    Blending Blend = Blending::Blended;
    bool IsRepeated = true, IsMirror = false;
  };
  /// Adds the same triangles again, in front of the first ones.
  template <class Change>
  void AddLayer(const Layer& layer, const MeshLook& below, const SubMesh& part, std::size_t from, const Vector3& middle,
                const Change& change) {
    // Needs one vertex per index from `from` on, in the order of the indices, as AddMesh writes
    // them.
    const std::size_t first = list.Vertices.size();
    for (std::size_t i = 0; i < part.Indices.size(); ++i) {
      DrawVertex corner = list.Vertices[from + i];
      change(corner, static_cast<std::size_t>(part.Indices[i]));
      list.Vertices.push_back(corner);
    }
    MeshLook look;
    look.Texture = layer.Texture;
    look.Blend = layer.Blend;
    // The same offset puts the layer at the same depth as its base. In the shared queue, a solid
    // base is sorted before its layers, since these are not solid; for other bases, queue and
    // distance tie and the order rests on SafeSort.
    look.DepthOffset = below.DepthOffset;
    AddPart(below.Queue, look, first, middle);
    parts.back().Batch.IsRepeated = layer.IsRepeated;
    parts.back().Batch.IsMirror = layer.IsMirror;
  }

  void Light(DrawVertex& corner, const Vector3& place, const Vector3& normal, int layer) const {
    Color light = lights.At(place, normal.Normalized(), layer);
    // Light must not change the opacity.
    light.A = 1;
    corner.Tint = corner.Tint * light;
  }
  void LightFaces(const MeshData& data, const SubMesh& part, const Matrix4x4& matrix, std::size_t first, int layer) {
    for (std::size_t i = 0; i + 3 <= part.Indices.size(); i += 3) {
      Vector3 places[3];
      for (std::size_t k = 0; k < 3; ++k) {
        places[k] = matrix.MultiplyPoint3x4(data.Vertices[static_cast<std::size_t>(part.Indices[i + k])]);
      }
      // The order of the corners decides which side of the triangle the normal is on. Its length
      // does not matter, because Light normalizes it.
      Vector3 normal = Vector3::Cross(places[1] - places[0], places[2] - places[0]);
      for (std::size_t k = 0; k < 3; ++k) Light(list.Vertices[first + i + k], places[k], normal, layer);
    }
  }

  void AddPart(int queue, const MeshLook& look, std::size_t first, const Vector3& middle) {
    // Takes every vertex from `first` to the end of the list, so nothing else may be appended in
    // between.
    DrawBatch batch = look.BatchOf(first, list.Vertices.size() - first);
    batch.Clip = ClipOf(view);
    batch.IsSharp = *QualitySettings::AnisotropicFiltering > 0;
    parts.push_back({queue, Vector3::Distance(middle, Eye()), std::move(batch)});
  }

  /// Draws solid parts from front to back, because near ones hide far ones, and all others from back to front.
  void AddInOrder() {
    // The queue comes first, so a solid part in a high queue is still drawn after transparent ones
    // in lower queues.
    SafeSort(parts, [](const Part& a, const Part& b) {
      if (a.Queue != b.Queue) return a.Queue < b.Queue;
      bool isSolid = a.Batch.Blend == Blending::Solid;
      if (isSolid != (b.Batch.Blend == Blending::Solid)) return isSolid;
      return isSolid ? a.Distance < b.Distance : a.Distance > b.Distance;
    });
    for (Part& part : parts) list.Batches.push_back(std::move(part.Batch));
  }

  /// Adds a strip that turns its broad side to the camera.
  void AddLine(const LineRenderer& line) {
    int last = line.PositionCount() - 1;
    if (!Shows(line) || last < 1 || !line.SharedMaterial()) return;
    MeshLook look(*line.SharedMaterial());
    look.IsLit = false;
    Matrix4x4 matrix = line.UseWorldSpace ? Matrix4x4::Identity : line.LocalToWorldMatrix();
    // The clamp lets `edge` ask for neighbours beyond both ends. An end then follows its single
    // segment, while an inner point follows the line from its previous to its next point, so that
    // adjacent pieces share an edge without a gap.
    auto position = [&](int i) { return matrix.MultiplyPoint3x4(line.GetPosition(std::clamp(i, 0, last))); };
    auto edge = [&](int i, float side) {
      float share = static_cast<float>(i) / static_cast<float>(last);
      Vector3 place = position(i), along = position(i + 1) - position(i - 1);
      // At right angles to both the line and the view of it, which makes the strip look widest.
      Vector3 across = Vector3::Cross(along, Eye() - place).Normalized();
      float width = Mathf::Lerp(line.StartWidth, line.EndWidth, share) * line.WidthMultiplier;
      return DrawVertex{toTarget * Vector4(place + across * (width / 2 * side), 1),
                        Vector2(share, side / 2 + 0.5f) * look.UvScale + look.UvOffset,
                        look.Tint * Color::Lerp(line.StartColor, line.EndColor, share)};
    };
    std::size_t first = list.Vertices.size();
    for (int i = 0; i < last; ++i) AddQuad({edge(i, -1), edge(i, 1), edge(i + 1, 1), edge(i + 1, -1)});
    AddPart(line.SharedMaterial()->RenderQueue(), look, first, line.Bounds().Center);
  }

  void AddParticles(const ParticleSystem& system) {
    auto renderer = system.GetComponent<ParticleSystemRenderer>();
    if (system.ParticleCount() == 0 || !view.Shows(*system.GetGameObject())) return;
    if (renderer && !renderer->Enabled) return;
    auto material = renderer ? renderer->SharedMaterial() : Ref<Material>();
    MeshLook look = material ? MeshLook(*material) : MeshLook();
    // Also covers systems without a renderer or material, which get a default look.
    if (!look.Texture) look.Texture = SoftDisc();
    look.DepthOffset = 0.03f;  // otherwise the ground would cut the particles that touch it
    const bool isStretched = renderer && renderer->RenderMode == StretchedParticles;
    const bool shines = look.Blend == Blending::Added || isStretched;
    // Light affects dust and smoke.
    if (!shines) look.Tint = look.Tint * lights.FromAllSides(system.GetGameObject()->Layer);

    particles.resize(static_cast<std::size_t>(system.ParticleCount()));
    system.GetParticles(particles);
    bool isLocal = system.Main.SimulationSpace == SimulationSpace::Local;
    Matrix4x4 matrix = isLocal ? system.GetTransform()->LocalToWorldMatrix() : Matrix4x4::Identity;
    std::size_t first = list.Vertices.size();
    Vector3 middle;
    for (const Particle& particle : particles) {
      Vector3 place = matrix.MultiplyPoint3x4(particle.Position);
      middle += place / static_cast<float>(particles.size());
      // Runs from 0 at birth to 1 at the end. A lifetime of 0 would divide by zero and counts as
      // age 0.
      float age = particle.StartLifetime > 0 ? 1 - particle.RemainingLifetime / particle.StartLifetime : 0;
      const auto& sizes = system.SizeOverLifetime;
      float size = particle.StartSize * (sizes.Curve.Length() > 0 ? sizes.Curve.Evaluate(age) * sizes.Multiplier : 1);
      Vector3 right = Right() * size / 2, up = Up() * size / 2;
      if (isStretched) {
        Vector3 way = matrix.MultiplyVector(particle.Velocity).Normalized();
        up = way * (size / 2 * renderer->LengthScale);
        // Stretched particles lie along their movement and turn around it to face the camera.
        // `renderer` is set here, because `isStretched` requires it.
        right = Vector3::Cross(way, Eye() - place).Normalized() * (size / 2);
      } else {
        float angle = particle.Rotation3D.Z * Mathf::Deg2Rad, sine = std::sin(angle), cosine = std::cos(angle);
        // Both results are calculated before either is assigned; otherwise `up` would use the
        // turned `right`.
        std::tie(right, up) = std::pair(right * cosine + up * sine, up * cosine - right * sine);
      }
      Color tint = look.Tint * Color(particle.StartColor);
      // Fading starts at two thirds of the lifetime: at age 0.9, 0.3 of the opacity is left.
      tint.A *= std::min(3 * (1 - age), 1.0f);  // fades out at the end
      // Metres from the camera: a particle close to it would flash over the whole picture.
      constexpr float hidden = 1, whole = 3;
      tint.A *= Mathf::Clamp01((Vector3::Distance(place, Eye()) - hidden) / (whole - hidden));
      auto corner = [&](float u, float v) {
        return DrawVertex{toTarget * Vector4(place + right * (2 * u - 1) + up * (2 * v - 1), 1), {u, v}, tint};
      };
      AddQuad({corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
    }
    AddPart(material ? material->RenderQueue() : TransparentQueue, look, first, middle);
    // Has to follow AddPart, whose count would otherwise include the vertices of the glow.
    if (glow > 0 && look.Blend == Blending::Added) AddGlow(look, first, middle);
  }

  /// Adds a glow around all particles from `from` on. It is weaker if they are scattered.
  void AddGlow(MeshLook look, std::size_t from, const Vector3& middle) {
    const Vector4 centre = toTarget * Vector4(middle, 1);
    // The middle can be behind the camera even if some particles are in front of it.
    if (!(centre.W > 0)) return;
    const float share = 1 / static_cast<float>(list.Vertices.size() - from);
    constexpr float size = 2.5f;  // in mean distances from the middle; with the largest one, the size would jump
    Vector2 reach;                // half the size on the target
    Color light = Color::Clear;
    for (std::size_t i = from; i < list.Vertices.size(); ++i) {
      const DrawVertex& corner = list.Vertices[i];
      reach += Vector2(std::fabs(corner.Place.X - centre.X), std::fabs(corner.Place.Y - centre.Y)) * (size * share);
      light = light + corner.Tint * share;
    }
    float covered = 0;
    for (std::size_t i = from; i < list.Vertices.size(); i += VerticesOfQuad) {
      const Vector4 &corner = list.Vertices[i].Place, &up = list.Vertices[i + 1].Place,
                    &right = list.Vertices[i + VerticesOfQuad - 1].Place;
      // The product of two sides of a quad gives its area on the target. Overlapping particles
      // count repeatedly, hence the limit of 1 below.
      covered += std::fabs((up.X - corner.X) * (right.Y - corner.Y) - (up.Y - corner.Y) * (right.X - corner.X));
    }
    look.Texture = SoftDisc();
    // Metres by which the glow is drawn closer to the camera. With more, it would be visible through walls.
    constexpr float reachForward = 1.5f;
    // The offset is a share of the distance: at 10 m it is 0.15, which is 1.5 m. Closer than 3.75
    // m, the limit of 0.4 applies.
    look.DepthOffset = std::min(0.4f, reachForward / centre.W);  // the ground cuts the glow only where it is faint
    // Compares the area of the particles with the rectangle of the glow: if they cover a quarter
    // of it, a quarter of the light remains.
    light.A *= glow * std::min(covered / std::max(4 * reach.X * reach.Y, Mathf::Epsilon), 1.0f);
    // Limits how far the glow extends beyond the particles. With more, a large fire would colour a rectangle of the
    // ground.
    constexpr float widest = 0.2f;
    // At most doubles the size. With W = 10 and a reach of 4, the margin is 2, so the spread is
    // 1.5.
    const float spread = 1 + std::min(widest * centre.W / std::max({reach.X, reach.Y, Mathf::Epsilon}), 1.0f);
    auto corner = [&](float u, float v) {
      const Vector4 way(reach.X * spread * (2 * u - 1), reach.Y * spread * (2 * v - 1));
      return DrawVertex{centre + way, {u, v}, light};
    };
    const std::size_t first = list.Vertices.size();
    AddQuad({corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
    AddPart(TransparentQueue, look, first, middle);
  }

  /// Draws a projector as a soft shadow on the first static surface in front of it: the ground or a wall.
  void AddShadow(const Projector& projector) {
    auto place = projector.GetTransform();
    if (!projector.Enabled() || !projector.Orthographic || !projector.Material) return;
    if (*QualitySettings::Shadows == 0) return;
    auto hits = Physics::RaycastAll({place->Position(), place->Forward()}, projector.FarClipPlane);
    // Takes the first static hit, so the hits must be ordered from near to far. Moving objects,
    // such as the one that casts the shadow, are passed over.
    auto ground = std::ranges::find_if(hits, [](auto& hit) { return hit.Collider->GetGameObject()->IsStatic; });
    if (ground == hits.end()) return;
    float slope = Vector3::Dot(place->Forward(), ground->Normal);
    // The slope is -1 if the projector looks straight at the surface. Beyond about 84 degrees the
    // shadow would become extremely long, and the division by `slope` below would approach zero.
    if (slope > -0.1f || Vector3::Distance(ground->Point, Eye()) > *QualitySettings::ShadowDistance) return;

    MeshLook look;
    look.Texture = ShadowDisc();
    look.Tint = projector.Material->Color();
    look.DepthOffset = 0.002f;
    auto corner = [&](float u, float v) {
      Vector3 start =
          place->Position() + (place->Right() * ((2 * u - 1) * projector.AspectRatio) + place->Up() * (2 * v - 1)) *
                                  projector.OrthographicSize;
      // Moves the corner along the projector's direction onto the plane of the surface. Looking
      // straight down from 5 m gives -5 / -1 = 5. The four corners share this one plane, even
      // where the real surface bends or ends.
      start += place->Forward() * (Vector3::Dot(ground->Point - start, ground->Normal) / slope);
      return DrawVertex{toTarget * Vector4(start, 1), {u, v}, look.Tint};
    };
    std::size_t first = list.Vertices.size();
    AddQuad({corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
    AddPart(ShadowQueue, look, first, ground->Point);
  }

  static constexpr std::size_t VerticesOfQuad = 6;
  void AddQuad(const std::array<DrawVertex, 4>& corners) {
    // AddGlow relies on this order: the second vertex is the neighbour of the first along one
    // side, and the sixth along the other.
    for (std::size_t i : {0, 1, 2, 0, 2, 3}) list.Vertices.push_back(corners[i]);
  }

  /// The default picture of particles.
  static std::shared_ptr<const Picture> SoftDisc() {
    static const auto disc = Disc([](float inside) { return inside * inside; });
    return disc;
  }
  /// The picture of shadows. It is dark up to where the object touches the ground: otherwise the object would seem to
  /// float.
  static std::shared_ptr<const Picture> ShadowDisc() {
    // This curve stays dark for longer than SoftDisc. Halfway to the edge, `inside` is 0.75, which
    // gives an opacity of 0.84 instead of 0.56.
    static const auto disc = Disc([](float inside) { return inside * inside * (3 - 2 * inside); });
    return disc;
  }
  /// Draws a white disc. `opacity` gets 1 for the centre and 0 for the edge.
  static std::shared_ptr<const Picture> Disc(float (*opacity)(float inside)) {
    constexpr int size = 32;
    auto picture = std::make_shared<Picture>(Picture{size, size});
    for (int i = 0; i < size * size; ++i) {
      // Samples the middle of each pixel, so the disc is symmetric: the first column is at -0.97
      // and the last at 0.97.
      float x = (static_cast<float>(i % size) + 0.5f) * 2 / size - 1,
            y = (static_cast<float>(i / size) + 0.5f) * 2 / size - 1;
      picture->Pixels.push_back(Color32(Color(1, 1, 1, opacity(std::max(1 - x * x - y * y, 0.0f)))));
    }
    return picture;
  }

  // The columns of the camera's matrix are its axes and its place in the world.
  Vector3 Eye() const { return {toWorld.M03, toWorld.M13, toWorld.M23}; }
  Vector3 Right() const { return {toWorld.M00, toWorld.M10, toWorld.M20}; }
  Vector3 Up() const { return {toWorld.M01, toWorld.M11, toWorld.M21}; }

  DrawList& list;
  const CameraView& view;
  const SceneLights& lights;
  const float glow;  // strength of the glow, from 0 to 1
  // These are not inverses of each other: `toTarget` leads from the world to the target, `toWorld`
  // from the camera to the world.
  Matrix4x4 toTarget, toWorld;
  std::vector<Part> parts;
  std::vector<DrawVertex> corners;  // of the current mesh
  std::vector<bool> isMade;         // which corners were calculated
  std::vector<Particle> particles;  // of the current system
};

}  // namespace

void AddView(DrawList& list, const CameraView& view) {
  const Ref<ScreenGrade> grade = view.Camera ? view.Camera->GetComponent<ScreenGrade>() : nullptr;
  const bool isGraded = grade && grade->Enabled();
  // The lights are collected anew for each view, so changes in the scene show up in the next
  // picture.
  const SceneLights lights(isGraded && grade->HasOcclusion);
  AddBackground(list, view, lights.FromAllSides(0));
  SceneView scene(list, view, lights, isGraded ? grade->Glow : 0);
  if (isGraded) scene.AddFog(grade->Fog);
  scene.AddAll();
  // These effects change what is already drawn, so their order counts. Grain comes after smoothing
  // and grading, which would otherwise alter it, and canvases come last to stay free of all of
  // them.
  if (isGraded && grade->HasSmoothEdges) SmoothEdges(list, view);
  if (isGraded && grade->HasFringes) AddFringes(list, view);
  if (isGraded) AddGrade(list, view, *grade);
  if (isGraded && grade->HasGrain) AddGrain(list, view);
  AddCanvases(list, view);
}

}  // namespace platform
