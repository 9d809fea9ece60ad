#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
class Image;
}  // namespace platform

namespace game {

/// Holds the lengths that the three segments reach in one round of the animation. The whole ring has the length 1.
struct RadialProgressMark {
  float Target1 = 0, Target2 = 0, Target3 = 0;
};

/// Shows a ring of up to three segments. Each segment begins at the end of the previous one, and has a hand there.
class RadialProgressView : public Behaviour {
 public:
  float Speed = 1;  // rings per second
  Ref<Image> Fill1, Fill2, Fill3;
  Ref<Graphic> Hand1, Hand2;  // the third segment only moves if `Hand2` is set
  FIELDS(Behaviour, Speed, Fill1, Fill2, Fill3, Hand1, Hand2)

  float Target1 = 0, Target2 = 0, Target3 = 0;
  std::function<void()> OnComplete;  // called once, after the last round
  bool Running = true;

  void Init() { marks.clear(); }
  void Reset();
  void AddMark(float target1, float target2, float target3) { marks.push_back({target1, target2, target3}); }
  void SetFirstTarget(float value);  // sets the other targets to 0
  void ClearFlag() { Running = false; }
  void Resume() { Running = true; }
  void ScheduleUpdate(float seconds);  // resumes after this time

  void Update() override;

 private:
  bool Move(const Ref<Image>& fill, float target) const;  // returns false if the segment had reached its target before
  void TakeNextMark();
  std::vector<RadialProgressMark> marks;
};

}  // namespace game
