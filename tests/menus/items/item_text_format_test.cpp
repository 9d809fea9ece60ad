/*
 * Checks how an item's category, name, grade and description are joined into one text, and when a
 * part is left out.
 */
#include "menus/items/item_text_format.h"

#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

using ItemNames = ItemTest;

TEST_F(ItemNames, NameWithGradeShowsTheColouredGrade) {
  const Item gun = SellWeapon("Gun"), skin = SellFor(gun, "Gun");
  SetGrade(gun, 1);
  SetGrade(skin, 9);
  gun->Market().GetComponentOf<ItemTextComponent>().Description = "It shoots.";
  const GradeSuffixes suffixes = GradeSuffixKeys().Texts();
  // The pattern takes two values for one colour digit and an optional alpha part.
  EXPECT_THAT(ItemTextFormat::NameWithGrade(*gun, false, suffixes),
              testing::MatchesRegex("Weapon Gun <color=#3DB[78]F7(FF)?>Rare</color>\nIt shoots."));
  EXPECT_EQ(ItemTextFormat::NameWithGrade(*skin, true, suffixes), "Gun Skin") << "the name is not repeated";
}

TEST_F(ItemNames, FullNameDoesNotRepeatTheCategory) {
  EXPECT_EQ(ItemTextFormat::InCategory("Crate", "Crate"), "Crate");
  const Item gun = SellWeapon("Heavy weapon");
  // The name already ends in the weapon category, so no "Weapon" is put before it.
  EXPECT_EQ(ItemTextFormat::FullName(gun->Market()), "Heavy weapon");
}

}  // namespace
