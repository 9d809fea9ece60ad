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

/// Gives a component of one entity to others.
struct SharedComponentUtil {
  /// The subject of the row above goes to the entity of the component's own object.
  static void ShareFromParent(const Component& component);
  static void ShareSubject(const IEntity& source, const EntityBehaviour& receiver);
};

/// Two parts of a row that are about the same player as the row.
class SharedComponentPair : public Behaviour {
 public:
  Ref<GameObject> ChildA, ChildB;  // siblings, with entities of their own
  FIELDS(Behaviour, ChildA, ChildB)

  void SetShown(bool shown);  // switches their parent
};

class SharedComponentChild : public Behaviour {
 public:
  Ref<GameObject> Child;
  FIELDS(Behaviour, Child)

  void SetShown(bool shown);
};

/// The row of another player. Its buttons join his entity while he is shared.
class EntryRowLinks : public Behaviour, public IComponent {
 public:
  Ref<SharedComponentPair> Pair;     // where he is, while he is in a battle
  Ref<SharedComponentChild> Single;  // how long an invitation lasts
  Ref<EntityBehaviour> Actions;
  Ref<TextLabelAdapter> NameLabel;
  Ref<GameObject> OnlineMark;  // may be none
  bool ShowsOnlineMark = true;
  Color OnlineColour = Color::White, OfflineColour = Color::Gray;
  int OnlinePage = 1, OfflinePage = 1;  // of a mesh text
  FIELDS(Behaviour, Pair, Single, Actions, NameLabel, OnlineMark, ShowsOnlineMark, OnlineColour, OfflineColour,
         OnlinePage, OfflinePage)
};

/// On a player: the row that shows him.
struct EntryViewRefComponent : PlainComponent {
  Ref<EntryRowLinks> Row;
  FIELDS(PlainComponent, Row)
};

struct EntryOnlineMarker : PlainComponent, SharedMarker {};  // on a player

/// On the user: when he has invited whom, in ticks of the local time.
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

/// The user has clicked a name; the server may tell more about that player.
struct EntryHintForwardEvent : EntryIdEvent {};

Ref<SearchableEntryCell> EntryCellPrefab();

}  // namespace game
