/*
 * Checks which background sound plays in the menu, how it fades when a battle begins, and when the
 * mixer changes between its clear and muffled snapshots. The tests drive a SoundBattle by time and
 * events, then look up sources by clip name or read the global logs of sound calls and snapshot
 * transitions. A log keeps growing during a test, so it is cleared before new entries are counted.
 */
#include "audio/surroundings/ambience.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "extras/audio/mixing/listener_pause.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "ui/menu/screen_events.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

namespace {

IEntity& OpenMenu(SoundBattle& world) {
  IEntity& menu = world.Engine().CreateEntity("Menu");
  menu.AddComponentOf<MenuRootComponent>([](auto& place) { place.Root = GameObject::Create("Menu"); });
  return menu;
}
// Takes the first logged call for the clip, so a clip that was started again still gives its first
// time. The result is -1 if no call used the clip.
double StartOf(const char* clip) {
  for (const SoundCall& call : SoundCalls()) {
    if (call.Source && call.Source->Clip && call.Source->Clip->Name() == clip) return call.DspTime;
  }
  return -1;
}

}  // namespace

TEST(Ambience, MenuStartsWithItsIntro) {
  SoundBattle world;
  // Moves the audio clock to exactly 100, whatever it read before, so that the start times can be
  // written as fixed numbers.
  AdvanceAudio(100 - AudioSettings::DspTime());
  IEntity& menu = OpenMenu(world);
  EXPECT_DOUBLE_EQ(StartOf("MenuMusicIntro"), 100);
  EXPECT_DOUBLE_EQ(StartOf("MenuMusicLoop"), 107.5);
  EXPECT_EQ(StartOf("MenuMusicLayer"), -1);
  world.Run(0.5f);
  // Both volumes reach 0.5 after half a second, so they rise by 1 per second. The loop fades in
  // along with the intro although it is scheduled to start later.
  EXPECT_NEAR(SourceOf("MenuMusicIntro")->Volume(), 0.5f, 0.02f);
  EXPECT_NEAR(SourceOf("MenuMusicLoop")->Volume(), 0.5f, 0.02f);

  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  Object::Destroy(menu.GetComponentOf<MenuRootComponent>().Root);
  world.Run(0.25f);
  // A volume of 0.25 after 0.25 s fits a fall from 0.5 at the speed of the fade in, so another 0.5
  // s is enough to end it.
  EXPECT_NEAR(SourceOf("MenuMusicGround")->Volume(), 0.25f, 0.02f) << "it outlives the menu";
  world.Run(0.5f);
  EXPECT_FALSE(IsHeard("MenuMusicGround"));
  EXPECT_FALSE(menu.GetComponentOf<AmbientSoundComponent>().Controller) << "nothing is left of it";
}

TEST(Ambience, FollowsTheLightingOfTheMap) {
  SoundBattle world;
  IEntity& menu = OpenMenu(world);
  auto profile = std::make_shared<AmbientAudioProfile>();
  profile->LoopClip = New<AudioClip>("Night", 30.0f);
  int changes = 0;
  AmbientAudioProfiles::Changed().AddListener([&] { ++changes; });
  AmbientAudioProfiles::SetCurrent(profile);
  // Setting the profile that is already current must not raise Changed again.
  AmbientAudioProfiles::SetCurrent(profile);
  EXPECT_EQ(changes, 1);
  EXPECT_TRUE(IsHeard("Night"));
  EXPECT_FALSE(IsHeard("MenuMusicIntro"));

  AmbientAudioProfiles::SetCurrent(nullptr);
  EXPECT_TRUE(IsHeard("MenuMusicLoop"));
  EXPECT_FALSE(IsHeard("MenuMusicIntro")) << "only the loop starts again";
  menu.GetComponentOf<AmbientSoundComponent>().Controller->Stop();
  AmbientAudioProfiles::SetCurrent(profile);
  EXPECT_FALSE(IsHeard("Night"));
}

TEST(Ambience, IsMuffledWhileTheWindowHasNoFocus) {
  SoundBattle world;
  // Focus is lost first, so that the second step has to change back from Muffled to Clear.
  for (bool hasFocus : {false, true}) {
    Focus(hasFocus);
    world.Frame();
    ASSERT_FALSE(SnapshotTransitions().empty());
    EXPECT_EQ(SnapshotTransitions().back().Snapshots[0]->Name(), hasFocus ? "Clear" : "Muffled");
  }
  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  world.Run(0.3f);
  // Cleared only after the battle has run for a while, so that a transition made on entering it is
  // not counted against the lost focus.
  SnapshotTransitions().clear();
  Focus(false);
  world.Frame();
  EXPECT_TRUE(SnapshotTransitions().empty()) << "a battle sounds on";
}

TEST(Ambience, IsMuffledWhileAScreenCoversTheMenu) {
  SoundBattle world;
  for (int code : {5, 0}) {
    ScreenEvent screen(code);
    world.Engine().ScheduleEventOnSelf(screen);
    if (code == 0) world.Engine().ScheduleEventOfTypeOnSelf<HomeScreenShownEvent>();
    world.Run(0.3f);
    ASSERT_FALSE(SnapshotTransitions().empty());
    EXPECT_EQ(SnapshotTransitions().back().Snapshots[0]->Name(), code == 0 ? "Clear" : "Muffled");
  }
}

TEST(Ambience, StaysMuffledBehindAScreenWhenTheWindowRegainsTheFocus) {
  SoundBattle world;
  IEntity& menu = OpenMenu(world);
  ScreenEvent garage(1);
  world.Engine().ScheduleEventOnSelf(garage);
  world.Run(0.3f);
  // Loses and regains the focus once and returns how many transitions this caused: 0 if the sound
  // stays muffled, 2 for Muffled and then Clear.
  const auto changes = [&] {
    SnapshotTransitions().clear();
    for (bool hasFocus : {false, true}) {
      Focus(hasFocus);
      world.Frame();
    }
    return SnapshotTransitions().size();
  };
  EXPECT_EQ(changes(), 0u);
  // Removing the root must also forget the open screen, or the count would stay at 0 in the next
  // menu.
  menu.RemoveComponentOf<MenuRootComponent>();
  EXPECT_EQ(changes(), 2u) << "the next menu starts without a screen";
}

TEST(Ambience, ListenerCanBePausedAndResumed) {
  SoundBattle world;
  AudioListenerPause::Pause();
  EXPECT_TRUE(*AudioListener::Pause);
  AudioListenerPause::Resume();
  EXPECT_FALSE(AudioListener::Pause);
}
