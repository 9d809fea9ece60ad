#pragma once

#include "framework/component.h"
#include "platform/ui/gui.h"

namespace platform {
class Animator;
class VideoPlayer;
}  // namespace platform

namespace game {

/// Plays the intro film, once on each computer. The first key shows a hint; then Space skips the film.
class IntroVideoPanel : public Behaviour, public IComponent, public GuiListener {
 public:
  static constexpr std::string_view SeenKey = "IntroVideoSeen";
  static constexpr std::string_view AppearTrigger = "Appear", HintTrigger = "Hint", FinishTrigger = "Finish";

  Ref<VideoPlayer> Player;
  FIELDS(Behaviour, Player)

  bool HintShown = false;

  static Ref<IntroVideoPanel> Build(GameObject& parent);

  static constexpr float LongestWait = 5;  // seconds until the panel closes without a film

  void SetClip(const Ref<Object>& clip);  // throws InvalidCastError if `clip` is not a video
  void Play();
  void OnFinished();
  void DestroySelf() { Destroy(GetGameObject()); }

  void OnGUI() override;

 private:
  void GiveUp();
  Ref<Animator> animator;
};

struct IntroPlayingMarker : PlainComponent {};

/// Loads the intro film early, so that it can start without a delay.
class IntroVideoPreparer : public Behaviour {
 public:
  void Awake() override;
};

}  // namespace game
