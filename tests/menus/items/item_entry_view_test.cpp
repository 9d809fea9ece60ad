/*
 * Checks that an item entry turns its two setup structures into texts, icons and a button state,
 * and that the same entry can be set up again.
 */
#include "menus/items/item_entry_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"

using namespace game;

namespace {

using namespace test;

class ItemEntries : public ItemTest {
 protected:
  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(ItemEntries, AnEntryShowsItsValuesAndBonuses) {
  auto entry = Add("Entry")->AddComponent<ItemEntryView>();
  for (auto* label : {&entry->Title, &entry->ValueText, &entry->BonusTextA, &entry->BonusTextB}) *label = Label();
  entry->Icon = Ui::Icon(*Canvas, "Icon");
  entry->KindIcon = Ui::Icon(*Canvas, "Kind");
  entry->KindIcon->Keys = entry->KindIcon->Names = {"first", "second"};
  entry->ActionButton = Add("Action")->AddComponent<Button>();
  // The values are printed as A / C / B, hence "1 / 3 / 2". The line break tag is dropped from the
  // title, and KindIndex counts from zero, so 1 picks "second".
  entry->Setup({.KindIndex = 1, .Title = "Long<br> name", .Emphasise = true, .A = 1, .B = 2, .C = 3},
               {.BonusA = 10, .BonusB = 20, .Locked = true});
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("Long name", "1 / 3 / 2", "+10%", "+20%"));
  EXPECT_EQ(entry->Title->FontStyle(), FontStyle::Bold);
  EXPECT_EQ(entry->KindIcon->Key, "second");
  EXPECT_FALSE(entry->ActionButton->Interactable());
  // TwoValues leaves out C. No title is given this time, and the old one stays.
  entry->Setup({.A = 1, .B = 2, .C = 3, .TwoValues = true}, {});
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("Long name", "1 / 2", "+0%", "+0%"));
}

}  // namespace
