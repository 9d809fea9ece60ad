/*
 * Runs the sounds of menus, maps and settings inside a whole `SoundBattle`. The tests mostly start
 * no sound themselves: they create entities, add components or send events, let the systems react,
 * and then ask which clips are playing. Mixer snapshots are checked through the log of
 * `SnapshotTransitions`, and start times through `SoundCalls`. Waiting times are chosen so that a
 * fade is either half done or surely over.
 */
#include <gtest/gtest.h>

#include "audio/menu_sounds.h"
#include "audio/mixing/game_mixers.h"
#include "audio/mixing/listener_pause.h"
#include "audio/mixing/volume_settings.h"
#include "audio/sound_prefabs.h"
#include "audio/surroundings/ambience.h"
#include "audio/surroundings/sound_zones.h"
#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "platform/machine/preferences.h"
#include "platform/ui/ui.h"
#include "sound_battle.h"
#include "ui/menu/screen_events.h"
#include "ui/text/color_tags.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

namespace {

// The root object is set in the callback, so that it is there when the systems first see the
// component. The music starts in answer to this component, without another call.
IEntity& OpenMenu(SoundBattle& world) {
  IEntity& menu = world.Engine().CreateEntity("Menu");
  menu.AddComponentOf<MenuRootComponent>([](auto& place) { place.Root = GameObject::Create("Menu"); });
  return menu;
}
// Gives the first recorded start of a clip on the audio clock, or -1 if there was none. A recorded
// source may have been destroyed or have no clip, so both are checked before the name is read.
double StartOf(const char* clip) {
  for (const SoundCall& call : SoundCalls()) {
    if (call.Source && call.Source->Clip && call.Source->Clip->Name() == clip) return call.DspTime;
  }
  return -1;
}

TEST(Ambience, AMenuOpensWithItsIntro) {
  SoundBattle world;
  // Moves the audio clock to exactly 100, whatever the setup has used up, so that the starts below
  // are round numbers.
  AdvanceAudio(100 - AudioSettings::DspTime());
  IEntity& menu = OpenMenu(world);
  EXPECT_DOUBLE_EQ(StartOf("MenuMusicIntro"), 100);
  // The loop is scheduled together with the intro, 7.5 s behind it. Leaving this to a later frame
  // would make the join depend on the frame rate.
  EXPECT_DOUBLE_EQ(StartOf("MenuMusicLoop"), 107.5);
  EXPECT_EQ(StartOf("MenuMusicLayer"), -1);
  world.Run(0.5f);
  EXPECT_NEAR(SourceOf("MenuMusicIntro")->Volume(), 0.5f, 0.02f);
  // The loop fades in along with the intro although it is not due for another 7 s, so that it has
  // its full volume when it takes over.
  EXPECT_NEAR(SourceOf("MenuMusicLoop")->Volume(), 0.5f, 0.02f);

  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  // The battle ends the menu music. After 1.2 s its fade is over and the controller has been
  // removed from the menu.
  world.Run(1.2f);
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
  // Setting the same profile again is not a change, so the listener is called once.
  AmbientAudioProfiles::SetCurrent(profile);
  EXPECT_EQ(changes, 1);
  EXPECT_TRUE(IsHeard("Night"));
  EXPECT_FALSE(IsHeard("MenuMusicIntro"));

  // Without a profile the menu music returns. No frame runs between these calls and the checks, so
  // the switch happens inside `SetCurrent`.
  AmbientAudioProfiles::SetCurrent(nullptr);
  EXPECT_TRUE(IsHeard("MenuMusicLoop"));
  EXPECT_FALSE(IsHeard("MenuMusicIntro")) << "only the loop starts again";
  // A stopped controller stays silent, even when a new profile arrives.
  menu.GetComponentOf<AmbientSoundComponent>().Controller->Stop();
  AmbientAudioProfiles::SetCurrent(profile);
  EXPECT_FALSE(IsHeard("Night"));
}

TEST(Ambience, IsMuffledWhileTheWindowHasNoFocus) {
  SoundBattle world;
  // The focus is lost first and then regained, so that both steps are real changes and leave a
  // transition in the log.
  for (bool hasFocus : {false, true}) {
    Focus(hasFocus);
    world.Frame();
    ASSERT_FALSE(SnapshotTransitions().empty());
    EXPECT_EQ(SnapshotTransitions().back().Snapshots[0]->Name(), hasFocus ? "Clear" : "Muffled");
  }
  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  world.Run(0.3f);
  // The start of the battle may itself change the snapshot. The log is emptied after it, so that
  // an entry below could come from the lost focus alone.
  SnapshotTransitions().clear();
  Focus(false);
  world.Frame();
  EXPECT_TRUE(SnapshotTransitions().empty()) << "a battle sounds on";
}

TEST(Ambience, IsMuffledBehindTheScreensOfAMenu) {
  SoundBattle world;
  for (int code : {5, 0}) {
    ScreenEvent screen(code);
    world.Engine().ScheduleEventOnSelf(screen);
    // The screen with code 0 sends this second event as well. The pair gives the clear sound back,
    // while code 5 alone muffles it.
    if (code == 0) world.Engine().ScheduleEventOfTypeOnSelf<HomeScreenShownEvent>();
    world.Run(0.3f);
    ASSERT_FALSE(SnapshotTransitions().empty());
    EXPECT_EQ(SnapshotTransitions().back().Snapshots[0]->Name(), code == 0 ? "Clear" : "Muffled");
  }
}

TEST(Ambience, RestsWhileTheListenerIsPaused) {
  SoundBattle world;
  AudioListenerPause::Pause();
  EXPECT_TRUE(AudioListener::Pause);
  AudioListenerPause::Resume();
  EXPECT_FALSE(AudioListener::Pause);
}

TEST(Volumes, CanBeTriedOut) {
  Runtime runtime;
  Ref<VolumeSliderPreview> preview;
  GameObject::Create("Preview", [&](GameObject& object) {
    preview = object.AddComponent<VolumeSliderPreview>();
    preview->Slider = object.AddComponent<Slider>();
    preview->Source = AddSound(object, {"Sample", 2, GameMixers::Get().BattleSounds});
  });
  preview->Slider->SetMinValue(-40);
  preview->Slider->SetValue(-40);
  preview->OnSliderChanged();
  // At the lowest value of the slider there is nothing to hear, so no sample is played.
  EXPECT_FALSE(preview->Source->IsPlaying());
  preview->Slider->SetValue(-12);
  preview->OnSliderChanged();
  EXPECT_TRUE(preview->Source->IsPlaying());
  EXPECT_EQ(GameMixers::Get().Battle->GetFloat("Volume"), -12);
}

TEST(Volumes, AreAppliedAtTheStartAndWithEveryChange) {
  SoundBattle world;
  const GameMixers& mixers = GameMixers::Get();
  auto volumes = [&] {
    return std::vector{mixers.Battle->GetFloat("Volume"), mixers.Menu->GetFloat("MusicVolume"),
                       mixers.Interface->GetFloat("Volume"), mixers.Menu->GetFloat("MenuVolume")};
  };
  // The installer has already put these volumes into the mixers; the test has not touched a
  // setting yet.
  EXPECT_EQ(volumes(), (std::vector<float>{0, -3, 0, 0}));

  auto row = [&](int channel) {
    return GameObject::Create("Row",
                              [&](GameObject& object) {
                                object.AddComponent<EntityBehaviour>()->EnableScoped = true;
                                VolumeControl& control = *object.AddComponent<VolumeControl>();
                                control.Channel = channel;
                                Ref<Slider> slider = object.Child("Slider")->AddComponent<Slider>();
                                slider->SetMinValue(-40);
                                slider->SetMaxValue(10);
                                control.Slider = slider;
                                control.Audible = object.Child("Audible")->AddComponent<Toggle>();
                              })
        ->GetComponent<VolumeControl>();
  };
  Ref<VolumeControl> music = row(1), interface = row(2);
  // The row reads the stored volume when it appears. Its slider was given no value by the test.
  EXPECT_EQ(music->Slider->Value(), -3);
  EXPECT_TRUE(music->Audible->IsOn());
  interface->Slider->SetValue(-7);
  EXPECT_EQ(volumes(), (std::vector<float>{0, -3, -7, -7}));
  music->Slider->SetValue(-10);
  music->Audible->SetIsOn(false);
  // The mute replaces the volume in the mixer by -80, but the slider's -10 is kept in the
  // settings.
  EXPECT_EQ(volumes(), (std::vector<float>{0, -80, -7, -7}));
  EXPECT_EQ(AudioVolumeSettings::GetVolume(1), -10);
  EXPECT_TRUE(AudioVolumeSettings::IsMuted(1));

  Object::DestroyImmediate(music->GetGameObject());
  // The new row shares nothing with the destroyed one, so -10 and the mute must come from the
  // settings.
  music = row(1);  // the screen is opened again
  EXPECT_EQ(music->Slider->Value(), -10);
  EXPECT_FALSE(music->Audible->IsOn());
  EXPECT_EQ(volumes()[1], -80);
  PlayerPrefs::SetInt("MusicMuted", 2);
  EXPECT_FALSE(AudioVolumeSettings::IsMuted(1));
  EXPECT_THROW(AudioVolumeSettings::GetVolume(3), KeyNotFoundError);
}

TEST(SoundZones, TheListenerHearsTheZoneThatHeIsIn) {
  SoundBattle world;
  Ref<Transform> ear = GameObject::Create("Camera")->GetTransform();
  auto build = [](GameObject& root) {
    SoundZoneManager& zones = *root.AddComponent<SoundZoneManager>();
    // The manager stays off while its zones are built, because the list and the default zone are
    // assigned last.
    zones.SetEnabled(false);
    auto zone = [&](const char* name, std::optional<float> x) {
      Ref<SoundZone> made;
      root.Child(name, [&](GameObject& object) {
        Ref<AudioSource> source = AddSound(object, {name, 10, {}, true});
        made = object.AddComponent<SoundZone>();
        made->Source = source;
        made->Owner = zones;
        // A zone without a position gets no collider. It serves as the default for places outside
        // the others.
        if (!x) return;
        object.Child("Space", [&](GameObject& space) {
          space.GetTransform()->SetPosition({*x, 0, 0});
          Ref<BoxCollider> box = space.AddComponent<BoxCollider>();
          box->IsTrigger = true;
          // A size of 10 reaches 5 to either side: "Harbour" covers -5 to 5 and "Market" 3 to 13
          // along X, so they overlap from 3 to 5.
          box->Size = Vector3(10, 10, 10);
          made->Colliders = {box};
        });
      });
      return made;
    };
    zones.Zones = {zone("Harbour", 0.0f), zone("Market", 8.0f)};
    zones.DefaultZone = zone("Wind", {});
  };
  IEntity& map = world.Engine().CreateEntity("Map");
  auto prefab = GameObject::Create("Zones")->AddComponent<SoundZonePrefab>();
  prefab->Prefab = GameObject::Prefab("Zones", build)->GetComponent<SoundZoneManager>();
  map.AddComponent(prefab);
  IEntity& camera = world.Engine().CreateEntity("Camera");
  camera.AddComponentOf<TransformComponent>([&](auto& place) { place.Transform = ear; });
  camera.AddComponentOf<CameraComponent>();

  struct Step {
    float X;
    const char* Zone;
  };
  // At 4 the ear is in both boxes and equally far from their centres, and the zone that comes
  // first in the list is heard. 6 lies in "Market" alone, and 30 lies in neither, which leaves
  // "Wind".
  for (Step step : {Step{4, "Harbour"}, {6, "Market"}, {30, "Wind"}, {-2, "Harbour"}}) {
    ear->SetPosition({step.X, 0, 0});
    world.Run(1.2f);
    // One of the names is turned into a string so that the text is compared and not the pointers.
    for (const char* zone : {"Harbour", "Market", "Wind"}) EXPECT_EQ(IsHeard(zone), zone == std::string(step.Zone));
  }
  ear->SetPosition({30, 0, 0});
  world.Run(0.5f);  // two of them fade
  // Keeps hold of the manager before the map loses its zones, to see how long it lives on. It is
  // there after 0.4 s, while its sounds fade out, and gone after 0.8 s.
  Ref<SoundZoneManager> manager = camera.GetComponentOf<SoundZoneComponent>().Manager;
  map.RemoveComponentOf<SoundZonePrefab>();
  world.Run(0.4f);
  EXPECT_TRUE(manager);
  world.Run(0.4f);
  EXPECT_FALSE(manager);
}

TEST(MenuSounds, AClickOutlivesTheScreen) {
  SoundBattle world;
  Ref<ClickSound> click;
  GameObject::Create("Button", [&](GameObject& object) {
    object.AddComponent<Button>();
    click = object.AddComponent<ClickSound>();
    click->Clip = New<AudioClip>("Click", 0.5f);
    click->SourcePrefab = SourcePrefab({"Source", 1});
  });
  click->PlayIfInteractable();
  EXPECT_TRUE(IsHeard("Click"));
  // The source hangs under the persistent root and not under the button, so destroying the screen
  // does not cut off the click.
  EXPECT_EQ(click->Source->GetTransform()->Parent(), PersistentRoot::Get());
  world.Run(0.3f);
  // The clip of 0.5 s is still playing at 0.3 s. A second click starts it over on the same source.
  click->Play();
  EXPECT_EQ(click->Source->Time(), 0) << "from its beginning";

  click->GetComponent<Button>()->SetInteractable(false);
  // The source is stopped first, so a sound heard afterwards could come from the call below alone.
  click->Source->Stop();
  click->PlayIfInteractable();
  EXPECT_FALSE(IsHeard("Click"));
  EXPECT_EQ(MenuSoundSet::Get()->Selection()->Clip->Name(), "Selection");
}

TEST(ColorTags, AreCutNotRounded) {
  // 0.5 * 255 = 127.5 is cut to 127, which is 7F. Rounding would give 80.
  EXPECT_EQ(UiColorUtil::ToHex({1, 0.5f, 0}), "FF7F00");
  // A channel outside 0 to 1 would not fit into two hex digits. It throws and is not limited to
  // the range.
  EXPECT_THROW(UiColorUtil::ToHex({1.1f, 0, 0}), IndexError);
  EXPECT_THROW(UiColorUtil::ToHex({0, -0.5f, 0}), IndexError);
}

}  // namespace
