/*
 * Puts the game together from lists that features register under names such as
 * `MenuSceneInstaller.Install`. `InstallerStep::Initialize` runs the lists in a fixed order.
 * `InstallerStep::Run` creates the entities and then adds `NetworkStartup`, which sets up the
 * clock and connects to the server. `Initialize` must come first, so that the systems are in place
 * when entities appear.
 */
#include "app/start/composition.h"

#include "content/assets/catalogue_fetch_step.h"
#include "framework/engine/engine.h"
#include "framework/entities/configured_entities.h"
#include "framework/install.h"
#include "net/clock/server_clock.h"
#include "net/clock/time_sync.h"
#include "net/connection/network_module.h"
#include "net/connection/server_connector.h"
#include "net/downloads/client_settings.h"
#include "net/sharing/server_values.h"
#include "services/config/endpoint_settings.h"

namespace game {
namespace {

struct InstallerLists {
  std::string_view Installer;
  std::vector<std::string_view> Lists;
};

// Installers run from top to bottom, and their lists from left to right. The order inside an
// installer is its own choice: the HUD runs `RegisterSystems` before `Install`, the account the
// other way round. `CreateEntities` is not named here, because `Composition::CreateEntities` adds
// it for each installer.
const std::vector<InstallerLists>& InstallOrder() {
  static const std::vector<InstallerLists> order{
      {"BattleInstaller",
       {"RegisterServices", "RegisterTemplatesA", "RegisterTemplatesB", "Install", "RegisterCoreSystems",
        "RegisterWorldSystems", "RegisterMixedSystems", "RegisterTemplatedSystems", "RegisterLastSystems"}},
      {"NetworkStartup", {"RegisterSystems"}},
      {"GameSceneSetup", {"RegisterTemplates", "RegisterSystems"}},
      {"EffectsInstaller", {"Install"}},
      {"HudInstaller", {"RegisterSystems", "Install"}},
      {"HudFeedInstaller", {"Install"}},
      {"MenuScreensInstaller", {"Install"}},
      {"MenuFlowInstaller", {"Install"}},
      {"MenuSceneInstaller", {"Install"}},
      {"MenuExtrasInstaller", {"Install"}},
      {"NoticesInstaller", {"Install"}},
      {"MenuHandlersInstaller", {"Install"}},
      {"AccountInstaller", {"Install", "RegisterSystems"}},
      {"PlatformServicesInstaller", {"Install"}},
      {"MenuFeaturesInstaller", {"RegisterTemplates", "RegisterSystems", "Install"}},
      {"ExtensionInstaller", {"Install"}},
      {"AudioInstaller", {"Install"}},
      {"ChatInstaller", {"Install"}},
      {"StoreInstaller", {"Install"}},
      {"SettingsInstaller", {"Install"}},
      {"MenuPanelsInstaller", {"Install"}},
      {"PopupFeatureInstaller", {"Install"}},
      {"EntryFeatureInstaller", {"Install"}},
      {"MenuFolderInstaller", {"Install"}},
      {"ModeSelectionInstaller", {"Install"}},
      {"RowListInstaller", {"Install"}},
  };
  return order;
}

/// Installers that are not in `InstallOrder`, because other code runs their lists.
constexpr std::string_view otherInstallers[] = {"BattleTemplatesStep", "CatalogueFetchStep", "LauncherInstaller",
                                                "StartupServicesStep"};

std::string ListName(std::string_view installer, std::string_view list) {
  return std::string(installer) + "." + std::string(list);
}

int PortOf(const ClientSettings& settings) {
  try {
    return ParseInt32(settings.Port);
  } catch (const Error& error) {
    // Throws again with the address of the configuration, so that the message shows where the
    // wrong port comes from. The address is empty if no endpoint is set.
    throw FormatError(FormatText("invalid port of the game server in {0}: {1}",
                                 EndpointSettings::Current() ? EndpointSettings::Current()->DataUrl : "",
                                 error.what()));
  }
}

}  // namespace

void Composition::Install() {
  IEngineService& engine = *Injected<IEngineService>();
  CatalogueFetchStep::RegisterSystems();
  for (const InstallerLists& installer : InstallOrder()) {
    for (std::string_view list : installer.Lists) Installers::Run(ListName(installer.Installer, list), engine);
  }
  // Only logs the forgotten lists. The start goes on without these features.
  for (const std::string& list : ForgottenLists())
    Debug::LogError("Features not installed: no installer runs the list " + list);
}

void Composition::CreateEntities() {
  for (const InstallerLists& installer : InstallOrder()) {
    Installers::Run(ListName(installer.Installer, "CreateEntities"), *Injected<IEngineService>());
  }
}

std::vector<std::string> Composition::ForgottenLists() {
  // Starts with all registered lists and strikes out those that are run. A misspelt
  // `ChatInstaller.Instal` matches nothing and remains in the result.
  std::vector<std::string> forgotten = Installers::Lists();
  // A list without a dot in its name belongs to no installer. Other code can run it.
  std::erase_if(forgotten, [](const std::string& list) { return list.find('.') == list.npos; });
  for (const InstallerLists& installer : InstallOrder()) {
    for (std::string_view list : installer.Lists) std::erase(forgotten, ListName(installer.Installer, list));
    std::erase(forgotten, ListName(installer.Installer, "CreateEntities"));
  }
  for (std::string_view other : otherInstallers) {
    // Compares only the beginning, so one entry covers all lists of an installer, such as
    // `CatalogueFetchStep.RegisterSystems`.
    std::erase_if(forgotten, [&](const std::string& list) { return list.starts_with(other); });
  }
  return forgotten;
}

void BattleTemplatesStep::Register() { Installers::Run("BattleTemplatesStep.Register", *Injected<IEngineService>()); }

void NetworkStartup::Start() {
  auto clock = std::make_shared<ServerClock>();
  ServiceRegistry::Instance().Register<IServerClock>(clock);
  // The listener shares ownership of the clock and starts it with the milliseconds that the server
  // sends. It expects each changed value to be a `ServerTimeValue`.
  ServerValues->Changed.AddListener(
      [clock](const std::shared_ptr<Described>& value) { clock->Start(Cast<ServerTimeValue>(*value).Milliseconds); });
  // The clock, its listener and the codecs must be ready before `Connect`, because the server's
  // messages can arrive from then on.
  NetworkSetup::RegisterGameCodecs(*Protocol);

  const auto& settings = ClientSettings::Current();
  if (!settings) throw InvalidOperationError("the client settings with the game server's address are not loaded");
  GetGameObject()->AddComponent<ServerConnector>()->Connect(settings->Host, {PortOf(*settings)});
}

void InstallerStep::Initialize() {
  Composition::Install();
  // `Installers` is the member of this step here, not the registry that `Composition` uses. Its
  // object is activated only after the systems are installed.
  if (Installers) Installers->SetActive(true);
}

void InstallerStep::Run() {
  Injected<ConfiguredEntityLoader>()->Load();
  Composition::CreateEntities();
  if (Target) Target->SetActive(true);
  // Comes last, because it opens the connection, and the server's first messages should find the
  // entities already created.
  GetGameObject()->AddComponent<NetworkStartup>();
}

}  // namespace game
