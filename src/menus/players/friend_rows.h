#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "framework/node.h"
#include "menus/players/friend_relations.h"
#include "net/protocol/shared_marker.h"

namespace game {

class CountdownBar;
class EntityBehaviour;
class SearchableEntryCell;
class TextLabelAdapter;

/// Gives an entity the `PopupSubjectGroupComponent` of another one, so that both are about the same player.
struct SharedComponentUtil {
  /// Makes the component's entity about the player whose row contains the component.
  static void ShareFromParent(const Component& component);
  static void ShareSubject(const IEntity& source, const EntityBehaviour& receiver);
};

/// Two parts of a player's row. Each part has its own entity, which is about the same player.
class SharedComponentPair : public Behaviour {
 public:
  Ref<GameObject> ChildA, ChildB;  // on the same parent object
  FIELDS(Behaviour, ChildA, ChildB)

  void SetShown(bool shown);  // shows or hides the parent object of `ChildA` and `ChildB`
};

class SharedComponentChild : public Behaviour {
 public:
  Ref<GameObject> Child;
  FIELDS(Behaviour, Child)

  void SetShown(bool shown);
};

/// The row of another player. Its buttons are part of the player's entity while the server shares the player.
class EntryRowLinks : public Behaviour, public IComponent {
 public:
  Ref<SharedComponentPair> Pair;     // visible while the player is in a battle
  Ref<SharedComponentChild> Single;  // countdown of the user's invitation
  Ref<EntityBehaviour> Actions;
  Ref<TextLabelAdapter> NameLabel;
  Ref<GameObject> OnlineMark;  // optional
  bool ShowsOnlineMark = true;
  Color OnlineColour = Color::White, OfflineColour = Color::Gray;
  int OnlinePage = 1, OfflinePage = 1;  // pages of a `MeshText` that shows the name
  FIELDS(Behaviour, Pair, Single, Actions, NameLabel, OnlineMark, ShowsOnlineMark, OnlineColour, OfflineColour,
         OnlinePage, OfflinePage)
};

/// On a player: the row that shows the player.
struct EntryViewRefComponent : PlainComponent {
  Ref<EntryRowLinks> Row;
  FIELDS(PlainComponent, Row)
};

struct EntryOnlineMarker : PlainComponent, SharedMarker {};  // on a player who is online

/// On the user: the local time of each invitation, in ticks of 100 ns, by the id of the invited player.
struct EntryInvitationsComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int64_t> StartTimes;
  FIELDS(PlainComponent, StartTimes)
};
struct EntryInvitationsChangedEvent : EcsEvent, SharedMarker {};

class EntryCountdownView : public Behaviour, public IComponent {
 public:
  Ref<CountdownBar> Bar;
  FIELDS(Behaviour, Bar)
};

/// Reports to the server that the user has clicked the row of a player.
struct EntryHintForwardEvent : EntryIdEvent {};

Ref<SearchableEntryCell> EntryCellPrefab();

}  // namespace game
