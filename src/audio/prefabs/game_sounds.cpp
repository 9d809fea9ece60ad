/*
 * Creates the entities that hold the mixers, the menu sounds and the battle sounds, and builds the
 * prefabs that their settings refer to. `CreateEntities` starts the work. The menu part builds two
 * ambiences, the battle part a sound bank, field noise, stingers and spoken words. The helpers
 * pass a build function to `GameObject::Prefab` and then fetch the component that the settings
 * need from the result. Prefabs are found by name, so two different sounds must not share one.
 */
#include "audio/prefabs/game_sounds.h"

#include "audio/battle/battle_sound_bank.h"
#include "audio/battle/driver_sounds.h"
#include "audio/battle/field_noise.h"
#include "audio/battle/sound_cleanup.h"
#include "audio/menu/menu_sounds.h"
#include "audio/mixing/mixer_snapshots.h"
#include "audio/players/sound_prefabs.h"
#include "audio/surroundings/ambience.h"
#include "services/boot/engine_access.h"

namespace game {

INSTALL("AudioInstaller.CreateEntities", 500, GameSounds::CreateEntities);

namespace {

Ref<AudioMixerSnapshot> Snapshot(const char* name) { return New<AudioMixerSnapshot>(name); }

template <class Fader>
Ref<Fader> AddFader(GameObject& parent, const SoundRecipe& recipe) {
  // The build function fills this variable through its reference, so `Child` has to run it before
  // returning.
  Ref<Fader> fader;
  parent.Child(recipe.Clip, [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, recipe);
    fader = object.AddComponent<Fader>();
    fader->Source = source;
  });
  return fader;
}

struct AmbienceRecipe {
  std::string Name;
  float IntroLength, LoopLength;  // seconds; 0 for no intro
};
// Builds a root with the controller and two parts: a ground sound, and a "Loop" object with the
// intro, layer and loop faders below it. The target of the main fader is just its own object,
// while that of the loop fader is the whole "Loop" object, player included. The controller removes
// the root once both parts are gone.
Ref<AmbientSoundController> Ambience(const AmbienceRecipe& recipe) {
  const Ref<AudioMixerGroup>& group = GameMixers::Get().Music;
  auto build = [&](GameObject& root) {
    Ref<AmbientSoundController> controller = root.AddComponent<AmbientSoundController>();
    Ref<DestroyingAudioFader> main =
        AddFader<DestroyingAudioFader>(root, {recipe.Name + "Ground", recipe.LoopLength, group, true});
    main->Target = main->GetGameObject();
    controller->MainFader = main;
    root.Child("Loop", [&](GameObject& object) {
      Ref<AmbientLoopPlayer> player = controller->LoopPlayer = object.AddComponent<AmbientLoopPlayer>();
      player->IntroFader = AddFader<SimpleAudioFader>(object, {recipe.Name + "Intro", recipe.IntroLength, group});
      // `AddSound` creates a clip even for a length of 0, but `AmbientLoopPlayer` decides by a
      // null clip whether there is an intro. With the clip cleared, as for "MapAmbience",
      // `Play(true)` starts the loop immediately.
      if (recipe.IntroLength == 0) player->IntroFader->Source->Clip = {};
      player->LayerFader = AddFader<SimpleAudioFader>(object, {recipe.Name + "Layer", recipe.LoopLength, group, true});
      Ref<DestroyingAudioFader> loop =
          AddFader<DestroyingAudioFader>(object, {recipe.Name + "Loop", recipe.LoopLength, group, true});
      loop->Target = object;
      player->LoopFader = loop;
    });
  };
  return GameObject::Prefab(recipe.Name, build)->GetComponent<AmbientSoundController>();
}

// `AmbientSoundSystem` looks for one entity that has both of these components, so they have to
// stay together. The battle entity has mixer settings too, but no `AmbientSoundSettings`, and is
// therefore not matched.
void CreateMenuSound(IEntity& sound) {
  sound.AddComponentOf<SceneMixerSettings>([](auto& mix) {
    mix.Mixer = GameMixers::Get().Menu;
    // The order matters: `AmbientSoundSettings` selects snapshots by index, by default 0 for clear
    // and 1 for muffled sound.
    mix.Snapshots = {Snapshot("Clear"), Snapshot("Muffled")};
  });
  sound.AddComponentOf<AmbientSoundSettings>([](auto& settings) {
    settings.MapPrefab = Ambience({"MapAmbience", 0, 60});
    // The ground sound starts together with the intro. The loop player passes the intro's length,
    // 7.5 seconds, to the fader of the loop, so that the loop follows the intro.
    settings.MenuPrefab = Ambience({"MenuMusic", 7.5f, 90});
  });
}

Ref<AudioFader> Track(const std::string& name, float length) {
  auto build = [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, {name, length, GameMixers::Get().Music, true});
    Ref<DestroyingAudioFader> fader = object.AddComponent<DestroyingAudioFader>();
    fader->Source = source;
    // The target is the object of the track itself, as nothing else belongs to it.
    fader->Target = object;
  };
  return GameObject::Prefab(name, build)->GetComponent<AudioFader>();
}

Ref<BattleSoundBank> Bank() {
  auto build = [](GameObject& object) {
    BattleSoundBank& bank = *object.AddComponent<BattleSoundBank>();
    bank.TimeThreshold = 30;  // the length of the tracks
    auto signal = [](const char* name, float length) {
      return SourcePrefab({name, length, GameMixers::Get().InterfaceSounds});
    };
    bank.RandomSounds = {signal("Greeting1", 1.5f), signal("Greeting2", 1.8f), signal("Greeting3", 1.2f)};
    bank.SingleSound = signal("BattleSignal", 1);
    bank.FirstSound = signal("Victory", 4);
    bank.SecondSound = signal("Defeat", 4);
    // The three lengths have to agree with `TimeThreshold` above, so change them together.
    bank.DefaultTrack = Track("CloseBattleTrack", 30);
    bank.FirstTrack = Track("LeadTrack", 30);
    bank.SecondTrack = Track("BehindTrack", 30);
  };
  return GameObject::Prefab("BattleSoundBank", build)->GetComponent<BattleSoundBank>();
}

Ref<GameObject> StingerPrefab(const char* name, float length) {
  return GameObject::Prefab(name, [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, {name, length, GameMixers::Get().InterfaceSounds});
    Ref<SoundPlayer> player = object.AddComponent<SoundPlayer>();
    player->Source = source;
    // The stinger does not know the source; it reaches it through the player, whose `Source` is
    // set above.
    object.AddComponent<Stinger>()->Player = player;
  });
}

Ref<FieldNoise> Field() {
  auto build = [](GameObject& root) {
    Ref<FieldNoise> noise = root.AddComponent<FieldNoise>();
    auto recipe = [](const char* name) { return SoundRecipe{name, 20, GameMixers::Get().Surroundings, true}; };
    // A fade time is the time for a volume change of 1. With the default limits of 0 and 1, a full
    // fade takes 3 seconds, at a rate of 1/3 per second.
    auto slow = [](SoundPlayer& player) { player.FadeInTime = player.FadeOutTime = 3; };
    // The calm noise is a child inside this prefab and comes with each instance of it. The noises
    // of the two sides are separate prefabs in slots, which have to be spawned before they can
    // play.
    root.Child("Calm", [&](GameObject& object) {
      Ref<AudioSource> source = AddSound(object, recipe("FieldCalm"));
      noise->Calm = object.AddComponent<SoundPlayer>();
      noise->Calm->Source = source;
      slow(*noise->Calm);
    });
    noise->OtherSide = root.AddComponent<PlayerSlot>();
    noise->OtherSide->Prefab = SoundPrefab<SoundPlayer>(recipe("FieldOthers"), slow);
    noise->OwnSide = root.AddComponent<PlayerSlot>();
    noise->OwnSide->Prefab = SoundPrefab<SoundPlayer>(recipe("FieldOwn"), slow);
  };
  return GameObject::Prefab("FieldNoise", build)->GetComponent<FieldNoise>();
}

// A `TrackedSound` destroys its object after playing, so the announcer gets a prefab for each
// word, and every playback needs a new instance.
Ref<TrackedSound> Word(const char* name, float length) {
  return SoundPrefab<TrackedSound>({name, length, GameMixers::Get().InterfaceSounds})->GetComponent<TrackedSound>();
}

void CreateBattleSound(IEntity& sound) {
  sound.AddComponentOf<SceneMixerSettings>([](auto& mix) {
    mix.Mixer = GameMixers::Get().Battle;
    mix.Snapshots = {Snapshot("Driving"), Snapshot("Held"), Snapshot("Loading"), Snapshot("Over")};
    mix.FirstStinger = StingerPrefab("LostStinger", 2);
    mix.SecondStinger = StingerPrefab("BackStinger", 1.5f);
  });
  sound.AddComponentOf<StingerSettings>(
      [](auto& stingers) { stingers.Welcome = StingerPrefab("WelcomeStinger", 3)->GetComponent<Stinger>(); });
  sound.AddComponentOf<SnapshotIndices>();
  sound.AddComponentOf<SnapshotTimings>();
  sound.AddComponentOf<SoundCleanupSettings>();
  sound.AddComponentOf<BattleSoundBankComponent>([](auto& component) { component.Bank = Bank(); });
  sound.AddComponentOf<FieldNoiseSettings>([](auto& settings) { settings.Prefab = Field(); });
  sound.AddComponentOf<TrackedSoundSettings>([](auto& settings) { settings.Delay = 0.3f; });
  sound.AddComponentOf<AnnouncerSounds>([](auto& words) {
    words.Ready = Word("SayReady", 1);
    words.Go = Word("SayGo", 0.8f);
    words.Lost = Word("SayLost", 1.2f);
    words.Back = Word("SayBack", 1);
    words.Score = Word("SayScore", 1);
    words.Over = Word("SayOver", 1.5f);
  });
}

}  // namespace

void GameSounds::CreateEntities() {
  EngineAccess::CreateEntity("Mixers").AddComponentOf<AudioMixerSet>([](auto& mixers) {
    const GameMixers& game = GameMixers::Get();
    mixers.MixerA = game.Battle;
    mixers.MixerB = game.Menu;
    mixers.MixerC = game.Interface;
  });
  CreateMenuSound(EngineAccess::CreateEntity("MenuSound"));
  CreateBattleSound(EngineAccess::CreateEntity("BattleSound"));
  MenuSoundSet::Get();
}

}  // namespace game
