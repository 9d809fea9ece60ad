#pragma once

#include "menus/rewards/level_rewards.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class AspectRatioFitter;
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class LevelRewardList;
class SpriteByKeyImage;

/// Shows one reward of the new level.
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
  Ref<AspectRatioFitter> RewardStrip;  // gets wider with every reward
  float StripSizeStep = 0.6f;
  Ref<LevelRewardList> LevelList;
  LocalizedKey HullPaintKey, WeaponPaintKey, ContainerKey, BoostKey, BoostEndKey;
  FIELDS(PopupBase, RewardPrefab, RewardStrip, StripSizeStep, LevelList, HullPaintKey, WeaponPaintKey, ContainerKey,
         BoostKey, BoostEndKey)

  std::vector<std::shared_ptr<IEntity>> ShownRewards;

  std::string RewardName(const IEntity& reward) const;  // for boosts, a format such as "{0} more places"
  std::string RewardText(const IEntity& reward, int count) const;
  void ShowRewards(const std::vector<LevelReward>& rewards);
  void ScrollToCurrent();

  static Ref<LevelRewardsPopup> Build(GameObject& parent);
};

}  // namespace game
