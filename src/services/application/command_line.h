#pragma once

#include "framework/framework.h"

namespace game {

struct MissingArgumentException : Error {  // its text is the key
  using Error::Error;
};

/// Switches among the process arguments: "-endpoint=eu-1". The first argument that begins with a key counts.
class CommandLineArgs {
 public:
  using Keys = std::span<const std::string_view>;

  explicit CommandLineArgs(std::vector<std::string> args) : Args(std::move(args)) {}
  static CommandLineArgs OfProcess();

  bool TryGetValue(std::string_view key, std::string& value) const;  // empty for a switch without one
  bool Has(std::string_view key) const;
  std::string GetValueOrDefault(std::string_view key, std::string_view fallback) const;
  std::string GetRequired(std::string_view key) const;  // MissingArgumentException
  std::vector<std::string> GetList(std::string_view key) const;

  /// Those of the switches that are present, to start the program anew with them.
  std::vector<std::string> BuildArguments(Keys keys) const;
  std::string BuildArgumentString(Keys keys) const;  // as one text

  const std::vector<std::string> Args;
};

struct CommandLineKeys {
  static constexpr std::string_view ApplyUpdate = "-apply-update";  // =process id of the old game
  static constexpr std::string_view NoSelfUpdate = "-no-self-update";
  static constexpr std::string_view TargetFolder = "-target-folder";  // =installation to update
  static constexpr std::string_view AfterUpdate = "-after-update";
  static constexpr std::string_view Version = "-update-version";  // =1.2
  static constexpr std::string_view ResetPreferences = "-reset-preferences";
  static constexpr std::string_view EndpointName = "-endpoint";    // =eu-1, or a port of this machine
  static constexpr std::string_view Starter = "-starter";          // =program that starts the game with its server
  static constexpr std::array CarriedKeys{EndpointName, Starter};  // a restart keeps these

  static constexpr std::string_view UnpackFolderName = "update";           // below the temporary folder
  static constexpr std::string_view StatusFileName = "update-status.xml";  // in the installation folder
};

}  // namespace game
