#include "extras/menus/items/count_badge.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"

using namespace game;

namespace {

using namespace test;

class CountBadges : public ItemTest {
 protected:
  CountBadges() : ItemTest({"CountBadgeSystem"}) {}

  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(CountBadges, BadgeHidesWhenTheQuantityIsZero) {
  struct Cell : Behaviour, Receives<CountBadgeShown> {
    void On(const CountBadgeShown&) override {}
  };
  const Item box = SellContainer("Box", 0, {});
  Ref<GameObject> cell = Add("Cell");
  cell->AddComponent<Cell>();
  auto badge = cell->AddComponent<CountBadge>();
  badge->Label = Label();
  Own(box, 4).RemoveComponentOf<LevelComponent>();
  box->Owned().AddComponent(badge);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("4"));
  SetQuantity(box, 0);
  EXPECT_THAT(ShownTexts(Canvas), IsEmpty());
}

}  // namespace
