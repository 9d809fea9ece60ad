#include "ui/menu/view_names.h"

#include "extras/menus/home/entry_ids.h"
#include "menus/navigation/navigation_world.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

class ShownViews : public testing::Test, protected NavigationWorld {
 protected:
  ShownViews() : NavigationWorld({"EntryEventSystem", "ViewNameSystem"}) {}
};

TEST_F(ShownViews, UserReceivesNamesOfViewsAndIdsOfClickedEntries) {
  std::vector<std::string> heard;
  Watch<ViewNameEvent>([&](auto& event, IEntity&) { heard.push_back(event.Name); });
  Watch<EntityIdEvent>([&](auto& event, IEntity&) { heard.push_back(ToText(event.EntityId)); });
  View<NamedViewTag>("Garage");
  IEntity& entry = With();
  Send(EntryEventSendEntityIdEvent(), entry);
  EXPECT_THAT(heard, ElementsAre("Garage", ToText(entry.Id())));
}

}  // namespace
}  // namespace game
