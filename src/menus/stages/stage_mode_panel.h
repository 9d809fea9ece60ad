#pragma once

#include "menus/stages/stage_components.h"
#include "ui/text/localization.h"

namespace platform {
class Image;
class Scrollbar;
class Text;
}  // namespace platform

namespace game {

class ItemNameRow;
class LevelBadgeView;
class RectFillTween;
class SpriteByKeyImage;
class TimedProgressView;

/// Shows one more piece of a progress item as a reward, and how many pieces the player will then have.
class ProgressCaption : public Behaviour {
 public:
  std::vector<Ref<SpriteByKeyImage>> Icons;
  Ref<platform::Text> Text;
  LocalizedKey Template{"items.stage.part"};
  FIELDS(Behaviour, Icons, Text, Template)
  static inline Injected<ItemModelProvider> Registry;

  static Ref<ProgressCaption> Build(GameObject& object);
  void ShowFor(EntityId progressItem);
};

/// Shows the reward of an entry. The previous sub-panel fades out before the next appears.
class EntryStatusPanel : public Behaviour {
 public:
  Ref<platform::Scrollbar> Scrollbar;
  Ref<GameObject> EmptyPanel;
  Ref<LevelBadgeView> CounterPanelA, CounterPanelB, CounterPanelC;
  Ref<ItemNameRow> ItemPanel;
  Ref<ProgressCaption> CustomPanel;
  FIELDS(Behaviour, Scrollbar, EmptyPanel, CounterPanelA, CounterPanelB, CounterPanelC, ItemPanel, CustomPanel)
  std::optional<ListEntryState> Entry;
  Ref<GameObject> Current;

  static Ref<EntryStatusPanel> Build(GameObject& object);
  // Build the counters for coins, gems and energy.
  static Ref<LevelBadgeView> BuildFirstCounter(GameObject& object);
  static Ref<LevelBadgeView> BuildSecondCounter(GameObject& object);
  static Ref<LevelBadgeView> BuildThirdCounter(GameObject& object);
  void ShowAll();  // shows the empty panel, scrolled to the top
  void Bind(std::optional<ListEntryState> entry);
  void Refresh();  // throws ArgumentError if the entry has no reward
  void OnEnable() override { ShowAll(); }

 private:
  void SetCurrent(const Ref<GameObject>& panel);
};

/// Shows the item that the player gets for a complete progress item.
class RewardView : public Behaviour {
 public:
  std::vector<Ref<SpriteByKeyImage>> Icons;
  Ref<Text> NameText;
  Ref<RectFillTween> Tween;
  Ref<Image> Fill;
  FIELDS(Behaviour, Icons, NameText, Tween, Fill)
  static inline Injected<ItemModelProvider> Registry;

  void Show(const IdAmount& reward);
};

/// Shows what the player can do in the stage, with a sub-panel for each mode. The previous sub-panel fades out before
/// the next appears.
class StageModePanel : public Behaviour {
 public:
  enum Modes { Nothing, Missing, Running, StageComplete, AllDone, Reward };
  static constexpr std::string_view AttentionParam = "Attention";

  std::vector<Ref<Component>> StageMarks, ExtraMarks;  // each with an animator
  Ref<GameObject> HeaderShow, HeaderHide;              // header during a stage; header when the whole map is explored
  Ref<GameObject> AttentionObject, AllDoneView, CompleteView, AllDoneMark;
  Ref<Image> ProgressFill;
  Ref<TimedProgressView> Countdown;
  Ref<EntryStatusPanel> EntryDetailsView;
  Ref<game::RewardView> RewardView;
  FIELDS(Behaviour, StageMarks, ExtraMarks, HeaderShow, HeaderHide, AttentionObject, AllDoneView, CompleteView,
         AllDoneMark, ProgressFill, Countdown, EntryDetailsView, RewardView)
  Ref<GameObject> CurrentSubPanel;
  bool Switching = false;
  std::function<void(int mode)> ModeChanged;

  static Ref<StageModePanel> Build(GameObject& object, int stages);
  static bool IsAttentionMode(int mode) { return mode == Missing || mode == StageComplete || mode == Reward; }
  int Mode() const { return mode; }

  void AddMark(const Ref<Text>& text);  // for a text outside the panel
  void ShowMissing(int stage);
  void ShowCountdown(int stage, GameTime endTime, float duration);
  void ShowStageComplete(int stage);
  void ShowAllDone();
  void ShowReward(int stage, const IdAmount& reward);
  void Reset();
  void OnSelectionChanged(const std::optional<ListEntryState>& entry);

 private:
  void BeginStageMode(int stage, int next);
  void ApplyMode(int next);
  void ShowSubPanel(const Ref<GameObject>& panel, int next);
  void SetCurrentSubPanel(const Ref<GameObject>& panel);

  int mode = Nothing;
};

}  // namespace game
