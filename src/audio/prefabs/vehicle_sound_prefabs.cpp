/*
 * Adds the sounds of a vehicle to its hull and turret while these are being built. Most methods
 * put a settings component on the part and give it a prefab, to be instantiated when the sound is
 * needed; `AddPlayer` instead places the sound itself in a child of the part. Prefabs are shared
 * by name between vehicles, so a value that differs between vehicles, such as the engine's tone or
 * the pitch of a shot, has to be part of the name. Most sources go to the group `BattleSounds`,
 * through the helper `Battle`.
 */
#include "audio/battle/driver_sounds.h"
#include "audio/mixing/volume_fades.h"
#include "audio/players/sound_prefabs.h"
#include "audio/prefabs/game_sounds.h"
#include "audio/surroundings/reverb_blend.h"
#include "audio/vehicle/contact_sounds.h"
#include "audio/vehicle/engine_sound.h"
#include "audio/vehicle/engine_sound_driver.h"
#include "audio/vehicle/engine_sound_layers.h"
#include "audio/vehicle/engine_sound_output.h"
#include "audio/vehicle/part_sounds.h"
#include "audio/vehicle/turret_sound.h"
#include "audio/vehicle/vehicle_event_sounds.h"
#include "audio/weapons/charging_sounds.h"
#include "audio/weapons/impact_sounds.h"
#include "audio/weapons/point_sound.h"
#include "audio/weapons/trigger_click.h"
#include "audio/weapons/weapon_sounds.h"

namespace game {

namespace {

// Adds a child with a looping source of 4 seconds and a layer that controls it. The build function
// hands the layer out through the captured variable.
template <class Layer>
Ref<Layer> AddLayer(GameObject& band, const std::string& clip) {
  Ref<Layer> layer;
  band.Child(clip, [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, {clip, 4, GameMixers::Get().BattleSounds, true});
    layer = object.AddComponent<Layer>();
    layer->Source = source;
    object.AddComponent<EngineSoundFilterStrategy>();
  });
  return layer;
}

/// Builds an engine that idles at 750 rpm and reaches 2250 rpm. Recordings that play together have the same pitch.
Ref<GameObject> EnginePrefab(float tone) {
  // Vehicles with the same tone share one engine prefab, and each other tone gets its own.
  return GameObject::Prefab(FormatText("VehicleEngine{0}", tone), [=](GameObject& root) {
    // The root stays inactive and the driver disabled when this function ends, so the code that
    // uses the engine has to switch both on.
    root.SetActive(false);
    EngineSoundDriver& driver = *root.AddComponent<EngineSoundDriver>();
    driver.SetEnabled(false);
    driver.RpmRiseRate = 900;
    driver.RpmFallRate = 700;
    driver.LoadRiseRate = driver.LoadFallRate = 1.5f;
    driver.FadeInTime = 1;
    driver.Tone = tone;
    // The bands lie 750 rpm apart, from idling to the highest speed. The centre also forms the
    // names: 750 gives the child "Band750" with the clips "Engine750OnLoad" and
    // "Engine750OffLoad".
    for (int centre : {750, 1500, 2250}) {
      root.Child("Band" + std::to_string(centre), [&](GameObject& object) {
        Ref<EngineSoundBand> band = object.AddComponent<EngineSoundBand>();
        band->Centre = static_cast<float>(centre);
        std::string name = "Engine" + std::to_string(centre);
        Ref<EngineSoundOnLoadLayer> onLoad = AddLayer<EngineSoundOnLoadLayer>(object, name + "OnLoad");
        // `AddLayer` has put both layers into `BattleSounds`. The on-load layer also gets a pair
        // of groups, of which the secondary one is the group that its source already has.
        onLoad->PrimaryGroup = GameMixers::Get().OwnVehicle;
        onLoad->SecondaryGroup = GameMixers::Get().BattleSounds;
        band->LayerA = onLoad;
        band->LayerB = AddLayer<EngineSoundOffLoadLayer>(object, name + "OffLoad");
        driver.Bands.push_back(band);
      });
    }
  });
}

SoundRecipe Battle(const std::string& clip, float length, bool loop = false) {
  return {clip, length, GameMixers::Get().BattleSounds, loop};
}
// The fade time counts only when the prefab is first built. A later call with the same clip
// returns the existing prefab with its old times.
Ref<GameObject> Loop(const std::string& clip, float fadeTime) {
  return SoundPrefab<SoundPlayer>(Battle(clip, 5, true),
                                  [&](auto& player) { player.FadeInTime = player.FadeOutTime = fadeTime; });
}

void AddContacts(GameObject& hull) {
  VehicleSoundPlayers& sounds = *hull.AddComponent<VehicleSoundPlayers>();
  sounds.LoopMinSq = 1;
  sounds.LoopMaxSq = 100;
  sounds.ImpactMinSq = 4;
  sounds.ImpactMaxSq = 144;
  sounds.FirstLoopPrefab = Loop("RollHard", 0.3f)->GetComponent<SoundPlayer>();
  sounds.SecondLoopPrefab = Loop("RollSoft", 0.3f)->GetComponent<SoundPlayer>();
  sounds.ImpactPrefab = SoundPrefab<SoundPlayer>(Battle("Crash", 1.5f))->GetComponent<SoundPlayer>();

  ImpactSoundSettings& landing = *hull.AddComponent<ImpactSoundSettings>();
  landing.BaseSound = SourcePrefab(Battle("LandSoft", 1));
  landing.AltSound = SourcePrefab(Battle("LandHard", 1));
  // These are bare clips without a source or prefab, each as long as the base sound.
  for (const char* name : {"LandSoft1", "LandSoft2", "LandSoft3"}) landing.Clips.push_back(New<AudioClip>(name, 1.0f));
}

void AddVoice(GameObject& hull) {
  VehicleVoice& voice = *hull.AddComponent<VehicleVoice>();
  for (std::size_t i = 0; i < voice.Slots.size(); ++i) {
    // The index of a slot is the value of its `VehicleSound`, so the values have to run from 0
    // without gaps, and the array needs one slot for each. The name follows from the value too:
    // `Halt` gives "VehicleHalt".
    const auto sound = static_cast<VehicleSound>(i);
    std::string name = "Vehicle" + ToText(sound);
    voice.Slots[i] = hull.AddComponent<SoundSlot>();
    voice.Slots[i]->Prefab = GameObject::Prefab(name, [&](GameObject& object) {
      AddSound(object, Battle(name, 1.2f));
      // This leaves only the build function, not the loop. The other sounds stay in
      // `BattleSounds`, while `Halt` also gets a second group to choose from.
      if (sound != VehicleSound::Halt) return;
      MixerGroupPair& groups = *object.AddComponent<MixerGroupPair>();
      groups.Primary = GameMixers::Get().OwnVehicle;
      groups.Secondary = GameMixers::Get().BattleSounds;
    });
  }
  DriverLoops& loops = *hull.AddComponent<DriverLoops>();
  loops.GhostPrefab = Loop("GhostHum", 0.5f);
  loops.DeathPrefab = Loop("DeathHum", 1);
}

/// Adds reverb, so that a badly damaged vehicle sounds as if heard from inside.
void AddReverb(GameObject& hull) {
  hull.Child("Reverb", [](GameObject& object) {
    Ref<AudioReverbFilter> filter = object.AddComponent<AudioReverbFilter>();
    filter->SetEnabled(false);
    ReverbBlend& blend = *object.AddComponent<ReverbBlend>();
    blend.SetEnabled(false);
    blend.Filter = filter;
    blend.PresetA.DecayTime = 2.5f;
    blend.PresetA.ReverbLevel = 200;
    // The copy gives both presets the same decay time and reverb level. They differ only in
    // `Room`, so blending between them changes nothing but that, from -10000 to -1000.
    blend.PresetB = blend.PresetA;
    blend.PresetA.Room = -10000;  // silent
    blend.PresetB.Room = -1000;
    // The curve is flat at both ends: 0.25 gives about 0.16, and 0.5 gives 0.5. The reverb thus
    // comes and goes without a sudden step.
    blend.CurveIn = blend.CurveOut = AnimationCurve::EaseInOut(0, 0, 1, 1);
  });
}

}  // namespace

// Only the engine depends on `engineTone`. The prefabs for contacts, voice and death are the same
// for every hull.
void GameSounds::AddToHull(GameObject& hull, float engineTone) {
  hull.AddComponent<EngineSoundComponent>()->Prefab = EnginePrefab(engineTone);
  hull.AddComponent<DeathSoundSettings>()->Prefab = SourcePrefab(Battle("VehicleDeath", 2.5f));
  AddContacts(hull);
  AddVoice(hull);
  AddReverb(hull);
}

/// Adds the sounds of a weapon that charges.
static void AddCharge(GameObject& turret) {
  SoundSetSettings& sounds = *turret.AddComponent<SoundSetSettings>();
  auto prefab = [](const char* name, float length) { return SourcePrefab(Battle(name, length))->GetGameObject(); };
  sounds.Charge.Prefab = prefab("Charging", 2);
  sounds.Shot.Prefab = prefab("ChargeShot", 0.8f);
  sounds.Tail.Prefab = prefab("ChargeTail", 1.5f);
  // The fade is disabled at first, so that the volume does not start to fall together with the
  // sound.
  sounds.Drain.Prefab =
      SoundPrefab<VolumeFadeOut>(Battle("Draining", 2), [](VolumeFadeOut& fade) { fade.SetEnabled(false); });
}

void GameSounds::AddToTurret(GameObject& turret) {
  AddCharge(turret);
  turret.AddComponent<PooledSoundSettings>()->Prefab = SourcePrefab(Battle("ModuleActs", 1.2f));
  turret.AddComponent<TriggerClickSettings>()->Prefab =
      SoundPrefab<TrackedSound>({"TriggerClick", 0.4f, GameMixers::Get().InterfaceSounds}, [](TrackedSound& click) {
        // `SoundPrefab` sets only the source of the `TrackedSound`, so the fade needs its own
        // assignment. The source can be read here because `SoundPrefab` assigns it before it calls
        // this function.
        Ref<VolumeFadeOut> fade = click.GetGameObject()->AddComponent<VolumeFadeOut>();
        fade->Source = click.Source;
        fade->Duration = 0.2f;
        fade->SetEnabled(false);
      })->GetComponent<TrackedSound>();
  turret.AddComponent<TurretSoundState>()->Prefab = GameObject::Prefab("TurretSounds", [](GameObject& object) {
    const Ref<AudioMixerGroup>& group = GameMixers::Get().OwnVehicle;
    TurretSounds& sounds = *object.AddComponent<TurretSounds>();
    // Three sources share one object, so looking up an `AudioSource` there would not tell them
    // apart. Each is therefore stored in its own field. Only the middle sound loops.
    sounds.StartSource = AddSound(object, {"TurretStart", 0.5f, group});
    sounds.LoopSource = AddSound(object, {"TurretLoop", 2, group, true});
    sounds.StopSource = AddSound(object, {"TurretStop", 0.4f, group});
  });
}

static Ref<SoundPlayer> AddPlayer(GameObject& part, const SoundRecipe& recipe) {
  const Ref<GameObject> object = part.Child(recipe.Clip);
  const Ref<SoundPlayer> player = object->AddComponent<SoundPlayer>();
  player->Source = AddSound(*object, recipe);
  // The component on the part leads to the player, which sits on a child object.
  part.AddComponent<SoundPlayerComponent>()->Player = player;
  return player;
}
void GameSounds::AddGenerator(GameObject& hull) {
  const Ref<SoundPlayer> hum = AddPlayer(hull, Battle("Generator", 4, true));
  // The hum needs 1.5 seconds to reach full volume and 1 second to fall silent.
  hum->FadeInTime = 1.5f;
  hum->FadeOutTime = 1;
}
// Here the defaults of `SoundPlayer` apply: no fade in, and half a second to fade out.
void GameSounds::AddLoading(GameObject& turret) { AddPlayer(turret, Battle("ShellLoads", 1.4f)); }

void GameSounds::AddShot(GameObject& turret, float pitch) {
  // The pitch is in the name of the prefab, so guns of different pitch get different prefabs,
  // although all use the clip "Shot".
  const Ref<GameObject> shot = GameObject::Prefab(
      FormatText("Shot{0}", pitch), [=](GameObject& object) { AddSound(object, Battle("Shot", 1.2f))->Pitch = pitch; });
  turret.AddComponent<ShotSoundSettings>()->Prefab = shot->GetComponent<AudioSource>();
}

}  // namespace game
