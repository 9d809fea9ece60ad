#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/tutorial/tutorial_questions.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Questions about the state of the game. The sender reads the answer right after sending. Ids are those of items on the
// market.

struct TutorialCountQuery : EcsEvent {
  std::int32_t Count = 0;  // number of completed tutorials
  static std::int32_t Ask();
};
struct MessageVariantQuery : EcsEvent {
  bool Variant = false;  // whether the store has a special offer or a discount
};
struct ItemConditionQuery : EcsEvent {
  EntityId ItemId = 0;
  bool IsMet = false;  // whether the player owns the item
};
struct StepStateQuery : EcsEvent {
  std::int64_t Subject = 0;   // id of the step that asks
  EntityId Compared = 0;      // id of the weapon that the step asks about
  bool MatchesGiven = false;  // whether `Compared` is mounted
  bool MatchesAny = false;    // whether the player owns `Compared`
  EntityId Answer = 0;        // id of the mounted weapon
};
/// Asks whether a module is in the first slot of a kind.
struct KindMatchQueryEvent : EcsEvent {
  EntityId Id = 0;
  std::uint8_t Kind = 0;
  bool Matches = false;
  static bool Ask(EntityId module, std::uint8_t kind);
};
struct UpgradeThresholdQuery : ThresholdQueryEvent {  // about the points for the module's first upgrade
  static bool Ask(EntityId module);
};

/// Shows an item that a tutorial gives as a reward, and the number of pieces.
class TutorialBadge : public PopupBase {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> CountLabel;
  FIELDS(PopupBase, Icon, CountLabel)
  void SetCount(int count);
  void OnDisable() override;  // closes the badge together with its owner
};
/// Shows the `TutorialBadge` that is a child of the same object, as soon as the object becomes visible.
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

/// Reports that a step is about the item `Key`.
struct TutorialKeyEvent : EcsEvent {
  EntityId Key = 0;
};
/// To the player's item that a step is about. Forwarded to the server.
struct TutorialItemNoticeEvent : EcsEvent, SharedMarker {
  std::int32_t Count = 1;
  FIELDS(EcsEvent, Count)
};

}  // namespace game
