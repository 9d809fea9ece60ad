#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "ui/building/ui_area.h"

namespace platform {
class Selectable;
class Text;
}  // namespace platform

namespace game {

class NumberLabel;

/// The layout of the page that invites friends.
struct InviteAreas {
  UiArea Title, Search, Friends, All;
  InviteAreas();
};

/// Lists the user's friends who are not in the user's room, sorted by name.
class InviteList : public Behaviour, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<GameObject> CardPrefab;  // has an InviteCard, and an entity of its own
  Ref<GameObject> EmptyState;
  Ref<Selectable> AllButton;    // optional; invites all listed friends
  Ref<NumberLabel> CountLabel;  // optional; number of listed friends
  FIELDS(Behaviour, Container, CardPrefab, EmptyState, AllButton, CountLabel)
  std::vector<EntityId> Keys;                        // ids of the players with a card
  std::vector<std::shared_ptr<IEntity>> NewFriends;  // each requests a friend who was added while the list is visible

  static Ref<InviteList> Build(GameObject& object);  // the object must have an entity
};

class InviteCard : public Behaviour, public IComponent {
 public:
  Ref<Text> NameText;
  Ref<GameObject> OnlineMark;
  Ref<Transform> PopupAnchor;  // optional
  FIELDS(Behaviour, NameText, OnlineMark, PopupAnchor)

  void SetOnline(bool isOnline) const;
};

/// On the entity of a card: the id of the card's player.
struct InviteKeyComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

struct InviteCardClickedEvent : EcsEvent {};        // to the card: invites its player
struct InviteListNotifyMembersEvent : EcsEvent {};  // to the list: invites all players in it

}  // namespace game
