/*
 * Places views in their host, calls Show and Hide on owned views as their components come and go,
 * and sizes cover pictures. Showing and hiding only sets an animator flag; the size is
 * recalculated separately, when the frame changes.
 */
#include "extras/menus/navigation/view_layout.h"

#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "ui/animation/clips.h"

namespace game {

void CoverImageView::Fit() {
  if (!Image || !Image->Sprite()) return;
  const Rect picture = Image->Sprite()->Rect(), frame = GetComponent<RectTransform>()->Rect();
  const float aspect = picture.Width / picture.Height;
  // The side that would fall short is stretched and the other overflows. A 200 x 100 picture in a
  // 100 x 100 frame has aspect 2, which is more than 1, so it keeps the height and becomes 200 x
  // 100. A 100 x 200 picture has aspect 0.5 and becomes 100 x 200.
  const bool isWider = aspect > frame.Width / frame.Height;
  Image->GetRectTransform()->SetSizeDelta(isWider ? Vector2{frame.Height * aspect, frame.Height}
                                                  : Vector2{frame.Width, frame.Width / aspect});
}

void CoverImageView::Show() { GetComponent<Animator>()->SetBool(ShownFlag, true); }
void CoverImageView::Hide() { GetComponent<Animator>()->SetBool(ShownFlag, false); }

namespace {

class ViewLayoutSystem : public EntityLookup {
 public:
  ViewLayoutSystem() {
    On<&ViewLayoutSystem::AttachLayout>();
    On<&ViewLayoutSystem::InvokeViewFirst>();
    On<&ViewLayoutSystem::InvokeViewSecond>();
  }

  void AttachLayout(ComponentAddedEvent&, NodeWith<LayoutViewComponent>& view,
                    All<NodeWith<LayoutHostComponent>> host) {
    view.Its->GetTransform()->SetParent(host->Its->GetTransform(), false);
    // Siblings are drawn in order, so the first one lies behind the host's other children.
    view.Its->GetTransform()->SetAsFirstSibling();
  }

  void InvokeViewFirst(ComponentAddedEvent&, NodeWith<OwnedViewComponent>& owner) { owner.Its->View->Show(); }
  void InvokeViewSecond(ComponentRemovedEvent&, NodeWith<OwnedViewComponent>& owner) {
    if (owner.Its->View) owner.Its->View->Hide();
  }
};
INSTALL("MenuFolderInstaller.Install", 2, ViewLayoutSystem);

}  // namespace
}  // namespace game
