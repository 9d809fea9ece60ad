/*
 * Counts the requests for one overlay, which come from open popups as well as from events.
 */
#include "extras/ui/popups/overlay_counter.h"

#include "ui/animation/clips.h"
#include "ui/menu_views.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

struct CountedOverlays : MenuViews {};

TEST_F(CountedOverlays, AnOverlayIsHiddenAfterItsLastRequestEnds) {
  auto overlay = Make<OverlayCounterView>();
  IEntity& entity = With(overlay);
  auto isShown = [&] { return overlay->GetComponent<Animator>()->GetBool(ShownFlag); };
  IEntity& popup = world.Entity("Popup");
  popup.AddComponentOf<PopupOpenMarker>();
  Send<OverlayShownEvent>(entity);
  // Two requests were open, the popup's and the event's, so one is left and the overlay stays.
  popup.RemoveComponentOf<PopupOpenMarker>();
  EXPECT_TRUE(isShown());
  Send<OverlayHiddenEvent>(entity);
  EXPECT_FALSE(isShown());
  // A surplus hide must not push the count below zero: the single request after it has to show the
  // overlay.
  Send<OverlayHiddenEvent>(entity);
  Send<OverlayShownEvent>(entity);
  EXPECT_TRUE(isShown());
}

}  // namespace
}  // namespace game
