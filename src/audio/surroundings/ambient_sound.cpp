/*
 * Runs the ambience of maps and menus through components and events. A new scene gets an instance
 * of its prefab and a marker that it is wanted; `StartWanted` then plays it and exchanges the
 * marker for the one that it is playing. When the scene goes away, or a battle ends or begins, an
 * `AmbienceEndEvent` leads to `StopPlaying`. Separately, window focus, screens and battles cause a
 * `SoundClarityEvent`, for which `ShowClarity` selects a mixer snapshot. `isBehindScreen` links
 * the two sources of muffling, screens and focus.
 */
#include "audio/mixing/game_mixers.h"
#include "audio/surroundings/ambience.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "services/loop/frame_tickers.h"
#include "services/scene/scene_object_util.h"
#include "ui/menu/screen_events.h"

namespace game {

REGISTER(AmbientSoundSettings);

namespace {

/// Plays the background sound of maps and menus, either clear or muffled.
class AmbientSoundSystem : public EntityLookup {
 public:
  struct SettingsNode : Node {
    Has<AmbientSoundSettings> Settings;
    Has<SceneMixerSettings> Mix;
  };
  struct MapNode : Node {
    Has<MapRootComponent> Place;
  };
  struct MenuNode : Node {
    Has<MenuRootComponent> Place;
  };
  struct WaitingNode : Node {
    Has<AmbientSoundComponent> Ambience;
    Has<AmbienceWantedMarker> IsWanted;
  };
  // Matches a menu whose intro was not played yet. A map has no `MenuRootComponent`, so it never
  // gets an intro.
  struct IntroNode : Node {
    Has<MenuRootComponent> Place;
    Lacks<AmbienceIntroMarker> IsNew;
  };
  struct PlayingNode : Node {
    Has<AmbientSoundComponent> Ambience;
    Has<AmbiencePlayingMarker> IsPlaying;
  };
  struct PlayingMapNode : PlayingNode {
    Has<MapRootComponent> Place;
  };
  struct PlayingMenuNode : PlayingNode {
    Has<MenuRootComponent> Place;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct EndedBattleNode : Node {
    Has<OutcomeRecord> Outcome;
  };

  AmbientSoundSystem() {
    On<&AmbientSoundSystem::SpawnOnMap>();
    On<&AmbientSoundSystem::SpawnInMenu>();
    On<&AmbientSoundSystem::StartWanted>();
    On<&AmbientSoundSystem::StopPlaying>();
    On<&AmbientSoundSystem::StopWithMap>();
    On<&AmbientSoundSystem::StopWithMenu>();
    On<&AmbientSoundSystem::StopAfterBattle>();
    On<&AmbientSoundSystem::StopMenuForBattle>();
    On<&AmbientSoundSystem::ForwardFlag>();
    On<&AmbientSoundSystem::ShowClarity>();
    On<&AmbientSoundSystem::ClearForBattle>();
    On<&AmbientSoundSystem::ClearAtHome>();
    On<&AmbientSoundSystem::MuffleBehindScreens>();
  }

  void SpawnOnMap(ComponentAddedEvent&, MapNode& map, All<SettingsNode> sound) {
    Spawn(map, map.Place->Root, sound->Settings->MapPrefab, *sound);
  }
  void SpawnInMenu(ComponentAddedEvent&, MenuNode& menu, All<SettingsNode> sound) {
    Spawn(menu, menu.Place->Root, sound->Settings->MenuPrefab, *sound);
  }

  /// Starts the ambience of menus with the intro, and the ambience of maps with the loop.
  void StartWanted(ComponentAddedEvent&, WaitingNode& scene, Self<Optional<IntroNode>> intro) {
    if (!scene.Ambience->Controller) return;
    const bool withIntro(intro);
    // The marker stays on the menu, so if its ambience starts again, it starts with the loop.
    if (withIntro) scene.Entity->AddComponentOf<AmbienceIntroMarker>();
    scene.Ambience->Controller->Play(withIntro);
    scene.Entity->RemoveComponentOf<AmbienceWantedMarker>();
    scene.Entity->AddComponentIfAbsent<AmbiencePlayingMarker>();
  }
  /// Detaches the sound from its scene, so that it can fade out even if the scene is destroyed immediately.
  void StopPlaying(AmbienceEndEvent&, PlayingNode& scene) {
    // Without this marker the scene is no longer a `PlayingNode`. A second end event, for example
    // when the map is removed after the battle has ended, then does not reach the sound again.
    scene.Entity->RemoveComponentOf<AmbiencePlayingMarker>();
    const Ref<AmbientSoundController>& controller = scene.Ambience->Controller;
    if (!controller) return;
    // This has to come first, since `DontDestroyOnLoad` works only for objects without a parent.
    controller->GetTransform()->SetParent({});
    Object::DontDestroyOnLoad(controller);
    controller->Stop();
  }
  void StopWithMap(ComponentRemovedEvent&, MapNode& map) { StopAndClear(*map.Entity); }
  void StopWithMenu(ComponentRemovedEvent&, MenuNode& menu) {
    isBehindScreen = false;  // the next menu opens its first screen before its sound starts
    StopAndClear(*menu.Entity);
  }
  void StopAfterBattle(ComponentAddedEvent&, EndedBattleNode&, All<PlayingMapNode> map, All<SettingsNode> sound) {
    NewEventOfType<AmbienceEndEvent>().AttachNode(*map).ScheduleDelayed(sound->Settings->StopDelay);
  }
  void StopMenuForBattle(ComponentAddedEvent&, BattleNode&, All<PlayingMenuNode> menu) {
    ScheduleEventOfTypeOnNode<AmbienceEndEvent>(*menu);
  }

  /// Muffles the sound while the window does not have the focus, but not during a battle. Behind a screen, the sound
  /// stays muffled.
  void ForwardFlag(ApplicationFocusEvent& event, SettingsNode& sound, All<NodeList<BattleNode>> battles) {
    if (!battles.empty() || isBehindScreen) return;
    // The event is sent directly, not through `ScheduleClarity`, which would set `isBehindScreen`.
    // The loss of focus would then count as a screen, and the check above would ignore the return
    // of focus.
    SoundClarityEvent clarity(event.HasFocus);
    ScheduleEventOnNode(clarity, sound);
  }
  void ShowClarity(SoundClarityEvent& event, SettingsNode& sound) {
    const AmbientSoundSettings& settings = *sound.Settings;
    // The time of 0 switches at once, while a new scene blends to the clear snapshot over
    // `TransitionTime`.
    sound.Mix->TransitionTo(event.IsClear ? settings.FirstSnapshot : settings.SecondSnapshot, 0);
  }
  void ClearForBattle(ComponentAddedEvent&, BattleNode&, All<SettingsNode> sound) { ScheduleClarity(*sound, true); }
  void ClearAtHome(HomeScreenShownEvent&, Node&, All<SettingsNode> sound) { ScheduleClarity(*sound, true); }
  void MuffleBehindScreens(ScreenEvent& event, Node&, All<SettingsNode> sound) {
    if (event.Code != 0) ScheduleClarity(*sound, false);
  }

 private:
  static void Spawn(Node& scene, const Ref<GameObject>& root, const Ref<AmbientSoundController>& prefab,
                    SettingsNode& sound) {
    Ref<AmbientSoundController> controller = Object::Instantiate(prefab);
    SceneObjectUtil::AttachAndReset(controller->GetTransform(), root->GetTransform());
    // The controller is stored before the marker is added. The marker completes the `WaitingNode`,
    // and `StartWanted` gives up if it finds no controller.
    scene.Entity->AddComponentOf<AmbientSoundComponent>([&](auto& ambience) { ambience.Controller = controller; });
    scene.Entity->AddComponentIfAbsent<AmbienceWantedMarker>();
    sound.Mix->TransitionTo(sound.Settings->FirstSnapshot, sound.Settings->TransitionTime);
  }
  void StopAndClear(IEntity& scene) {
    // The event has to be scheduled while the scene still has its `AmbientSoundComponent`. Without
    // it, `PlayingNode` would not match, and the sound would not be detached and faded out.
    ScheduleEventOfType<AmbienceEndEvent>(scene);
    // A scene that ends before its sound has started still has this marker.
    scene.RemoveComponentIfPresent<AmbienceWantedMarker>();
    scene.RemoveComponentIfPresent<AmbientSoundComponent>();
  }
  void ScheduleClarity(SettingsNode& sound, bool isClear) {
    // The flag changes immediately, the sound only after `FlagDelay`, 0.2 seconds by default. If
    // the focus returns in between, `ForwardFlag` already knows about the screen and does not
    // clear the sound.
    isBehindScreen = !isClear;
    NewEvent(std::make_shared<SoundClarityEvent>(isClear)).AttachNode(sound).ScheduleDelayed(sound.Settings->FlagDelay);
  }

  bool isBehindScreen = false;  // whether a screen covers the menu
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, AmbientSoundSystem);

}  // namespace game
