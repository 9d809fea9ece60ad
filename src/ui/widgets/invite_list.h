#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"

namespace platform {
class Text;
}

namespace game {

class NumberLabel;

/// A card for each of the user's friends who is not in his room, in the order of their names.
class InviteList : public Behaviour, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<GameObject> CardPrefab;  // has an InviteCard, and an entity of its own
  Ref<GameObject> EmptyState;
  Ref<NumberLabel> CountLabel;  // may be none
  FIELDS(Behaviour, Container, CardPrefab, EmptyState, CountLabel)
  std::vector<EntityId> Keys;  // of the players that have a card

  static Ref<InviteList> Build(GameObject& object);  // which has an entity
};

class InviteCard : public Behaviour, public IComponent {
 public:
  Ref<Text> NameText;
  Ref<Transform> PopupAnchor;  // may be none
  FIELDS(Behaviour, NameText, PopupAnchor)
};

/// Beside the card: whose it is.
struct InviteKeyComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

struct InviteCardClickedEvent : EcsEvent {};        // to the card: its player is invited
struct InviteListNotifyMembersEvent : EcsEvent {};  // to the list: all are

/// Something that takes a while: it begins when this is shown, on an object with an entity of its own.
class FollowUpSwap : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;  // before and after the beginning
  Ref<GameObject> Waiting, Done;
  float Delay = 5;  // seconds
  FIELDS(Behaviour, First, Second, Waiting, Done, Delay)
  EntityId SubjectId = 0;
  std::function<void()> Action;  // at the end; may be none
};

// To the entity of the swap.
struct FollowUpStartedEvent : EcsEvent {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};
struct FollowUpDueEvent : EcsEvent {};
struct FollowUpDecideFollowUpEvent : EcsEvent {};
struct FollowUpRefusedEvent : EcsEvent {};  // the user has nothing of either currency

/// To everybody, when the user can afford it.
struct FollowUpRequestedEvent : EcsEvent {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

}  // namespace game
