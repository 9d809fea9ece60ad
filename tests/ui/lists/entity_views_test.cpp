/*
 * Checks views that follow the components of their entity. A typical test builds a view, gives it
 * an entity with Ui::OwnEntity, then adds or removes components and reads the view back. No frame
 * runs in between, so the systems named when the world is built have to react at once. The entry
 * strip works differently: it is filled by a direct call and its world names no system.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "menus/stages/entry_status_strip.h"
#include "menus/stages/list_entry_state.h"
#include "ui/building/ui_tree.h"
#include "ui/cards/companion_card.h"
#include "ui/cards/covered_card.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/linked_ids.h"
#include "ui/looks/entity_looks.h"
#include "ui/looks/entity_values.h"
#include "ui/numbers/formatted_value_label.h"
#include "ui/numbers/number_labels.h"
#include "ui/popups/popup_builder.h"
#include "ui/widget_world.h"

namespace {

// Keys and Names are matched by position, so the number 1 leads to the key "one".
Ref<SpriteByKeyImage> NumberedIcon(GameObject& parent) {
  auto icon = Ui::Icon(parent, "Number");
  icon->Keys = {"zero", "one"};
  icon->Names = {"0", "1"};
  return icon;
}

TEST(EntityViews, ACardIsCoveredOpenedAndTinted) {
  WidgetWorld world({"CardTintSystem"});
  auto card = world.Make<CardTintView>([](CardTintView& view, GameObject& object) {
    view.Label = Ui::Label(object, "Label");
    view.IndexIcon = NumberedIcon(object), view.KeyIcon = Ui::Icon(object, "Key");
    view.Badge = Ui::Child(object, "Badge"), view.FirstObject = Ui::Child(object, "Back"),
    view.SecondObject = Ui::Child(object, "Front");
    Ui::OwnEntity(object);
  });
  IEntity& entity = *WidgetTree::EntityAround(*card);
  // The card is covered before its data arrives, so the data must not show its text even at first.
  entity.AddComponentOf<CardCoveredMarker>();
  entity.AddComponentOf<CardDataComponent>(
      [](auto& data) { data.Text = "ace", data.Key = "front", data.CoveredKey = "back", data.Index = 1; });
  // The two keys are joined into one string: "back" from CoveredKey and "one" for index 1, which
  // is set even on a covered card.
  EXPECT_EQ(card->KeyIcon->Key + card->IndexIcon->Key, "backone");
  EXPECT_THAT(TextsIn(card), IsEmpty());
  EXPECT_FALSE(IsShown(card->Badge));

  entity.AddComponentOf<CardTintMarker>();
  // The tint marker came while the card was still covered, so opening it has to bring out both the
  // text and the tint.
  entity.RemoveComponentOf<CardCoveredMarker>();
  EXPECT_THAT(TextsIn(card), ElementsAre("ace"));
  EXPECT_EQ(card->Label->Color(), card->Tint);
  entity.RemoveComponentOf<CardTintMarker>();
  EXPECT_EQ(card->Label->Color(), Color::White);
}

TEST(EntityViews, ANumberIsShownAsIconTextAndValue) {
  WidgetWorld world({"NumberIconSystem", "IndexedTextSystem", "EntityValueSystem"});
  auto view = world.Make<NumberIconView>([](auto& made, GameObject& object) {
    made.Icon = NumberedIcon(object);
    auto indexed = object.AddComponent<IndexedTextView>();
    indexed->Label = Ui::Label(object, "Indexed");
    indexed->Texts = {"none", "first"};
    object.AddComponent<FormattedValueLabel>()->Label = Ui::Label(object, "Value");
    Ui::OwnEntity(object);
  });
  // One component feeds three views on the same entity: the icon, the entry at position 1 of Texts
  // and the plain value.
  WidgetTree::EntityAround(*view)->AddComponentOf<NumberComponent>([](auto& number) { number.Value = 1; });
  EXPECT_EQ(view->Icon->Key, "one");
  EXPECT_THAT(TextsIn(view), ElementsAre("first", "1"));
}

TEST(EntityViews, AnEntityShowsInItsPopupWithItsIdAndFades) {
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
  // The panel's subject is the entity that owns the place, while 42 appears only in the label.
  EXPECT_EQ(place->Panel->GetComponent<PopupPanel>()->SubjectId, entity.Id());
  EXPECT_TRUE(place->Panel->ActiveSelf());

  for (bool isMarked : {true, false}) {
    // The cast makes both branches void, which the conditional operator needs when one of them
    // returns nothing.
    isMarked ? (void)entity.AddComponentOf<MarkedComponent>() : entity.RemoveComponentOf<MarkedComponent>();
    // A marked entity turns transparent and gives up its room in the layout; removing the mark
    // undoes both.
    EXPECT_EQ(place->GetComponent<CanvasGroup>()->Alpha, isMarked ? 0 : 1);
    EXPECT_EQ(place->GetComponent<LayoutElement>()->IgnoreLayout(), isMarked);
  }
}

TEST(EntityViews, AStripShowsNotableEntriesAndFreePlaces) {
  WidgetWorld world;
  auto prefab = [](const char* name) { return GameObject::Prefab(name, [](GameObject& object) { Ui::Fill(object); }); };
  auto strip = world.Make<EntryStatusStrip>([&](auto& made, auto&) {
    made.PlaceholderPrefab = prefab("-"), made.NormalPrefab = prefab("n"), made.NotablePrefab = prefab("N");
  });
  const std::vector<ListEntryState> entries{{.Code = ListEntryState::Container, .EntryId = 2},
                                            {.Code = ListEntryState::FirstCount, .EntryId = 1}};
  auto fill = [&](int slots, std::vector<std::int64_t> ids) {
    strip->Fill(slots, entries, ids);
    std::string icons;
    for (auto& child : strip->GetTransform()->Children()) icons += child->Name()[0];
    return icons;
  };
  // Icons follow the order of the ids, not that of the entries: 1 is normal, 2 is notable, and
  // three of the five slots stay free.
  EXPECT_EQ(fill(5, {1, 2}), "nN---");
  // Ids beyond the number of slots are still shown, and a repeated id gives a repeated icon.
  EXPECT_EQ(fill(1, {2, 2}), "NN");
  // An id without an entry is an error and does not count as a free place.
  EXPECT_THROW(fill(1, {3}), InvalidOperationError);
}

TEST(EntityLinks, OnlyTheNamedSourceHandsOverItsPart) {
  WidgetWorld world({"LinkedIdSystem"});
  auto part = world.Make<FadingElement>();
  auto source = world.Make<LinkSource>([&](auto& made, auto&) { made.Part = part; });
  IEntity &owner = world.Entity("source"), &early = world.Entity("early"), &late = world.Entity("late"),
          &other = world.Entity("other");
  auto link = [](IEntity& entity, EntityId id) {
    entity.AddComponentOf<LinkedIdComponent>([&](auto& to) { to.Id = id; });
  };
  // One link is made before the owner has its source and one after it, which covers both orders.
  // The third names an id that is not the owner's.
  link(early, owner.Id());
  owner.AddComponent(source);
  link(late, owner.Id());
  link(other, 42);
  EXPECT_TRUE(early.HasComponentOf<FadingElement>() && late.HasComponentOf<FadingElement>());
  EXPECT_FALSE(other.HasComponentOf<FadingElement>());
  // Three links were added, yet the event is counted once.
  EXPECT_EQ(world.Count("LinkedIdRequestEvent"), 1);
}

TEST(EntityLinks, ACardGetsACompanionThatNamesIt) {
  // Finds companions by their component. The test adds none itself, so a match must come from
  // creating the card.
  struct CompanionNode : Node {
    Has<CompanionIdComponent> Of;
  };
  WidgetWorld world({"CompanionEntitySystem"});
  auto card = world.Make<CompanionCard>([](auto&, GameObject& object) { Ui::OwnEntity(object); });
  auto companions = IEngine::NodesOfType<CompanionNode>();
  // A wrong count has to stop the test here, because the next check reads the first element.
  ASSERT_EQ(companions.size(), 1u);
  EXPECT_EQ(companions[0].Entity->Name(), FormatText("Companion{0}", WidgetTree::EntityAround(*card)->Id()));
  EXPECT_EQ(world.Count("TypedEntityRefHolder"), 1);
}

}  // namespace
