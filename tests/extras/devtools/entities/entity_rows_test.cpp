/*
 * Sends keyed events from a source entity and checks that the row with the matching key changes
 * while the other stays as it was. The source also carries a value, which reaches the row together
 * with the event's own data. A second test covers a view that shows the values of two entities.
 */
#include "extras/devtools/entities/entity_rows.h"

#include <gmock/gmock.h>

#include "devtools/tools_world.h"
#include "extras/ui/text/text_lines.h"
#include "support/menu_world.h"
#include "ui/building/ui_tree.h"
#include "ui/text/state_captions.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(EntityRows, DataReachesTheRowsWithTheKey) {
  test::MenuWorld world(test::Tools({"EntityLabelBridgeSystem"}));
  test::EventWatch events;
  const auto& announced = events.Watch("KeyEvent");
  const auto addRow = [&](EntityId key) {
    const auto object = GameObject::Create("Row");
    object->SetActive(false);
    const auto keys = object->AddComponent<EntityKeys>();
    // Row 1 also answers to 11, and row 2 to 12.
    keys->Key = key, keys->SecondKey = key + 10;
    const auto label = object->AddComponent<LocalizedStateLabel>();
    label->Label = Ui::Label(*object, "Text");
    IEntity& row = world.Entity("row");
    row.AddComponent(keys), row.AddComponent(label);
    return &row;
  };
  IEntity *first = addRow(1), *second = addRow(2), &source = world.Entity("source");
  source.AddComponentOf<KeyedValueComponent>().Value = "4";

  KeyedLabelEvent label;
  // The label joins the source's value 4 with the event's text 8. Key 2 belongs to the second row,
  // so the first stays empty.
  label.Source = source.Share(), label.Key = 2, label.Text = "8";
  source.ScheduleEvent(label);
  EXPECT_EQ(first->GetComponentOf<LocalizedStateLabel>().Label->Content(), "");
  EXPECT_THAT(second->GetComponentOf<LocalizedStateLabel>().Label->Content(), EndsWith("(4 / 8)"));

  KeyedAttachEvent attach;
  // 11 is the second key of the first row, so the data must arrive there although no row has it as
  // its first key.
  attach.Source = source.Share(), attach.Key = 11;
  for (const char* data : {"old", "new"}) attach.Data = data, source.ScheduleEvent(attach);
  EXPECT_EQ(first->GetComponentOf<KeyedDataComponent>().Data, "new");
  EXPECT_EQ(first->GetComponentOf<KeyedValueComponent>().Value, "4");
  EXPECT_FALSE(second->HasComponentOf<KeyedDataComponent>());

  world.Engine().DeleteEntity(*second);
  // The match is exact and ordered: one entry for key 11 although data was attached twice, then
  // both keys of the deleted row.
  EXPECT_THAT(announced, ElementsAre("KeyEvent(Key=11)", "KeyEvent(Key=12)", "KeyEvent(Key=2)"));
}

TEST(EntityRows, APairViewShowsThePartnerFirst) {
  test::ToolsWorld world{"EntityLabelBridgeSystem"};
  const auto root = GameObject::Create("Pair");
  const auto view = root->AddComponent<InfoPairView>();
  view->Panel = Ui::Hidden(*root, "Panel");
  view->FirstLine = Ui::Label(*root, "First")->GetGameObject();
  view->SecondLine = Ui::Label(*root, "Second")->GetGameObject();
  IEntity &viewer = world.Entity(), &partner = world.Entity();
  const auto pair = root->AddComponent<PairViewComponent>();
  pair->View = view;
  viewer.AddComponent(pair);
  viewer.AddComponentOf<KeyedValueComponent>().Value = "mine";
  partner.AddComponentOf<KeyedValueComponent>().Value = "his";
  // The viewer is attached first and the partner second, yet the partner's value belongs on the
  // first line.
  world.Engine().NewEventOfType<ShowPairEvent>().Attach(viewer).Attach(partner).Schedule();
  EXPECT_EQ(std::tuple(view->First(), view->Second(), view->IsShown()), std::tuple("his", "mine", true));
}

}  // namespace
}  // namespace game
