/*
 * Sends values attached to menu entities to the user's entity, in events that are shared with the
 * server. A selected, toggled or clicked entity sends its single value. A pair is sent when the
 * second choice is marked, or when the user joins a room; in the room case it comes from the row
 * that LinkedRefSystem stored on the user at the last selection, so that selection has to happen
 * first.
 */
#include "extras/menus/rooms/value_forwarding.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/rooms/room_choice.h"
#include "model/rooms/room_components.h"
#include "ui/buttons/toggle_events.h"
#include "ui/input/pointer_events.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

using ValueNode = NodeWith<ForwardedValueComponent>;

std::int64_t ValueOf(const IEntity& entity) { return PartOf<ForwardedValueComponent>(entity).Value; }

/// Sends the value of a clicked entity to the server, unless the user is busy.
class ValueForwardSystem : public EntityLookup {
 public:
  struct BusyUser : UserEntity {
    Has<ProgressStartedMarker> Started;
  };

  ValueForwardSystem() { On<&ValueForwardSystem::Forward>(); }

  void Forward(AnyOf<RowSelectedEvent, ToggleOnEvent, PointerClickEvent>, ValueNode& source, TheUser user,
               All<Optional<BusyUser>> busy) {
    // The optional node is present only while the user has a ProgressStartedMarker, and then the
    // click sends nothing.
    if (busy) return;
    ValueForwardEvent event;
    event.Value = source.Its->Value;
    ScheduleEventOnNode(event, *user);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ValueForwardSystem);

class LinkedValuesSystem : public EntityLookup {
 public:
  template <class Marker>
  struct Choice : ValueNode {
    Has<Marker> Chosen;
  };

  LinkedValuesSystem() {
    On<&LinkedValuesSystem::Forward>();
    On<&LinkedValuesSystem::ForwardFromLinks>();
  }

  // Only the arrival of the second marker triggers this, so the first choice must already be
  // marked by then.
  void Forward(ComponentAddedEvent&, Choice<SecondChoiceMarker>& second, All<Choice<FirstChoiceMarker>> first,
               TheUser user) {
    Send(first->Its->Value, second.Its->Value, *user);
    // Removing the mark first makes the next line a fresh addition even if the entity was marked
    // before, so handlers of that addition run again.
    second.Entity->RemoveComponentIfPresent<MarkedComponent>();
    second.Entity->AddComponentOf<MarkedComponent>();
  }

  /// Sends the values of the selected member's hull and weapon when the user joins a room.
  void ForwardFromLinks(RoomJoinEvent&, Node&, All<NodeWith<LinkedRefComponent>> user) {
    const IEntity& linked = *user->Its->Reference;
    // Since its selection the row may have been deleted, and it may also be something other than a
    // room member. No pair is sent in either case.
    if (!linked.IsAlive() || !linked.HasComponentOf<RoomMemberComponent>()) return;
    const auto& links = PartOf<ItemPairComponent>(linked);
    if (HasEntity(links.First) && HasEntity(links.Second))  // the member may have an item that is no longer sold
      Send(ValueOf(GetEntityById(links.First)), ValueOf(GetEntityById(links.Second)), *user);
  }

 private:
  void Send(std::int64_t first, std::int64_t second, const Node& target) {
    LinkedValuesEvent event;
    event.First = first;
    event.Second = second;
    ScheduleEventOnNode(event, target);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LinkedValuesSystem);

class LinkedRefSystem : public EntityLookup {
 public:
  LinkedRefSystem() { On<&LinkedRefSystem::Apply>(); }

  void Apply(RowSelectedEvent&, ValueNode& row, TheUser user) {
    const auto fill = [&](LinkedRefComponent& link) {
      link.Value = row.Its->Value;
      // The shared pointer keeps the entity object in memory after its deletion, which lets
      // ForwardFromLinks still ask whether it is alive.
      link.Reference = row.Entity->Share();
    };
    // The last selection wins: an existing link is overwritten in place, and only the first
    // selection adds the component.
    if (auto* link = user->Entity->TryGetComponentOf<LinkedRefComponent>()) return fill(*link);
    user->Entity->AddComponentOf<LinkedRefComponent>(fill);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LinkedRefSystem);

}  // namespace

REGISTER(ForwardedValueComponent);
REGISTER(FirstChoiceMarker);
REGISTER(SecondChoiceMarker);
REGISTER(ValueForwardEvent);
REGISTER(LinkedValuesEvent);

}  // namespace game
