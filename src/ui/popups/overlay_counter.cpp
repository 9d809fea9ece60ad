/*
 * Keeps an overlay visible while at least one request for it is outstanding. Events sent to the
 * overlay's entity raise, lower or clear the counter in OverlayCounterView, and the animator flag
 * follows the result.
 */
#include "ui/popups/overlay_counter.h"

#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

class OverlayCounterSystem : public EntityLookup {
 public:
  struct OverlayNode : Node {
    Has<OverlayCounterView> View;
    void SetShown(bool value) { View->GetComponent<Animator>()->SetBool(ShownFlag, value); }
  };
  OverlayCounterSystem() {
    On<&OverlayCounterSystem::Show>();
    On<&OverlayCounterSystem::Release>();
    On<&OverlayCounterSystem::Reset>();
  }
  void Show(OverlayShownEvent& event, OverlayNode& overlay) {
    ++overlay.View->Requests;
    overlay.SetShown(true);
    // The latest request decides the opacity. A release doesn't bring an earlier value back.
    overlay.View->GetComponent<CanvasGroup>()->Alpha = event.Alpha;
  }
  // After two shown events, the first release leaves 1 request and the overlay stays, and the
  // second reaches 0 and hides it. A surplus release can't push the counter below 0, so the next
  // request still counts as 1.
  void Release(OverlayHiddenEvent&, OverlayNode& overlay) {
    int& requests = overlay.View->Requests;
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
