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

// Rewards that the server puts on the user; closing their window takes them off.

struct WindowTexts {
  std::string Title, Subtitle, LineA, LineB, IconKey;
  RECORD(Title, Subtitle, LineA, LineB, IconKey)
};

/// Items with their amounts, from a participant.
struct RewardListComponent : PlainComponent, SharedMarker {
  WindowTexts Texts;
  std::string LineWithoutBonus;  // in place of the last line
  EntityId Giver = 0;            // 0: the icon is that of the texts
  OrderedMap<EntityId, std::int32_t> Items;
  std::int64_t Bonus = 0;  // more of each item that takes one
  FIELDS(PlainComponent, Texts, LineWithoutBonus, Giver, Items, Bonus)
};
struct BonusItemMarker : PlainComponent, SharedMarker {};  // on an item

/// Participants that the user may join now.
struct ParticipantRewardsComponent : PlainComponent, SharedMarker {
  WindowTexts Texts;
  std::vector<EntityId> Participants;
  FIELDS(PlainComponent, Texts, Participants)
};

struct RewardsSeenEvent : EcsEvent, SharedMarker {};  // to the user, when one of these windows closes

class RewardWindowView : public PopupBase, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<GameObject> RowPrefab;
  float RowStep = 0.2f;  // seconds between two rows
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> TextA, TextB, TextC, TextD;
  FIELDS(PopupBase, Container, RowPrefab, RowStep, Icon, TextA, TextB, TextC, TextD)

  const ClassInfo* Shown = nullptr;  // the rewards that it shows

  void ShowTexts(const WindowTexts& texts);  // and no rows
  Ref<RewardRowView> AddRow();               // inactive
  void SetTurn(RewardRowView& row, int turn) const;
};

/// What the user has found in a container.
class RewardItemsPopup : public PopupBase, public IComponent {
 public:
  Ref<Transform> Content;
  Ref<RewardRowView> RowPrefab;
  float Stagger = 0.2f;  // seconds
  FIELDS(PopupBase, Content, RowPrefab, Stagger)
};

// Their buttons.
struct RewardWindowCloseEvent : EcsEvent {};
struct RewardItemsCloseEvent : EcsEvent {};

void BuildRewardWindows(GameObject& parent);

}  // namespace game
