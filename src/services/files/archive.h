#pragma once

#include <filesystem>

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

enum class ArchiveCompression { None, Gzip, Bzip2 };

struct ArchiveException : Error {
  using Error::Error;
};

/// The entries of a tar archive, packed or not, one after another.
class ArchiveReader {
 public:
  explicit ArchiveReader(std::span<const std::uint8_t> bytes);  // they must outlive the reader; ArchiveException
  explicit ArchiveReader(const std::filesystem::path& file);
  ~ArchiveReader();

  bool Next();  // false after the last one; ArchiveException for a damaged or truncated archive
  const std::string& Key() const { return key; }  // "folder/file.yml"
  bool IsFolder() const;
  bool IsFile() const;                               // neither a folder nor a link nor a device
  std::size_t Read(std::span<std::uint8_t> buffer);  // 0 at the entry's end
  std::string ReadText();

 private:
  void Open();
  struct Handle;
  std::unique_ptr<Handle> handle;
  std::string key;
};

/// Archives and folders. Nothing is ever written outside the target folder.
struct ArchiveUtil {
  using Path = std::filesystem::path;

  /// Unpacks a gzipped tar archive. Damaged archives and entries that lead out of the folder are refused before
  /// anything in the target changes.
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
};

}  // namespace game
