#include "extras/menus/navigation/view_binding.h"

#include "extras/ui/popups/open_dialog_query.h"
#include "menus/navigation/navigation_world.h"
#include "menus/navigation/screen_stack.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

struct LateMarker : PlainComponent {};

class ViewBinding : public testing::Test, protected NavigationWorld {
 protected:
  ViewBinding() : NavigationWorld({"ChildViewBindingSystem", "OpenDialogQuerySystem"}) {}
};

TEST_F(ViewBinding, ChildViewsAreLinkedOrJoinGroup) {
  Ref<GameObject> linked, hidden, independent;
  auto parent = View<BoundViewComponent>("Parent", [&](auto&, GameObject& object) {
    linked = Ui::Child(object, "Linked", &Ui::OwnEntity);
    hidden = Ui::Hidden(object, "Hidden", &Ui::OwnEntity);
    (independent = Ui::Child(object, "Independent", &Ui::OwnEntity))->AddComponent<IndependentViewTag>();
  });
  const auto prepare = [](IEntity& page, std::shared_ptr<IComponent> component) {
    page.AddComponentOf<PreparedComponent>([&](auto& prepared) { prepared.Prepared = std::move(component); });
  };
  prepare(EntityOf(parent), std::make_shared<PopupOpenMarker>());
  EntityOf(parent).JoinGroup<ScreenGroupComponent>(77);
  Send(ScreenChangedEvent(), EntityOf(parent));
  EXPECT_EQ(EntityOf(linked).GetComponentOf<ParentViewLink>().Parent, parent->GetComponent<EntityBehaviour>());
  EXPECT_EQ(hidden->GetComponents<ParentViewLink>().size(), 1u);
  EXPECT_EQ(EntityOf(independent).GetComponentOf<ScreenGroupComponent>().Key, 77);
  EXPECT_FALSE(parent->GetComponent<ParentViewLink>());
  EXPECT_FALSE(EngineQuery::Ask()) << "the prepared marker counts as an open dialog";

  IEntity &late = Entity("late"), &empty = Entity("empty");
  prepare(late, std::make_shared<LateMarker>());
  prepare(empty, nullptr);
  for (IEntity* page : {&late, &empty}) page->JoinGroup<ScreenGroupComponent>(77);
  EXPECT_TRUE(EntityOf(independent).HasComponentOf<LateMarker>());
  EXPECT_TRUE(late.HasComponentOf<PopupOpenMarker>());
}

}  // namespace
}  // namespace game
