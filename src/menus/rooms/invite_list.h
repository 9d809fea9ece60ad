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

/// The places of the friends, and of what stands above and below them.
struct InviteAreas {
  UiArea Title, Search, Friends, All;
  InviteAreas();
};

/// A card for each of the user's friends who is not in his room, in the order of their names.
class InviteList : public Behaviour, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<GameObject> CardPrefab;  // has an InviteCard, and an entity of its own
  Ref<GameObject> EmptyState;
  Ref<Selectable> AllButton;    // invites them all; may be none
  Ref<NumberLabel> CountLabel;  // likewise
  FIELDS(Behaviour, Container, CardPrefab, EmptyState, AllButton, CountLabel)
  std::vector<EntityId> Keys;                        // of the players that have a card
  std::vector<std::shared_ptr<IEntity>> NewFriends;  // each asks for one who came while the list shows

  static Ref<InviteList> Build(GameObject& object);  // which has an entity
};

class InviteCard : public Behaviour, public IComponent {
 public:
  Ref<Text> NameText;
  Ref<GameObject> OnlineMark;
  Ref<Transform> PopupAnchor;  // may be none
  FIELDS(Behaviour, NameText, OnlineMark, PopupAnchor)

  void SetOnline(bool isOnline) const;
};

/// Beside the card: whose it is.
struct InviteKeyComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

struct InviteCardClickedEvent : EcsEvent {};        // to the card: its player is invited
struct InviteListNotifyMembersEvent : EcsEvent {};  // to the list: all are

}  // namespace game
