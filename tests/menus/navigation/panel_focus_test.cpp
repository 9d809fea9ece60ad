/*
 * Checks that a canvas group shared by two focus panels blocks raycasts again only after the panel
 * focused last is hidden.
 */
#include "menus/navigation/panel_focus.h"

#include "menus/navigation/navigation_world.h"
#include "ui/animation/animator_views.h"
#include "ui/popups/open_dialog_query.h"

namespace game {
namespace {

class PanelFocus : public testing::Test, protected NavigationWorld {
 protected:
  PanelFocus() : NavigationWorld({"PanelFocusSystem", "OpenDialogQuerySystem"}) {}

  template <class... Parts>
  Ref<GameObject> View(const char* name, const GameObject::Build& build = {}) {
    // Hides the `View` of the base class. This one adds several components in the order of `Parts`
    // and hands `build` just the object, so `build` fetches the components itself.
    return Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      (object.AddComponent<Parts>(), ...);
      if (build) build(object);
    });
  }
};

TEST_F(PanelFocus, OnlyTheLastFocusedPanelGivesTheFocusBack) {
  auto group = Make<CanvasGroup>();
  auto animation = Make<TriggeredAnimationView>(
      [](auto& view, GameObject& object) { view.Animator = object.AddComponent<Animator>(); });
  auto focused = [&] {
    return View<FocusPanel>("Panel", [&](GameObject& object) {
      object.GetComponent<FocusPanel>()->Group = group;
      object.GetComponent<FocusPanel>()->View = animation;
    });
  };
  // The declarators run in order, so `second` takes the focus last.
  auto first = focused(), second = focused();
  // Hiding the earlier panel must change nothing while the later one still holds the focus.
  first->SetActive(false);
  EXPECT_FALSE(group->BlocksRaycasts);
  second->SetActive(false);
  EXPECT_TRUE(group->BlocksRaycasts);
  EXPECT_TRUE(EngineQuery::Ask());
}

}  // namespace
}  // namespace game
