/*
 * Keeps the user's lists of related players in step with the server and shows them in the menus.
 * An event about an id changes the list on the user and the marker on that player's entity, and
 * the marker then switches the buttons on the player's row. A click travels the other way: it
 * reaches the player's entity, is forwarded to the user as a request, and leaves a mark on the
 * player until an id event comes back. Pending ids also feed a tally of unseen requests, which
 * drives the badge.
 */
#include "menus/players/friend_relations.h"

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friends_panel.h"
#include "model/groups.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"
#include "services/scene/entity_extensions.h"
#include "ui/lists/entity_marks.h"

namespace game {

REGISTER(EntryListsLoadedEvent);
REGISTER(AcceptedIdAddedEvent);
REGISTER(PendingIdAddedEvent);
REGISTER(AwaitingIdAddedEvent);
REGISTER(AcceptedIdRemovedEvent);
REGISTER(PendingIdRemovedEvent);
REGISTER(AwaitingIdRemovedEvent);
REGISTER(EntryListsNamesEvent);
REGISTER(EntryAcceptedNamesEvent);
REGISTER(EntryAcceptEvent);
REGISTER(EntryDeclineEvent);
REGISTER(EntryRemoveEvent);
REGISTER(EntryCancelEvent);
REGISTER(EntryRequestEvent);

// Gives one line per list: accepted ids 5 and 7 become "accepted [5, 7]", and an empty list
// becomes "pending []".
std::string EntryListsComponent::ToString() const {
  std::string text;
  // The first pair fixes the element type that the bare braces after it rely on.
  for (auto [name, ids] : {std::pair("accepted", &AcceptedIds), {"pending", &PendingIds}, {"awaiting", &AwaitingIds}}) {
    std::string list;
    for (EntityId id : *ids) list += FormatText(list.empty() ? "{0}" : ", {0}", id);
    text += FormatText("{0} [{1}]\n", name, list);
  }
  return text;
}

// Count keeps the value as given, even when zero or less empties the text, because DecrementLabel
// counts on from it.
void EntryCountLabel::SetCount(std::int32_t value) {
  Count = value;
  GetComponent<Text>()->SetContent(value > 0 ? FormatText(" ({0})", value) : "");
}

namespace {

using OwnerNode = NodeWith<EntryListsComponent>;

struct PlayerNode : Node {
  Has<PlayerGroupComponent> Player;
  Has<NameTextComponent> Name;
};

// Covers both orders of arrival: MarkEntry takes a player who appears after the lists,
// MarkAllEntries takes lists that arrive, or are replaced, after the players.
class EntryMarkerFlagSystem : public EntityLookup {
 public:
  EntryMarkerFlagSystem() {
    On<&EntryMarkerFlagSystem::MarkEntry>();
    On<&EntryMarkerFlagSystem::MarkAllEntries>();
  }

  void MarkEntry(ComponentAddedEvent&, PlayerNode& entry, All<OwnerNode> owner) { Mark(*entry.Entity, *owner->Its); }
  void MarkAllEntries(ComponentAddedEvent&, OwnerNode& owner, All<NodeList<PlayerNode>> entries) {
    for (PlayerNode& entry : entries) {
      // Markers from earlier lists must go first, since Mark only adds: a player who moved from
      // pending to accepted would otherwise carry both.
      EntityExtensions::RemoveMarkerById<AcceptedEntryMarker>(entry.Entity->Id());
      EntityExtensions::RemoveMarkerById<PendingEntryMarker>(entry.Entity->Id());
      EntityExtensions::RemoveMarkerById<AwaitingEntryMarker>(entry.Entity->Id());
      Mark(*entry.Entity, *owner.Its);
    }
  }

 private:
  // Adds at most one marker: the first list that holds the id wins, and a player in no list gets
  // none.
  static void Mark(IEntity& entry, const EntryListsComponent& lists) {
    if (lists.AcceptedIds.Contains(entry.Id())) return EntityExtensions::AddMarker<AcceptedEntryMarker>(entry);
    if (lists.PendingIds.Contains(entry.Id())) return EntityExtensions::AddMarker<PendingEntryMarker>(entry);
    if (lists.AwaitingIds.Contains(entry.Id())) EntityExtensions::AddMarker<AwaitingEntryMarker>(entry);
  }
};
INSTALL("MenuFlowInstaller.Install", 1, EntryMarkerFlagSystem);

// Changes list and marker in the same step. The list also serves players whose entity appears
// later, through MarkEntry.
class EntryListsSystem : public EntityLookup {
 public:
  using Lists = EntryListsComponent;

  EntryListsSystem() {
    On<&EntryListsSystem::Load>();
    On<&EntryListsSystem::AddId<AcceptedIdAddedEvent, &Lists::AcceptedIds, AcceptedEntryMarker>>();
    On<&EntryListsSystem::AddId<PendingIdAddedEvent, &Lists::PendingIds, PendingEntryMarker>>();
    On<&EntryListsSystem::AddId<AwaitingIdAddedEvent, &Lists::AwaitingIds, AwaitingEntryMarker>>();
    On<&EntryListsSystem::RemoveId<AcceptedIdRemovedEvent, &Lists::AcceptedIds, AcceptedEntryMarker>>();
    On<&EntryListsSystem::RemoveId<PendingIdRemovedEvent, &Lists::PendingIds, PendingEntryMarker>>();
    On<&EntryListsSystem::RemoveId<AwaitingIdRemovedEvent, &Lists::AwaitingIds, AwaitingEntryMarker>>();
  }

  void Load(EntryListsLoadedEvent& loaded, UserEntity& user) {
    // Replaced rather than overwritten, so that adding the component sets off MarkAllEntries and
    // StartTally for the new lists.
    user.Entity->RemoveComponentIfPresent<Lists>();
    user.Entity->AddComponentOf<Lists>([&](Lists& lists) {
      lists.AcceptedIds = loaded.AcceptedIds;
      lists.PendingIds = loaded.PendingIds;
      lists.AwaitingIds = loaded.AwaitingIds;
    });
  }
  // Set is the member pointer of the list that belongs to E. A PendingIdAddedEvent with id 42 puts
  // 42 into PendingIds and a PendingEntryMarker on entity 42.
  template <class E, auto Set, class Marker>
  void AddId(E& event, OwnerNode& owner) {
    (*owner.Its.*Set).Add(event.Id);
    EntityExtensions::AddMarkerById<Marker>(event.Id);
  }
  // Touches only its own list and marker, so a move from pending to accepted takes two events: one
  // removal and one addition.
  template <class E, auto Set, class Marker>
  void RemoveId(E& event, OwnerNode& owner) {
    (*owner.Its.*Set).Remove(event.Id);
    EntityExtensions::RemoveMarkerById<Marker>(event.Id);
  }
};
INSTALL("MenuFlowInstaller.Install", 2, EntryListsSystem);

/// Marks a player after a request about that player, until the server has changed the relation.
class EntryFlagSystem : public EntityLookup {
 public:
  EntryFlagSystem() {
    On<&EntryFlagSystem::AddFlag>();
    On<&EntryFlagSystem::RemoveFlag>();
  }

  // Takes the common base of the request events. A second request before the answer leaves the
  // existing mark as it is.
  void AddFlag(EntryRelationRequest& request, UserEntity&) { request.Entity->AddComponentIfAbsent<MarkedComponent>(); }
  // An id may belong to a player without an entity here, so its presence is checked before the
  // lookup.
  void RemoveFlag(EntryIdEvent& change, UserEntity&) {
    if (HasEntity(change.Id)) GetEntityById(change.Id).RemoveComponentIfPresent<MarkedComponent>();
  }
};
INSTALL("MenuFlowInstaller.Install", 3, EntryFlagSystem);

class EntryActionButtonsSystem : public EntityLookup {
 public:
  using View = EntryActionsView;
  using ViewNode = NodeWith<View>;
  // Matches when the row's view and the marker are on the same entity, so a row attached to a
  // player who is already marked is handled like a new marker.
  template <class Marker>
  struct RelatedNode : ViewNode {
    Has<Marker> Relation;
  };

  EntryActionButtonsSystem() {
    On<&EntryActionButtonsSystem::Switch<AcceptedEntryMarker, &View::AcceptedObject>>();
    On<&EntryActionButtonsSystem::Switch<PendingEntryMarker, &View::PendingObject>>();
    On<&EntryActionButtonsSystem::Switch<AwaitingEntryMarker, &View::AwaitingObject>>();
    On<&EntryActionButtonsSystem::OfferRequest>();
    On<&EntryActionButtonsSystem::Forward<EntryAcceptActionEvent, EntryAcceptEvent>>();
    On<&EntryActionButtonsSystem::Forward<EntryDeclineActionEvent, EntryDeclineEvent>>();
    On<&EntryActionButtonsSystem::Forward<EntryCancelActionEvent, EntryCancelEvent>>();
    On<&EntryActionButtonsSystem::Forward<EntryRequestActionEvent, EntryRequestEvent>>();
    On<&EntryActionButtonsSystem::Forward<EntryRemoveActionEvent, EntryRemoveEvent>>();
  }

  // Shows the object of this relation while the marker is there. The request button returns only
  // when no other relation is left.
  template <class Marker, auto Object>
  void Switch(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, RelatedNode<Marker>& entry) {
    const bool isRelated = change.Is<ComponentAddedEvent>();
    const View& view = *entry.Its;
    if (!view.RequestObject || !(view.*Object)) return;  // the row is being destroyed
    (view.*Object)->SetActive(isRelated);
    // During a removal the node still holds Marker, so HasOtherThan leaves it out. If the accepted
    // marker arrives before the pending one goes, the request button stays hidden.
    view.RequestObject->SetActive(!isRelated && !HasOtherThan<Marker>(*entry.Entity));
  }
  // The user's own row and players in one of the lists get no request button.
  void OfferRequest(ComponentAddedEvent&, ViewNode& entry, All<OwnerNode> owner) {
    entry.Its->RequestObject->SetActive(entry.Entity != owner->Entity && !owner->Its->Lists(entry.Entity->Id()));
  }
  // The click carries no data: the player is the entity that it arrived at.
  template <class Action, class Request>
  void Forward(Action&, ViewNode& entry, TheUser user) {
    EntryRelationRequest::Send<Request>(*entry.Entity, *user->Entity);
  }

 private:
  template <class Leaving>
  static bool HasOtherThan(const IEntity& player) {
    // The pointer only carries the marker type into the lambda; it is null and must not be read.
    const auto isRelatedBy = [&]<class Marker>(const Marker*) {
      return !std::is_same_v<Marker, Leaving> && player.HasComponentOf<Marker>();
    };
    return isRelatedBy(static_cast<AcceptedEntryMarker*>(nullptr)) ||
           isRelatedBy(static_cast<PendingEntryMarker*>(nullptr)) ||
           isRelatedBy(static_cast<AwaitingEntryMarker*>(nullptr));
  }
};
INSTALL("MenuFlowInstaller.Install", 7, EntryActionButtonsSystem);

// Keeps two separate counts: the badge shows the size of the unseen tally, the label the number of
// pending names.
class EntryCountBadgeSystem : public EntityLookup {
 public:
  using BadgeNode = NodeWith<EntryCountBadge>;
  using TallyNode = NodeWith<EntryTallyComponent>;
  using LabelNode = NodeWith<EntryCountLabel>;

  EntryCountBadgeSystem() {
    On<&EntryCountBadgeSystem::StartTally>();
    On<&EntryCountBadgeSystem::ShowTally>();
    On<&EntryCountBadgeSystem::ResetTally>();
    On<&EntryCountBadgeSystem::Count>();
    On<&EntryCountBadgeSystem::ResetLabel>();
    On<&EntryCountBadgeSystem::SetLabel>();
    On<&EntryCountBadgeSystem::DecrementLabel>();
  }

  // Runs again when the lists are reloaded, so the component may exist already; its content
  // restarts with all pending ids. Without a badge only the tally is set, and ShowTally catches up
  // later.
  void StartTally(ComponentAddedEvent&, OwnerNode& owner, All<Optional<BadgeNode>> badge) {
    owner.Entity->AddComponentIfAbsent<EntryTallyComponent>();
    auto& tally = owner.Entity->GetComponentOf<EntryTallyComponent>();
    tally.Unseen = owner.Its->PendingIds;
    if (badge) Refresh(*badge->Its, tally);
  }
  void ShowTally(ComponentAddedEvent&, BadgeNode& badge, All<TallyNode> tally) { Refresh(*badge.Its, *tally->Its); }
  /// Also resets the tally when the friends window closes: requests that arrived while it was open count as seen.
  void ResetTally(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, NodeWith<TimedEntryPanel>&, All<TallyNode> tally,
                  All<BadgeNode> badge) {
    tally->Its->Unseen.clear();
    Refresh(*badge->Its, *tally->Its);
  }
  // Updates the tally even while there is no badge. With unseen ids 4 and 9, the removal of 4
  // leaves a badge of 1.
  void Count(AnyOf<PendingIdAddedEvent, PendingIdRemovedEvent> change, TallyNode& tally,
             All<Optional<BadgeNode>> badge) {
    const EntryIdEvent& player = change;
    change.Is<PendingIdAddedEvent>() ? tally.Its->Unseen.Add(player.Id) : tally.Its->Unseen.Remove(player.Id);
    if (badge) Refresh(*badge->Its, *tally.Its);
  }

  void ResetLabel(ComponentAddedEvent&, LabelNode& label) { label.Its->SetCount(0); }
  void SetLabel(EntryListsNamesEvent& names, UserEntity&, All<LabelNode> label) {
    label->Its->SetCount(static_cast<std::int32_t>(names.PendingNames.size()));
  }
  // Works from the label's own Count, as the names themselves are not kept here.
  void DecrementLabel(PendingIdRemovedEvent&, UserEntity&, All<LabelNode> label) {
    label->Its->SetCount(label->Its->Count - 1);
  }

 private:
  void Refresh(const EntryCountBadge& badge, const EntryTallyComponent& tally) {
    const bool waits = !tally.Unseen.empty();
    Logger->Info(waits ? "Friend requests are waiting" : "No friend request is waiting");
    // At zero the old number can stay, because the badge around it is hidden.
    if (waits) badge.Number->SetContent(ToText(tally.Unseen.size()));
    badge.Badge->SetActive(waits);
  }
};
INSTALL("MenuFlowInstaller.Install", 11, EntryCountBadgeSystem);

}  // namespace
}  // namespace game
