/*
 * Finds the link under the pointer after each frame's updates, marks it by rewriting the text's
 * markup and opens its address on a click. `MoveHover` handles each change of link, and
 * `hoveredMarkup` remembers what to restore.
 */
#include "extras/ui/text/hyperlink_text.h"

#include "platform/graphics/camera.h"
#include "platform/machine/application.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"
#include "ui/looks/cursor_skin.h"

namespace game {

void HyperlinkText::Start() {
  text = GetComponent<MeshText>();
  auto canvas = GetComponentInParent<Canvas>();
  camera = canvas ? canvas->EventCamera() : Camera::Main();
}

void HyperlinkText::LateUpdate() {
  Vector3 pointer = Input::MousePosition();
  bool isOver =
      RectTransformUtility::RectangleContainsScreenPoint(text->GetRectTransform(), {pointer.X, pointer.Y}, camera);
  MoveHover(isOver ? text->FindIntersectingLink(pointer, camera) : -1);
  if (HoveredLink != -1 && Input::GetMouseButtonDown(0)) Application::OpenURL(At(text->Links(), HoveredLink).Id);
}

void HyperlinkText::MoveHover(int link) {
  if (link == HoveredLink) return;
  // The old link is restored first, because `hoveredMarkup` has room for one link and `HoverLink`
  // overwrites it.
  if (HoveredLink != -1) UnhoverLink();
  if (link != -1) HoverLink(link);
  HoveredLink = link;
}

void HyperlinkText::HoverLink(int index) {
  const MeshText::Link link = At(text->Links(), index);
  hoveredMarkup = FormatText("<link={0}>{1}</link>", link.Id, link.Text);
  // The rebuilt markup must match the content exactly to be underlined. Links with the same id and
  // text are underlined together.
  text->SetContent(ReplaceAll(text->Content(), hoveredMarkup, Wrap(hoveredMarkup)));
  CursorSkin::Set(CursorKind::Button);
}

void HyperlinkText::UnhoverLink() {
  if (text) text->SetContent(ReplaceAll(text->Content(), Wrap(hoveredMarkup), hoveredMarkup));
  CursorSkin::Reset();
}

}  // namespace game
