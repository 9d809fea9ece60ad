#include "extras/ui/cards/covered_card.h"

#include "ui/numbered_icon.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(CoveredCards, ACoveredCardHidesItsText) {
  WidgetWorld world({"CardTintSystem"});
  auto card = world.Make<CardTintView>([](CardTintView& view, GameObject& object) {
    view.Label = Ui::Label(object, "Label");
    view.IndexIcon = NumberedIcon(object), view.KeyIcon = Ui::Icon(object, "Key");
    view.Badge = Ui::Child(object, "Badge"), view.FirstObject = Ui::Child(object, "Back"),
    view.SecondObject = Ui::Child(object, "Front");
    Ui::OwnEntity(object);
  });
  IEntity& entity = *WidgetTree::EntityAround(*card);
  entity.AddComponentOf<CardCoveredMarker>();
  entity.AddComponentOf<CardDataComponent>(
      [](auto& data) { data.Text = "ace", data.Key = "front", data.CoveredKey = "back", data.Index = 1; });
  EXPECT_EQ(card->KeyIcon->Key + card->IndexIcon->Key, "backone");
  EXPECT_THAT(TextsIn(card), IsEmpty());
  EXPECT_FALSE(IsShown(card->Badge));

  entity.AddComponentOf<CardTintMarker>();
  entity.RemoveComponentOf<CardCoveredMarker>();
  EXPECT_THAT(TextsIn(card), ElementsAre("ace"));
  EXPECT_EQ(card->Label->Color(), card->Tint);
  entity.RemoveComponentOf<CardTintMarker>();
  EXPECT_EQ(card->Label->Color(), Color::White);
}

}  // namespace
}  // namespace game
