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
enum class FileShare { None, Read, Write, ReadWrite };  // None: for nobody else, in any process

struct FileInUseError : IoError {  // locked by another program, or by another stream of this one
  using IoError::IoError;
};

/// An open file. Failures are IoError and AccessDeniedError.
class FileStream {
 public:
  FileStream() = default;  // closed
  FileStream(FileStream&& other) noexcept : handle(std::exchange(other.handle, -1)), path(std::move(other.path)) {}
  FileStream& operator=(FileStream&& other) noexcept;
  ~FileStream();

  std::size_t Read(std::span<std::uint8_t> buffer);  // 0 at the end
  void Write(std::span<const std::uint8_t> bytes);
  void Write(std::string_view text);
  void Seek(std::int64_t position) { SetPosition(position); }
  std::int64_t Position() const;
  void SetPosition(std::int64_t position);
  std::int64_t Length() const;
  void SetLength(std::int64_t length);  // reserves the space: fails when the disk is full
  void Flush();                         // to the disk itself
  void Close();
  bool IsOpen() const { return handle >= 0; }

 private:
  friend struct File;
  FileStream(int handle, std::filesystem::path path) : handle(handle), path(std::move(path)) {}
  int handle = -1;
  std::filesystem::path path;
};

/// Failures are IoError and AccessDeniedError.
struct File {
  using Path = std::filesystem::path;

  static bool Exists(const Path& path);  // false for folders
  static std::int64_t Length(const Path& path);
  static void Copy(const Path& from, const Path& to);  // never overwrites
  static void Move(const Path& from, const Path& to);  // fails when the target exists
  static void Delete(const Path& path);                // harmless when there is none
  static void ClearAttributes(const Path& path);       // makes it writable
  static void MakeExecutable(const Path& path);

  static std::vector<std::uint8_t> ReadAllBytes(const Path& path);
  static std::string ReadAllText(const Path& path);  // as UTF-8, without its byte order mark; bad bytes become U+FFFD
  static std::vector<std::string> ReadAllLines(const Path& path);

  /// Replaces the file as a whole: others see the old contents or the new ones.
  static void WriteAllBytes(const Path& path, std::span<const std::uint8_t> bytes);
  static void WriteAllText(const Path& path, std::string_view text);
  static void AppendText(const Path& path, std::string_view text);

  static FileStream Open(const Path& path, FileMode mode, FileShare share = FileShare::ReadWrite);
};

/// Failures are IoError and AccessDeniedError.
struct Directory {
  using Path = std::filesystem::path;

  static bool Exists(const Path& path);
  static void Create(const Path& path);  // with its parents; harmless when it exists
  static std::vector<Path> Files(const Path& path, std::string_view pattern = "*", bool recursive = false);
  static std::vector<Path> Folders(const Path& path, std::string_view pattern = "*", bool recursive = false);
  static void DeleteEmpty(const Path& path);
  static void DeleteTree(const Path& path);  // links go as links
};

}  // namespace platform
