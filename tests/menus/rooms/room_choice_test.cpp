/*
 * Checks which buttons the choice panel offers for a room and what pressing them sends. The
 * fixture runs ChoicePanelSystem in the shared room world; the tests open a room, change its
 * entities and read the button states back as one short string. The first two tests build the
 * panel before the room exists and the last one after it, so both orders of arrival are covered.
 */
#include "menus/rooms/room_choice.h"

#include "menus/rooms/room_fixture.h"
#include "platform/ui/button.h"
#include "platform/ui/event_system.h"
#include "platform/ui/input_field.h"
#include "platform/ui/selectable.h"

namespace game {
namespace {

struct RoomChoice : RoomFixture {
  RoomChoice() : RoomFixture({"ChoicePanelSystem"}) {}

  // A hidden button adds nothing, a disabled one a dash and an enabled one its name. "- SecondSide
  // Watch " therefore means that Play is hidden and FirstSide is shown but disabled.
  std::string Choices() const {
    std::string choices;
    for (std::string name : {"Play", "FirstSide", "SecondSide", "Watch"}) {
      if (auto button = Shown(name)) choices += button->GetComponent<Button>()->Interactable() ? name + " " : "- ";
    }
    return choices;
  }
};

TEST_F(RoomChoice, SidesWithFreePlacesCanBeChosenOnce) {
  auto panel = Make({800, 40}, &ChoicePanel::Build);
  Open(BattleModeKind::Teams);
  IEntity& first = OnSide(1, SideFullMarker(), RoomSideMarker());
  IEntity& second = OnSide(2, RoomSideMarker());
  OnSide(3, SideFullMarker(), RoomSideMarker());  // there are only two sides, so this one is ignored
  EXPECT_EQ(Choices(), "- SecondSide Watch ");
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), panel->ButtonC);
  EXPECT_EQ(panel->ButtonD->GetComponent<Button>()->FindSelectableOnUp(), panel->ButtonB->GetComponent<Selectable>());
  first.RemoveComponentOf<SideFullMarker>();
  EXPECT_EQ(Choices(), "FirstSide SecondSide Watch ");

  std::vector<EntityId> joined;
  Watch<RoomJoinEvent>([&](auto&, IEntity& target) { joined.push_back(target.Id()); });
  // This press disables all three shown buttons, so the next press must not send a second join.
  Push("SecondSide");
  Push("FirstSide");
  EXPECT_THAT(joined, ElementsAre(second.Id()));
  EXPECT_EQ(Choices(), "- - - ");
  Send(RoomReadyEvent(), *room);
  EXPECT_EQ(Choices(), "");
}

TEST_F(RoomChoice, NewRulesDoNotInterruptThePlayersTyping) {
  Make({800, 40}, &ChoicePanel::Build);
  Open(BattleModeKind::Teams);
  const Ref<InputField> chat = Make({200, 40}, [](GameObject& object) { return Ui::Input(object, "Chat"); });
  chat->ActivateInputField();
  Frames(2);
  // Taken by value, because the component is removed before the same rules are given back.
  const RoomSettingsComponent rules = room->GetComponentOf<RoomSettingsComponent>();
  room->RemoveComponentOf<RoomSettingsComponent>();
  Give(*room, rules);
  Frames(2);
  // No side entities exist here, so both sides are disabled while watching stays possible.
  EXPECT_EQ(Choices(), "- - Watch ");
  EXPECT_TRUE(chat->IsFocused());
}

TEST_F(RoomChoice, UserWithoutPermissionToPlayCanWatch) {
  Open(BattleModeKind::FreeForAll, false);
  Make({800, 40}, &ChoicePanel::Build);
  EXPECT_EQ(Choices(), "- Watch ");
  Push("Watch");
  EXPECT_THAT(Events, testing::Contains("ChoiceFlagEvent"));
  EXPECT_EQ(Count("RoomChoiceMadeEvent"), 1);
}

}  // namespace
}  // namespace game
