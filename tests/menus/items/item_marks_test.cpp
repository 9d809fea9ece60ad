/*
 * Puts small view components on test entities and checks what they show once item data changes: a
 * mark for new items, a list of models, a name label and progress bars. Each test sells its items
 * before it attaches the view, so the view must pick up what already exists. The bars answer
 * through Fraction01 events, which a listener added to the engine records.
 */
#include "menus/items/item_marks.h"

#include "menus/items/item_model_views.h"
#include "menus/items/item_world.h"
#include "menus/items/twin_markers.h"
#include "menus/navigation/popup_queue.h"
#include "ui/gauges/progress_fill.h"

using namespace game;

namespace {

using namespace test;

class ItemNotes : public ItemTest {
 protected:
  ItemNotes() : ItemTest({"ItemMarkerSystem", "ItemSummarySystem", "TwinMarkerSystem"}) {}
};

TEST_F(ItemNotes, ItemIsMarkedAsNewUntilSeenAndAfterEachChange) {
  const Item paint = Sell<CategoryMarker3>("Green");
  auto view = Add("View")->AddComponent<NewItemMark>();
  view->Mark = Add("Mark");
  Own(paint, 1).AddComponent(view);
  EXPECT_FALSE(view->Mark->ActiveSelf()) << "the player had it before signing in";
  // Until this marker arrives, owned items count as old; the change to 3 after it raises the mark.
  user.AddComponentOf<AccountReadyMarker>();
  SetQuantity(paint, 3);
  EXPECT_TRUE(view->Mark->ActiveSelf());
  paint->QueryServiceForItem();
  EXPECT_FALSE(view->Mark->ActiveSelf());
  EXPECT_TRUE(paint->Owned().HasComponentOf<ItemSeenComponent>());
  // The next change must also take ItemSeenComponent away, or the item could not count as new
  // again.
  SetQuantity(paint, 2);
  EXPECT_TRUE(view->Mark->ActiveSelf());
  EXPECT_FALSE(paint->Owned().HasComponentOf<ItemSeenComponent>());
}

TEST_F(ItemNotes, ViewsGetTheirItemsAndTheProgressOfCollections) {
  auto collector = Add("Collector")->AddComponent<ItemModelCollector>();
  Entity("Collector").AddComponent(collector);
  const Item hull = SellHull("Hull"), gun = SellWeapon("Gun");
  Own(hull);
  EXPECT_THAT(Names(collector->Models), ElementsAre("Hull", "Gun")) << "each item is listed once";

  auto name = Add("Name")->AddComponent<TwinMarkerLabel>();
  name->Label = Ui::Label(*name->GetGameObject(), "Text");
  hull->Market().AddComponent(name);
  EXPECT_EQ(name->Label->Content(), "Hull");

  struct Listener : game::IEventListener {
    // A share lies between 0 and 1, so -1 shows that nothing was heard.
    float Heard = -1;
    void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
      if (auto* progress = dynamic_cast<Fraction01*>(&event)) Heard = progress->Value;
    }
  };
  static Listener listener;  // static, because the engine may call the listener until the engine ends
  Injected<IEngineService>()->AddEventListener(listener);
  Entity("None yet").AddComponent(Add("Bar")->AddComponent<OwnedProgressIndicator>());
  EXPECT_EQ(listener.Heard, 1);
  // One and two done of 6 apiece make 3 of 12, hence the 0.25 below.
  for (auto& [item, done] : {std::pair{hull, 1}, {gun, 2}}) {
    Put<ItemCounterComponent>(item->Market(), [&, done = done](auto& counter) {
      counter.Total = 6;
      counter.Done = done;
    });
  }
  Entity("Market").AddComponent(Add("Bar")->AddComponent<MarketProgressIndicator>());
  EXPECT_EQ(listener.Heard, 0.25f);
}

}  // namespace
