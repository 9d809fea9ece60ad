#pragma once

#include "framework/framework.h"

namespace game {

/// Plays the clips of an objective's icon; one that was asked for while the icon was off plays when it is back.
class StatusIconAnimator : public Behaviour {
 public:
  using Callback = std::function<void()>;
  // Triggers: two that stay, and two that end with a call.
  static constexpr std::string_view TakenTrigger = "Taken", DroppedTrigger = "Dropped", DeliveredTrigger = "Delivered",
                                    ReturnedTrigger = "Returned";
  FIELDS(Behaviour)

  void Fire(std::string_view trigger);
  void ClearTrigger() { remembered.clear(); }
  void PlayA() { Fire(DroppedTrigger); }
  void PlayB() { Fire(TakenTrigger); }
  void PlayCThen(Callback done) { PlayThen(std::move(done), DeliveredTrigger); }
  void PlayDThen(Callback done) { PlayThen(std::move(done), ReturnedTrigger); }
  void OnAnimationDone();  // called by the clips
  void OnEnable() override;

 private:
  void PlayThen(Callback done, std::string_view trigger);
  std::vector<Callback> whenDone;
  std::string remembered;
};

}  // namespace game
