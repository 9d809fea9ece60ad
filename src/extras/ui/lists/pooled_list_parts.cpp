/*
 * Keeps the rows and extra objects of pooled lists in step with the entities in the list's group.
 * One system acquires a pooled row for each place and gives a row back when a place goes. The
 * other colours new rows and switches an object that needs several members. Both work by reacting
 * to components that are added or removed.
 */
#include "extras/ui/lists/pooled_list_parts.h"

#include "framework/system.h"
#include "ui/entities/popup_builder.h"
#include "ui/lists/pooled_list.h"

namespace game {

REGISTER(ListPlaceMarker);
REGISTER(ListColourComponent);

namespace {

/// Keeps the number of plain rows equal to the number of places.
class PooledPlaceSystem : public EntityLookup {
 public:
  struct ListNode : OfList<PooledChildList> {
    Has<PooledListBinding> Binding;
  };
  using PlaceNode = OfList<ListPlaceMarker>;

  PooledPlaceSystem() {
    On<&PooledPlaceSystem::AcquireMany>();
    On<&PooledPlaceSystem::AcquireOne>();
    On<&PooledPlaceSystem::ReleaseLast>();
    On<&PooledPlaceSystem::ClearAcquired>();
  }

  // A list that appears takes rows for the places already there, and only then reports that it is
  // filled.
  void AcquireMany(ComponentAddedEvent&, ListNode& list, InList<NodeList<PlaceNode>> places) {
    for (std::size_t i = 0; i < places.size(); ++i) Acquire(list);
    ScheduleEventOfTypeOnNode<ListFilledEvent>(list);
  }
  void AcquireOne(ComponentAddedEvent&, PlaceNode&, Each<InList<ListNode>> list) {
    // A place added while the list is inactive gets no row here; AcquireMany counts the places
    // present when the list itself is added.
    if (list->Its->GetGameObject()->ActiveInHierarchy()) Acquire(*list);
  }

  // Plain rows are not tied to a particular place, so whichever place goes, the row acquired last
  // is returned.
  void ReleaseLast(ComponentRemovedEvent&, PlaceNode&, Each<InList<ListNode>> list) {
    auto& acquired = list->Binding->Acquired;
    if (acquired.empty()) return;
    auto view = acquired.back();
    acquired.pop_back();
    list->Its->Release(view);
  }
  // The rows are only forgotten here, not released to the pool.
  void ClearAcquired(ComponentRemovedEvent&, ListNode& list) { list.Binding->Acquired.clear(); }

 private:
  static void Acquire(ListNode& list) {
    auto view = list.Its->Acquire();
    list.Binding->Acquired.push_back(view);
    list.Binding->SetUp(*view);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, PooledPlaceSystem);

class PooledListLookSystem : public EntityLookup {
 public:
  struct RowNode : OfList<PooledItemView> {
    Has<PopupSubjectComponent> Member;
  };
  using MemberNode = OfList<ListMemberMarker>;
  using ToggleNode = OfList<SeveralMembersToggle>;

  PooledListLookSystem() {
    On<&PooledListLookSystem::TintFromSource>();
    On<&PooledListLookSystem::CheckToggle>();
    On<&PooledListLookSystem::ShowToggle>();
    On<&PooledListLookSystem::HideWhenSingle>();
  }

  // Runs when a row is added, so a later change of the colour does not reach existing rows.
  void TintFromSource(ComponentAddedEvent&, RowNode& row, InList<OfList<ListColourComponent>> source) {
    row.Its->SetColour(source->Its->Colour);
  }

  void CheckToggle(ComponentAddedEvent&, ToggleNode& toggle, InList<NodeList<MemberNode>> members) {
    toggle.Its->Target->SetActive(members.size() > 1);
  }
  void ShowToggle(ComponentAddedEvent&, MemberNode&, InList<ToggleNode> toggle, InList<NodeList<MemberNode>> members) {
    // There is no need to hide here, because an added member cannot make the count smaller.
    if (members.size() > 1) toggle->Its->Target->SetActive(true);
  }
  void HideWhenSingle(ComponentRemovedEvent&, MemberNode& leaving, InList<ToggleNode> toggle,
                      InList<NodeList<MemberNode>> members) {
    // The leaving member can still be among the members while its removal is handled, so it is not
    // counted. With two members, one stays and the target is hidden.
    auto staying = std::count_if(members.begin(), members.end(), [&](MemberNode& member) { return member != leaving; });
    if (staying <= 1) toggle->Its->Target->SetActive(false);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, PooledListLookSystem);

}  // namespace
}  // namespace game
