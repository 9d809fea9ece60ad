/*
 * Bends the mesh of a graphic in two cached stages: quads are divided into flat pieces, then the
 * corners of the pieces are moved onto the curved surface. Update watches size, colour, fill and
 * place, sets a flag for the stage that has to be redone, and marks the graphic dirty so that its
 * mesh is rebuilt. ModifyMesh then runs the flagged stages, or reuses the last output if no flag
 * is set. Dividing also implies bending, while a mere move bends the cached flat pieces again.
 */
#include "extras/ui/curved/curved_graphic_warp.h"

#include "extras/ui/curved/curved_canvas.h"
#include "platform/machine/application.h"
#include "platform/ui/image.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"

namespace game {
namespace {

/// Returns a point inside a quad. Its colour, normal and tangent are those of the first corner.
UIVertex InterpolateQuad(const UIVertex* corners, float x, float y) {
  // The weights follow the corner order bottom left, top left, top right, bottom right and add up
  // to 1. In the middle, at x = y = 0.5, each is 0.25.
  const float weights[] = {(1 - x) * (1 - y), (1 - x) * y, x * y, x * (1 - y)};
  UIVertex point = corners[0];
  point.Position = {};
  point.Uv0 = point.Uv1 = point.Uv2 = point.Uv3 = {};
  for (int i = 0; i < 4; ++i) {
    point.Position += corners[i].Position * weights[i];
    point.Uv0 += Vector4(corners[i].Uv0.X, corners[i].Uv0.Y, 0, 0) * weights[i];
    point.Uv1 += Vector4(corners[i].Uv1.X, corners[i].Uv1.Y, 0, 0) * weights[i];
  }
  return point;
}

std::vector<UIVertex> TrianglesToQuads(const std::vector<UIVertex>& triangles) {
  std::vector<UIVertex> quads;
  quads.reserve(triangles.size() / 6 * 4);
  for (std::size_t i = 0; i + 6 <= triangles.size(); i += 6) {
    // A quad arrives as two triangles with the corners 0, 1, 2 and 2, 3, 0, so position 4 holds
    // the fourth corner. Twelve vertices become eight, and an incomplete group at the end is
    // dropped.
    for (int corner : {0, 1, 2, 4}) quads.push_back(triangles[i + corner]);
  }
  return quads;
}

// One vertex without NaN is enough to pass. An empty list passes too, as adding it does nothing.
bool IsDrawable(const std::vector<UIVertex>& vertices) {
  return vertices.empty() || std::any_of(vertices.begin(), vertices.end(), [](const UIVertex& vertex) {
           const Vector3& p = vertex.Position;
           return !std::isnan(p.X) && !std::isnan(p.Y) && !std::isnan(p.Z);
         });
}

/// Returns the number of pieces for an edge; 1 for an edge of length 0 or NaN.
int Pieces(const Vector3& edge, float largest) {
  return std::max(1, TruncToInt32(std::ceil(edge.Magnitude() / std::fmax(largest, 1))));
}

}  // namespace

// Keeps the canvas once found, and force makes it search again, for instance under a new parent.
// The image is looked up only when a canvas is found.
Ref<CurvedCanvas> CurvedGraphicWarp::FindSettings(bool force) {
  if (!settings || force) {
    settings = GetComponentInParent<CurvedCanvas>();
    if (settings) image = GetComponent<Image>();
  }
  return settings;
}

void CurvedGraphicWarp::ModifyMesh(VertexHelper& mesh) {
  if (!IsActive() || !FindSettings(false) || !settings->Enabled()) return;
  CheckTextUv();
  // Without a flag the cached output replaces the incoming mesh, which saves both stages.
  if (TessellationRequired || CurvingRequired || output.empty()) {
    Vertices vertices = mesh.GetUIVertexStream();
    ModifyVertices(vertices);
    VertexHelper bent;
    // Divided vertices come as quads, four for each. A count that is not a multiple of 4 can only
    // be a list of triangles and is added as such.
    if (vertices.size() % 4 != 0) {
      bent.AddUIVertexTriangleStream(vertices);
    } else {
      for (std::size_t i = 0; i < vertices.size(); i += 4) {
        bent.AddUIVertexQuad(std::span<const UIVertex, 4>(&vertices[i], 4));
      }
    }
    output = bent.GetUIVertexStream();
    CurvingRequired = false;
  }
  mesh.Clear();
  // The mesh has been cleared, so if all vertices contain NaN the graphic draws nothing.
  if (IsDrawable(output)) mesh.AddUIVertexTriangleStream(output);
}

void CurvedGraphicWarp::ModifyVertices(Vertices& vertices) {
  // Returns before the flag is cleared, so a graphic that is still empty is divided once it has
  // vertices.
  if (vertices.empty()) return;
  auto canvas = settings->GetTransform();
  toCanvas = canvas->WorldToLocalMatrix() * GetTransform()->LocalToWorldMatrix();
  fromCanvas = GetTransform()->WorldToLocalMatrix() * canvas->LocalToWorldMatrix();
  if (TessellationRequired || !Application::IsPlaying()) {
    TessellateGraphic(vertices);
    // Saved before bending, so that a later move starts from flat pieces and does not bend them
    // twice.
    tessellated = vertices;
    TessellationRequired = false;
    savedSize = GetRectTransform()->Rect().Size();
  }
  const float radius = settings->ComputeRadius();
  const Vector2 size = settings->GetRectTransform()->Rect().Size();
  if (!tessellated.empty()) vertices = tessellated;
  for (UIVertex& vertex : vertices) vertex = CurveVertex(vertex, radius, size);
}

// Takes the vertex into the canvas's space, where the surface is defined, bends it and takes it
// back into the space of the graphic. Normals and tangents are passed on unchanged.
UIVertex CurvedGraphicWarp::CurveVertex(const UIVertex& vertex, float radius, const Vector2& canvasSize) const {
  const CurvedSurface surface = settings->Surface(canvasSize, radius);
  Vector3 point = toCanvas.MultiplyPoint3x4(vertex.Position);
  switch (settings->Shape()) {
    case CurveShape::Cylinder:
      if (surface.Angle != 0) point = surface.OnCylinder(point);
      break;
    case CurveShape::VerticalCylinder:
      if (surface.Angle != 0) point = surface.OnVerticalCylinder(point);
      break;
    case CurveShape::Ring:
      point = surface.OnRing(point);
      break;
    case CurveShape::Sphere:
      if (surface.Angle == 0) break;
      if (settings->KeepProportions()) {
        // The depth of the point is subtracted from the radius, so graphics raised from the canvas
        // keep their offset on the sphere.
        point = surface.OnSphere(point, radius - point.Z, radius);
      } else if (surface.VerticalAngle == 0) {
        return vertex;
      } else {
        point = surface.OnSphere(point, canvasSize.X / 2 - point.Z, 0);
      }
      break;
  }
  UIVertex bent = vertex;
  bent.Position = fromCanvas.MultiplyPoint3x4(point);
  return bent;
}

void CurvedGraphicWarp::TessellateGraphic(Vertices& vertices) {
  const Vector2 largest = settings->TessellationSize(false);
  isRotated = !CurveMath::AlmostEqual(savedUp, Vector3::Up, 0.01);
  vertices = TrianglesToQuads(vertices);
  // Text returns after the conversion to quads, which is still needed because ModifyMesh rebuilds
  // the mesh from groups of four.
  if (text || meshText || NoTessellation) return;  // letters are small enough already
  Vertices pieces;
  for (std::size_t i = 0; i < vertices.size(); i += 4) TessellateQuad(&vertices[i], largest, pieces);
  vertices = std::move(pieces);
}

void CurvedGraphicWarp::TessellateQuad(const UIVertex* quad, const Vector2& largest, Vertices& pieces) const {
  Vector3 across = quad[2].Position - quad[1].Position, up = quad[1].Position - quad[0].Position;
  if (image && image->Type() == ImageType::Filled) {  // one side of the quad can have the length 0
    Vector3 below = quad[3].Position - quad[0].Position, right = quad[2].Position - quad[3].Position;
    // Takes the lower side unless the upper one is longer. If filling has shrunk the top to 0 and
    // the bottom is 80 long, the quad is divided by 80.
    if (!(across.X > below.X)) across = below;
    if (!(up.Y > right.Y)) up = right;
  }
  const CurveShape shape = settings->Shape();
  // A cylinder and a ring keep the canvas's upward direction straight, so one row is enough, and a
  // vertical cylinder likewise needs one column. A rotated graphic has sides that cross the bend,
  // so both directions are divided.
  const bool isFlatUpwards = !isRotated && shape != CurveShape::Sphere && shape != CurveShape::VerticalCylinder;
  const bool isFlatAcross = !isRotated && shape == CurveShape::VerticalCylinder;
  const int rows = isFlatUpwards ? 1 : Pieces(up, largest.Y), columns = isFlatAcross ? 1 : Pieces(across, largest.X);
  for (int row = 0; row < rows; ++row) {
    float y0 = static_cast<float>(row) / static_cast<float>(rows),
          y1 = static_cast<float>(row + 1) / static_cast<float>(rows);
    for (int column = 0; column < columns; ++column) {
      float x0 = static_cast<float>(column) / static_cast<float>(columns);
      float x1 = static_cast<float>(column + 1) / static_cast<float>(columns);
      // The corners keep the order that InterpolateQuad expects, so each piece is again a valid
      // quad.
      for (auto [x, y] : {std::pair(x0, y0), std::pair(x0, y1), std::pair(x1, y1), std::pair(x1, y0)}) {
        pieces.push_back(InterpolateQuad(quad, x, y));
      }
    }
  }
}

void CurvedGraphicWarp::OnEnable() {
  FindSettings(false);
  graphic = GetComponent<Graphic>();
  text = GetComponent<Text>();
  meshText = GetComponent<MeshText>();
  meshTextPart = GetComponent<MeshTextPart>();
  // A changed material or text makes the cached pieces stale, so these events ask for a new
  // division. OnDisable has to remove the same listeners.
  if (graphic) graphic->DirtyMaterial.AddListener(this, &CurvedGraphicWarp::MarkForTessellation);
  if (text) {
    text->DirtyVertices.AddListener(this, &CurvedGraphicWarp::MarkForTessellation);
    Font::TextureRebuilt().AddListener(this, &CurvedGraphicWarp::OnFontTextureRebuilt);
  }
  BaseMeshEffect::OnEnable();
}

void CurvedGraphicWarp::OnDisable() {
  if (graphic) graphic->DirtyMaterial.RemoveListener(this, &CurvedGraphicWarp::MarkForTessellation);
  if (text) text->DirtyVertices.RemoveListener(this, &CurvedGraphicWarp::MarkForTessellation);
  Font::TextureRebuilt().RemoveListener(this, &CurvedGraphicWarp::OnFontTextureRebuilt);
  BaseMeshEffect::OnDisable();
}

void CurvedGraphicWarp::OnFontTextureRebuilt(const Ref<Font>& font) {
  // Rebuilding the font's texture moves its letters, so the cached texture coordinates no longer
  // point at them. Other fonts do not matter here.
  if (text && font == text->Font()) TessellationRequired = true;
}

// Takes the first letter's texture coordinates as a sign that the text's letters have moved in the
// font texture. ModifyMesh calls this before it decides whether the cache can be used.
void CurvedGraphicWarp::CheckTextUv() {
  if (!text) return;
  auto letters = text->Vertices();
  if (letters.empty()) return;
  Vector2 uv{letters[0].Uv0.X, letters[0].Uv0.Y};
  if (uv == savedUv) return;
  savedUv = uv;
  TessellationRequired = true;
}

void CurvedGraphicWarp::Update() {
  if (meshText || meshTextPart || !settings) return;  // mesh texts have their own component
  // The checks are skipped once a flag is set, since dividing includes bending. The flags stay set
  // until ModifyMesh has run, and the graphic is marked dirty on each update until then.
  if (!TessellationRequired) WatchLook();
  if (!TessellationRequired && !CurvingRequired) WatchPlace();
  if (graphic && (TessellationRequired || CurvingRequired)) graphic->SetVerticesDirty();
}

// Colour and fill are baked into the cached vertices, so a change needs new ones from the graphic.
// The size is not saved here, because ModifyVertices does that when it divides.
void CurvedGraphicWarp::WatchLook() {
  if (GetRectTransform()->Rect().Size() != savedSize) {
    TessellationRequired = true;
  } else if (graphic && graphic->Color() != savedColor) {
    TessellationRequired = true;
    savedColor = graphic->Color();
  } else if (image && image->FillAmount() != savedFillAmount) {
    TessellationRequired = true;
    savedFillAmount = image->FillAmount();
  }
}

void CurvedGraphicWarp::WatchPlace() {
  auto canvas = settings->GetTransform();
  Vector3 position = canvas->InverseTransformPoint(GetTransform()->Position());
  if (!CurveMath::AlmostEqual(position, savedPosition, 0.01)) {
    Vector3 way = position - savedPosition;  // moving along the axis of a cylinder changes nothing
    // The limit applies to squares, so a shift of about 0.003 along x or z counts. Movement along
    // y alone leaves savedPosition as it is.
    if (settings->Shape() != CurveShape::Cylinder || way.X * way.X > 1e-5f || way.Z * way.Z > 1e-5f) {
      savedPosition = position;
      CurvingRequired = true;
    }
  }
  Vector3 up = canvas->InverseTransformDirection(GetTransform()->Up()).Normalized();
  if (CurveMath::AlmostEqual(up, savedUp, 1e-4)) return;
  // Becoming upright or ceasing to be so changes how many rows and columns are needed. Turning
  // from 0 to 30 degrees therefore divides again, while 30 to 40 only bends. The test needs the
  // old savedUp, so it comes before the assignment.
  if (CurveMath::AlmostEqual(up, Vector3::Up, 0.01) != CurveMath::AlmostEqual(savedUp, Vector3::Up, 0.01)) {
    TessellationRequired = true;
  }
  savedUp = up;
  CurvingRequired = true;
}

}  // namespace game
