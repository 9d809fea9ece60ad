/*
 * Checks that showing a named view and choosing an entry each send an event, with the view's name
 * and the entry's id. The fixture runs the two systems involved and adds helpers that work on
 * behaviours instead of objects.
 */
#include "menus/navigation/view_names.h"

#include "menus/home/level_progress_view.h"
#include "menus/navigation/navigation_world.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

class ShownViews : public testing::Test, protected NavigationWorld {
 protected:
  ShownViews() : NavigationWorld({"EntryEventSystem", "ViewNameSystem"}) {}

  template <class T>
  Ref<T> View(const char* name, const std::function<void(T&, GameObject&)>& build = {}) {
    Ref<T> view;
    Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      view = object.AddComponent<T>();
      if (build) build(*view, object);
    });
    return view;
  }
  template <class T>
  IEntity& EntityOf(const Ref<T>& view) {
    // Goes through the game object and names the base class, whose function of the same name is
    // hidden here.
    return NavigationWorld::EntityOf(view->GetGameObject());
  }
};

TEST_F(ShownViews, TheUserHearsWhatIsShownAndChosen) {
  std::vector<std::string> heard;
  Watch<ViewNameEvent>([&](auto& event, IEntity&) { heard.push_back(event.Name); });
  Watch<EntityIdEvent>([&](auto& event, IEntity&) { heard.push_back(ToText(event.EntityId)); });
  View<NamedViewTag>("Garage");
  // The entry needs no components, as its id is all that is reported.
  IEntity& entry = With();
  Send(EntryEventSendEntityIdEvent(), entry);
  EXPECT_THAT(heard, ElementsAre("Garage", ToText(entry.Id())));
}

}  // namespace
}  // namespace game
