/*
 * Answers lookups by path from a cache in front of the node tree in Root. A path is searched in
 * the tree only the first time, and a missing document is remembered as null. Replacing Root
 * leaves the cache as it is, so paths looked up earlier keep their result. The load methods here
 * read without tags, so they take only the files named "config.yml".
 */
#include "services/config/config_repository.h"

#include "framework/injected.h"
#include "platform/machine/files.h"
#include "services/config/config_folder.h"

namespace game {
namespace {

// Leaves out the slash at the top level, so that paths read "a" and "a/b", the form that lookups
// use.
std::string Join(const std::string& path, const std::string& name) { return path.empty() ? name : path + "/" + name; }

// Visits each parent before its children; the starting node itself is not visited.
template <class Visit>
void Walk(const ConfigNode& node, const std::string& path, const Visit& visit) {
  for (auto& child : node.Children()) {
    std::string childPath = Join(path, child->Name);
    visit(childPath, *child);
    Walk(*child, childPath, visit);
  }
}

std::shared_ptr<ConfigNode> ReadFolder(const std::filesystem::path& folder) {
  return ConfigScanner().Load(folder, ConfigFileFilter());
}

}  // namespace

const std::shared_ptr<ConfigData>& ConfigRepository::TryGetConfig(std::string_view path) {
  if (auto* known = cache.Find(path)) return *known;
  auto node = Root->GetChild(path);
  // A missing node and a node without a document both give null. The path is the key as written,
  // so "a/b" and "/a/b" get separate entries for the same document.
  return cache[std::string(path)] = node ? node->Value : nullptr;
}

std::shared_ptr<IConfigNode> ConfigRepository::GetConfig(std::string_view path) {
  if (auto& document = TryGetConfig(path)) return document;
  throw ConfigNotFoundException(path);
}

void ConfigRepository::CacheAll() {
  Walk(*Root, {}, [&](const std::string& path, ConfigNode& node) {
    if (node.HasValue()) cache.Add(path, node.Value);
  });
}

std::vector<std::string> ConfigRepository::ListLeafPaths(std::string_view pattern) const {
  std::vector<std::string> paths;
  if (!pattern.ends_with("/*")) return paths;
  std::string start(pattern.substr(0, pattern.size() - 2));
  if (auto node = Root->GetChild(start)) {
    Walk(*node, start, [&](const std::string& path, ConfigNode& child) {
      if (child.Children().empty()) paths.push_back(path);
    });
  }
  return paths;
}

void ConfigRepository::LoadDefault() {
  // The first folder that exists wins; the two are not merged.
  for (std::filesystem::path folder : {ConfigFolders::Preferred, ConfigFolders::Fallback}) {
    if (Directory::Exists(folder)) {
      Root = ReadFolder(folder);
      return;
    }
  }
  throw ConfigFolderMissingException(FormatText("no configuration found: neither the folder {0} nor {1} exists",
                                                ConfigFolders::Preferred, ConfigFolders::Fallback));
}

void ConfigRepository::LoadFrom(const std::filesystem::path& folder) {
  if (!Directory::Exists(folder)) {
    throw ConfigFolderMissingException(FormatText("the configuration folder {0} does not exist", folder.string()));
  }
  Root = ReadFolder(folder);
}

std::string ConfigPaths::EnsureUrlScheme(std::string_view text) {
  for (std::string_view scheme : {"http://", "file://", "https://"}) {
    if (text.find(scheme) != text.npos) return std::string(text);
  }
  return "file://" + std::string(text);
}

void ConfigRepositoryStep::Run() {
  // Root must be filled before the first lookup, because a path that is not found is remembered as
  // missing.
  ServiceRegistry::Instance().Register<IConfigProvider>(std::make_shared<ConfigRepository>());
}

}  // namespace game
