#pragma once

#include "menus/navigation/popup_queue.h"
#include "model/items/reward_components.h"
#include "ui/popups/popup_base.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class CounterLabels;
class SpriteByKeyImage;
class WebTextPopup;

class RewardRowView : public Behaviour {
 public:
  static constexpr std::string_view CountSuffix = " x";

  Ref<AnimatedCounterText> Counter;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Name;
  FIELDS(Behaviour, Counter, Icon, Name)

  static Ref<RewardRowView> Prefab();  // inactive; fades in after the delay of its DelayedTrigger

  void Show(const IEntity& item, int count);
  void Start() override { StartCoroutine(CountWhenVisible()); }

 private:
  Routine CountWhenVisible();
  int amount = 0;
};

class RewardPopupView : public PopupBase, public IComponent {
 public:
  Ref<GameObject> RowsContainer;
  Ref<RewardRowView> RowPrefab;
  float RowDelayStep = 0.15f;  // seconds
  Ref<SpriteByKeyImage> TitleIcon;
  Ref<Text> TitleText, SubtitleText;
  FIELDS(PopupBase, RowsContainer, RowPrefab, RowDelayStep, TitleIcon, TitleText, SubtitleText)

  void Fill(std::string_view iconKey, const OrderedMap<EntityId, std::int32_t>& items);
};
class RewardListPopup : public RewardPopupView {};
class RewardGridPopup : public RewardPopupView {};

class CounterPopupTag : public Behaviour, public IComponent {};  // on the popup with two amounts
class TextPopupTag : public Behaviour, public IComponent {};     // on the popup with a text

/// On the menu's entity: owns the reward popups, so that systems find them while they are closed.
class RewardPopupHost : public Behaviour, public IComponent {
 public:
  Ref<CounterLabels> Counters;
  Ref<WebTextPopup> Rules;
  Ref<RewardPopupView> List, Grid;
  FIELDS(Behaviour, Counters, Rules, List, Grid)
};

Ref<RewardPopupHost> BuildRewardPopups(GameObject& parent);

/// Counts up to the number of rewards in a popup.
class CounterRefreshView : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  Ref<GameObject> Source;  // parent of the rows; each row is a reward
  FIELDS(Behaviour, Counter, Source)

  void Refresh();
};

/// Shows two amounts that the player has gained.
class CounterLabels : public PopupBase, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  FIELDS(PopupBase, FirstText, SecondText)
  void SetValues(std::int64_t first, std::int64_t second, std::vector<Ref<Animator>> background = {});
};

}  // namespace game
