#pragma once

#include "framework/framework.h"
#include "framework/injected.h"

namespace game {

class IConfigProvider;

/// The texts of the error scene.
struct ErrorRecord : Described {
  std::string Title, Message, ButtonText1, ButtonText2, ButtonText3, Extra;
  std::int32_t Seconds = 0;  // until the player can restart the game
  FIELDS(Described, Title, Message, ButtonText1, ButtonText2, ButtonText3, Extra, Seconds)

  static std::optional<ErrorRecord>& Current();  // still exists in the next scene
};

/// Names documents of the configuration. Each has an `ErrorRecord`; missing texts come from the `Default` document.
struct ErrorKeys {
  static constexpr std::string_view Default = "errors/default", Unexpected = "errors/unexpected",
                                    NoConnection = "errors/connection", Unreachable = "errors/unreachable",
                                    Unreadable = "errors/unreadable", Interrupted = "errors/interrupted",
                                    Maintenance = "errors/maintenance", Banned = "errors/banned",
                                    SessionTaken = "errors/session", ServerStopped = "errors/stopped",
                                    Start = "errors/start", Update = "errors/update",
                                    NotUnderstood = "errors/not-understood", FullDisk = "errors/disk",
                                    ConnectionLost = "errors/lost", ReadOnlyFolder = "errors/folder";
};

/// Opens the error scene after an error that ends the game. Only the first error of a run is shown.
struct ErrorReporter {
  static constexpr std::string_view SurviveSwitch = "-survive-errors";  // exceptions are logged, but the game continues

  static bool& Shown();
  static void ShowFatal(std::string_view key, const std::string& subject = {});  // replaces "{0}" in the message
  static void ShowFatalDefault();  // for a lost connection; works without a configuration
  static ErrorRecord TextsFor(std::string_view key);

  static void InstallLogHandler();  // a second call does nothing
  static void OnLogMessage(const std::string& condition, const std::string& stackTrace, LogType type);
  static bool IsIgnoredException(std::string_view condition, std::string_view stackTrace);  // the game continues
  static bool IsServerAtFault(std::string_view condition);  // the game cannot process the server's message
  static bool IsQuietPrefix(std::string_view condition);    // not logged again
  static bool IsQuietMessage(std::string_view condition);

  static inline Injected<IConfigProvider> TextProvider;
};

}  // namespace game
