#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

class ArchiveReader;
class ConfigNode;
struct IConfigFileFilter;

/// Reads the configuration that the server sends as an archive.
struct ArchiveEntryUtil {
  static inline Injected<IYamlService> Deserializer;

  static std::string StripPrefix(std::string_view key);  // "./a" becomes "a"
  static std::string EntryFolder(std::string_view key);  // "a/b/file.yml" gives "a/b"
  static std::shared_ptr<IConfigNode> ReadEntry(ArchiveReader& archive);
  static std::shared_ptr<ConfigNode> LoadTree(std::span<const std::uint8_t> archive, const IConfigFileFilter& filter);
};

}  // namespace game
