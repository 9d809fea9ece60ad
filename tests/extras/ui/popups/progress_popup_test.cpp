/*
 * Follows a loading entity through its popup, from the first percentage to the end of loading.
 */
#include "extras/ui/popups/progress_popup.h"

#include "model/scenes/loading_status.h"
#include "ui/gauges/fill_bar.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct ProgressPopups : MenuViews {};

TEST_F(ProgressPopups, APopupShowsTheProgressOfALoadingEntity) {
  auto view = Make<ProgressPopupView>([](GameObject& object) {
    object.GetComponent<ProgressPopupView>()->Bar =
        object.Child("Bar", [](GameObject& bar) { bar.AddComponent<Image>(); })->AddComponent<FillBar>();
  });
  With(view);
  IEntity& loading = world.Entity("Loading");
  loading.AddComponentOf<LoadingPercentComponent>();
  loading.AddComponentOf<LoadingStatusComponent>();
  // Writing the field tells nobody; the event below makes the view read it. 40 percent becomes a
  // fill of 0.4.
  loading.GetComponentOf<LoadingPercentComponent>().Percent = 40;
  Send<LoadingChangedEvent>(loading);
  EXPECT_FLOAT_EQ(view->Bar->Fill(), 0.4f);
  loading.RemoveComponentOf<LoadingStatusComponent>();
  // Removing the status ends the loading, so Finish comes last.
  EXPECT_THAT(Triggers(view), ElementsAre("Highlight", "Highlight", "Finish"));
  // The bar refuses a fill just above 1 instead of cutting it down.
  EXPECT_THROW(view->Bar->SetFill(1.0001f), ArgumentError);
}

}  // namespace
}  // namespace game
