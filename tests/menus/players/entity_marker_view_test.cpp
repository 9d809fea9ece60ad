/*
 * Checks the panel that marks the entity it shows: when the mark is set, when it is removed, and
 * that an empty text hides the label.
 */
#include "menus/players/entity_marker_view.h"

#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"

namespace game {
namespace {

class MarkerPanels : public testing::Test, protected NavigationWorld {};

TEST_F(MarkerPanels, EntityIsMarkedUntilThePlayerClicksAButton) {
  auto panel = Make<EntityMarkerView>([](auto& view, GameObject& object) {
    Ui::OwnEntity(object);
    object.AddComponent<Animator>();
    view.SecondaryButton = Ui::AddButton(object, "Second");
    view.PrimaryButton = Ui::AddButton(object, "First");
    view.LabelB = Ui::Label(object, "Text");
  });
  IEntity &first = Entity("First"), &second = Entity("Second");
  // Showing the second entity twice covers a repeated call for the same one.
  for (IEntity* shown : {&first, &second, &second}) panel->Show(shown->Share());
  // Starts as true, so the check also fails if the event never arrives. The value is taken inside
  // the event, which proves that the mark is gone before listeners are told.
  bool wasMarked = true;
  Watch<MarkerPrimaryActionEvent>([&](auto&, IEntity&) { wasMarked = second.HasComponentOf<MarkedComponent>(); });
  Push("First");
  EXPECT_FALSE(wasMarked);
  EXPECT_TRUE(first.HasComponentOf<MarkedComponent>());
  panel->SetTextOrHide("");
  EXPECT_FALSE(Shown("Text"));
}

}  // namespace
}  // namespace game
