#pragma once

#include "audio/sound_player.h"
#include "framework/framework.h"
#include "platform/ui/gui.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

/// A text in the middle of the screen, for when there is no display.
class CenteredNotice : public Behaviour, public GuiListener {
 public:
  static constexpr float Width = 500, Height = 200;
  bool Visible = false;
  std::string Text;
  FIELDS(Behaviour, Visible, Text)
  void OnGUI() override;
};

/// A square that fits on the screen.
class ScreenFitSquare : public Behaviour {
 public:
  float MaxSize = 512;
  FIELDS(Behaviour, MaxSize)
  void Start() override;
  void Apply() const;

 private:
  Ref<RectTransform> rectangle;
};

class SoundHook : public Behaviour {
 public:
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)
  void PlayThenFade() const;
  void Stop() const { Player->SetState(SoundPlayerState::Stopped); }
  void SetFadeOutTime(float seconds) const { Player->SetFadeOutTime(seconds); }
};

/// Scales parts of the display on narrow screens.
class NarrowScreenScaler : public Behaviour {
 public:
  std::int32_t MaxWidth = 1280;  // pixels
  std::vector<Ref<GameObject>> Targets;
  Vector3 Scale = Vector3::One;
  FIELDS(Behaviour, MaxWidth, Targets, Scale)
  void Start() override;
};

}  // namespace game
