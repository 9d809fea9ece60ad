/*
 * Sends the event to the entity of a nested view and checks that the view's parent, not just the
 * view, becomes the last sibling.
 */
#include "extras/ui/layout/bring_to_front.h"

#include "framework/scene/entity_behaviour.h"
#include "ui/building/ui_tree.h"
#include "ui/entities/popup_builder.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct FrontViews : SmallViews {};

TEST_F(FrontViews, AFrontViewBringsItsParentToTheFront) {
  auto behind = world.Add("Behind", [](GameObject& object) {
    Ui::Child(object, "View", [](GameObject& view) {
      Ui::OwnEntity(view);
      view.AddComponent<FrontView>();
    });
  });
  // A later sibling is needed here: without one the parent would already be last and the check
  // would prove nothing.
  world.Add("Above");
  world.Engine().ScheduleEventOfType<BringToFrontEvent>(*behind->GetComponentInChildren<EntityBehaviour>()->Entity);
  EXPECT_EQ(behind->GetTransform()->GetSiblingIndex(), behind->GetTransform()->Parent()->ChildCount() - 1);
}

}  // namespace
}  // namespace game
