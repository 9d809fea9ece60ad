/*
 * Decides which attention badges are visible, keeps the user's list of seen entities, and updates
 * party slots and the menu's counter of notices. The show and hide handlers of a badge send a
 * TriFlagQuery to the badge's own entity, where AnswerByLinks and AnswerByCompare set the flags
 * that the handlers then read. Badges are checked when their components come together, and again
 * after a level change or when the lobby is ready. The second system passes slot events on to the
 * slot views and counts the entries of the latest notice list.
 */
#include "menus/play/attention_badges.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/latest_node.h"
#include "framework/system.h"
#include "menus/lists/selectable_name_list.h"
#include "menus/rooms/room_invite_badge.h"
#include "menus/rooms/roster_rows.h"
#include "menus/rooms/row_list_view.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/module_components.h"
#include "model/rooms/party_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/menu/view_queries.h"

namespace game {

REGISTER(BadgeRankComponent);
REGISTER(BadgeThresholdComponent);
REGISTER(OwnerLinkComponent);
REGISTER(SeenIdComponent);

namespace {

using UserNode = NodeWith<CurrentUserComponent>;

class BadgeQuerySystem : public EntityLookup {
 public:
  struct IconNode : Node {
    Has<BadgeRankComponent> Number;
    Has<IconBadgeView> View;
  };
  struct NumberNode : Node {
    Has<BadgeThresholdComponent> Numbers;
    Has<NumberBadgeView> View;
  };
  struct AnswerNode : Node {
    Has<BadgeThresholdComponent> Numbers;
    Has<OwnerLinkComponent> Link;
  };
  struct LinkedNode : Node {
    Has<LevelComponent> Level;
    Has<OwnerLinkComponent> Link;
  };
  struct LevelNode : UserNode {
    Has<LevelComponent> Level;
  };
  struct ListNode : UserNode {
    Has<EntryIdList> Seen;
  };
  struct SeeableNode : Node {
    Has<SeenIdComponent> Seeable;
    Has<NumberComponent> Number;
  };

  BadgeQuerySystem() {
    On<&BadgeQuerySystem::OnIconBadgeShow>();
    On<&BadgeQuerySystem::OnIconBadgeHide>();
    On<&BadgeQuerySystem::OnNumberBadgeShow>();
    On<&BadgeQuerySystem::OnNumberBadgeHide>();
    On<&BadgeQuerySystem::RefreshAll>();
    On<&BadgeQuerySystem::AnswerByLinks>();
    On<&BadgeQuerySystem::AnswerByCompare>();
    On<&BadgeQuerySystem::OnSeenListCreate>();
    On<&BadgeQuerySystem::OnSeenAdd>();
    On<&BadgeQuerySystem::OnCollectUnseen>();
  }

  // Runs for the same event as OnIconBadgeHide. The two test opposite answers, so just one of them
  // acts on a badge.
  void OnIconBadgeShow(ComponentAddedEvent&, IconNode& badge) {
    if (!Ask(badge).First) return;
    SpriteByKeyImage& icon = *badge.View->Icon;
    ShowNumberIcon(icon, badge.Number->Rank);
    UiExt::SetActive(icon, true);
    icon.SendUpwards(AttentionShown(), Receiver::Required);
  }

  void OnIconBadgeHide(ComponentAddedEvent&, IconNode& badge) {
    if (Ask(badge).First) return;
    badge.View->Icon->SendUpwards(AttentionHidden());
    UiExt::SetActive(*badge.View->Icon, false);
  }

  // Only the second answer makes the number visible. The third merely selects which number is
  // written.
  void OnNumberBadgeShow(ComponentAddedEvent&, NumberNode& badge) {
    const TriFlagQuery answers = Ask(badge);
    if (!answers.Second) return;
    Text& label = *badge.View->Label;
    // With Threshold 0, Fallback 3 and an owner without items, the label shows 3. With Threshold 4
    // it shows 4, whatever the third answer is.
    UiExt::SetNumber(
        label, badge.Numbers->Threshold == 0 && answers.Third ? badge.Numbers->Fallback : badge.Numbers->Threshold);
    UiExt::SetActive(label, true);
    label.SendUpwards(AttentionShown(), Receiver::Required);
  }

  void OnNumberBadgeHide(ComponentAddedEvent&, NumberNode& badge) {
    const TriFlagQuery answers = Ask(badge);
    Text& label = *badge.View->Label;
    // A label that is already inactive sends no messages, so repeated refreshes do not announce
    // the same removal twice.
    if (answers.First || answers.Second || !label.GetGameObject()->ActiveSelf()) return;
    label.SendUpwards(AttentionHidden());
    label.SendUpwards(AttentionPlay());
    UiExt::SetActive(label, false);
    label.SendUpwards(AttentionRemoved{label.GetGameObject()});
  }

  // Runs the hide and show checks again for badges that already exist. The handlers do not read
  // the event, so the shared instance is enough. The show handlers do not test whether a badge is
  // already visible, so one that stays visible sends AttentionShown again at each refresh.
  void RefreshAll(AnyOf<ItemLevelChangedEvent, LobbyReadyEvent>, Node&, All<NodeList<IconNode>> icons,
                  All<NodeList<NumberNode>> numbers) {
    for (IconNode& badge : icons) {
      OnIconBadgeHide(ComponentAddedEvent::Instance(), badge);
      OnIconBadgeShow(ComponentAddedEvent::Instance(), badge);
    }
    for (NumberNode& badge : numbers) {
      OnNumberBadgeHide(ComponentAddedEvent::Instance(), badge);
      OnNumberBadgeShow(ComponentAddedEvent::Instance(), badge);
    }
  }

  // One item below the threshold is enough: with Threshold 3 and items at levels 5 and 2, the
  // second item gives 2 < 3 and the number is shown. Items of other owners are skipped. The
  // fallback counts only if the owner has no item at all, so an owner whose items have all reached
  // the threshold gets no badge from here.
  void AnswerByLinks(TriFlagQuery& query, AnswerNode& asked, All<NodeList<LinkedNode>> items) {
    const EntityId owner = asked.Link->Owner;
    bool hasItem = false;
    for (LinkedNode& item : items) {
      if (item.Link->Owner != owner) continue;
      hasItem = true;
      query.OrSecond(item.Level->Level < asked.Numbers->Threshold);
    }
    if (hasItem) return;
    query.OrSecond(asked.Numbers->Fallback > 0);
    query.OrThird(asked.Numbers->Fallback > 0);
  }

  // The icon stands for a level that the user has not reached yet: with Rank 5 it is shown at
  // level 4 and hidden at level 5.
  void AnswerByCompare(TriFlagQuery& query, NodeWith<BadgeRankComponent>& asked, All<LevelNode> user) {
    query.OrFirst(user->Level->Level < asked.Its->Rank);
  }

  /// Adds the list of seen ids. Waits until the account is complete, because it can already contain a list.
  void OnSeenListCreate(LobbyReadyEvent&, UserNode& user) { user.Entity->AddComponentIfAbsent<EntryIdList>(); }
  void OnSeenAdd(RowSelectedEvent&, NodeWith<SeenIdComponent>& selected, All<ListNode> user) {
    user->Seen->Add(selected.Its->Id);
  }

  // Handles one seeable entity at a time and adds it to the shared query. The test uses the
  // entity's own id, while OnSeenAdd stores SeenIdComponent::Id, so the two have to be equal for a
  // selected entity to drop out of the result.
  void OnCollectUnseen(UnseenQuery& query, ListNode& user, Each<All<SeeableNode>> entity) {
    if (!user.Seen->Contains(entity->Entity->Id())) query.Unseen.Add(entity->Entity->Id(), entity->Number->Value);
  }

 private:
  // The flags are read as soon as the query has been scheduled, so a handler that answers it must
  // do so at once and not through a delayed event.
  TriFlagQuery Ask(const Node& badge) {
    TriFlagQuery query;
    ScheduleEventOnNode(query, badge);
    return query;
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, BadgeQuerySystem);

/// Updates the state of party members, and the menu's counter of waiting notices.
class MenuBadgeFlowSystem : public EntityLookup {
 public:
  using SlotNode = NodeWith<EntityStatusSlotView>;
  template <class T>
  struct MarkedSlotNode : SlotNode {
    Has<T> Marker;
  };
  using AnyReadySlot = AnyOf<MarkedSlotNode<ActiveOptionComponent>, MarkedSlotNode<MemberReadyMarker>>;
  using ListNode = NodeWith<NoticeListComponent>;
  using MenuNode = NodeWith<ScreenStateManager>;

  MenuBadgeFlowSystem() {
    On<&MenuBadgeFlowSystem::ForwardSlotRefresh>();
    On<&MenuBadgeFlowSystem::ShowSlotSecond>();
    On<&MenuBadgeFlowSystem::ShowSlotThird>();
    On<&MenuBadgeFlowSystem::ShowSlotState>();
    On<&MenuBadgeFlowSystem::ShowReady>();
    On<&MenuBadgeFlowSystem::ShowUnready>();
    On<&MenuBadgeFlowSystem::ShowFighting>();
    On<&MenuBadgeFlowSystem::UpdateBadgeFromNode>();
    On<&MenuBadgeFlowSystem::UpdateBadgeOfMenu>();
    On<&MenuBadgeFlowSystem::HideBadge>();
    On<&MenuBadgeFlowSystem::UpdateBadge>();
  }

  void ForwardSlotRefresh(SlotRefreshRequestEvent&, Node&, All<UserNode> user) {
    ScheduleEventOfTypeOnNode<SlotRefreshForwardEvent>(*user);
  }
  void ShowSlotSecond(SlotSecondEvent&, SlotNode& slot) { slot.Its->ShowSecond(); }
  void ShowSlotThird(SlotThirdEvent&, SlotNode& slot) { slot.Its->ShowThird(); }
  void ShowSlotState(SlotStateEvent&, SlotNode& slot) { slot.Its->ShowState(); }
  // Either of the two components is enough to show the slot as ready.
  void ShowReady(ComponentAddedEvent&, AnyReadySlot ready) {
    SlotNode& slot = ready;
    slot.Its->ShowState();
  }
  // The slot falls back to its default only when the last of the two components goes. If both are
  // present, the first removal finds both and changes nothing, and the second finds just one. A
  // member with ProgressStartedMarker keeps its display, which ShowFighting controls.
  void ShowUnready(ComponentRemovedEvent&, AnyReadySlot leaving) {
    SlotNode& slot = leaving;
    if (!slot.Its->Caption) return;  // the row is being destroyed
    const IEntity& member = *slot.Entity;
    // The removed component still exists, so the other one exists if both do.
    const bool hasOther = member.HasComponentOf<ActiveOptionComponent>() && member.HasComponentOf<MemberReadyMarker>();
    if (!hasOther && !member.HasComponentOf<ProgressStartedMarker>()) slot.Its->ShowDefault();
  }
  // Serves both the start and the end: ShowState gets true when the marker is added and false when
  // it is removed.
  void ShowFighting(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change,
                    MarkedSlotNode<ProgressStartedMarker>& member) {
    if (!member.Its->Caption) return;  // the row is being destroyed
    member.Its->ShowState(change.Is<ComponentAddedEvent>());
  }

  // The notice list and the menu can appear in either order. This handler covers a list that
  // arrives while the menu exists, and UpdateBadgeOfMenu covers a menu that arrives later.
  void UpdateBadgeFromNode(ComponentAddedEvent&, ListNode& list, All<MenuNode> menu) {
    Count(*menu->Its, list.Its->Entries);
  }
  void UpdateBadgeOfMenu(ComponentAddedEvent&, MenuNode& menu, All<NodeList<ListNode>> lists) {
    if (const ListNode* latest = LatestOf(lists)) Count(*menu.Its, latest->Its->Entries);
  }
  void HideBadge(ComponentRemovedEvent&, ListNode& leaving, All<MenuNode> menu, All<NodeList<ListNode>> lists) {
    // The leaving list can still be among the lists, so it is excluded from the search. If no
    // other list is left, the empty vector sets the counter to 0.
    const ListNode* other = LatestOf(lists, &leaving);
    Count(*menu->Its, other ? other->Its->Entries : std::vector<EntityId>());
  }
  /// The list can change during a battle, when there is no menu.
  void UpdateBadge(NoticeListEvent& event, Node& holder, All<Optional<MenuNode>> menu) {
    // The event carries the complete entries, which replace the old ones. They are stored even
    // without a menu, so that UpdateBadgeOfMenu can count them when the menu appears.
    if (auto* list = holder.Entity->TryGetComponentOf<NoticeListComponent>()) list->Entries = event.Entries;
    if (menu) Count(*menu->Its, event.Entries);
  }

 private:
  static void Count(ScreenStateManager& menu, const std::vector<EntityId>& entries) {
    PendingRoomInvites::ShowOnMenu(menu, entries.size());
  }
};
INSTALL("ModeSelectionInstaller.Install", 3, MenuBadgeFlowSystem);

}  // namespace

}  // namespace game
