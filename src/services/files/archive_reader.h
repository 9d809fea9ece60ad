#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

struct ArchiveException : Error {  // the archive is damaged, truncated or has unsafe entries
  using Error::Error;
};

/// Reads the entries of a gzipped tar archive, one after another.
class ArchiveReader {
 public:
  /// Throws ArchiveException if the archive unpacks to more than `most` bytes. The bytes must outlive the reader.
  explicit ArchiveReader(std::span<const std::uint8_t> bytes,
                         std::size_t most = std::numeric_limits<std::size_t>::max());
  explicit ArchiveReader(const std::filesystem::path& file);
  ~ArchiveReader();

  bool Next();                                    // false after the last one
  const std::string& Key() const { return key; }  // "folder/file.yml"
  bool IsFolder() const;
  bool IsFile() const;                               // false for links and devices
  std::size_t Read(std::span<std::uint8_t> buffer);  // 0 at the end of the entry
  std::string ReadText();                            // throws after `MostText` bytes of text in one archive
  static constexpr std::size_t MostText = 4 << 20;

  /// Unpacks a plain gzip file. Contents beyond `capacity` are cut off.
  static std::vector<std::uint8_t> Gunzip(std::span<const std::uint8_t> bytes, std::size_t capacity);

 private:
  struct Handle;
  std::unique_ptr<Handle> handle;
  std::string key;
  std::size_t textSize = 0;
};

}  // namespace game
