/*
 * Shows and hides parts of the interface through the alpha of a `CanvasGroup`, which leaves their
 * objects active.
 */
#include "extras/ui/layout/canvas_fader.h"

#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"

namespace game {

void FadeGroup::SetVisible(bool visible) { Group->Alpha = visible ? 1 : 0; }

void CanvasFader::Show(const Component& element) {
  element.GetComponent<CanvasGroup>()->Alpha = 1;
  element.GetComponent<LayoutElement>()->SetIgnoreLayout(false);
}
void CanvasFader::Hide(const Component& element) {
  element.GetComponent<CanvasGroup>()->Alpha = 0;
  // Transparency alone would leave a gap in the list; ignoring the layout lets the neighbours
  // close it.
  element.GetComponent<LayoutElement>()->SetIgnoreLayout(true);
}

float CanvasGroupAlpha::Alpha() const { return GetComponent<CanvasGroup>()->Alpha; }
void CanvasGroupAlpha::SetAlpha(float value) { GetComponent<CanvasGroup>()->Alpha = value; }

}  // namespace game
