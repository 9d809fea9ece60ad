#pragma once

#include <filesystem>

#include "framework/exceptions.h"
#include "services/boot/simple_load_step.h"
#include "services/config/config_tree.h"

namespace game {

/// Finds documents by their paths. Each result is cached for the rest of the run, also if the document does not exist.
class ConfigRepository final : public IConfigProvider {
 public:
  std::shared_ptr<ConfigNode> Root = std::make_shared<ConfigNode>();

  bool HasConfig(std::string_view path) override { return TryGetConfig(path) != nullptr; }
  std::shared_ptr<IConfigNode> GetConfig(std::string_view path) override;
  std::vector<std::string> ListPaths(std::string_view pattern) override { return ListLeafPaths(pattern); }

  const std::shared_ptr<ConfigData>& TryGetConfig(std::string_view path);
  void CacheAll();
  // The pattern "a/b/*" finds the folders below a/b that have no subfolders.
  std::vector<std::string> ListLeafPaths(std::string_view pattern) const;

  void LoadDefault();  // if there is no folder, keeps `Root` and throws ConfigFolderMissingException
  void LoadFrom(const std::filesystem::path& folder);

 private:
  OrderedMap<std::string, std::shared_ptr<ConfigData>> cache;
};

/// Names the documents of the game's own settings.
struct ConfigPaths {
  static constexpr std::string_view LoggingFile = "logging.xml";  // in the folder of streaming assets
  static constexpr std::string_view Endpoints = "endpoints";
  static constexpr std::string_view Language = "language";
  static constexpr std::string_view Downloads = "downloads";
  static constexpr std::string_view BundleCache = "bundlecache";

  static std::string EnsureUrlScheme(std::string_view text);  // "/a/b" becomes "file:///a/b"
};

/// Registers an empty repository as the configuration.
class ConfigRepositoryStep final : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override;
};

}  // namespace game
