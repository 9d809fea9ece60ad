#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class AspectRatioFitter;
class Graphic;
class ScrollRect;
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class SpriteByKeyImage;

/// What a level brings.
struct LevelReward {
  std::int32_t Level = 0;
  EntityId Item = 0;
  std::int32_t Count = 0;
  RECORD(Level, Item, Count)
};

/// On the user after a new level: what it brings, and what all levels bring.
struct LevelRewardsComponent : PlainComponent, SharedMarker {
  std::int32_t Level = 0;
  std::vector<LevelReward> Gained, All;
  FIELDS(PlainComponent, Level, Gained, All)
};
struct RewardsClosedEvent : EcsEvent {};  // to the user

struct BoostRewardMarker : PlainComponent, SharedMarker {};   // the reward is a number, as in "10 more places"
struct HiddenRewardMarker : PlainComponent, SharedMarker {};  // it is not shown

enum class RewardRowState { Pending = 0, Current = 1, Reached = 2 };

/// The line through the rows of levels.
class LevelRowDecor : public Behaviour {
 public:
  Ref<Graphic> First, Second, Third;  // the mark, and the connectors before and after it
  Color ReachedColour = Color::White, PendingColour = Color::Gray;
  FIELDS(Behaviour, First, Second, Third, ReachedColour, PendingColour)
  void SetState(RewardRowState state);
};

/// One level with its rewards.
class LevelRewardRow : public Behaviour {
 public:
  static constexpr std::string_view HighlightFlag = "Highlight", TitleSeparator = " ";
  Ref<Text> Title, Description;
  Ref<SpriteByKeyImage> IconPrefab;
  Ref<Transform> IconParent;
  Ref<LevelRowDecor> Decor;
  LocalizedKey LevelKey;
  FIELDS(Behaviour, Title, Description, IconPrefab, IconParent, Decor, LevelKey)

  void SetTitle(int level);
  void AddReward(std::string_view iconKey, std::string_view text);
  void SetState(RewardRowState state) { Decor->SetState(state); }
  void HideConnectors(bool leading, bool trailing);
  void Highlight(bool value);
};

class LevelRewardsPopup;

/// All levels, from left to right.
class LevelRewardList : public Behaviour {
 public:
  int CurrentLevel = 0;
  Ref<LevelRewardRow> RowPrefab;
  Ref<LevelRewardsPopup> Popup;
  FIELDS(Behaviour, CurrentLevel, RowPrefab, Popup)

  void Fill(const std::vector<LevelReward>& rewards, int currentLevel);
  Ref<LevelRewardRow> AddRow(int level);
  void ScrollToCurrent();
  void ClearRows();
  static void LogValue(int value);

 private:
  void HideEndConnectors();
};

/// One reward of the new level.
class LevelRewardView : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Caption;
  FIELDS(Behaviour, Counter, Icon, Caption)
};

/// Shows what the player gets for a new level.
class LevelRewardsPopup : public PopupBase, public IComponent {
 public:
  Ref<LevelRewardView> RewardPrefab;
  Ref<AspectRatioFitter> RewardStrip;  // grows with every reward
  float StripSizeStep = 0.6f;
  Ref<LevelRewardList> LevelList;
  LocalizedKey HullPaintKey, WeaponPaintKey, ContainerKey, BoostKey, BoostEndKey;
  FIELDS(PopupBase, RewardPrefab, RewardStrip, StripSizeStep, LevelList, HullPaintKey, WeaponPaintKey, ContainerKey,
         BoostKey, BoostEndKey)

  std::vector<std::shared_ptr<IEntity>> ShownRewards;

  std::string RewardName(const IEntity& reward) const;  // of boosts a template for the number
  std::string RewardText(const IEntity& reward, int count) const;
  void ShowRewards(const std::vector<LevelReward>& rewards);
  void ScrollToCurrent() { LevelList->ScrollToCurrent(); }
};

Ref<LevelRewardsPopup> BuildLevelRewardsPopup(GameObject& parent);

}  // namespace game
