#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

struct LevelProgress;
class NumberedIconRow;
class RevealPairTween;

/// Descriptions of the rewards for levels. On an entity of its own, not on the user.
struct LevelRewardTextsComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Texts;  // indexed by level
  FIELDS(PlainComponent, Texts)
};

struct StatDifferenceQueryEvent : EcsEvent {
  std::int64_t Value = 0;  // the answer, set by the handler of this event
};

struct EntryListStats {
  /// Returns the id with the highest value, from pairs of id and value. Of equal values, the last one counts.
  template <class Pairs>
  static EntityId Aggregate(const Pairs& pairs) {
    auto best = std::begin(pairs);
    if (best == std::end(pairs)) throw InvalidOperationError("an empty list has no top entry");
    auto valueOf = [](const auto& pair) {
      const auto& [id, value] = pair;
      return value;
    };
    for (auto pair = best; pair != std::end(pairs); ++pair) {
      if (valueOf(*pair) >= valueOf(*best)) best = pair;
    }
    const auto& [id, value] = *best;
    return id;
  }
};

/// Shows the user's level, the reward of the next level, and the user's statistics.
class LevelRewardRowView : public Behaviour, public IComponent {
 public:
  Ref<RevealPairTween> FillTween;
  Ref<Text> ProgressText, LevelText, NextLevelText, StatsText, CaptionText;
  LocalizedKey ProgressKey, CaptionKey;
  Ref<NumberedIconRow> RewardRow;
  Color FirstColour = {0.4f, 1, 0.4f}, SecondColour = {1, 0.35f, 0.25f};
  FIELDS(Behaviour, FillTween, ProgressText, LevelText, NextLevelText, StatsText, CaptionText, ProgressKey, CaptionKey,
         RewardRow, FirstColour, SecondColour)

  void Set(const LevelProgress& progress, std::string_view rewardText);
  void SetStats(std::int64_t first, std::int64_t second, std::int64_t balance);
};

class ProfilePopup : public PopupBase, public IComponent {
 public:
  Ref<GameObject> TopFlag;
  Ref<Text> NameAndNumber;
  FIELDS(PopupBase, TopFlag, NameAndNumber)
};

struct LevelRewardShowPopupEvent : EcsEvent {};

Ref<ProfilePopup> BuildProfilePopup(GameObject& parent);

}  // namespace game
