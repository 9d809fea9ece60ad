/*
 * Drives an intro film panel through a simulated menu. The panel waits for the home screen, shows
 * a hint before it can be skipped and closes by itself when its ten seconds are over.
 */
#include "menus/home/intro_video.h"

#include "menus/navigation/navigation_world.h"
#include "platform/audio/video_player.h"

namespace game {
namespace {

struct IntroVideos : testing::Test, NavigationWorld {
  IntroVideos() : NavigationWorld({"IntroVideoSystem"}) {}

  Ref<IntroVideoPanel> Intro() {
    return Make({400, 300}, [](GameObject& parent) {
      auto panel = IntroVideoPanel::Build(parent);
      panel->SetClip(New<VideoClip>("Intro", 4, 3, 10.0f));
      return panel;
    });
  }
};

TEST_F(IntroVideos, SpaceSkipsIntroAfterHintAndIntroPlaysOnlyOnce) {
  auto intro = Intro();
  // Space is pressed before the menu is home, and must neither start nor skip anything.
  TapKey(KeyCode::Space);
  Menu->GoHome();
  Menu->GoHome();
  Pass(1);
  EXPECT_TRUE(intro && intro->Player->IsPlaying() && !Shown("Hint"));
  TapKey(KeyCode::Space);
  // These two keys bring up the hint but leave the panel open; the Space after it closes the film.
  TapKey(KeyCode::A);
  Pass(1);
  ASSERT_TRUE(intro && Shown("Hint"));
  TapKey(KeyCode::Space);
  Pass(1);
  EXPECT_FALSE(intro);

  // A second panel goes away within one frame, because the intro has already played.
  intro = Intro();
  Menu->GoHome();
  Frame();
  EXPECT_FALSE(intro);
}

TEST_F(IntroVideos, IntroClosesWhenFilmEnds) {
  auto intro = Intro();
  Menu->GoHome();
  Pass(9);
  EXPECT_TRUE(intro);
  Pass(2);
  EXPECT_FALSE(intro);
}

}  // namespace
}  // namespace game
