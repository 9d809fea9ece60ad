#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

class ArchiveReader;
class ConfigNode;
struct IConfigFileFilter;

/// What the reader of remote configuration does with entries.
struct ArchiveEntryUtil {
  static inline Injected<IYamlService> Deserializer;

  static std::string StripPrefix(std::string_view key);  // "./a" is "a"
  static std::string EntryFolder(std::string_view key);  // "a/b/file.yml" is "a/b"
  static std::shared_ptr<IConfigNode> ReadEntry(ArchiveReader& archive);
  static std::shared_ptr<ConfigNode> LoadTree(std::span<const std::uint8_t> archive, const IConfigFileFilter& filter);
};

}  // namespace game
