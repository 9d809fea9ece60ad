#pragma once

#include <filesystem>

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

class ConfigNode;
struct IConfigFileFilter;

enum class ArchiveCompression { None, Gzip, Bzip2 };

struct ArchiveException : Error {  // damaged, truncated, not an archive at all, or with entries that lead elsewhere
  using Error::Error;
};

/// The entries of a gzipped tar archive, one after another.
class ArchiveReader {
 public:
  /// The bytes must outlive the reader. ArchiveException when they unpack to more than `most`.
  explicit ArchiveReader(std::span<const std::uint8_t> bytes,
                         std::size_t most = std::numeric_limits<std::size_t>::max());
  explicit ArchiveReader(const std::filesystem::path& file);
  ~ArchiveReader();

  bool Next();                                    // false after the last one
  const std::string& Key() const { return key; }  // "folder/file.yml"
  bool IsFolder() const;
  bool IsFile() const;                               // links and devices are neither
  std::size_t Read(std::span<std::uint8_t> buffer);  // 0 at the entry's end
  std::string ReadText();                            // all texts of an archive together have at most `MostText` bytes
  static constexpr std::size_t MostText = 4 << 20;

  /// The contents of a plain gzip file; what does not fit is cut off.
  static std::vector<std::uint8_t> Gunzip(std::span<const std::uint8_t> bytes, std::size_t capacity);

 private:
  struct Handle;
  std::unique_ptr<Handle> handle;
  std::string key;
  std::size_t textSize = 0;
};

struct ArchiveUtil {
  using Path = std::filesystem::path;

  /// Writes every file of a gzipped tar archive below the target folder, and nothing outside it. The target changes
  /// only when the whole archive was read: links, absolute paths and paths with too many ".." are refused before.
  static void Extract(const Path& archive, const Path& target);
  static void Extract(std::span<const std::uint8_t> archive, const Path& target);

  static void Pack(const Path& folder, const Path& archive, ArchiveCompression compression,
                   std::function<bool(const Path&)> accept = nullptr);
};

/// What the reader of remote configuration does with entries.
struct ArchiveEntryUtil {
  static inline Injected<IYamlService> Deserializer;

  static std::string StripPrefix(std::string_view key);  // "./a" is "a"
  static std::string EntryFolder(std::string_view key);  // "a/b/file.yml" is "a/b"
  static std::shared_ptr<IConfigNode> ReadEntry(ArchiveReader& archive);
  static std::shared_ptr<ConfigNode> LoadTree(std::span<const std::uint8_t> archive, const IConfigFileFilter& filter);
};

}  // namespace game
