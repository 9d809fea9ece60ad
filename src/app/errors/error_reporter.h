#pragma once

#include "framework/framework.h"
#include "framework/injected.h"

namespace game {

class IConfigProvider;

/// What the error scene says.
struct ErrorRecord : Described {
  std::string Title, Message, ButtonText1, ButtonText2, ButtonText3, Extra;
  std::int32_t Seconds = 0;  // until the game can be started again
  FIELDS(Described, Title, Message, ButtonText1, ButtonText2, ButtonText3, Extra, Seconds)

  static std::optional<ErrorRecord>& Current();  // outlives the scene
};

/// Documents of the configuration, each with an `ErrorRecord`. Texts that one lacks are those of the first.
struct ErrorKeys {
  static constexpr std::string_view Default = "errors/default", Unexpected = "errors/unexpected",
                                    NoConnection = "errors/connection", Unreachable = "errors/unreachable",
                                    Unreadable = "errors/unreadable", Interrupted = "errors/interrupted",
                                    Maintenance = "errors/maintenance", Banned = "errors/banned",
                                    SessionTaken = "errors/session", ServerStopped = "errors/stopped",
                                    Start = "errors/start", Update = "errors/update",
                                    NotUnderstood = "errors/not-understood", FullDisk = "errors/disk",
                                    ConnectionLost = "errors/lost";
};

/// Ends the game's scene after an error that it cannot survive, once per run.
struct ErrorReporter {
  static constexpr std::string_view SurviveSwitch = "-survive-errors";  // exceptions are only logged

  static bool& Shown();
  static void ShowFatal(std::string_view key);
  static void ShowFatalDefault();  // the connection is lost; needs no configuration
  static ErrorRecord TextsFor(std::string_view key);

  static void InstallLogHandler();  // a second call does nothing
  static void OnLogMessage(const std::string& condition, const std::string& stackTrace, LogType type);
  static bool IsIgnoredException(std::string_view condition, std::string_view stackTrace);  // the game goes on
  static bool IsServerAtFault(std::string_view condition);  // the game cannot carry out what has come
  static bool IsQuietPrefix(std::string_view condition);    // not worth a record
  static bool IsQuietMessage(std::string_view condition);

  static inline Injected<IConfigProvider> TextProvider;
};

}  // namespace game
