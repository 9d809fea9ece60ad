#pragma once

#include <filesystem>

#include "services/config/config_tree.h"

namespace game {

struct IConfigFileFilter {
  virtual ~IConfigFileFilter() = default;
  virtual bool Accept(std::string_view fileName) const = 0;
};

/// Accepts only "config.yml", or with tags also the variants "config_TAG.yml" and "config_TAG_TAG.yml".
class ConfigFileFilter final : public IConfigFileFilter {
 public:
  explicit ConfigFileFilter(std::optional<std::vector<std::string>> tags = {}) : tags(std::move(tags)) {}
  bool Accept(std::string_view fileName) const override;

 private:
  const std::optional<std::vector<std::string>> tags;
};

struct AcceptAllConfigFilter final : IConfigFileFilter {
  bool Accept(std::string_view fileName) const override { return true; }
  static const AcceptAllConfigFilter Instance;
};

struct ConfigMergeEntry {
  std::shared_ptr<ConfigData> Data;
  int Priority;  // number of '_' in the file's name; higher priorities override lower ones
};

/// Merges the files of each folder into one document.
class ConfigMerger {
 public:
  void Add(ConfigNode& node, std::string_view fileName, std::shared_ptr<ConfigData> document);
  void Apply();

 private:
  OrderedMap<ConfigNode*, std::vector<ConfigMergeEntry>> documents;
};

/// Reads a folder with its subfolders. Start-up loads the folder twice, without and with variants; each file is read
/// only once.
class ConfigScanner {
 public:
  std::shared_ptr<ConfigNode> Load(const std::filesystem::path& folder, const IConfigFileFilter& filter);

  static inline Injected<IYamlService> YamlService;

 private:
  struct Entry {
    std::string Path;
    bool IsFolder;
    ConfigValue Contents = {};  // empty until the file is read
  };
  void Scan();
  std::shared_ptr<ConfigData> Read(Entry& file);
  std::string RelativePath(std::string_view folder) const;  // such as "a/b"; empty for the configuration folder

  std::string rootPath;
  std::vector<Entry> entries;
};

/// Names folders in the working directory. The fallback is used if the preferred folder does not exist.
struct ConfigFolders {
  static constexpr std::string_view Preferred = "config";
  static constexpr std::string_view Fallback = "content/config";
};

struct ConfigFolderMissingException : Error {
  using Error::Error;
};

}  // namespace game
