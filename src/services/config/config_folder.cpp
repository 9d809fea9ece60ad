/*
 * Turns a folder tree into a tree of nodes with one merged document for each folder. ConfigScanner
 * lists the folder once, picks files through the filter and hands a copy of each parsed document
 * to ConfigMerger. Nothing is merged until Apply, which sorts the documents of each node by
 * priority and stores the result in the node.
 */
#include "services/config/config_folder.h"

#include <algorithm>

namespace game {

namespace fs = std::filesystem;

const AcceptAllConfigFilter AcceptAllConfigFilter::Instance;

bool ConfigFileFilter::Accept(std::string_view fileName) const {
  constexpr std::string_view base = "config", extension = ".yml";
  if (!fileName.starts_with(base) || !fileName.ends_with(extension)) return false;
  // The length cannot underflow: "config" contains no dot, so it never overlaps ".yml". For
  // "config_de.yml" the variant is "_de".
  std::string_view variant = fileName.substr(base.size(), fileName.size() - base.size() - extension.size());
  if (variant.empty()) return true;
  if (!tags || variant[0] != '_') return false;
  // Each tag in the name must be known: with the tags "de" and "beta", "config_de_beta.yml" is
  // accepted, but with "de" alone it is refused. The comparison is <= so that the empty tag in
  // "config_.yml" is checked too.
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
  // Gives 0 for "config.yml", 1 for "config_de.yml" and 2 for "config_de_beta.yml".
  int priority = static_cast<int>(std::count(fileName.begin(), fileName.end(), '_'));
  // Keeps only the node's address, so the node must stay alive until Apply.
  documents[&node].push_back({std::move(document), priority});
}

void ConfigMerger::Apply() {
  // Empties the list also when a merge throws.
  ScopeExit done([&] { documents.clear(); });
  for (auto& [node, entries] : documents) {
    // The sort must be stable: files of equal priority keep the order in which they were added.
    // The scanner adds them by path, so a text in "config_b.yml" replaces the one in
    // "config_a.yml".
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

std::shared_ptr<ConfigNode> ConfigScanner::Load(const fs::path& folder, const IConfigFileFilter& filter) {
  // Another Load of the same folder reuses the listing and the parsed files, so changes on disk in
  // between are not seen.
  if (std::string path = fs::absolute(folder).lexically_normal().string(); path != rootPath) {
    rootPath = path;
    Scan();
  }
  auto root = std::make_shared<ConfigNode>();
  ConfigMerger merger;
  for (Entry& entry : entries) {
    std::size_t name = entry.Path.rfind('/') + 1;
    if (entry.IsFolder) {
      root->GetOrCreateChild(RelativePath(entry.Path));  // folders without files are added, too
    } else if (filter.Accept(std::string_view(entry.Path).substr(name))) {
      // With the root "/app/config", the file "/app/config/ui/config.yml" gives "ui". A file
      // directly in the root gives an empty path, for which GetOrCreateChild returns the root
      // node.
      std::string inner = RelativePath(std::string_view(entry.Path).substr(0, name));
      try {
        merger.Add(root->GetOrCreateChild(inner), entry.Path.substr(name), Read(entry));
      } catch (const std::exception&) {
        throw Error(inner, std::current_exception());
      }
    }
  }
  merger.Apply();
  return root;
}

void ConfigScanner::Scan() {
  entries.clear();
  try {
    for (auto& entry : fs::recursive_directory_iterator(rootPath, fs::directory_options::follow_directory_symlink)) {
      entries.push_back({entry.path().string(), entry.is_directory()});
    }
  } catch (const fs::filesystem_error& error) {
    throw IoError(error.what());
  }
  // The iterator's order is unspecified; sorting makes the merge order the same on each run.
  std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.Path < b.Path; });
}

std::shared_ptr<ConfigData> ConfigScanner::Read(Entry& file) {
  if (!file.Contents.Map()) file.Contents = Cast<ConfigData>(*YamlService->Load(file.Path)).Map;
  // A copy, because merging changes the values.
  return ConfigData::Create(std::get<std::shared_ptr<ConfigMap>>(DeepCopy::Copy(file.Contents)));
}

// Expects a path that begins with rootPath, since it cuts off that many characters.
std::string ConfigScanner::RelativePath(std::string_view folder) const {
  return std::string(WithoutSlashes(folder.substr(rootPath.size())));
}

}  // namespace game
