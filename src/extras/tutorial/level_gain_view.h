#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class LevelProgressBar;
class TwoLayerBar;

/// Counts from one total to another, and shows the levels that are reached on the way.
class LevelProgressView : public Behaviour {
 public:
  static constexpr std::string_view StartTrigger = "Start", LevelUpTrigger = "LevelUp";

  Ref<TwoLayerBar> Bar;  // progress over all levels
  Ref<Text> LevelLabel, GainLabel;
  Ref<LevelProgressBar> LevelBar;  // progress within the current level
  float Duration = 2;              // seconds
  FIELDS(Behaviour, Bar, LevelLabel, GainLabel, LevelBar, Duration)

  /// Hides the view if `from` has already reached the last threshold.
  void Show(std::function<void()> onDone, std::int64_t from, std::int64_t to,
            std::vector<std::int32_t> levelThresholds);
  void Step(float progress);  // `progress` is 0 to 1
  void Update() override;

 private:
  void ShowLevelUp(int newLevel);
  float ShareOfLevels() const { return static_cast<float>(level) / static_cast<float>(thresholds.size()); }

  std::function<void()> completionAction;
  std::int64_t fromTotal = 0, toTotal = 0;
  int level = 0, startLevel = 0;
  std::vector<std::int32_t> thresholds;
  float elapsed = 0;
  bool isRunning = false;
};

/// Base of behaviours that react to the button on their object.
class ButtonBinder : public Behaviour {
 public:
  Ref<platform::Button> Button;  // found automatically if not set
  FIELDS(Behaviour, Button)
  virtual void OnClick() = 0;
  void Awake() override;
};

}  // namespace game
