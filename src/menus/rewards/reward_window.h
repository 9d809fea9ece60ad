#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class RewardRowView;
class SpriteByKeyImage;

// Rewards that the server adds to the user. They are removed when the player closes their window.

struct WindowTexts {
  std::string Title, Subtitle, LineA, LineB, IconKey;
  RECORD(Title, Subtitle, LineA, LineB, IconKey)
};

/// Items with their amounts, given by a participant of a competition.
struct RewardListComponent : PlainComponent, SharedMarker {
  WindowTexts Texts;
  std::string LineWithoutBonus;  // replaces `LineB` if there is no bonus
  EntityId Giver = 0;            // participant whose icon is shown; 0 to show the icon of `Texts`
  OrderedMap<EntityId, std::int32_t> Items;
  std::int64_t Bonus = 0;  // added to the amount of each item with a BonusItemMarker
  FIELDS(PlainComponent, Texts, LineWithoutBonus, Giver, Items, Bonus)
};
struct BonusItemMarker : PlainComponent, SharedMarker {};  // on an item whose amount includes the `Bonus`

/// Participants of a competition that the user can now join.
struct ParticipantRewardsComponent : PlainComponent, SharedMarker {
  WindowTexts Texts;
  std::vector<EntityId> Participants;
  FIELDS(PlainComponent, Texts, Participants)
};

struct RewardsSeenEvent : EcsEvent, SharedMarker {};  // to the user, when a reward window closes

class RewardWindowView : public PopupBase, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<GameObject> RowPrefab;
  float RowStep = 0.2f;  // seconds between two rows
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> TextA, TextB, TextC, TextD;
  FIELDS(PopupBase, Container, RowPrefab, RowStep, Icon, TextA, TextB, TextC, TextD)

  std::shared_ptr<IComponent> Shown;  // the visible rewards; the server may have replaced them on the user

  void ShowTexts(const WindowTexts& texts);  // also removes all rows
  Ref<RewardRowView> AddRow();               // the new row is inactive
  void SetTurn(RewardRowView& row, int turn) const;
};

/// Shows the items that the user found in a container.
class RewardItemsPopup : public PopupBase, public IComponent {
 public:
  Ref<Transform> Content;
  Ref<RewardRowView> RowPrefab;
  float Stagger = 0.2f;  // seconds
  FIELDS(PopupBase, Content, RowPrefab, Stagger)
};

// Sent by the buttons that close a RewardWindowView or a RewardItemsPopup.
struct RewardWindowCloseEvent : EcsEvent {};
struct RewardItemsCloseEvent : EcsEvent {};

void BuildRewardWindows(GameObject& parent);

}  // namespace game
