#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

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

}  // namespace game
