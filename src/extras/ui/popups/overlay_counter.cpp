/*
 * Keeps an overlay visible while requests for it are outstanding. Popups that open and close are
 * turned into the same shown and hidden events that other code can send, so both kinds share one
 * counter. With two popups open the count is 2, and closing one leaves the overlay visible. A
 * reset drops all requests at once.
 */
#include "extras/ui/popups/overlay_counter.h"

#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

class OverlayCounterSystem : public EntityLookup {
 public:
  struct OverlayNode : Node {
    Has<OverlayCounterView> View;
    void SetShown(bool value) { View->GetComponent<Animator>()->SetBool(ShownFlag, value); }
  };
  using PopupNode = NodeWith<PopupOpenMarker>;
  OverlayCounterSystem() {
    On<&OverlayCounterSystem::ShowWithPopup>();
    On<&OverlayCounterSystem::ReleaseWithPopup>();
    On<&OverlayCounterSystem::Show>();
    On<&OverlayCounterSystem::Release>();
    On<&OverlayCounterSystem::Reset>();
  }
  void ShowWithPopup(ComponentAddedEvent&, PopupNode&, Each<All<OverlayNode>> overlay) {
    ScheduleEventOfTypeOnNode<OverlayShownEvent>(*overlay);
  }
  void ReleaseWithPopup(ComponentRemovedEvent&, PopupNode&, Each<All<OverlayNode>> overlay) {
    ScheduleEventOfTypeOnNode<OverlayHiddenEvent>(*overlay);
  }
  void Show(OverlayShownEvent& event, OverlayNode& overlay) {
    ++overlay.View->Requests;
    overlay.SetShown(true);
    // The latest request sets the alpha for the whole overlay, even if earlier ones asked for
    // another.
    overlay.View->GetComponent<CanvasGroup>()->Alpha = event.Alpha;
  }
  void Release(OverlayHiddenEvent&, OverlayNode& overlay) {
    int& requests = overlay.View->Requests;
    // Hidden events can still arrive after a reset, from popups that were open before it. The
    // count stays at zero then, so the next request is counted correctly.
    if (requests > 0) --requests;
    if (requests == 0) overlay.SetShown(false);
  }
  void Reset(OverlayResetEvent&, OverlayNode& overlay) {
    overlay.View->Requests = 0;
    overlay.SetShown(false);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, OverlayCounterSystem);

}  // namespace
}  // namespace game
