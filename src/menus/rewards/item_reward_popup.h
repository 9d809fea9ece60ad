#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"

namespace game {

/// On an entity that waits to be shown as a reward.
struct PendingRewardMarker : PlainComponent, SharedMarker {};
struct RewardDataComponent : PlainComponent, SharedMarker {
  EntityId ItemId = 0;
  FIELDS(PlainComponent, ItemId)
};
struct RewardRequestEvent : EcsEvent, SharedMarker {};  // to the server, on that entity: the player takes it
struct RewardPopupCloseAllAndRequestEvent : EcsEvent {};

/// Shows the item of a reward.
class RewardPopup : public PopupBase {
 public:
  Ref<Transform> Container;
  Ref<GameObject> EntryPrefab;  // an ItemNameRow
  float EntryDelay = 0.6f;      // seconds
  FIELDS(PopupBase, Container, EntryPrefab, EntryDelay)
  static Ref<RewardPopup> Build(GameObject& object);
};

}  // namespace game
