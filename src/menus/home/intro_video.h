#pragma once

#include "framework/component.h"
#include "platform/ui/gui.h"

namespace platform {
class Animator;
class VideoPlayer;
}  // namespace platform

namespace game {

/// The film that a player sees once on his machine. The first key shows a hint, and Space then skips it.
class IntroVideoPanel : public Behaviour, public IComponent, public GuiListener {
 public:
  static constexpr std::string_view SeenKey = "IntroVideoSeen";
  static constexpr std::string_view AppearTrigger = "Appear", HintTrigger = "Hint", FinishTrigger = "Finish";

  Ref<VideoPlayer> Player;
  FIELDS(Behaviour, Player)

  bool HintShown = false;

  static Ref<IntroVideoPanel> Build(GameObject& parent);

  void SetClip(const Ref<Object>& clip);  // InvalidCastError
  void Play();
  void OnFinished();
  void DestroySelf() { Destroy(GetGameObject()); }

  void OnGUI() override;

 private:
  Ref<Animator> animator;
};

struct IntroPlayingMarker : PlainComponent {};

/// Lets the film below it get ready before it is needed.
class IntroVideoPreparer : public Behaviour {
 public:
  void Awake() override;
};

}  // namespace game
