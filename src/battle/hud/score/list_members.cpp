/*
 * Keeps the rows of pooled lists in step with the entities that share a group with the list. Lists
 * are prewarmed first; the marker added at that point lets rows be acquired, one for each matching
 * pair of list and member. A row gets a `PopupSubjectComponent` with the id of its member, and
 * that component in turn starts the numbering, dimming and tinting. Later changes of a member find
 * their rows through the same id, so a row without it is invisible to them.
 */
#include "battle/hud/score/list_members.h"

#include "battle/input/input_service.h"
#include "framework/injected.h"
#include "framework/needs/log.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "ui/building/widget_tree.h"
#include "ui/entities/popup_builder.h"
#include "ui/lists/pooled_list.h"
#include "ui/lists/prefab_strip.h"

namespace game {
namespace {

struct PooledRowNode : OfList<PooledItemView> {
  Has<PopupSubjectComponent> Member;
};

/// Returns the views of all rows that show a member.
std::vector<Ref<PooledItemView>> RowsOf(const Node& member) {
  // A member has one row in each list that accepted it, so there can be several views or none. The
  // vector is separate from the group, which lets ReleaseView give rows back while it walks the
  // result.
  std::vector<Ref<PooledItemView>> views;
  for (auto& row : IEngine::GroupNodesOfType<PooledListGroupComponent, PooledRowNode>(*member.Entity)) {
    if (row.Member->SubjectId == member.Entity->Id()) views.emplace_back(*row.Its);
  }
  return views;
}

// Tests the object through a `Ref`. ReleaseAllViews runs on removal, when having the node does not
// yet prove that the list object is still there.
template <class T>
bool Exists(const Has<T>& behaviour) {
  return static_cast<bool>(Ref<T>(*behaviour));
}

/// Fills lists that appear, and releases the rows of lists that are removed.
class PooledListSystem : public EntityLookup {
 public:
  struct StripNode : NodeWith<PrefabStrip> {
    Has<PooledChildList> List;
  };
  struct ColdNode : NodeWith<PooledChildList> {
    Has<PrefabList> Parts;
    Has<ListCapacityComponent> Capacity;
  };

  PooledListSystem() {
    On<&PooledListSystem::FillStrip>();
    On<&PooledListSystem::ClearStrip>();
    On<&PooledListSystem::PrewarmList>();
    On<&PooledListSystem::ReleaseAllViews>();
    On<&PooledListSystem::ToggleMarkerByInput>();
  }

  // Removing `StripFilledComponent` first means that a strip that is filled again gets a fresh
  // component instead of keeping the earlier one. The list on the same entity is rebuilt at the
  // end, because the new items can change the space that is left for its rows.
  void FillStrip(ComponentAddedEvent&, StripNode& strip) {
    strip.Entity->RemoveComponentIfPresent<StripFilledComponent>();
    strip.Entity->AddComponentOf<StripFilledComponent>([&](auto& owner) { owner.Id = strip.Entity->Id(); });
    for (auto& prefab : strip.Its->Prefabs) strip.Its->AddFromPrefab(prefab);
    LayoutRebuilder::MarkLayoutForRebuild(WidgetTree::RectOf(strip.Its->GetGameObject()));
    strip.List->MarkRebuild();
  }

  void ClearStrip(ComponentRemovedEvent&, StripNode& strip) {
    if (strip.Its->Container) strip.Its->ClearExceptTemplate();
  }

  // Waits for the capacity, as the node is incomplete without it. `ListReadyMarker` must come
  // after Prewarm: it completes the `ListNode` of PooledRowSystem, which starts to acquire rows.
  // With a capacity of 8, eight rows are requested before the first member gets one.
  void PrewarmList(ComponentAddedEvent&, ColdNode& list) {
    list.Its->Prewarm(list.Capacity->Count, list.Parts->Prefabs);
    list.Entity->AddComponentIfAbsent<ListReadyMarker>();
  }

  void ReleaseAllViews(ComponentRemovedEvent&, NodeWith<PooledChildList>& list) {
    if (Exists(list.Its)) list.Its->ReleaseAll();
  }

  // Runs each frame, but the entity changes only when the state does, so handlers of
  // `HeldOpenMarker` see one addition per key press. Without a battle the marker goes away even if
  // the key is still held.
  void ToggleMarkerByInput(FrameEvent&, NodeWith<HeldActionListener>& listener,
                           All<Optional<NodeWith<BattleComponent>>> battle) {
    if (battle && input->IsActionHeld(listener.Its->Action)) {
      listener.Entity->AddComponentIfAbsent<HeldOpenMarker>();
    } else {
      listener.Entity->RemoveComponentIfPresent<HeldOpenMarker>();
    }
  }

 private:
  static inline Injected<IInputService> input;
};
INSTALL("HudInstaller.RegisterSystems", 500, PooledListSystem);

/// Creates a row with its own entity for each member.
class PooledRowSystem : public EntityLookup {
 public:
  struct ListNode : OfList<PooledChildList> {
    Has<ListReadyMarker> Ready;
  };
  using MemberNode = OfList<ListMemberMarker>;

  PooledRowSystem() {
    On<&PooledRowSystem::AcquireForList>();
    On<&PooledRowSystem::AcquireForMember>();
    On<&PooledRowSystem::ReleaseView>();
  }

  // AcquireForList and AcquireForMember cover both orders of arrival. A member that comes before
  // the list is ready is picked up here; one that comes later finds the ready list in the other
  // handler.
  void AcquireForList(ComponentAddedEvent&, ListNode& list, InList<NodeList<MemberNode>> members) {
    for (MemberNode& member : members) AcquireIfMatching(list, *member.Entity);
  }
  void AcquireForMember(ComponentAddedEvent&, MemberNode& member, InList<NodeList<ListNode>> lists) {
    for (ListNode& list : lists) AcquireIfMatching(list, *member.Entity);
  }

  // Finds the list through the parent of the row, so a row in use must stay a direct child of the
  // object with the `PooledChildList`.
  void ReleaseView(ComponentRemovedEvent&, MemberNode& member) {
    for (auto& view : RowsOf(member)) view->GetTransform()->Parent()->GetComponent<PooledChildList>()->Release(view);
  }

 private:
  static void AcquireIfMatching(ListNode& list, const IEntity& member) {
    // A list without a team takes each member. A list of team 1 takes members of team 1, but
    // neither those of team 2 nor those without a team. The team is read once, when the row is
    // acquired.
    auto *wanted = list.Entity->TryGetComponentOf<TeamComponent>(), *side = member.TryGetComponentOf<TeamComponent>();
    if (!wanted || (side && side->Team == wanted->Team)) AcquireEntityView(list, member);
  }

  static void AcquireEntityView(ListNode& list, const IEntity& member) {
    auto view = list.Its->Acquire();
    auto row = view->GetComponent<EntityBehaviour>()->Entity;
    if (!row) ThrowNullReference("entity of a row");
    // The group comes before the subject, so that the row is already in the list's group when the
    // subject completes its `PooledRowNode`. The id is set in the initialiser because DressRow
    // looks the member up by it.
    row->JoinGroup<PooledListGroupComponent>(list.Group->Key);
    row->AddComponentOf<PopupSubjectComponent>([&](auto& subject) { subject.SubjectId = member.Id(); });
    // The parts join the entity of the row, where their label components meet the subject. This
    // lets other systems find a label and its member in one node. Parts without an
    // `EntityBehaviour` are skipped.
    for (auto& [prefab, subView] : view->SubViews) {
      if (auto holder = subView->GetComponent<EntityBehaviour>()) holder->AttachEntity(*row);
    }
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, PooledRowSystem);

/// Shows the number and the colour of each member in its rows.
class PooledRowLookSystem : public EntityLookup {
 public:
  struct TintedNode : PooledRowNode {
    Has<RowColours> Colours;
  };
  using IndexedNode = OfList<ListIndexComponent>;

  PooledRowLookSystem() {
    On<&PooledRowLookSystem::DressRow>();
    On<&PooledRowLookSystem::TintByFlag>();
    On<&PooledRowLookSystem::NumberView>();
    On<&PooledRowLookSystem::RenumberView>();
    On<&PooledRowLookSystem::DimView>();
  }

  // Covers a member that had its index or dimmed marker before this row existed. If either comes
  // later, NumberView or DimView applies it; until then the row stays without a number.
  void DressRow(ComponentAddedEvent&, PooledRowNode& row) {
    IEntity& member = GetEntityById(row.Member->SubjectId);
    if (auto* index = member.TryGetComponentOf<ListIndexComponent>()) Number(*row.Its, member, index->Index);
    if (member.HasComponentOf<ListDimmedMarker>()) row.Its->Dim();
  }

  void TintByFlag(ComponentAddedEvent&, TintedNode& row) {
    bool isOwn = GetEntityById(row.Member->SubjectId).HasComponentOf<LocalPlayerComponent>();
    row.Its->SetColour(isOwn ? row.Colours->Own : row.Colours->Other);
  }

  void NumberView(ComponentAddedEvent&, IndexedNode& member) {
    for (auto& view : RowsOf(member)) Number(*view, *member.Entity, member.Its->Index);
  }
  // Only the index changes here. Number has already dealt with the index text when the row got its
  // first number.
  void RenumberView(ListIndexChangedEvent&, IndexedNode& member) {
    Logger->Format(LogLevel::Debug, "List member {0} moved to row {1}", member.Entity->Id(), member.Its->Index);
    for (auto& view : RowsOf(member)) view->SetIndex(member.Its->Index);
  }

  void DimView(ComponentAddedEvent&, OfList<ListDimmedMarker>& member) {
    for (auto& view : RowsOf(member)) view->Dim();
  }

 private:
  void Number(PooledItemView& view, const IEntity& member, int index) {
    Logger->Format(LogLevel::Debug, "List member {0} is shown in row {1}", member.Id(), index);
    view.HideIndexText();
    view.SetIndex(index);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, PooledRowLookSystem);

}  // namespace

REGISTER(PooledListGroupComponent);
REGISTER(ListCapacityComponent);
REGISTER(ListMemberMarker);
REGISTER(ListDimmedMarker);
REGISTER(ListIndexComponent);
REGISTER(ListIndexChangedEvent);

}  // namespace game
