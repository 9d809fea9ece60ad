#include "services/config/config_folder.h"

#include <algorithm>

#include "platform/machine/files.h"

namespace game {

const AcceptAllConfigFilter AcceptAllConfigFilter::Instance;

bool ConfigFileFilter::Accept(std::string_view fileName) const {
  constexpr std::string_view base = "config", extension = ".yml";
  if (!fileName.starts_with(base) || !fileName.ends_with(extension)) return false;
  std::string_view variant = fileName.substr(base.size(), fileName.size() - base.size() - extension.size());
  if (variant.empty()) return true;
  if (!tags || variant[0] != '_') return false;
  for (std::size_t start = 1; start <= variant.size();) {
    std::size_t end = std::min(variant.find('_', start), variant.size());
    std::string_view tag = variant.substr(start, end - start);
    if (std::find(tags->begin(), tags->end(), tag) == tags->end()) return false;
    start = end + 1;
  }
  return true;
}

void ConfigMerger::Add(ConfigNode& node, std::string_view fileName, std::shared_ptr<ConfigData> document) {
  if (!document) ThrowNullReference("document");
  int priority = static_cast<int>(std::count(fileName.begin(), fileName.end(), '_'));
  documents[&node].push_back({std::move(document), priority});
}

void ConfigMerger::Apply() {
  ScopeExit done([&] { documents.clear(); });
  for (auto& [node, entries] : documents) {
    std::stable_sort(entries.begin(), entries.end(),
                     [](const ConfigMergeEntry& a, const ConfigMergeEntry& b) { return a.Priority < b.Priority; });
    for (std::size_t i = 1; i < entries.size(); ++i) {
      try {
        entries[0].Data->Merge(*entries[i].Data);
      } catch (const ConfigMergeException& error) {
        throw ConfigMergeException(FormatText("in the folder \"{0}\", {1}", node->Name, error.Message()));
      }
    }
    node->Value = entries[0].Data;
  }
}

std::shared_ptr<ConfigNode> ConfigScanner::Load(const std::filesystem::path& folder, const IConfigFileFilter& accept) {
  filter = &accept;
  root = std::make_shared<ConfigNode>();
  rootPath = std::filesystem::absolute(folder);
  merger = {};
  Scan(rootPath);
  merger.Apply();
  return std::move(root);
}

void ConfigScanner::Scan(const std::filesystem::path& folder) {
  for (const auto& inner : Directory::Folders(folder)) {
    root->GetOrCreateChild(RelativePath(inner));  // also for a folder without files
    Scan(inner);
  }
  for (const auto& file : Directory::Files(folder)) {
    std::string name = file.filename().string();
    if (!filter->Accept(name)) continue;
    try {
      merger.Add(root->GetOrCreateChild(RelativePath(folder)), name,
                 std::dynamic_pointer_cast<ConfigData>(YamlService->Load(file.string())));
    } catch (const std::exception&) {
      throw Error(RelativePath(folder), std::current_exception());
    }
  }
}

std::string ConfigScanner::RelativePath(const std::filesystem::path& folder) const {
  std::string path = folder.string().substr(rootPath.string().size());
  auto first = path.find_first_not_of('/');
  return first == path.npos ? std::string() : path.substr(first, path.find_last_not_of('/') - first + 1);
}

}  // namespace game
