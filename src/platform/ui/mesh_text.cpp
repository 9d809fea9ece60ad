/*
 * Splits a laid out text into pages, finds its links and builds its mesh. The number of lines that
 * fit the rectangle determines both the shown range and the page count. A geometry update stores a
 * new mesh and the count, passes the mesh on and then raises the shared event.
 */
#include "platform/ui/mesh_text.h"

#include <algorithm>

#include "platform/core/game_object.h"
#include "platform/core/per_run.h"
#include "platform/core/text.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/mesh.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text_layout.h"

namespace platform {

void MeshText::SetPageToDisplay(int value) {
  if (std::exchange(pageToDisplay, value) != value) SetVerticesDirty();
}

int MeshText::LinesPerPage() const {
  // Without this margin, a height of 59.9999 and a line height of 20 would give two lines instead
  // of three.
  constexpr float rounding = 0.001f;
  float fitting = GetRectTransform()->Rect().Height / TextLayout::LineHeight(FontSize()) + rounding;
  // The upper limit keeps the value within the range of an int.
  return fitting > 1 ? TruncToInt32(std::min(fitting, 1e6f)) : 1;
}

Text::LineRange MeshText::ShownLines(const TextLayout& layout) const {
  int lines = static_cast<int>(layout.Lines.size()), perPage = LinesPerPage();
  // Rounds up: 7 lines with 3 on a page need (7 + 2) / 3 = 3 pages.
  int pages = (lines + perPage - 1) / perPage;
  int first = std::max(0, std::min(pageToDisplay, pages) - 1) * perPage;
  return {first, std::min(first + perPage, lines)};
}

std::vector<MeshText::Link> MeshText::Links() const {
  TextLayout layout = Layout();
  std::vector<Link> links;
  // One entry for each id keeps the indexes equal to those in the letters, even for a link without
  // letters.
  for (auto& id : layout.LinkIds) links.push_back({id, {}});
  for (const Letter& letter : layout.Letters) {
    if (letter.Link >= 0) links[static_cast<std::size_t>(letter.Link)].Text += platform::ToText(letter.Code);
  }
  return links;
}

int MeshText::FindIntersectingLink(const Vector3& screenPoint, const Ref<Camera>& camera) const {
  Vector2 point;
  if (!RectTransformUtility::ScreenPointToLocalPointInRectangle(GetRectTransform(), static_cast<Vector2>(screenPoint),
                                                                camera, point))
    return -1;
  float scale = PixelsPerUnit();
  for (const TextCharacter& c : Characters()) {
    // Character positions are divided by the scale to match the local point. Each box reaches down
    // from the cursor position by one line height.
    float height = TextLayout::LineHeight(c.Look.FontSize);
    Vector2 corner = c.CursorPosition / scale;
    if (c.Link >= 0 && Rect(corner.X, corner.Y - height, c.Width / scale, height).Contains(point)) return c.Link;
  }
  return -1;
}

void MeshText::ForceMeshUpdate() { UpdateGeometry(); }

void MeshText::UpdateGeometry() {
  VertexHelper built;
  OnPopulateMesh(built);
  mesh = New<platform::Mesh>();
  built.FillMesh(mesh);
  int lines = static_cast<int>(Layout().Lines.size()), perPage = LinesPerPage();
  pageCount = (lines + perPage - 1) / perPage;
  if (RenderMode != 0) GetCanvasRenderer()->SetMesh(mesh);
  // Listeners are called last, so they can already read the new mesh and page count.
  TextChanged().Invoke(this);
}

std::vector<Ref<MeshTextPart>> MeshText::SubMeshes() const { return GetComponentsInChildren<MeshTextPart>(); }

EngineEvent<Ref<Object>>& MeshText::TextChanged() {
  static PerRun<EngineEvent<Ref<Object>>> event;
  return event;
}

}  // namespace platform
