#pragma once

#include "framework/framework.h"

namespace game {

/// Plays the animations of an objective's icon. If the icon is inactive, the last animation plays when it becomes
/// active.
class StatusIconAnimator : public Behaviour {
 public:
  using Callback = std::function<void()>;
  // Triggers of the icon's animator. The animations for "Delivered" and "Returned" call `OnAnimationDone` at their end.
  static constexpr std::string_view TakenTrigger = "Taken", DroppedTrigger = "Dropped", DeliveredTrigger = "Delivered",
                                    ReturnedTrigger = "Returned";
  FIELDS(Behaviour)

  void Fire(std::string_view trigger);
  void ClearTrigger() { remembered.clear(); }
  void PlayA() { Fire(DroppedTrigger); }
  void PlayB() { Fire(TakenTrigger); }
  void PlayCThen(Callback done) { PlayThen(std::move(done), DeliveredTrigger); }
  void PlayDThen(Callback done) { PlayThen(std::move(done), ReturnedTrigger); }
  void OnAnimationDone();  // called by the animations
  void OnEnable() override;

 private:
  void PlayThen(Callback done, std::string_view trigger);
  std::vector<Callback> whenDone;
  std::string remembered;
};

}  // namespace game
