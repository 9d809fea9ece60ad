#include "extras/menus/items/item_request_buttons.h"

#include "menus/items/item_model_views.h"
#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

class ItemRequests : public ItemTest {
 protected:
  ItemRequests() : ItemTest({"ItemSummarySystem", "ItemRequestRelaySystem"}) {}
};

TEST_F(ItemRequests, CardButtonsMountTheItemAndOpenContainers) {
  auto card = Make([](GameObject& object) {
    Ui::OwnEntity(object);
    Ui::Row(object, "Buttons", &BuildItemRequestButtons);
    return object.AddComponent<ItemModelView>();
  });
  card->Model = SellHull("Hull");
  Own(card->Model);
  ClickOn("Buttons/Mount");
  ClickOn("Buttons/Containers");
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, own Hull", "Link 7, "));
}

}  // namespace
