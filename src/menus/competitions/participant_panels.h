#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/input/entity_event_trigger.h"

namespace platform {
class CanvasGroup;
class Text;
}  // namespace platform

namespace game {

class EntityBehaviour;
class SpriteByKeyImage;
class ValueLabel;
class PrizeRow;

// Panels about the participant of a competition that the user belongs to.

/// On a competition: how the user stands in it.
struct MembershipComponent : PlainComponent, SharedMarker {
  static constexpr std::uint8_t Choosing = 0, Member = 1, Invited = 2;

  std::uint8_t Kind = Choosing;
  bool HasNews = false;
  FIELDS(PlainComponent, Kind, HasNews)
};
struct CompetitionBarredMarker : PlainComponent, SharedMarker {};  // on the user

/// On something that the participants compete for.
struct CompetitionPrizeComponent : PlainComponent, SharedMarker {
  std::int64_t Order = 0;
  std::string Title, Description, Price, IconKey;
  FIELDS(PlainComponent, Order, Title, Description, Price, IconKey)
};

/// From the server, to the competition: what the user has brought in last.
struct ContributionEvent : EcsEvent, SharedMarker {
  std::int64_t Amount = 0;
  std::string Source;
  FIELDS(EcsEvent, Amount, Source)
};
struct LastContributionComponent : PlainComponent {
  std::int64_t Amount = 0;
  std::string Source;
  FIELDS(PlainComponent, Amount, Source)
};

// To the server.
struct ParticipantChoiceRequest : EcsEvent, SharedMarker {};  // on the competition and the user
struct CompetitionNewsSeenEvent : EcsEvent, SharedMarker {};
struct PrizeChosenEvent : EcsEvent, SharedMarker {};  // on the prize
/// The button beside a prize: a question comes first.
struct PrizeWantedEvent : EcsEvent {};

class MemberPanel : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MemberBlock, Invitation;
  Ref<GameObject> Waiting, Running;  // before and during a competition
  Ref<GameObject> Open, Closed;      // whether there is something for the user to win
  Ref<Text> NameText, CaptionText, SourceText;
  Ref<SpriteByKeyImage> Icon;
  Ref<ValueLabel> Contribution;
  std::vector<Ref<GameObject>> Parts;  // shown while there is a competition with prizes, or with the user
  Ref<Transform> Prizes;
  Ref<PrizeRow> PrizePrefab;
  FIELDS(Behaviour, MemberBlock, Invitation, Waiting, Running, Open, Closed, NameText, CaptionText, SourceText, Icon,
         Contribution, Parts, Prizes, PrizePrefab)

  static Ref<MemberPanel> Build(GameObject& object);  // with an entity
};

class PrizeRow : public Behaviour {
 public:
  Ref<Text> Title, Description, Price;
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> Coin;  // beside a price
  std::vector<Ref<EntityEventTrigger<PrizeWantedEvent>>> Controls;
  FIELDS(Behaviour, Title, Description, Price, Icon, Coin, Controls)
};

/// The sign of a participant.
class OwnerPanel : public Behaviour, public IComponent {
 public:
  static constexpr std::uint8_t OfOwnEntity = 0, OfUser = 1;

  std::uint8_t Kind = OfOwnEntity;
  Ref<CanvasGroup> Group;
  Ref<Text> NameText;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Kind, Group, NameText, Icon)
};

}  // namespace game
