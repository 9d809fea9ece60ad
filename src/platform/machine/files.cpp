/*
 * Reads, writes, moves and lists files through system calls and std::filesystem, and turns their
 * errors into exceptions that name the path. System calls mostly run through Check and library
 * calls through Translated; both end in Fail, which picks the exception class. File::Open gives a
 * stream its mode and its lock, and the methods for whole files build on it. A FileStream owns its
 * handle, so closing or destroying it also gives up the lock. WriteAllBytes instead fills a new
 * file next to the target and renames it over the target.
 */
#include "platform/machine/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <system_error>

#include "platform/machine/wildcard.h"

namespace platform {
namespace {

using Path = std::filesystem::path;

[[noreturn]] void Fail(const Path& path, int error) {
  std::string text = path.string() + ": " + std::system_category().message(error);
  switch (error) {
    case EACCES:
    case EPERM:
    case EROFS:
    case EISDIR:
      throw AccessDeniedError(text);
    case EWOULDBLOCK:
      throw FileInUseError(path.string() + " is in use");
    default:
      throw IoError(text);
  }
}

// The call must report failure by a negative result and errno. Functions that return their error
// number, such as posix_fallocate, cannot be used here.
template <class Call>
auto Check(const Path& path, const Call& call) {  // repeats a call that a signal has interrupted
  for (;;) {
    auto result = call();
    if (result >= 0) return result;
    if (errno != EINTR) Fail(path, errno);
  }
}

// For operations with two paths, the exception names the first.
template <class Call>
auto Translated(const Call& call) {
  try {
    return call();
  } catch (const std::filesystem::filesystem_error& error) {
    Fail(error.path1(), error.code().value());
  }
}

struct stat StatusOf(int handle, const Path& path) {
  struct stat status;
  Check(path, [&] { return fstat(handle, &status); });
  return status;
}

void SetMode(const Path& path, std::filesystem::perms added) {
  Translated([&] { std::filesystem::permissions(path, added, std::filesystem::perm_options::add); });
}

// The pattern is compared with the last part of the path only, and does not limit the recursion:
// files in folders that do not match are found too.
std::vector<Path> List(const Path& folder, std::string_view pattern, bool recursive, bool folders) {
  std::vector<Path> found;
  Translated([&] {
    auto take = [&](const std::filesystem::directory_entry& entry) {
      // With an error code, a link without a target counts as a file instead of ending the whole
      // listing with an exception.
      std::error_code dangling;
      if (entry.is_directory(dangling) == folders && MatchesWildcard(entry.path().filename().string(), pattern))
        found.push_back(entry.path());
    };
    if (recursive) {
      for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) take(entry);
    } else {
      for (auto& entry : std::filesystem::directory_iterator(folder)) take(entry);
    }
  });
  // The system returns entries in no particular order; sorting makes the result repeatable.
  std::sort(found.begin(), found.end());
  return found;
}

template <class Unit>
std::string FromUnits(std::string_view bytes, bool bigEnd) {  // decodes UTF-16 or UTF-32
  std::string text;
  char32_t high = 0;  // first half of a surrogate pair
  for (std::size_t at = 0; at + sizeof(Unit) <= bytes.size(); at += sizeof(Unit)) {
    char32_t unit = 0;
    for (std::size_t i = 0; i < sizeof(Unit); ++i) {
      // Takes the most significant byte first. The little-endian bytes 3D D8 are read from the
      // back and give 0xD83D.
      unit = unit << 8 | static_cast<unsigned char>(bytes[at + (bigEnd ? i : sizeof(Unit) - 1 - i)]);
    }
    bool isLow = unit >= 0xDC00 && unit < 0xE000;
    if (high && isLow) {
      // Each half carries ten bits. 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
      text += ToText(static_cast<char32_t>(0x10000 + ((high - 0xD800) << 10) + (unit - 0xDC00)));
      high = 0;
      continue;
    }
    // A first half without its second half becomes one U+FFFD; the current unit is then decoded on
    // its own.
    if (std::exchange(high, 0)) text += ToText(U'\uFFFD');
    if (sizeof(Unit) == 2 && unit >= 0xD800 && unit < 0xDC00) {
      high = unit;
    } else {
      text += ToText(isLow || unit > 0x10FFFF ? U'\uFFFD' : unit);
    }
  }
  // The text ended within a pair or within a unit. Three bytes of UTF-16 give one unit and one
  // U+FFFD.
  if (high || bytes.size() % sizeof(Unit)) text += ToText(U'\uFFFD');
  return text;
}

std::string Repaired(std::string_view bytes) {  // replaces invalid bytes by U+FFFD
  std::string text;
  text.reserve(bytes.size());
  while (!bytes.empty()) {
    // Bytes from 0x80 on are negative as signed char. The ASCII run before them is copied in one
    // piece.
    auto special = std::find_if(bytes.begin(), bytes.end(), [](char c) { return static_cast<signed char>(c) < 0; });
    text.append(bytes.begin(), special);
    bytes.remove_prefix(special - bytes.begin());
    // NextCharacter has to shorten `bytes`, otherwise this loop would not end.
    if (!bytes.empty()) text += ToText(NextCharacter(bytes));
  }
  return text;
}

}  // namespace

FileStream& FileStream::operator=(FileStream&& other) noexcept {
  // The old handle moves to `other` and is closed when that object is destroyed.
  std::swap(handle, other.handle);
  std::swap(path, other.path);
  return *this;
}

FileStream::~FileStream() { Close(); }

void FileStream::Close() {
  // Resets the handle, so that a second Close or the destructor cannot close a number that the
  // system has given to another file since.
  if (IsOpen()) close(std::exchange(handle, -1));
}

// Can return fewer bytes than the buffer holds before the end is reached, so callers must repeat
// it. An empty buffer also gives 0.
std::size_t FileStream::Read(std::span<std::uint8_t> buffer) {
  return Check(path, [&] { return read(handle, buffer.data(), buffer.size()); });
}

void FileStream::Write(std::span<const std::uint8_t> bytes) {
  while (!bytes.empty()) {
    // The system may accept only a part. If it takes 4 of 10 bytes, the next round continues with
    // the other 6.
    bytes = bytes.subspan(Check(path, [&] { return write(handle, bytes.data(), bytes.size()); }));
  }
}

void FileStream::Write(std::string_view text) {
  Write(std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size()));
}

std::int64_t FileStream::Position() const {
  return Check(path, [&] { return lseek(handle, 0, SEEK_CUR); });
}

void FileStream::SetPosition(std::int64_t position) {
  Check(path, [&] { return lseek(handle, position, SEEK_SET); });
}

std::int64_t FileStream::Length() const { return StatusOf(handle, path).st_size; }

void FileStream::SetLength(std::int64_t length) {
  if (length > Length()) {
    // Returns its error instead of setting errno. ftruncate could also grow the file, but without
    // reserving the space.
    if (int error = posix_fallocate(handle, 0, length)) Fail(path, error);
  } else {
    Check(path, [&] { return ftruncate(handle, length); });
  }
  // Shortening does not move the position. From position 100 in a file cut to 40, the next write
  // would leave a gap of zeros.
  if (Position() > length) SetPosition(length);
}

void FileStream::Flush() {
  Check(path, [&] { return fsync(handle); });
}

FileStream File::Open(const Path& path, FileMode mode, FileShare share) {
  int flags = O_RDWR | O_CLOEXEC;
  if (mode != FileMode::Open && mode != FileMode::Truncate) flags |= O_CREAT;
  if (mode == FileMode::CreateNew) flags |= O_EXCL;
  // The system then puts each write at the current end, even if another process has appended in
  // the meantime.
  if (mode == FileMode::Append) flags |= O_APPEND;
  int handle = open(path.c_str(), flags, 0666);
  // Files that may only be read, or programs that are running, can still be opened for reading.
  // Writing to such a stream fails.
  if (handle < 0 && mode == FileMode::Open && (errno == EACCES || errno == EROFS || errno == ETXTBSY)) {
    handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  }
  if (handle < 0) Fail(path, errno);
  // Owns the handle from here on, so that a refused lock below closes it again.
  FileStream stream(handle, path);

  // Each stream locks its file, so that FileShare::None also refuses files that are already open. On a file system
  // without locks, the file is opened without one.
  if (flock(handle, (share == FileShare::None ? LOCK_EX : LOCK_SH) | LOCK_NB) < 0 && errno == EWOULDBLOCK) {
    Fail(path, errno);
  }
  // Only empties the file once the lock has been tried. O_TRUNC in the flags would destroy the
  // contents of a file that is then refused as in use.
  if (mode == FileMode::Create || mode == FileMode::Truncate) stream.SetLength(0);
  if (mode == FileMode::Append) stream.SetPosition(stream.Length());
  return stream;
}

bool File::Exists(const Path& path) {
  std::error_code none;
  auto status = std::filesystem::status(path, none);
  return std::filesystem::exists(status) && !std::filesystem::is_directory(status);
}

std::int64_t File::Length(const Path& path) {
  return Translated([&] { return static_cast<std::int64_t>(std::filesystem::file_size(path)); });
}

void File::Copy(const Path& from, const Path& to) {
  FileStream source = Open(from, FileMode::Open);
  auto mode = StatusOf(source.handle, from).st_mode;
  // Stays outside the try block: if the target already exists, this throws and the handler must
  // not delete that file.
  FileStream target = Open(to, FileMode::CreateNew);
  try {
    std::vector<std::uint8_t> buffer(1 << 18);
    while (std::size_t count = source.Read(buffer)) target.Write(std::span(buffer.data(), count));
    // Sets the permissions exactly, because the umask applies when a file is created. The mask
    // drops special bits such as set-user-ID.
    Check(to, [&] { return fchmod(target.handle, mode & 0777); });
  } catch (...) {
    unlink(to.c_str());
    throw;
  }
}

void File::Move(const Path& from, const Path& to) {
  if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return;
  // A rename cannot cross file systems. The source is only deleted after a complete copy.
  if (errno == EXDEV) {
    Copy(from, to);
    return Delete(from);
  }
  if (errno != EINVAL) Fail(errno == EEXIST ? to : from, errno);
  // Like the call above, link fails if the target exists, where a plain rename would replace it.
  // For a moment the file has both names.
  Check(to, [&] { return link(from.c_str(), to.c_str()); });  // for file systems that do not support RENAME_NOREPLACE
  Delete(from);
}

void File::Delete(const Path& path) {
  if (unlink(path.c_str()) < 0 && errno != ENOENT) Fail(path, errno);
}

void File::ClearAttributes(const Path& path) { SetMode(path, std::filesystem::perms::owner_write); }

void File::MakeExecutable(const Path& path) {
  using std::filesystem::perms;
  SetMode(path, perms::owner_exec | perms::group_exec | perms::others_exec);
}

std::vector<std::uint8_t> File::ReadAllBytes(const Path& path) {
  FileStream stream = Open(path, FileMode::Open);
  std::vector<std::uint8_t> bytes(stream.Length());
  std::size_t length = 0;
  for (;;) {  // some files are longer than their reported length
    // A read into no space returns 0 and would look like the end. A file of 10 bytes fills the
    // buffer, which grows to 4106; the next read returns 0 and the size goes back to 10.
    if (length == bytes.size()) bytes.resize(length + 4096);
    std::size_t count = stream.Read(std::span(bytes).subspan(length));
    if (count == 0) break;
    length += count;
  }
  bytes.resize(length);
  return bytes;
}

std::string File::ReadAllText(const Path& path) {
  auto bytes = ReadAllBytes(path);
  std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  using namespace std::string_view_literals;
  if (text.starts_with("\xEF\xBB\xBF")) return Repaired(text.substr(3));
  // Must come before the UTF-16 test, because this mark starts with the same two bytes. The suffix
  // keeps the null characters in the literal.
  if (text.starts_with("\xFF\xFE\0\0"sv)) return FromUnits<char32_t>(text.substr(4), false);
  if (text.starts_with("\0\0\xFE\xFF"sv)) return FromUnits<char32_t>(text.substr(4), true);
  if (text.starts_with("\xFF\xFE")) return FromUnits<char16_t>(text.substr(2), false);
  if (text.starts_with("\xFE\xFF")) return FromUnits<char16_t>(text.substr(2), true);
  return Repaired(text);
}

std::vector<std::string> File::ReadAllLines(const Path& path) {
  std::vector<std::string> lines;
  std::string text = ReadAllText(path);
  for (std::string_view rest = text; !rest.empty();) {
    std::size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    lines.emplace_back(rest.substr(0, end));
    rest.remove_prefix(end);
    // Skips one line break, or nothing at the end of the text. "a\r\n\nb\n" gives "a", "" and "b":
    // the last break adds no empty line.
    rest.remove_prefix(rest.starts_with("\r\n") ? 2 : std::min<std::size_t>(1, rest.size()));
  }
  return lines;
}

void File::WriteAllBytes(const Path& path, std::span<const std::uint8_t> bytes) {
  // Follows links, so that the file is replaced and not the link.
  Path target = Translated([&] { return std::filesystem::weakly_canonical(path); });
  FileStream old;  // its shared lock prevents exclusive locks until the end
  mode_t mode = 0;
  if (std::error_code none; std::filesystem::exists(target, none)) {
    old = Open(target, FileMode::Open);
    mode = StatusOf(old.handle, target).st_mode;
    // Renaming only needs rights to the folder, so without this check a write-protected file would
    // be replaced.
    Check(target, [&] { return access(target.c_str(), W_OK); });
    // Devices and pipes are written directly; the rename would put a regular file in their place.
    if (!S_ISREG(mode)) return old.Write(bytes);
  }
  static int count = 0;
  Path fresh = target;
  // Stays in the target's folder, because rename needs the same file system. Process id and
  // counter give names such as save.dat.4711-2.new.
  fresh += "." + std::to_string(getpid()) + "-" + std::to_string(++count) + ".new";
  Delete(fresh);  // left by a killed process with the same id
  const int flags = O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC;
  FileStream stream(Check(fresh, [&] { return open(fresh.c_str(), flags, mode ? mode & 0777 : 0666); }), fresh);
  try {
    // The umask may have removed permissions.
    if (mode) Check(fresh, [&] { return fchmod(stream.handle, mode & 0777); });
    stream.Write(bytes);
    if (mode) stream.Flush();  // otherwise a power failure could destroy the old and the new contents
    // Programs that have the old file open continue to read its old contents.
    Check(target, [&] { return rename(fresh.c_str(), target.c_str()); });
  } catch (...) {
    unlink(fresh.c_str());
    throw;
  }
}

void File::WriteAllText(const Path& path, std::string_view text) {
  WriteAllBytes(path, std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size()));
}

void File::AppendText(const Path& path, std::string_view text) { Open(path, FileMode::Append).Write(text); }

bool Directory::Exists(const Path& path) {
  std::error_code none;
  return std::filesystem::is_directory(path, none);
}

void Directory::Create(const Path& path) {
  Translated([&] { std::filesystem::create_directories(path); });
  // Makes sure that a normal return means a folder is there, and not a file of that name.
  if (!Exists(path)) Fail(path, ENOTDIR);
}

// Returns everything that is not a folder, including devices and links without a target.
std::vector<Path> Directory::Files(const Path& path, std::string_view pattern, bool recursive) {
  return List(path, pattern, recursive, false);
}

std::vector<Path> Directory::Folders(const Path& path, std::string_view pattern, bool recursive) {
  return List(path, pattern, recursive, true);
}

void Directory::DeleteEmpty(const Path& path) {
  // A missing folder counts as deleted, but one with entries throws.
  if (rmdir(path.c_str()) < 0 && errno != ENOENT) Fail(path, errno);
}

void Directory::DeleteTree(const Path& path) {
  Translated([&] { std::filesystem::remove_all(path); });
}

}  // namespace platform
