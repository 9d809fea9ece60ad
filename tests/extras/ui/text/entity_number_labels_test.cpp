/*
 * Checks labels that take their text from components of the entity that owns their object. Each
 * test builds a view with a label, gives the entity a component and reads the content back.
 */
#include "extras/ui/text/entity_number_labels.h"

#include "menus/navigation/navigation_world.h"
#include "model/user/user_components.h"

namespace game {
namespace {

struct EntityNumberLabels : testing::Test, NavigationWorld {
  EntityNumberLabels() : NavigationWorld({"CountTextSystem", "DecimalNumberLabelSystem"}) {}
};

TEST_F(EntityNumberLabels, AnEntityShowsItsCountOrItsName) {
  for (bool counted : {true, false}) {
    auto holder = Make<TextHolder>([](TextHolder& made, GameObject& object) {
      Ui::OwnEntity(object);
      made.Label = Ui::Label(object, "Text");
    });
    IEntity& entity = EntityOf(holder->GetGameObject());
    // The component arrives after the view exists, so the label must react to the addition and not
    // just read the entity once.
    counted ? Give(entity, Of<ShownCountComponent>(12)) : Give(entity, Of<NameTextComponent>("Ann"));
    EXPECT_EQ(holder->Label->Content(), counted ? "12" : "Ann");
  }
}

TEST_F(EntityNumberLabels, ALabelUpdatesWhenThePointsChange) {
  auto label =
      View<DecimalNumberLabel>("Number", [](auto& made, auto& object) { made.Label = Ui::Label(object, "T"); });
  Give(EntityOf(label->GetGameObject()), Of<PointsComponent>(1200));
  EXPECT_EQ(label->Label->Content(), "1200");
  EntityOf(label->GetGameObject()).GetComponentOf<PointsComponent>().Points = 7;
  // The points were written straight into the component; this event, sent to the same entity, is
  // what the refresh relies on.
  Send(LevelChangedEvent(), EntityOf(label->GetGameObject()));
  EXPECT_EQ(label->Label->Content(), "7");
}

}  // namespace
}  // namespace game
