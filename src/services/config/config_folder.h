#pragma once

#include <filesystem>

#include "services/config/config_tree.h"

namespace game {

struct IConfigFileFilter {
  virtual ~IConfigFileFilter() = default;
  virtual bool Accept(std::string_view fileName) const = 0;
};

/// Without tags "config.yml" alone; with them also its variants "config_TAG.yml", "config_TAG_TAG.yml" of these tags.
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
  int Priority;  // the number of '_' in the file's name: later ones override
};

/// Joins the files of each folder into its document.
class ConfigMerger {
 public:
  void Add(ConfigNode& node, std::string_view fileName, std::shared_ptr<ConfigData> document);
  void Apply();

 private:
  OrderedMap<ConfigNode*, std::vector<ConfigMergeEntry>> documents;
};

/// Reads a folder with all its folders. Start-up loads the same folder twice, without and then with variants: the
/// second time nothing is read again.
class ConfigScanner {
 public:
  std::shared_ptr<ConfigNode> Load(const std::filesystem::path& folder, const IConfigFileFilter& filter);

  static inline Injected<IYamlService> YamlService;

 private:
  struct Entry {
    std::string Path;
    bool IsFolder;
    ConfigValue Contents = {};  // none: not read yet
  };
  void Scan();
  std::shared_ptr<ConfigData> Read(Entry& file);
  std::string RelativePath(std::string_view folder) const;  // "a/b"; empty for the configuration folder

  std::string rootPath;
  std::vector<Entry> entries;
};

/// Below the working folder; the second one is used when there is no first.
struct ConfigFolders {
  static constexpr std::string_view Preferred = "config";
  static constexpr std::string_view Fallback = "content/config";
};

struct ConfigFolderMissingException : Error {
  using Error::Error;
};

}  // namespace game
