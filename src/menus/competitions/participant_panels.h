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

// Panels about the participant that the user has joined in a competition.

/// On a competition: the state of the user in the competition.
struct MembershipComponent : PlainComponent, SharedMarker {
  static constexpr std::uint8_t Choosing = 0, Member = 1, Invited = 2;

  std::uint8_t Kind = Choosing;
  bool HasNews = false;
  FIELDS(PlainComponent, Kind, HasNews)
};
struct CompetitionBarredMarker : PlainComponent, SharedMarker {};  // on a user who is excluded from competitions

/// On a prize that the user can choose.
struct CompetitionPrizeComponent : PlainComponent, SharedMarker {
  std::int64_t Order = 0;
  std::string Title, Description, Price, IconKey;
  FIELDS(PlainComponent, Order, Title, Description, Price, IconKey)
};

/// From the server, to the competition: the user's latest contribution.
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
struct ParticipantChoiceRequest : EcsEvent, SharedMarker {};  // to the competition and the user
struct CompetitionNewsSeenEvent : EcsEvent, SharedMarker {};
struct PrizeChosenEvent : EcsEvent, SharedMarker {};  // to the prize
/// Sent by the button next to a prize. The game then asks the player to confirm the choice.
struct PrizeWantedEvent : EcsEvent {};

class MemberPanel : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MemberBlock, Invitation;
  Ref<GameObject> Waiting, Running;  // `Running` is visible during a competition, `Waiting` at other times
  Ref<GameObject> Open, Closed;      // `Open` is visible if the user can choose a prize, `Closed` if not
  Ref<Text> NameText, CaptionText, SourceText;
  Ref<SpriteByKeyImage> Icon;
  Ref<ValueLabel> Contribution;
  std::vector<Ref<GameObject>> Parts;  // visible during a competition that has prizes or the user's participant
  Ref<Transform> Prizes;
  Ref<PrizeRow> PrizePrefab;
  FIELDS(Behaviour, MemberBlock, Invitation, Waiting, Running, Open, Closed, NameText, CaptionText, SourceText, Icon,
         Contribution, Parts, Prizes, PrizePrefab)

  static Ref<MemberPanel> Build(GameObject& object);  // also gives the object an entity
};

class PrizeRow : public Behaviour {
 public:
  Ref<Text> Title, Description, Price;
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> Coin;  // next to the price
  std::vector<Ref<EntityEventTrigger<PrizeWantedEvent>>> Controls;
  FIELDS(Behaviour, Title, Description, Price, Icon, Coin, Controls)
};

/// Shows the name and icon of a participant.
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
