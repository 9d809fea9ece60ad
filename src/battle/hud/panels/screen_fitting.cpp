/*
 * Small independent helpers for the display: a centred notice, a square limited by the screen, a
 * scaler for narrow screens and a hook that drives a sound player.
 */
#include "battle/hud/panels/screen_fitting.h"

#include "app/game_scene_setup.h"
#include "platform/machine/screen.h"
#include "platform/ui/font.h"
#include "platform/ui/text.h"

namespace game {

void CenteredNotice::OnGUI() {
  if (!Visible) return;
  const float left = (static_cast<float>(Screen::Width()) - Width) / 2,
              top = (static_cast<float>(Screen::Height()) - Height) / 2;
  Gui::Label({left, top, Width, Height}, Text, GameSceneSetup::MessageStyle->value_or(*Gui::LabelStyle));
}

// Fetches the rectangle first, because Apply uses it without a check.
void ScreenFitSquare::Start() {
  rectangle = GetComponent<RectTransform>();
  Apply();
}

void ScreenFitSquare::Apply() const {
  // The shorter edge of the screen limits the square: with a MaxSize of 512, a screen of 800 x 480
  // gives 480.
  const float side = std::min(MaxSize, static_cast<float>(std::min(Screen::Width(), Screen::Height())));
  rectangle->SetSizeDelta({side, side});
}

void SoundHook::PlayThenFade() const {
  Player->SetState(SoundPlayerState::Playing);
  Player->SetState(SoundPlayerState::FadingOut);
}

void NarrowScreenScaler::Start() {
  // The width is tested once at the start, and a screen of exactly MaxWidth is still scaled.
  if (Screen::Width() > MaxWidth) return;
  for (const auto& target : Targets) target->GetTransform()->SetLocalScale(Scale);
}

}  // namespace game
