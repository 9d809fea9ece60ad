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

// On the user.

struct NamedStatisticsComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view Victories = "victories", Defeats = "defeats", Kills = "kills", Deaths = "deaths";

  OrderedMap<std::string, std::int64_t> Values;
  FIELDS(PlainComponent, Values)

  std::int64_t operator[](std::string_view key) const {
    const std::int64_t* value = Values.Find(key);
    return value ? *value : 0;
  }
};

/// Texts for the rewards of levels. This table of the menu has its own entity.
struct LevelRewardTextsComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Texts;  // indexed by level
  FIELDS(PlainComponent, Texts)
};

struct RatingComponent : PlainComponent, SharedMarker {
  double Rating = 0;
  std::int64_t Place = 0;
  std::string IconKey;  // icon of the league
  FIELDS(PlainComponent, Rating, Place, IconKey)
};
struct TopRatedMarker : PlainComponent, SharedMarker {};

/// Scores of the players on each side in the user's last battle.
struct SideScoresComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int64_t> First, Second;
  FIELDS(PlainComponent, First, Second)
};

/// From the server: the number of battles that a player has fought.
struct BattleCountEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  std::int32_t Value = 0;
  FIELDS(EcsEvent, Id, Value)
};

struct StatDifferenceQueryEvent : EcsEvent {
  std::int64_t Value = 0;  // the answer, set by the handler of this event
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
