/*
 * Checks two views that close an invitation once a group is full: a free slot in a room and a
 * label with a lock. The slot follows the member entities, while the label follows
 * CountLimitComponent and its event. A label must also read the count when it is activated,
 * because it hears no events while it is hidden.
 */
#include "menus/rooms/member_limit.h"

#include "menus/account/user_level_view.h"
#include "menus/players/pointer_hint.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "ui/building/ui_tree.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct MemberLimits : MenuViews {};

TEST_F(MemberLimits, FreePlaceIsVisibleUntilTheRoomIsFull) {
  auto slot = Make<LimitSlotView>(
      [](GameObject& object) { object.GetComponent<LimitSlotView>()->Slot = object.Child("Slot"); });
  With(slot);
  // The limit of 5 includes the user, who has no member entity here, so the fourth member fills
  // the room.
  world.Entity("Room").AddComponentOf<RoomSettingsComponent>([](auto& room) { room.Settings.PrimaryLimit = 5; });
  std::vector<bool> offered;
  std::vector<IEntity*> members;
  for (int i = 0; i < 4; ++i) {
    members.push_back(&world.Entity("Member"));
    members.back()->AddComponentOf<RoomMemberComponent>();
    offered.push_back(slot->Slot->ActiveSelf());
  }
  EXPECT_THAT(offered, ElementsAre(true, true, true, false)) << "the user is the fifth";
  members.back()->RemoveComponentOf<RoomMemberComponent>();
  EXPECT_TRUE(slot->Slot->ActiveSelf());
}

/// Builds a label like the one on a party's card.
void BuildLabel(GameObject& object) {
  Ui::OwnEntity(object);
  const auto invitation = object.GetComponent<ServiceTextLabel>();
  invitation->InteractiveObject = Ui::AddButton(object, "Invite")->GetGameObject();
  invitation->InactiveObject = object.Child("Lock");
  object.AddComponent<PointerHintAnchor>()->Place = object.GetTransform();
}

TEST_F(MemberLimits, LabelIsUnlockedWhenTheCountIsRemoved) {
  auto label = Make<ServiceTextLabel>(&BuildLabel), other = Make<ServiceTextLabel>(&BuildLabel);
  IEntity& count = world.Entity("Count");
  count.AddComponentOf<CountLimitComponent>([](auto& limit) { limit.Count = 4; });
  // Changing the component is not enough for a visible label; the event makes it look at the count
  // again.
  Send<CountLimitEvent>(count);
  EXPECT_TRUE(label->InactiveObject->ActiveSelf() && other->InactiveObject->ActiveSelf());
  count.GetComponentOf<CountLimitComponent>().Count = 3;
  Send<CountLimitEvent>(count);
  EXPECT_FALSE(label->InactiveObject->ActiveSelf()) << "a member has left";
  count.GetComponentOf<CountLimitComponent>().Count = 4;
  Send<CountLimitEvent>(count);
  label->GetGameObject()->SetActive(false);
  // Unlocks the label while it is hidden. The count is still 4, so activating it must lock it
  // again.
  label->SetActiveState(true);
  label->GetGameObject()->SetActive(true);
  EXPECT_TRUE(label->InactiveObject->ActiveSelf()) << "the label of a new menu is locked, too";
  label->GetGameObject()->SetActive(false);
  // The component disappears while the label is hidden, so no lock may be left over when it is
  // shown.
  count.RemoveComponentOf<CountLimitComponent>();
  label->GetGameObject()->SetActive(true);
  EXPECT_FALSE(label->InactiveObject->ActiveSelf());
}

}  // namespace
}  // namespace game
