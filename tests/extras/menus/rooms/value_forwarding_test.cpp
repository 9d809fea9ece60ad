#include "extras/menus/rooms/value_forwarding.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/room_choice.h"
#include "model/rooms/room_components.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

struct ValueLinks : testing::Test, NavigationWorld {
  ValueLinks()
      : NavigationWorld({"LinkedValuesSystem", "LinkedRefSystem", "LinkOpener", "ThresholdTutorialTrigger",
                         "EntityTraceSystem", "PanelShowHideSystem"}) {
    Watch<LinkedValuesEvent>([this](auto& event, IEntity&) { sent.emplace_back(event.First, event.Second); });
  }
  IEntity& Value(int value) { return With(Of<ForwardedValueComponent>(value)); }

  std::vector<std::pair<std::int64_t, std::int64_t>> sent;
};

TEST_F(ValueLinks, SecondChoiceSendsBothValues) {
  Give(Value(3), FirstChoiceMarker());
  EXPECT_TRUE(sent.empty());
  IEntity& second = Value(8);
  Give(second, SecondChoiceMarker());
  EXPECT_THAT(sent, ElementsAre(std::pair(3, 8)));
  EXPECT_TRUE(second.HasComponentOf<MarkedComponent>());
}

TEST_F(ValueLinks, JoiningSendsTheVehicleValuesOfASelectedMember) {
  IEntity& row = Value(0);
  Give(row, Of<ItemPairComponent>(Value(4).Id(), Value(5).Id()));
  Send(RowSelectedEvent(), row);
  Send(RoomJoinEvent(), With());
  EXPECT_TRUE(sent.empty());
  Give(row, RoomMemberComponent());
  Send(RoomJoinEvent(), With());
  EXPECT_THAT(sent, ElementsAre(std::pair(4, 5)));
}

struct ValueForwarding : testing::Test, NavigationWorld {
  ValueForwarding() : NavigationWorld({"ValueForwardSystem", "LinkedRefSystem"}) {}
};

TEST_F(ValueForwarding, ASelectedValueIsKeptButNotSentWhileTheUserIsBusy) {
  std::vector<std::int64_t> sent;
  Watch<ValueForwardEvent>([&](auto& event, IEntity&) { sent.push_back(event.Value); });
  Send(RowSelectedEvent(), With(Of<ForwardedValueComponent>(1)));
  Give(User, ProgressStartedMarker());
  Send(RowSelectedEvent(), With(Of<ForwardedValueComponent>(2)));
  EXPECT_THAT(sent, ElementsAre(1));
  EXPECT_EQ(User.GetComponentOf<LinkedRefComponent>().Value, 2);
}

}  // namespace
}  // namespace game
