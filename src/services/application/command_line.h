#pragma once

#include "framework/framework.h"

namespace game {

struct MissingArgumentException : Error {  // the message is the missing key
  using Error::Error;
};

/// Reads switches such as "-endpoint=eu-1" from the process arguments. The first argument that begins with the key is
/// used.
class CommandLineArgs {
 public:
  using Keys = std::span<const std::string_view>;

  explicit CommandLineArgs(std::vector<std::string> args) : Args(std::move(args)) {}
  static CommandLineArgs OfProcess();

  bool TryGetValue(std::string_view key, std::string& value) const;  // `value` is empty for a switch without a value
  bool Has(std::string_view key) const;
  std::string GetValueOrDefault(std::string_view key, std::string_view fallback) const;
  std::string GetRequired(std::string_view key) const;  // throws MissingArgumentException
  std::vector<std::string> GetList(std::string_view key) const;

  /// Returns the given switches that this process was started with, to pass them on to a new process.
  std::vector<std::string> BuildArguments(Keys keys) const;
  std::string BuildArgumentString(Keys keys) const;  // joined with spaces

  const std::vector<std::string> Args;
};

struct CommandLineKeys {
  static constexpr std::string_view ApplyUpdate = "-apply-update";  // =process id of the old game
  static constexpr std::string_view NoSelfUpdate = "-no-self-update";
  static constexpr std::string_view TargetFolder = "-target-folder";  // =installation to update
  static constexpr std::string_view AfterUpdate = "-after-update";
  static constexpr std::string_view Version = "-update-version";  // =1.2
  static constexpr std::string_view ResetPreferences = "-reset-preferences";
  static constexpr std::string_view EndpointName = "-endpoint";    // =eu-1, or a port on this machine
  static constexpr std::string_view Starter = "-starter";          // =program that starts the game with its server
  static constexpr std::array CarriedKeys{EndpointName, Starter};  // switches that a restart passes on

  static constexpr std::string_view UnpackFolderName = "update";           // inside the temporary folder
  static constexpr std::string_view StatusFileName = "update-status.xml";  // in the installation folder
};

}  // namespace game
