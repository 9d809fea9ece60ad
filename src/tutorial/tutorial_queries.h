#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Questions about the state of the game; the asker reads the answer right after sending. Items are named by their ids
// on the market.

struct TutorialRunningQueryEvent : EcsEvent {
  bool Running = false;
  static bool Ask();
};
struct TutorialCountQuery : EcsEvent {
  std::int32_t Count = 0;  // of completed tutorials
  static std::int32_t Ask();
};
struct MessageVariantQuery : EcsEvent {
  bool Variant = false;  // the store has something to offer
};
struct ItemConditionQuery : EcsEvent {
  EntityId ItemId = 0;
  bool IsMet = false;  // the player owns it
};
struct StepStateQuery : EcsEvent {
  std::int64_t Subject = 0;  // the step that asks
  EntityId Compared = 0;
  bool MatchesGiven = false, MatchesAny = false;  // that item is the mounted weapon; it is owned
  EntityId Answer = 0;                            // the mounted weapon
};
/// Whether a module sits in the first slot of a kind.
struct KindMatchQueryEvent : EcsEvent {
  EntityId Id = 0;
  std::uint8_t Kind = 0;
  bool Matches = false;
  static bool Ask(EntityId module, std::uint8_t kind);
};
/// Whether the player has the points for a module ...
struct ThresholdQueryEvent : EcsEvent {
  EntityId Id = 0;
  bool Reached = false;
};
struct ObtainThresholdQuery : ThresholdQueryEvent {  // to obtain it
  static bool Ask(EntityId module);
};
struct UpgradeThresholdQuery : ThresholdQueryEvent {  // for its first upgrade
  static bool Ask(EntityId module);
};

/// An item and its number, which a tutorial gives as a reward.
class TutorialBadge : public PopupBase {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> CountLabel;
  FIELDS(PopupBase, Icon, CountLabel)
  void SetCount(int count);
};
/// Shows the TutorialBadge below it when it appears.
class TutorialBadgeOwner : public Behaviour, public IComponent {
 public:
  EntityId ItemId = 0;
  int Count = 0;
  FIELDS(Behaviour, ItemId, Count)
};
struct TutorialBadgeRequestEvent : EcsEvent {
  EntityId Key = 0;
  int Count = 0;
  Ref<TutorialBadge> Badge;  // the answer
};

/// A step tells of an item.
struct TutorialKeyEvent : EcsEvent {
  EntityId Key = 0;
};
/// To the server, on the owned item of that key.
struct TutorialItemNoticeEvent : EcsEvent, SharedMarker {
  std::int32_t Count = 1;
  FIELDS(EcsEvent, Count)
};

}  // namespace game
