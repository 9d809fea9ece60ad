/*
 * Connects loading entities with a popup that shows their progress. A new loading status opens the
 * popup, change events move its bar, and removal of the status fires the finish trigger. The popup
 * is optional in these handlers, so loading goes on without one.
 */
#include "extras/ui/popups/progress_popup.h"

#include "framework/system.h"
#include "model/scenes/loading_status.h"
#include "platform/animation/animator.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

class ProgressPopupSystem : public EntityLookup {
 public:
  struct LoadingNode : Node {
    Has<LoadingStatusComponent> Status;
  };
  struct PercentNode : Node {
    Has<LoadingStatusComponent> Status;
    Has<LoadingPercentComponent> Percent;
  };
  struct PopupNode : Node {
    Has<ProgressPopupView> View;
  };
  using Popup = All<Optional<PopupNode>>;
  ProgressPopupSystem() {
    On<&ProgressPopupSystem::Open>();
    On<&ProgressPopupSystem::ShowProgress>();
    On<&ProgressPopupSystem::Finish>();
    On<&ProgressPopupSystem::Follow>();
    On<&ProgressPopupSystem::Leave>();
    On<&ProgressPopupSystem::Highlight>();
  }

  void Open(ComponentAddedEvent&, LoadingNode& loading, Popup popup) {
    if (!popup) return;
    // The bar appears only if the entity already has a percentage when its status is added.
    popup->View->Bar->GetGameObject()->SetActive(loading.Entity->HasComponentOf<LoadingPercentComponent>());
    // Clears the fill left by an earlier load before the popup becomes visible.
    popup->View->Bar->SetFill(0);
    popup->View->GetGameObject()->SetActive(true);
  }
  void ShowProgress(LoadingChangedEvent&, PercentNode& loading, Popup popup) {
    if (!popup) return;
    // Percentages become a fill from 0 to 1; values outside that range stop at its ends.
    popup->View->Bar->SetFill(Mathf::Clamp01(static_cast<float>(loading.Percent->Percent / 100)));
    // The bar is updated even while the popup is inactive, but the animator is triggered only when
    // it is active.
    if (popup->View->GetGameObject()->ActiveInHierarchy()) Fire(*popup, ProgressPopupView::HighlightTrigger);
  }
  void Finish(ComponentRemovedEvent&, LoadingNode&, Popup popup) {
    if (popup && popup->View->GetGameObject()->ActiveInHierarchy()) Fire(*popup, ProgressPopupView::FinishTrigger);
  }

  // The popup can be added and removed while an entity is loading.
  void Follow(ComponentAddedEvent&, PopupNode&, Each<All<LoadingNode>> loading) {
    // Reuses ShowProgress to bring a late popup up to date. Loading entities without a percentage
    // do not match PercentNode, so they leave the bar alone.
    ScheduleEventOfTypeOnNode<LoadingChangedEvent>(*loading);
  }
  void Leave(ComponentRemovedEvent&, PopupNode&, Each<All<LoadingNode>> loading) {
    ScheduleEventOfTypeOnNode<LoadingChangedEvent>(*loading);
  }
  /// Highlights the popup when the progress is known for the first time.
  void Highlight(ComponentAddedEvent&, PercentNode&, All<PopupNode> popup) {
    // The popup is not optional in this handler, so there is no null check before it is used.
    if (popup->View->GetGameObject()->ActiveInHierarchy()) Fire(*popup, ProgressPopupView::HighlightTrigger);
  }

 private:
  static void Fire(PopupNode& popup, std::string_view trigger) {
    popup.View->GetComponent<Animator>()->SetTrigger(trigger);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ProgressPopupSystem);

}  // namespace
}  // namespace game
