/*
 * Checks small links between entities and the rest of the menu: pairs of values sent together,
 * links that open, tutorial steps, the entity trace and the login gate. One world runs all the
 * systems involved. The fixture records each LinkedValuesEvent as a pair in sent, so a test can
 * tell both what was sent and that nothing was sent too early.
 */
#include "menus/rooms/value_forwarding.h"

#include <gtest/gtest.h>

#include "account/login/login_gate.h"
#include "devtools/entities/menu_entity_trace.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/room_choice.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "model/session.h"
#include "platform/core/testing.h"
#include "ui/building/ui_tree.h"
#include "ui/input/pointer_events.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

struct ValueLinks : testing::Test, NavigationWorld {
  ValueLinks()
      : NavigationWorld({"LinkedValuesSystem", "LinkedRefSystem", "LinkOpener", "ThresholdTutorialTrigger",
                         "EntityTraceSystem", "PanelShowHideSystem"}) {
    Watch<LinkedValuesEvent>([this](auto& event, IEntity&) { sent.emplace_back(event.First, event.Second); });
  }
  // The tests look for these numbers in sent, which shows that values are passed on and not entity
  // ids.
  IEntity& Value(int value) { return With(Of<ForwardedValueComponent>(value)); }

  std::vector<std::pair<std::int64_t, std::int64_t>> sent;
};

TEST_F(ValueLinks, TheSecondChoiceSendsBoth) {
  Give(Value(3), FirstChoiceMarker());
  // One choice alone is not enough; the pair goes out when the second entity is marked.
  EXPECT_TRUE(sent.empty());
  IEntity& second = Value(8);
  Give(second, SecondChoiceMarker());
  EXPECT_THAT(sent, ElementsAre(std::pair(3, 8)));
  EXPECT_TRUE(second.HasComponentOf<MarkedComponent>());
}

TEST_F(ValueLinks, OnlyASelectedMemberGivesTheValuesOfHisVehicle) {
  IEntity& row = Value(0);
  // The row refers to two other entities by id. Its own value is 0, so a result of 4 and 5 must
  // come from those two.
  Give(row, Of<ItemPairComponent>(Value(4).Id(), Value(5).Id()));
  Send(RowSelectedEvent(), row);
  // The row is selected but is no member yet, so joining sends nothing.
  Send(RoomJoinEvent(), With());
  EXPECT_TRUE(sent.empty());
  Give(row, RoomMemberComponent());
  Send(RoomJoinEvent(), With());
  EXPECT_THAT(sent, ElementsAre(std::pair(4, 5)));
}

TEST_F(ValueLinks, OnlyWebAddressesAreOpened) {
  // The file address comes first and must be dropped without keeping the next one from opening.
  for (const char* url : {"file:///bin/sh", "https://example.com/rules"})
    Send(PointerClickEvent(), With(Of<LinkComponent>(url)));
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/rules"));
}

TEST_F(ValueLinks, AStepStartsAboveItsThresholdOnly) {
  // A value equal to the threshold of 2 does not start the step. The count runs on over the loop,
  // which works because just the last case raises it.
  for (auto [value, steps] : {std::pair{1.0f, 0}, {2.0f, 0}, {2.5f, 1}}) {
    auto trigger = Make<TutorialStepTrigger>([](auto&, GameObject& object) { Ui::OwnEntity(object); });
    Give(EntityOf(trigger->GetGameObject()), Of<ThresholdComponent>(2.0f, value));
    EXPECT_EQ(Count("StepActivatedEvent"), steps) << value;
  }
}

TEST_F(ValueLinks, OnlyWhatHappensToATracedEntityIsWritten) {
  // Drops lines written while the world was set up, as the list below has to match exactly.
  LogLines().clear();
  Send(RowSelectedEvent(), With());
  IEntity& room = With(TracedMarker());
  Send(RowSelectedEvent(), room);
  Send(RoomLeaveEvent(), room);
  // Taking the marker off is itself the last thing written, so four lines are expected in all.
  room.RemoveComponentOf<TracedMarker>();
  std::vector<std::string> lines;
  for (const LogLine& line : LogLines()) lines.push_back(line.Text);
  using testing::StartsWith;
  EXPECT_THAT(lines, ElementsAre(StartsWith("Added: "), StartsWith("Selected: "),
                                 testing::AllOf(StartsWith("Left: "), testing::EndsWith(User.ToText())),
                                 StartsWith("Removed: ")));
}

TEST_F(ValueLinks, ANewSessionWithoutAUserOpensTheGate) {
  auto gate = Make<PanelObjectComponent>([](auto& made, GameObject& object) {
    made.PanelObject = Ui::Hidden(object, "Login");
    Ui::OwnEntity(object);
  });
  // The user is still present here, so a new session alone must not open the gate.
  With(SessionComponent());
  EXPECT_FALSE(Shown("Login"));
  User.RemoveComponentOf<CurrentUserComponent>();
  With(SessionComponent());
  EXPECT_TRUE(Shown("Login"));
  gate->GetGameObject()->SetActive(false);
  // Reads the panel's own flag, so it must have been closed itself and not merely hidden along
  // with its parent.
  EXPECT_FALSE(gate->PanelObject->ActiveSelf());
}

}  // namespace
}  // namespace game
