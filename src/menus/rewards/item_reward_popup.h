#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"

namespace game {

/// On the entity of a reward that the player has not seen yet.
struct PendingRewardMarker : PlainComponent, SharedMarker {};
struct RewardDataComponent : PlainComponent, SharedMarker {
  EntityId ItemId = 0;
  FIELDS(PlainComponent, ItemId)
};
struct RewardRequestEvent : EcsEvent, SharedMarker {};  // to the server, on the reward: the player collects the reward
struct RewardPopupCloseAllAndRequestEvent : EcsEvent {};

/// Shows the item that the player received as a reward.
class RewardPopup : public PopupBase {
 public:
  Ref<Transform> Container;
  Ref<GameObject> EntryPrefab;  // has an ItemNameRow
  float EntryDelay = 0.6f;      // seconds
  FIELDS(PopupBase, Container, EntryPrefab, EntryDelay)
  static Ref<RewardPopup> Build(GameObject& object);
};

}  // namespace game
