/*
 * Keeps the choice of a search as components on its entity, either a number or a plain marker, and
 * reports changes to the play panel. The handlers for a choice end with a
 * `PanelUpdateRequestEvent` on the same entity, which `UpdatePanelWithFlag` turns into a
 * `PanelUpdateEvent` for the panel. Two further handlers are independent of the choice: one looks
 * up a key and attaches the answer to the requester, the other deletes the entity that a link
 * points to.
 */
#include "menus/play/search_state.h"

#include "framework/nodes/latest_node.h"
#include "framework/system.h"
#include "menus/play/play_panel.h"
#include "model/battle/battle_search.h"

namespace game {

REGISTER(ChoiceSourceComponent);
REGISTER(ChoiceValueDefaultEvent);
REGISTER(ChoiceValueDropEvent);
REGISTER(ChoiceMarkDefaultEvent);
REGISTER(ChoiceMarkDropEvent);
REGISTER(LookupKeyComponent);
REGISTER(LookupAttachEvent);
REGISTER(EntityLinkComponent);
REGISTER(LinkedDeleteEvent);

namespace {

/// Stores on the search whether a battle was found or the search is blocked.
class ChoiceStateSystem : public EntityLookup {
 public:
  using SearchNode = NodeWith<SearchComponent>;

  ChoiceStateSystem() {
    On<&ChoiceStateSystem::ClearChoiceOnNode>();
    On<&ChoiceStateSystem::SetChoiceValue>();
    On<&ChoiceStateSystem::SetChoiceMarker>();
    On<&ChoiceStateSystem::UpdatePanelWithFlag>();
    On<&ChoiceStateSystem::EnsureChoiceValue>();
    On<&ChoiceStateSystem::DropChoiceValue>();
    On<&ChoiceStateSystem::EnsureChoiceMarker>();
    On<&ChoiceStateSystem::DropChoiceMarker>();
    On<&ChoiceStateSystem::ResolveAndAttach>();
    On<&ChoiceStateSystem::DeleteLinkedEntity>();
  }

  void ClearChoiceOnNode(ChoiceClearEvent&, SearchNode& search) {
    ClearChoice(*search.Entity);
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(search);
  }
  // Clears the old value and the marker before adding, so the new value replaces either: a marked
  // search that gets the value 3 ends with the value 3 and no marker.
  void SetChoiceValue(ChoiceValueEvent& event, SearchNode& search) {
    ClearChoice(*search.Entity);
    AddValue(*search.Entity, event.Value);
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(search);
  }
  void SetChoiceMarker(ChoiceMarkEvent&, SearchNode& search) {
    ClearChoice(*search.Entity);
    search.Entity->AddComponentOf<ChosenMarkerComponent>();
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(search);
  }

  // `Extended` tells whether the entity that got the request has a `ProgressTimerComponent` at
  // this moment, so the request must go to the search and not to the panel.
  void UpdatePanelWithFlag(PanelUpdateRequestEvent&, Node&, Self<Optional<NodeWith<ProgressTimerComponent>>> timer,
                           All<NodeWith<PanelStateComponent>> panel) {
    PanelUpdateEvent update;
    update.Extended = static_cast<bool>(timer);
    ScheduleEventOnNode(update, *panel);
  }

  // An existing value wins: with a source of 5 and a chosen value of 2, the 2 stays. A marker is
  // not removed here, so both components can exist together, unlike after `SetChoiceValue`.
  void EnsureChoiceValue(ChoiceValueDefaultEvent&, NodeWith<ChoiceSourceComponent>& source) {
    if (!source.Entity->HasComponentOf<ChosenValueComponent>()) AddValue(*source.Entity, source.Its->Value);
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(source);
  }
  void DropChoiceValue(ChoiceValueDropEvent&, SearchNode& search) {
    search.Entity->RemoveComponentIfPresent<ChosenValueComponent>();
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(search);
  }
  void EnsureChoiceMarker(ChoiceMarkDefaultEvent&, SearchNode& search) {
    search.Entity->AddComponentIfAbsent<ChosenMarkerComponent>();
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(search);
  }
  void DropChoiceMarker(ChoiceMarkDropEvent&, SearchNode& search) {
    search.Entity->RemoveComponentIfPresent<ChosenMarkerComponent>();
    ScheduleEventOfTypeOnNode<PanelUpdateRequestEvent>(search);
  }

  // Without a holder the requester stays pending and keeps an earlier result.
  void ResolveAndAttach(LookupAttachEvent&, Node& requester, All<NodeList<NodeWith<LookupKeyComponent>>> holders) {
    const auto* holder = LatestOf(holders);
    if (!holder) return;
    requester.Entity->RemoveComponentIfPresent<LookupPendingComponent>();
    LookupRequestEvent lookup;
    lookup.Key = holder->Its->Key;
    // `Result` is read back from this same event below, so a handler has to fill it before the
    // call returns. If none does, the requester gets a null result but is no longer pending.
    ScheduleEventOnNode(lookup, *holder);
    requester.Entity->RemoveComponentIfPresent<LookupResultComponent>();
    requester.Entity->AddComponentOf<LookupResultComponent>([&](auto& found) { found.Result = lookup.Result; });
  }

  // The target can be null or already deleted, and then nothing happens. The link's own entity
  // stays.
  void DeleteLinkedEntity(LinkedDeleteEvent&, NodeWith<EntityLinkComponent>& link) {
    if (const auto target = link.Its->Target; target && target->IsAlive()) DeleteEntityWithEvent(*target);
  }

 private:
  static void ClearChoice(IEntity& entity) {
    entity.RemoveComponentIfPresent<ChosenValueComponent>();
    entity.RemoveComponentIfPresent<ChosenMarkerComponent>();
  }
  static void AddValue(IEntity& entity, std::int32_t value) {
    entity.AddComponentOf<ChosenValueComponent>([&](auto& chosen) { chosen.Value = value; });
  }
};
INSTALL("ModeSelectionInstaller.Install", 4, ChoiceStateSystem);

}  // namespace

}  // namespace game
