#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/ui/text.h"
#include "ui/gauges/moving_bars.h"
#include "ui/text/localization.h"

namespace game {

/// Fills a bar once for each new level, and then up to the points within the last one.
class LevelUpAnimator : public Behaviour {
 public:
  static constexpr std::string_view LevelUpTrigger = "LevelUp", FinishTrigger = "Finish";
  static constexpr float Pause = 0.3f;  // seconds between two levels

  Ref<DualFillBar> Bar;
  Ref<Text> LevelText, ProgressText;
  Ref<SpriteByKeyImage> Icon;
  Ref<Component> ExtraObject;
  Ref<platform::Animator> Animator;
  LocalizedKey LevelTextKey{"level.caption"};
  FIELDS(Behaviour, Bar, LevelText, ProgressText, Icon, ExtraObject, Animator, LevelTextKey)
  std::int64_t LevelsToGo = 0;  // levels that the bar still has to fill; to be set before `Step`
  std::int64_t Gained = 0;      // points that the bar still has to add
  std::int64_t Base = 0;        // points that the bar already shows
  std::int64_t PerLevel = 0;    // points in a whole level
  float StartFill = 0;
  bool IsLastLevel = false;  // shows a full bar without numbers

  static Ref<LevelUpAnimator> Build(GameObject& parent, std::string_view name);
  void Setup(std::string_view iconKey, std::int64_t value, std::int64_t perLevel,
             std::int64_t base);  // throws DivideByZeroError if a level has no points
  void Step();
  void NextLevel();
  void ShowFinal();

 private:
  float FillOf(std::int64_t points) const;
  bool IsLevelFull() const { return Base + Gained >= PerLevel; }
  Routine LevelUpStepRoutine();
};

/// Shows a new level for some seconds. On the same object as its `EntityBehaviour`.
class LevelUpNotice : public Behaviour, public IComponent {
 public:
  Ref<LevelUpAnimator> Animator;
  float Duration = 4;  // seconds
  FIELDS(Behaviour, Animator, Duration)

  static Ref<LevelUpNotice> Build(GameObject& parent);
  /// Shows the new level. `points` is the progress within that level, and `perLevel` the length of a level.
  void Show(int level, int levelsGained, std::int64_t points, std::int64_t perLevel);

 private:
  void Hide() { Animator->GetGameObject()->SetActive(false); }
};

/// Plays a random sound, and stops the previous one.
class RandomClipPlayer : public Behaviour {
 public:
  std::vector<Ref<AudioSource>> Clips;
  FIELDS(Behaviour, Clips)
  Ref<AudioSource> Current;

  void Play();
};

}  // namespace game
