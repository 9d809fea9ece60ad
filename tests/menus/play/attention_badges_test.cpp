/*
 * Tests the marks that draw the user's attention: level icons, party slots, number badges, unseen
 * entities and the count of waiting notices. Each test sets up components, then changes them or
 * sends events and reads what is shown. Two helper behaviours listen to the messages that badges
 * send to their surroundings, one as a balance and one as a sequence.
 */
#include "menus/play/attention_badges.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/row_list_view.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/module_components.h"
#include "model/rooms/party_events.h"
#include "model/user/user_components.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/info_line_view.h"

namespace game {
namespace {

class AttentionBadges : public testing::Test, protected NavigationWorld {
 protected:
  AttentionBadges() : NavigationWorld({"BadgeQuerySystem", "MenuBadgeFlowSystem"}) {}
};

// Shown messages add 1 and hidden ones subtract 1, so 1 or -1 after one badge means a single
// message of that kind.
class BadgeHolder : public Behaviour, public Receives<AttentionShown>, public Receives<AttentionHidden> {
 public:
  int Shown = 0;
  void On(const AttentionShown&) override { ++Shown; }
  void On(const AttentionHidden&) override { --Shown; }
};

TEST_F(AttentionBadges, IconShowsRequiredLevelThatUserHasNotReached) {
  Give(User, Of<LevelComponent>(3));
  for (auto [rank, isShown] : {std::pair{3, false}, {4, true}}) {
    auto badge = View<IconBadgeView>("Badge", [](auto& made, GameObject& object) {
      object.AddComponent<BadgeHolder>();
      made.Icon = Ui::Icon(object, "Icon");
      made.Icon->Names = made.Icon->Keys = {"3", "4"};
    });
    // The rank comes after the view was built, so the badge has to react to the new component.
    Give(EntityOf(badge), Of<BadgeRankComponent>(rank));
    EXPECT_EQ(badge->Icon->GetGameObject()->ActiveSelf(), isShown) << rank;
    EXPECT_EQ(badge->template GetComponent<BadgeHolder>()->Shown, isShown ? 1 : -1);
  }
}

TEST_F(AttentionBadges, SlotShowsStateOfPartyMember) {
  for (auto [key, text] : {std::pair{"room.member.choosing", "choosing"},
                           {"room.member.ready", "ready"},
                           {"room.member.fighting", "fights"}})
    SetText(key, text);
  IEntity& member = Named("Bob");
  const auto slot = Object::Instantiate(EntityStatusSlotView::Prefab(), Canvas->GetTransform());
  slot->Entity = member.Share();
  slot->GetGameObject()->SetActive(true);
  const auto after = [&](EcsEvent&& event) {
    Send(event, member);
    return slot->Caption->Content();
  };
  EXPECT_EQ(after(SlotSecondEvent()), "ready");
  EXPECT_EQ(after(SlotThirdEvent()), "fights");
  EXPECT_EQ(after(SlotStateEvent()), "choosing");
  Give(member, ActiveOptionComponent());
  EXPECT_EQ(after(SlotStateEvent()), "ready");

  // A server may share only the marker of the battle.
  Give(member, ProgressStartedMarker());
  // No event is sent from here on, so the caption must follow the components as they are added and
  // removed.
  EXPECT_EQ(slot->Caption->Content(), "fights");
  member.RemoveComponentOf<ProgressStartedMarker>();
  // `ActiveOptionComponent` is still there from above, so the caption falls back to "ready" and
  // not to "choosing".
  EXPECT_EQ(slot->Caption->Content(), "ready");
  Give(member, ProgressStartedMarker());
  member.RemoveComponentOf<ActiveOptionComponent>();
  // The marker outranks the option: removing the option changes nothing while the marker is there.
  // With both gone, the caption is "choosing".
  EXPECT_EQ(slot->Caption->Content(), "fights");
  member.RemoveComponentOf<ProgressStartedMarker>();
  EXPECT_EQ(slot->Caption->Content(), "choosing");
}

// Keeps the messages as text, so their order and any repeats can be checked, which a balance would
// hide.
class BadgeRow : public Behaviour, public Receives<AttentionShown>, public Receives<AttentionHidden> {
 public:
  std::string Heard;
  void On(const AttentionShown&) override { Heard += "+"; }
  void On(const AttentionHidden&) override { Heard += "-"; }
};

TEST_F(AttentionBadges, NumberBadgeIsHiddenOnceItemsOfOwnerReachThreshold) {
  const EntityId owner = Entity("Hull").Id();
  auto row = Make<BadgeRow>([](auto&, GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    // The label starts hidden, so the view itself has to show it.
    object.AddComponent<NumberBadgeView>()->Label = Ui::HiddenLabel(object, "Number");
  });
  IEntity& badge = With(Of<BadgeThresholdComponent>(0, 4), Of<OwnerLinkComponent>(owner));
  row->GetComponent<EntityBehaviour>()->AttachEntity(badge);
  EXPECT_EQ(TextOf("Number"), "4") << "the owner has no item";

  badge.GetComponentOf<BadgeThresholdComponent>().Threshold = 5;
  IEntity& item = With(Of<LevelComponent>(3), Of<OwnerLinkComponent>(owner));
  // A second item of the same owner at level 9 does not hide the badge while the first is at 3,
  // below the threshold of 5.
  With(Of<LevelComponent>(9), Of<OwnerLinkComponent>(owner));
  Send(ItemLevelChangedEvent(), item);
  EXPECT_EQ(TextOf("Number"), "5");
  item.GetComponentOf<LevelComponent>().Level = 5;
  // Sent twice to check that a badge already hidden does not report it again.
  for (int i = 0; i < 2; ++i) Send(ItemLevelChangedEvent(), item);
  EXPECT_FALSE(Shown("Number"));
  // The number is shown as 4 and later as 5, which gives two pluses, and then hidden once.
  EXPECT_EQ(row->Heard, "++-");
}

TEST_F(AttentionBadges, SelectedEntityIsNoLongerUnseen) {
  Send(LobbyReadyEvent(), User);
  IEntity &seen = With(Of<NumberComponent>(1)), &unseen = With(Of<NumberComponent>(2));
  // Each component holds the id of its own entity, so it can be given only after the entity
  // exists.
  for (IEntity* entity : {&seen, &unseen}) Give(*entity, Of<SeenIdComponent>(entity->Id()));
  Send(RowSelectedEvent(), seen);
  UnseenQuery query;
  Send(query, User);
  EXPECT_THAT(query.Unseen.Keys(), ElementsAre(unseen.Id()));
}

TEST_F(AttentionBadges, MenuShowsNumberOfWaitingNotices) {
  SetText("count", "{count} {word}");
  SetText("many", "notices");
  Menu->CounterBadge = Make<InfoLineView>([](auto&, GameObject& object) { Ui::Label(object, "Waiting"); });
  Menu->CounterBadgeKey = {"count"};
  Menu->PluralKeyMany = {"many"};
  // The pattern "{count} {word}" takes the number of ids, 3, and the plural word, which gives "3
  // notices".
  Give(User, Of<NoticeListComponent>(std::vector<EntityId>{1, 2, 3}));
  EXPECT_EQ(TextOf("Waiting"), "3 notices");
  IEntity& next = With(Of<NoticeListComponent>(std::vector<EntityId>(4)));  // added before the first list is removed
  Menu->GetGameObject()->SetActive(false);                                  // hidden as during a battle
  NoticeListEvent change;
  // Replaces the 4 entries of the second list with 12 while the menu is hidden, so the menu must
  // show the new number when it returns.
  change.Entries.resize(12);
  Send(std::move(change), next);
  Menu->GetGameObject()->SetActive(true);
  EXPECT_EQ(TextOf("Waiting"), "12 notices");
  // With the second list gone, the user's own list of 3 counts again.
  Engine().DeleteEntity(next);
  EXPECT_EQ(TextOf("Waiting"), "3 notices");
  // An event without entries empties that list, and a count of zero hides the line.
  Send(NoticeListEvent(), User);
  EXPECT_FALSE(Shown("Waiting"));
}

}  // namespace
}  // namespace game
