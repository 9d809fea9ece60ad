/*
 * Ends the game with an error scene when something fails for good, and lets the first failure win.
 * Events of the connection, the start and the bundle loader reach ErrorEventsSystem, which passes
 * a document key to ShowFatal, or calls ShowFatalDefault for a lost connection; logged exceptions
 * arrive through OnLogMessage. Both ways set the Shown() flag first, then put the texts into
 * ErrorRecord::Current() and load the error scene, where ErrorScreen reads them. Later failures,
 * such as those that follow from the change of scenes, find the flag set and are not shown.
 * SceneLoader::ResetStatics clears the flag.
 */
#include "app/scenes/error_reporter.h"

#include "account/login/sign_in.h"
#include "app/scenes/scene_loader.h"
#include "content/assets/catalogue_fetch_step.h"
#include "content/bundles/bundle_jobs.h"
#include "framework/system.h"
#include "net/connection/server_connector.h"
#include "net/connection/socket_connection.h"
#include "net/downloads/build_info_events.h"
#include "net/downloads/client_settings_step.h"
#include "net/downloads/remote_config.h"
#include "net/downloads/remote_status_step.h"
#include "platform/machine/application.h"
#include "services/application/command_line.h"
#include "services/boot/boot_loader.h"
#include "services/config/boot_config.h"
#include "services/config/endpoint_settings.h"
#include "services/logging/appender.h"
#include "services/scene/scene_names.h"

namespace game {

namespace {

// isShowing is true while OnLogMessage opens the error scene, and isListening keeps the log
// handler from being added twice.
PerRun<bool> isShowing, isListening;

// Needs no configuration, so it also serves when that is damaged. Extra stays empty, which makes
// ErrorScreen hide the report button. The 999999 seconds are more than eleven days, so in practice
// the restart button stays hidden as well.
ErrorRecord BuiltInRecord() {
  ErrorRecord record;
  record.Title = "Connection lost";
  record.Message = "The game cannot go on. Please check your connection and start it again.";
  record.ButtonText1 = "Restart";
  record.ButtonText2 = "Report";
  record.ButtonText3 = "Quit";
  record.Seconds = 999999;
  return record;
}

// Lays one record over another: an empty text in the overlay keeps the text below it. Seconds has
// no such "missing" value and is taken from the overlay even if it is 0. With 30 seconds below and
// 0 in the overlay, the result is 0, and the restart button appears at once.
ErrorRecord Overlaid(ErrorRecord record, const ErrorRecord& overlay) {
  for (auto text : {&ErrorRecord::Title, &ErrorRecord::Message, &ErrorRecord::ButtonText1, &ErrorRecord::ButtonText2,
                    &ErrorRecord::ButtonText3, &ErrorRecord::Extra}) {
    if (!(overlay.*text).empty()) record.*text = overlay.*text;
  }
  record.Seconds = overlay.Seconds;
  return record;
}

/// Returns the texts in the player's language if the configuration has them.
ErrorRecord RecordOfLostConnection() {
  const ErrorRecord builtIn = BuiltInRecord();
  try {
    if (!ErrorReporter::TextProvider->HasConfig(ErrorKeys::ConnectionLost)) return builtIn;
    ErrorRecord record = Overlaid(builtIn, ErrorReporter::TextsFor(ErrorKeys::Default));
    record = Overlaid(record, ErrorReporter::TextsFor(ErrorKeys::ConnectionLost));
    // The overlays may have brought a web page and another delay. Both go back to the built-in
    // values, so a lost connection hides the report button and holds back the restart button
    // whatever the documents say.
    record.Extra = builtIn.Extra;
    record.Seconds = builtIn.Seconds;
    return record;
  } catch (const std::exception&) {
    return builtIn;
  }
}

// Without the default document the current record stays as it is. OnConfigurationFailed relies on
// this: the plain texts it has stored then reach the screen. If only the document for the key is
// missing, the default texts are used alone.
void ChooseTexts(std::string_view key) {
  IConfigProvider& texts = *ErrorReporter::TextProvider;
  if (!texts.HasConfig(ErrorKeys::Default)) return;
  const ErrorRecord usual = ErrorReporter::TextsFor(ErrorKeys::Default);
  ErrorRecord::Current() = texts.HasConfig(key) ? Overlaid(usual, ErrorReporter::TextsFor(key)) : usual;
}

// Callers set Shown() first. Otherwise the error logged here would pass through OnLogMessage like
// any other and be written to the log a second time.
void OpenErrorScene(std::string_view cause) {
  Debug::LogError(FormatText("The game cannot go on ({0}):\n{1}", cause, Debug::StackTrace()));
  SceneLoader::LoadScene(SceneNames[1]);
}

/// Shows an error when the connection, a step of the start or the loader of bundles fails for good.
class ErrorEventsSystem : public EntityLookup {
 public:
  ErrorEventsSystem() {
    On<&ErrorEventsSystem::OnConnectionLost>();
    On<&ErrorEventsSystem::OnServerMessage>();
    On<&ErrorEventsSystem::OnConfigurationFailed>();
    On<&ErrorEventsSystem::Show<EndpointSettingsFailedEvent, ErrorKeys::Start>>();
    On<&ErrorEventsSystem::Show<ConnectFailedEvent, ErrorKeys::NoConnection>>();
    On<&ErrorEventsSystem::Show<StatusUnreachableEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<ClientSettingsUnreachableEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<ClientSettingsRefusedEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<RemoteConfigRequestEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<BuildInfoFailedEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<CatalogueFailedEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<StatusInvalidEvent, ErrorKeys::Unreadable>>();
    On<&ErrorEventsSystem::Show<ClientSettingsInvalidEvent, ErrorKeys::Unreadable>>();
    On<&ErrorEventsSystem::Show<RemoteConfigEmptyEvent, ErrorKeys::Unreadable>>();
    On<&ErrorEventsSystem::Show<RemoteConfigUnreadableEvent, ErrorKeys::Unreadable>>();
    On<&ErrorEventsSystem::Show<BuildInfoEmptyEvent, ErrorKeys::Unreadable>>();
    On<&ErrorEventsSystem::Show<BuildInfoUnreadableEvent, ErrorKeys::Unreadable>>();
    On<&ErrorEventsSystem::Show<RemoteConfigInterruptedEvent, ErrorKeys::Interrupted>>();
    On<&ErrorEventsSystem::Show<BuildInfoInterruptedEvent, ErrorKeys::Interrupted>>();
    On<&ErrorEventsSystem::Show<BundleFetchFailedEvent, ErrorKeys::Unreachable>>();
    On<&ErrorEventsSystem::Show<BundleFetchInterruptedEvent, ErrorKeys::Interrupted>>();
    On<&ErrorEventsSystem::Show<BundleCacheFullEvent, ErrorKeys::FullDisk>>();
    On<&ErrorEventsSystem::Show<BundleCacheErrorEvent, ErrorKeys::Default>>();
    On<&ErrorEventsSystem::Show<StatusBlockedEvent, ErrorKeys::Maintenance>>();
    On<&ErrorEventsSystem::Show<SessionTakenEvent, ErrorKeys::SessionTaken>>();
    On<&ErrorEventsSystem::Show<ServerStoppedEvent, ErrorKeys::ServerStopped>>();
  }

  // The key is a template argument by reference, so one handler serves many events, and each pair
  // of event and key is a function of its own that On can register. This works because the members
  // of ErrorKeys are static.
  template <class E, const std::string_view& Key>
  void Show(E&) {
    ErrorReporter::ShowFatal(Key);
  }
  void OnConnectionLost(ConnectionLostEvent&) { ErrorReporter::ShowFatalDefault(); }
  void OnConfigurationFailed(BootConfigFailedEvent&) {
    if (!ErrorRecord::Current()) {  // the damaged configuration may contain the texts of errors
      ErrorRecord& plain = ErrorRecord::Current().emplace(BuiltInRecord());
      plain.Title = "The game cannot start";
      plain.Message = "Its configuration is damaged. The log says where.";
    }
    ErrorReporter::ShowFatal(ErrorKeys::Start);
  }
  // Other texts from the server are ignored here.
  void OnServerMessage(ServerMessageEvent& event) {
    if (event.Text == ServerMessageEvent::Maintenance) ErrorReporter::ShowFatal(ErrorKeys::Maintenance);
    if (event.Text == ServerMessageEvent::Banned) ErrorReporter::ShowFatal(ErrorKeys::Banned);
  }
};
// Runs before the other features, because steps of the start can fail before those are installed.
INSTALL("LauncherInstaller.Install", 500, ErrorEventsSystem);
// If two instances of the system receive the same event, the second finds Shown() set and changes
// nothing.
INSTALL("StartupServicesStep.RegisterSystems", 500, ErrorEventsSystem);

class LogCallbackSystem : public EntityLookup {
 public:
  LogCallbackSystem() { On<&LogCallbackSystem::Listen>(); }
  void Listen(BootCompletedEvent&) { ErrorReporter::InstallLogHandler(); }
};
INSTALL("MenuFolderInstaller.Install", 6, LogCallbackSystem);

}  // namespace

std::optional<ErrorRecord>& ErrorRecord::Current() {
  static PerRun<std::optional<ErrorRecord>> current;
  return current;
}

bool& ErrorReporter::Shown() {
  static PerRun<bool> shown;
  return shown;
}

// Returns a copy, so overlaying texts and filling in the subject leave the configuration's own
// object unchanged.
ErrorRecord ErrorReporter::TextsFor(std::string_view key) {
  return *TextProvider->GetConfig(key)->GetObjectOf<ErrorRecord>();
}

void ErrorReporter::ShowFatal(std::string_view key, const std::string& subject) {
  // The flag is set before any text is read. An exception that is logged while the texts are
  // chosen therefore cannot start a second error scene.
  if (std::exchange(Shown(), true)) return;
  try {
    ChooseTexts(key);
    // Without a subject the placeholder is replaced by nothing, so "{0}" does not appear on the
    // screen. There may be no record at all if the default document is missing.
    if (auto& record = ErrorRecord::Current(); record) record->Message = ReplaceAll(record->Message, "{0}", subject);
  } catch (const std::exception&) {  // the configuration may be damaged
    ErrorRecord::Current() = BuiltInRecord();
  }
  OpenErrorScene(key);
}

void ErrorReporter::ShowFatalDefault() {
  if (std::exchange(Shown(), true)) return;
  ErrorRecord::Current() = RecordOfLostConnection();
  OpenErrorScene("no connection");
}

void ErrorReporter::InstallLogHandler() {
  if (!std::exchange(*isListening, true)) Debug::LogMessageReceived().AddListener(&OnLogMessage);
}

void ErrorReporter::OnLogMessage(const std::string& condition, const std::string& stackTrace, LogType type) {
  // Leaves at once when an error is already shown or being opened, which also stops the handler
  // from answering messages that its own work causes.
  if (Shown() || *isShowing || (type != LogType::Exception && type != LogType::Error)) return;
  // Copies the message to the game's own log, unless that log is just writing to the console.
  // Without this check a logged error would come back here and be logged again.
  if (!EngineConsoleAppender::IsWriting() && !IsQuietPrefix(condition) && !IsQuietMessage(condition)) {
    Log::LoggerOf<ErrorReporter>().Format(LogLevel::Error, "{0}\n{1}", condition, stackTrace);
  }
  // From here on only exceptions count; plain errors have been logged and the game goes on. The
  // ignored exceptions are sorted out after the logging, so they still leave a trace.
  if (type != LogType::Exception || IsIgnoredException(condition, stackTrace)) return;
  if (CommandLineArgs::OfProcess().Has(SurviveSwitch) || Application::IsEditor()) return;
  isShowing = true;
  // Resets the flag on every way out, also when ShowFatal throws.
  ScopeExit done([] { isShowing = false; });
  ShowFatal(IsServerAtFault(condition) ? ErrorKeys::NotUnderstood : ErrorKeys::Unexpected);
}

bool ErrorReporter::IsIgnoredException(std::string_view condition, std::string_view stackTrace) {
  return condition.starts_with("IoError") && stackTrace.find("PlayerPrefs") != stackTrace.npos;
}

// Recognises the exception by the start of its logged text. If its name or the format of the code
// changes, the player gets the "unexpected" texts instead.
bool ErrorReporter::IsServerAtFault(std::string_view condition) {
  return condition.starts_with(FormatText("NetworkConnectionException: {0}", ConnectionError::ProcessingFailed));
}

bool ErrorReporter::IsQuietPrefix(std::string_view condition) { return condition.starts_with("The log \""); }

bool ErrorReporter::IsQuietMessage(std::string_view condition) {
  // The class's own name is searched for anywhere in the message, while the other phrases must
  // stand at its start.
  return condition.find("ErrorReporter: ") != condition.npos ||  // written by this class
         condition.starts_with("Shader ") || condition.starts_with("Font ") || condition.starts_with("Audio device ");
}

}  // namespace game
