#include "extras/ui/entities/entity_values.h"

#include "model/items/entity_looks.h"
#include "ui/entities/popup_builder.h"
#include "ui/lists/entity_marks.h"
#include "ui/numbered_icon.h"
#include "ui/numbers/formatted_value_label.h"
#include "ui/numbers/number_labels.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(EntityValues, ANumberIsShownAsIconTextAndValue) {
  WidgetWorld world({"NumberIconSystem", "IndexedTextSystem", "EntityValueSystem"});
  auto view = world.Make<NumberIconView>([](auto& made, GameObject& object) {
    made.Icon = NumberedIcon(object);
    auto indexed = object.AddComponent<IndexedTextView>();
    indexed->Label = Ui::Label(object, "Indexed");
    indexed->Texts = {"none", "first"};
    object.AddComponent<FormattedValueLabel>()->Label = Ui::Label(object, "Value");
    Ui::OwnEntity(object);
  });
  WidgetTree::EntityAround(*view)->AddComponentOf<NumberComponent>([](auto& number) { number.Value = 1; });
  EXPECT_EQ(view->Icon->Key, "one");
  EXPECT_THAT(TextsIn(view), ElementsAre("first", "1"));
}

TEST(EntityValues, AMarkedEntityFadesOut) {
  WidgetWorld world({"EntityValueSystem"});
  Ref<PrefixedNumberLabel> label;
  auto place = world.Make<EntityPopupPlace>([&](auto& made, GameObject& object) {
    made.Panel = Object::Instantiate(SubjectPopupPrefab(), object.GetTransform());
    label = object.AddComponent<PrefixedNumberLabel>();
    label->Text = Ui::Label(object, "Id");
    object.AddComponent<CanvasGroup>();
    object.AddComponent<LayoutElement>();
    object.AddComponent<FadingElement>();
    Ui::OwnEntity(object);
  });
  IEntity& entity = *WidgetTree::EntityAround(*place);
  entity.AddComponentOf<PopupSubjectComponent>([](auto& subject) { subject.SubjectId = 42; });
  EXPECT_EQ(label->Text->Content(), "[42]");
  entity.AddComponentOf<IconKeyComponent>([](auto& icon) { icon.Key = "face"; });
  EXPECT_EQ(place->Panel->GetComponent<PopupPanel>()->SubjectId, entity.Id());
  EXPECT_TRUE(place->Panel->ActiveSelf());

  for (bool isMarked : {true, false}) {
    isMarked ? (void)entity.AddComponentOf<MarkedComponent>() : entity.RemoveComponentOf<MarkedComponent>();
    EXPECT_EQ(place->GetComponent<CanvasGroup>()->Alpha, isMarked ? 0 : 1);
    EXPECT_EQ(place->GetComponent<LayoutElement>()->IgnoreLayout(), isMarked);
  }
}

}  // namespace
}  // namespace game
