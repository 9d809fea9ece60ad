/*
 * Checks the short form of large amounts and the colour of a price label, which depends on what
 * the user can pay.
 */
#include "menus/items/compact_amount_label.h"

#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"

using namespace game;

namespace {

using namespace test;

TEST(CompactAmounts, AmountsAreShortenedFromTenMillion) {
  // Amounts are cut and not rounded: 2,999,999,999 gives 2KKK. One below ten million is still
  // written out in full.
  const std::pair<std::int64_t, const char*> cases[] = {
      {0, "0"}, {9'999'999, "9999999"}, {10'000'000, "10KK"}, {2'999'999'999, "2KKK"}};
  for (auto [amount, text] : cases) EXPECT_EQ(CompactAmountLabel::FormatCompact(amount), text);
}

class PriceLabels : public ItemTest {
 protected:
  PriceLabels() : ItemTest({"BalancePriceLabelSystem"}) {}

  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(PriceLabels, APriceIsRedWhileThePlayerCannotPayIt) {
  Ref<Text> text = Label();
  text->SetColor(Color::Green);
  auto label = text->GetGameObject()->AddComponent<CompactAmountLabel>();
  label->IsSecondary = true;
  SellHull("Hull", 5, 101)->Market().AddComponent(label);
  EXPECT_EQ(text->Content(), "101");
  // This sets the colour for an affordable price. The label stays red until the balance reaches
  // 101, then turns yellow.
  label->SetColor(Color::Yellow);
  EXPECT_EQ(text->Color(), Color::Red);
  user.GetComponentOf<SecondaryBalanceComponent>().Amount = 101;
  Engine().ScheduleEventOfType<BalanceChangedEvent>(user);
  EXPECT_EQ(text->Color(), Color::Yellow);
}

}  // namespace
