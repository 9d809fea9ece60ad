#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
class Image;
}  // namespace platform

namespace game {

/// Targets of the three segments for one round.
struct RadialProgressMark {
  float Target1 = 0, Target2 = 0, Target3 = 0;
};

/// A ring of up to three segments, each beginning where the one before it ends, with a hand at every end.
class RadialProgressView : public Behaviour {
 public:
  float Speed = 1;  // rings per second
  Ref<Image> Fill1, Fill2, Fill3;
  Ref<Graphic> Hand1, Hand2;  // the third segment moves only with the second hand
  FIELDS(Behaviour, Speed, Fill1, Fill2, Fill3, Hand1, Hand2)

  float Target1 = 0, Target2 = 0, Target3 = 0;
  std::function<void()> OnComplete;  // once, when the last round is over
  bool Running = true;

  void Init() { marks.clear(); }
  void Reset();
  void AddMark(float target1, float target2, float target3) { marks.push_back({target1, target2, target3}); }
  void SetFirstTarget(float value);  // the others are 0 then
  void ClearFlag() { Running = false; }
  void Resume() { Running = true; }
  void ScheduleUpdate(float seconds);  // resumes after that time

  void Update() override;

 private:
  bool Move(const Ref<Image>& fill, float target) const;  // false when it was there already
  void TakeNextMark();
  std::vector<RadialProgressMark> marks;
};

}  // namespace game
