/*
 * Turns an archive of configuration files into one tree of nodes, held in memory. Each entry is
 * charged against a depth limit and a memory budget before its contents are parsed. Folders become
 * nodes directly, while accepted files are parsed and collected in a merger, which is applied once
 * after the last entry.
 */
#include "services/files/archive_config.h"

#include <algorithm>

#include "services/config/config_folder.h"
#include "services/config/yaml_text.h"
#include "services/files/archive_reader.h"
#include "services/files/file_transaction.h"

namespace game {

std::string ArchiveEntryUtil::StripPrefix(std::string_view key) {
  return std::string(key.starts_with("./") ? key.substr(2) : key);
}

std::string ArchiveEntryUtil::EntryFolder(std::string_view key) {
  return std::string(WithoutSlashes(std::filesystem::path(key).parent_path().string()));
}

// Adds the entry's name to a parse error. The text is read outside the try block, so an
// ArchiveException from reading keeps its type.
std::shared_ptr<IConfigNode> ArchiveEntryUtil::ReadEntry(ArchiveReader& archive) {
  std::string text = archive.ReadText();
  try {
    return Deserializer->Parse(text);
  } catch (const Error& error) {
    throw Error(archive.Key() + ", " + error.Message());
  }
}

std::shared_ptr<ConfigNode> ArchiveEntryUtil::LoadTree(std::span<const std::uint8_t> bytes,
                                                       const IConfigFileFilter& filter) {
  auto root = std::make_shared<ConfigNode>();
  ConfigMerger merger;
  constexpr std::size_t mostDepth = 64, sizeOfNode = 256, most = 64 << 20;
  std::size_t size = 0;  // approximate bytes in memory
  for (ArchiveReader archive(bytes, most); archive.Next();) {
    std::string key = StripPrefix(archive.Key());
    // The entry "./" stands for the root, which exists already.
    if (key.empty()) continue;
    const std::size_t depth = 1 + static_cast<std::size_t>(std::ranges::count(key, '/'));
    if (depth > mostDepth) throw ArchiveException("a path in the archive is deeper than 64 levels: " + key);
    // Charges 256 bytes for each level, also for entries that the filter rejects: "a/b/c.yml" has
    // 3 levels and costs 768 bytes. This bounds the number of nodes that many small entries can
    // create.
    if ((size += depth * sizeOfNode) > most) throw ArchiveException("the archive is too large for a configuration");
    if (archive.IsFolder()) {
      root->GetOrCreateChild(key);
    } else if (std::filesystem::path name = std::filesystem::path(key).filename();
               archive.IsFile() && filter.Accept(name.string())) {
      // The result is null if the parsed document is not a ConfigData. The merger receives it even
      // then, but nothing is added to the size.
      auto document = std::dynamic_pointer_cast<ConfigData>(ReadEntry(archive));
      if (document) size += SizeOfValue(document->Map);
      merger.Add(root->GetOrCreateChild(EntryFolder(key)), name.stem().string(), std::move(document));
    }
  }
  merger.Apply();
  return root;
}

}  // namespace game
