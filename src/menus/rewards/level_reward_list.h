#pragma once

#include "menus/rewards/level_rewards.h"
#include "platform/core/color.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

class LevelRewardsPopup;
class SpriteByKeyImage;

enum class RewardRowState { Pending = 0, Current = 1, Reached = 2 };

/// The line that connects the rows of levels.
class LevelRowDecor : public Behaviour {
 public:
  Ref<Graphic> First;          // mark of the level
  Ref<Graphic> Second, Third;  // lines from the mark to the previous and to the next level
  Color ReachedColour = Color::White, PendingColour = Color::Gray;
  FIELDS(Behaviour, First, Second, Third, ReachedColour, PendingColour)
  void SetState(RewardRowState state);
};

/// Shows one level with its rewards.
class LevelRewardRow : public Behaviour {
 public:
  static constexpr std::string_view HighlightFlag = "Highlight";
  Ref<Text> Title, Description;
  Ref<SpriteByKeyImage> IconPrefab;
  Ref<Transform> IconParent;
  Ref<LevelRowDecor> Decor;
  LocalizedKey LevelKey;  // text after the level's number in the title; starts with a separator
  FIELDS(Behaviour, Title, Description, IconPrefab, IconParent, Decor, LevelKey)

  void SetTitle(int level);
  void AddReward(std::string_view iconKey, std::string_view text);
  void SetState(RewardRowState state) { Decor->SetState(state); }
  void HideConnectors(bool leading, bool trailing);
  void Highlight(bool value);
};

/// Shows all levels from left to right.
class LevelRewardList : public Behaviour {
 public:
  int CurrentLevel = 0;
  Ref<LevelRewardRow> RowPrefab;
  Ref<LevelRewardsPopup> Popup;
  FIELDS(Behaviour, CurrentLevel, RowPrefab, Popup)

  static void Build(LevelRewardList& list);  // `list` must be on an empty object

  void Fill(const std::vector<LevelReward>& rewards, int currentLevel);
  Ref<LevelRewardRow> AddRow(int level);
  void ScrollToCurrent();
  void ClearRows();
  static void LogValue(int value);

 private:
  void HideEndConnectors();
};

}  // namespace game
