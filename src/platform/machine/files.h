#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/errors.h"

namespace platform {

enum class FileMode { CreateNew = 1, Create, Open, OpenOrCreate, Truncate, Append };
enum class FileShare { None, Read, Write, ReadWrite };  // None: no other stream may open the file, in any process

struct FileInUseError : IoError {  // the file is locked by another program or stream
  using IoError::IoError;
};

/// Represents an open file. Failures throw IoError or AccessDeniedError.
class FileStream {
 public:
  FileStream() = default;  // closed
  FileStream(FileStream&& other) noexcept : handle(std::exchange(other.handle, -1)), path(std::move(other.path)) {}
  FileStream& operator=(FileStream&& other) noexcept;
  ~FileStream();

  std::size_t Read(std::span<std::uint8_t> buffer);  // returns 0 at the end of the file
  void Write(std::span<const std::uint8_t> bytes);
  void Write(std::string_view text);
  void Seek(std::int64_t position) { SetPosition(position); }
  std::int64_t Position() const;
  void SetPosition(std::int64_t position);
  std::int64_t Length() const;
  void SetLength(std::int64_t length);  // reserves disk space; throws if the disk is full
  void Flush();                         // writes to the disk, not only to its cache
  void Close();
  bool IsOpen() const { return handle >= 0; }

 private:
  friend struct File;
  FileStream(int handle, std::filesystem::path path) : handle(handle), path(std::move(path)) {}
  int handle = -1;
  std::filesystem::path path;
};

/// Reads, writes and moves files. Failures throw IoError or AccessDeniedError.
struct File {
  using Path = std::filesystem::path;

  static bool Exists(const Path& path);  // false for folders
  static std::int64_t Length(const Path& path);
  static void Copy(const Path& from, const Path& to);  // throws if `to` exists
  static void Move(const Path& from, const Path& to);  // throws if `to` exists
  static void Delete(const Path& path);                // does nothing if the file does not exist
  static void ClearAttributes(const Path& path);       // makes the file writable
  static void MakeExecutable(const Path& path);

  static std::vector<std::uint8_t> ReadAllBytes(const Path& path);
  static std::string ReadAllText(const Path& path);  // UTF-8 without a byte order mark; invalid bytes become U+FFFD
  static std::vector<std::string> ReadAllLines(const Path& path);

  /// Replaces the whole file at once: other programs see either the old or the new contents.
  static void WriteAllBytes(const Path& path, std::span<const std::uint8_t> bytes);
  static void WriteAllText(const Path& path, std::string_view text);
  static void AppendText(const Path& path, std::string_view text);

  static FileStream Open(const Path& path, FileMode mode, FileShare share = FileShare::ReadWrite);
};

/// Lists, creates and deletes folders. Failures throw IoError or AccessDeniedError.
struct Directory {
  using Path = std::filesystem::path;

  static bool Exists(const Path& path);
  static void Create(const Path& path);  // also creates the parents; does nothing if the folder exists
  static std::vector<Path> Files(const Path& path, std::string_view pattern = "*", bool recursive = false);
  static std::vector<Path> Folders(const Path& path, std::string_view pattern = "*", bool recursive = false);
  static void DeleteEmpty(const Path& path);
  static void DeleteTree(const Path& path);  // deletes links, but not their targets
};

}  // namespace platform
