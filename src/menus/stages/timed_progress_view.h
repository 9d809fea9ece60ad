#pragma once

#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace game {

/// Shows how much of a period has passed: a percentage, a bar and the remaining time.
class TimedProgressView : public Behaviour {
 public:
  Ref<GameObject> RunningPart, OtherPart;  // `RunningPart` shows the percentage
  Ref<Text> RemainingLabel, RemainingMirror;
  LocalizedKey CaptionKey;
  Ref<Image> Fill;
  FIELDS(Behaviour, RunningPart, OtherPart, RemainingLabel, RemainingMirror, CaptionKey, Fill)

  GameTime EndTime;
  float Duration = 0;  // seconds

  using Behaviour::Start;
  void Start(GameTime endTime, float duration, bool showOther);
  static std::string PercentText(float progress);
  std::string RemainingText() const;

  void Update() override;
};

}  // namespace game
