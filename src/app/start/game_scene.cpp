/*
 * Describes the start scene in code and hands its builder to the scene manager under the first
 * scene name, with the error screen under the second. The builder creates two inactive objects and
 * then the boot object, whose last component, the installer step, receives both. That step
 * activates them at different times, so each component's place decides when it starts to work.
 */
#include "app/scenes/error_screen.h"
#include "app/start/answer_watch.h"
#include "app/start/boot_behaviour.h"
#include "app/start/composition.h"
#include "app/start/game_scene_setup.h"
#include "app/start/server_ready_watchdog.h"
#include "battle/input/input_start.h"
#include "content/assets/catalogue_fetch_step.h"
#include "devtools/console/dev_console.h"
#include "menus/settings/graphics_presets.h"
#include "net/downloads/client_settings_step.h"
#include "net/downloads/remote_config.h"
#include "net/downloads/remote_status_step.h"
#include "services/boot/template_registration.h"
#include "services/config/boot_config.h"
#include "services/config/endpoint_settings.h"
#include "services/config/language_tag.h"
#include "services/scene/scene_names.h"

namespace game {
namespace {

void BuildGameScene() {
  // Stays inactive until `InstallerStep::Run`, so that none of these components starts before the
  // features are installed.
  Ref<GameObject> play = GameObject::Create("Play", [](GameObject& object) {
    object.SetActive(false);
    object.AddComponent<InputBindingsLoader>()->BindingPrefabs = {VehicleBindings(), CameraBindings(), HudBindings()};
    object.AddComponent<GameSceneSetup>();
    // Indexed by quality level: with enough processors, level 3 gets 48 voices.
    object.AddComponent<AudioVoiceSettings>()->RealVoicesByQuality = {24, 32, 32, 48, 64, 64};
    object.AddComponent<ConsolePrefabHolder>()->ConsolePrefab = DevConsole::Prefab();
  });
  // `InstallerStep::Initialize` activates this object earlier than `play`, because the watchdog
  // must register its system before the engine runs.
  Ref<GameObject> installers = GameObject::Create("Installers", [](GameObject& object) {
    object.SetActive(false);
    object.AddComponent<ServerReadyWatchdog>();
    GraphicsSettingsBootstrap::Build(object);
  });
  GameObject::Create("AnswerWatch", [](GameObject& watch) { watch.AddComponent<AnswerWatch>(); });
  GameObject::Create("Boot", [&](GameObject& boot) {
    boot.AddComponent<BootBehaviour>();
    boot.AddComponent<LanguageTagProvider>();
    boot.AddComponent<BootConfig>();
    boot.AddComponent<EndpointSettingsStep>();
    boot.AddComponent<RemoteStatusStep>();
    boot.AddComponent<ClientSettingsStep>();
    boot.AddComponent<RemoteConfigStep>();
    boot.AddComponent<CatalogueFetchStep>();
    boot.AddComponent<TemplateRegistrationModule>();
    Ref<InstallerStep> last = boot.AddComponent<InstallerStep>();
    last->Installers = installers;
    last->Target = play;
  });
}

// Exists only for its initializer, which defines both scenes during static initialisation;
// `SceneNames` must be usable by then.
const bool areDefined = [] {
  SceneManager::Define(SceneNames[0], &BuildGameScene);
  SceneManager::Define(SceneNames[1], &ErrorScreen::BuildScene);
  return true;
}();

}  // namespace
}  // namespace game
