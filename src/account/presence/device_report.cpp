/*
 * Tells the server and the test tools about this run. When a session appears, one system collects
 * the facts about the machine, turns them into JSON and schedules them as an event on the session.
 * The other system keeps no state and writes one or more tagged lines to the output whenever the
 * game reaches a milestone, such as the login, the lobby or a battle. Both react to the same
 * session node, and nothing here fixes which of them goes first.
 */
#include "account/presence/device_report.h"

#include "account/login/login_views.h"
#include "account/login/sign_in.h"
#include "account/login/steam_session.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/session.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/core/json.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/quality.h"
#include "platform/machine/screen.h"
#include "platform/machine/system_info.h"
#include "services/boot/boot_loader.h"
#include "services/crypto/ciphers.h"
#include "services/scene/scene_release.h"
#include "ui/menu/screen_events.h"

namespace game {

namespace {

struct SessionNode : Node {
  Has<SessionComponent> Session;
};

class DeviceReportSystem : public EntityLookup {
 public:
  DeviceReportSystem() { On<&DeviceReportSystem::Report>(); }

  // Runs for a session that is added, so a second session in the same run gets a report of its
  // own.
  void Report(ComponentAddedEvent&, SessionNode& session) {
    DeviceReportEvent report;
    // Building the report reads a file, which can fail with an `IoError`. Other kinds of exception
    // are not caught here.
    try {
      report.Json = ToJson(DeviceReport::OfThisMachine(SteamManager::Initialized() ? DeviceEntryKind::Steam
                                                                                   : DeviceEntryKind::Standalone));
    } catch (const IoError& error) {  // the game can run without the report
      // Returns before the event is scheduled, so that no event with an empty `Json` goes out.
      return Logger->Warn("The device report is not sent: " + error.Message());
    }
    ScheduleEventOnNode(report, session);
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, DeviceReportSystem);

// Test tools follow these lines, so their wording is an interface: whoever changes a text has to
// change the tools that wait for it.
class StatusLineSystem : public EntityLookup {
 public:
  struct LoginNode : Node {
    Has<LoginFormView> Form;
  };
  // Requires the name as well as the user, because `WriteUser` reads both the text and the id.
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<NameTextComponent> Name;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Own;
  };

  // The parameter types of a handler select its event and its nodes. A new handler also needs a
  // line here.
  StatusLineSystem() {
    On<&StatusLineSystem::WriteFacts>();
    On<&StatusLineSystem::Connected>();
    On<&StatusLineSystem::LoginShown>();
    On<&StatusLineSystem::RegistrationShown>();
    On<&StatusLineSystem::LobbyReady>();
    On<&StatusLineSystem::HomeShown>();
    On<&StatusLineSystem::ScreenShown>();
    On<&StatusLineSystem::ViewShown>();
    On<&StatusLineSystem::BattleEntered>();
    On<&StatusLineSystem::BattleLeft>();
    On<&StatusLineSystem::SceneReleased>();
    On<&StatusLineSystem::WriteUser>();
    On<&StatusLineSystem::WriteVehicle>();
  }

  void WriteFacts(BootCompletedEvent&) {
    Write("Device type: {0}", *SystemInfo::DeviceType);
    Write("Graphics device: {0}", *SystemInfo::GraphicsDeviceName);
    Write("Graphics memory: {0} MB", *SystemInfo::GraphicsMemorySize);
    Write("Shader level: {0}", *SystemInfo::GraphicsShaderLevel);
    Write("Operating system: {0}", *SystemInfo::OperatingSystem);
    Write("System memory: {0} MB", *SystemInfo::SystemMemorySize);
    Write("Processor: {0}", *SystemInfo::ProcessorType);
    Write("Processors: {0}", *SystemInfo::ProcessorCount);
  }
  void Connected(ComponentAddedEvent&, SessionNode&) { Write("Connected"); }
  void LoginShown(ComponentAddedEvent&, LoginNode&) { Write("Login"); }
  void RegistrationShown(NoKnownLoginSignal&) { Write("Registration"); }
  void LobbyReady(LobbyReadyEvent&) { Write("Lobby"); }
  void HomeShown(HomeScreenShownEvent&) { Write("Home"); }
  // Has the same form as the line of `ViewShown`, so a reader can tell screens from views by the
  // name alone.
  void ScreenShown(ScreenEvent& event) { Write("{0} shown", ScreenCode(event.Code)); }
  void ViewShown(ViewNameEvent& view) { Write("{0} shown", view.Name); }
  void BattleEntered(ComponentAddedEvent&, BattleNode& battle) {
    // The fixed text has a line of its own, which a tool can match whole without knowing the id.
    Write("Battle");
    Write("Battle id: {0}", battle.Entity->Id());
  }
  void BattleLeft(ComponentRemovedEvent&, BattleNode&) { Write("Battle left"); }
  void SceneReleased(SceneReleaseEvent&) { Write("Scene released"); }
  void WriteUser(ComponentAddedEvent&, UserNode& user) {
    Write("User: {0}", user.Name->Text);
    Write("User id: {0}", user.Entity->Id());
  }
  void WriteVehicle(ComponentAddedEvent&, OwnVehicleNode& vehicle) { Write("Vehicle id: {0}", vehicle.Entity->Id()); }

 private:
  static void Write(std::string_view format, const auto&... values) {
    // The finished text is passed on as a value and not as a format, so braces in a user's name
    // are not taken for placeholders later.
    StatusLine::Write(FormatText(format, values...));
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, StatusLineSystem);

}  // namespace

// On a Mac the content lies inside the data folder, elsewhere beside it. With the data path
// "/games/tank/data" the result is "/games/tank/content/catalogue.json", but on a Mac
// "/games/tank/data/content/catalogue.json".
std::filesystem::path DeviceReport::DigestedFile() {
  const std::filesystem::path data = Application::DataPath();
  return (Application::Platform() == RuntimePlatform::MacPlayer ? data : data.parent_path()) / "content" /
         "catalogue.json";
}

DeviceReport DeviceReport::OfThisMachine(DeviceEntryKind entry) {
  // Designated initializers must keep the order in which `DeviceReport` declares its fields, or
  // this does not compile. The last one reads the whole catalogue into memory for its digest; if
  // that throws, the caller gets no partial report.
  return {.DeviceModel = *SystemInfo::DeviceModel,
          .DeviceName = *SystemInfo::DeviceName,
          .DeviceUniqueId = *SystemInfo::DeviceUniqueIdentifier,
          .DeviceType = ToText(*SystemInfo::DeviceType),
          .GraphicsDeviceName = *SystemInfo::GraphicsDeviceName,
          .GraphicsDeviceVendor = *SystemInfo::GraphicsDeviceVendor,
          .GraphicsDeviceVersion = *SystemInfo::GraphicsDeviceVersion,
          .GraphicsDeviceId = *SystemInfo::GraphicsDeviceID,
          .GraphicsDeviceType = ToText(*SystemInfo::GraphicsDeviceType),
          .GraphicsDeviceVendorId = *SystemInfo::GraphicsDeviceVendorID,
          .GraphicsMemorySize = *SystemInfo::GraphicsMemorySize,
          .GraphicsShaderLevel = *SystemInfo::GraphicsShaderLevel,
          .OperatingSystem = *SystemInfo::OperatingSystem,
          .SystemMemorySize = *SystemInfo::SystemMemorySize,
          .ProcessorType = *SystemInfo::ProcessorType,
          .ProcessorCount = *SystemInfo::ProcessorCount,
          .ProcessorFrequency = *SystemInfo::ProcessorFrequency,
          .SupportsLocationService = *SystemInfo::SupportsLocationService,
          .QualityLevel = QualitySettings::GetQualityLevel(),
          .CurrentResolution = Screen::CurrentResolution().ToText(),
          .Dpi = Screen::Dpi(),
          .EntryKind = ToText(entry),
          .FileDigest = Crypto::ToHex(Crypto::Md5(File::ReadAllBytes(DigestedFile())))};
}

// The tag sets these lines apart from other output: "Login" becomes "[status] Login".
void StatusLine::Write(std::string_view text) { Application::WriteLine(FormatText("{0}{1}", Tag, text)); }

REGISTER(DeviceReportEvent);

}  // namespace game
