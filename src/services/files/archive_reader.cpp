/*
 * Reads gzipped tar archives from memory or from a file, using zlib for the checks and libarchive
 * for the entries. The constructors first run the whole source through zlib, which finds damage,
 * truncation and excessive size, and only then open it for reading. After that, the caller
 * alternates between Next, which selects an entry, and the methods that query or read this entry.
 * Gunzip uses the same handle for a single compressed file without a tar structure.
 */
#include "services/files/archive_reader.h"

#include <archive.h>
#include <archive_entry.h>
#include <zlib.h>

#include <algorithm>
#include <array>

#include "platform/machine/files.h"

namespace game {

namespace fs = std::filesystem;

namespace {

/// Checks the checksum of each gzip member by unpacking the member. Zeros after the last member are allowed.
class GzipCheck {
 public:
  // Adding 16 to the window bits makes zlib expect a gzip header and check the trailer.
  explicit GzipCheck(std::size_t most) : room(most) {
    if (inflateInit2(&stream, 16 + MAX_WBITS) != Z_OK) throw ArchiveException("the archive cannot be unpacked");
  }
  ~GzipCheck() { inflateEnd(&stream); }
  GzipCheck(const GzipCheck&) = delete;

  void Add(std::span<const std::uint8_t> bytes) {
    while (!bytes.empty()) {
      // Zeros are skipped only between members. Inside a member they are ordinary data, and at the
      // very start they fail as a bad header, because `isInMember` begins as true.
      if (!isInMember && bytes[0] == 0) {
        bytes = bytes.subspan(1);
        continue;
      }
      if (!std::exchange(isInMember, true)) inflateReset(&stream);
      // Limits the input to the buffer's size, so that the length fits zlib's narrower integer
      // type even for a very large span.
      const auto piece = bytes.first(std::min(bytes.size(), buffer.size()));
      stream.next_in = const_cast<std::uint8_t*>(piece.data());
      stream.avail_in = static_cast<uInt>(piece.size());
      stream.next_out = buffer.data();
      stream.avail_out = static_cast<uInt>(buffer.size());
      const int result = inflate(&stream, Z_NO_FLUSH);
      if (result != Z_OK && result != Z_STREAM_END) {
        throw ArchiveException(std::string("the archive is damaged: ") + (stream.msg ?: "it cannot be unpacked"));
      }
      const std::size_t unpacked = buffer.size() - stream.avail_out;
      // Compares before subtracting, since `room` is unsigned and would wrap around to a huge
      // number. The limit covers all members together.
      if (unpacked > room) throw ArchiveException("the unpacked archive is too large");
      room -= unpacked;
      isInMember = result == Z_OK;
      // Advances only by what zlib consumed: if 200 of 1000 bytes are left over, the span moves by
      // 800. The rest may be more of this member or the start of the next.
      bytes = bytes.subspan(piece.size() - stream.avail_in);
    }
  }
  // Empty input also counts as truncated, because the first member is expected from the start.
  void Finish() const {
    if (isInMember) throw ArchiveException("the archive is truncated");
  }

 private:
  z_stream stream{};
  std::vector<std::uint8_t> buffer = std::vector<std::uint8_t>(1 << 18);
  bool isInMember = true;
  std::size_t room;
};

}  // namespace

/// Holds the source of an archive, which is a file or bytes, and the library's reader.
struct ArchiveReader::Handle {
  std::span<const std::uint8_t> Bytes;
  fs::path File;
  archive* Reader = nullptr;
  archive_entry* Entry = nullptr;

  // The reader is still null if Verify throws in a constructor, and the library accepts that.
  ~Handle() { archive_read_free(Reader); }

  void Check(int result) const {
    if (result < ARCHIVE_WARN) throw ArchiveException(archive_error_string(Reader) ?: "damaged archive");
  }

  // Registers gzip and a single format before opening, as the library requires. An empty `File`
  // means that the source is `Bytes`.
  void Open(int (*format)(archive*)) {
    archive_read_free(std::exchange(Reader, archive_read_new()));
    Check(archive_read_support_filter_gzip(Reader));
    Check(format(Reader));
    Check(File.empty() ? archive_read_open_memory(Reader, Bytes.data(), Bytes.size())
                       : archive_read_open_filename(Reader, File.c_str(), 65536));
  }

  bool Next() {
    int result = archive_read_next_header(Reader, &Entry);
    if (result == ARCHIVE_EOF) return false;
    Check(result);
    // The library also accepts uncompressed input, whatever filters are registered, so the filter
    // it detected has to be checked.
    if (archive_filter_code(Reader, 0) != ARCHIVE_FILTER_GZIP) throw ArchiveException("not a gzip archive");
    return true;
  }

  std::size_t Read(std::span<std::uint8_t> buffer) {
    const la_ssize_t count = archive_read_data(Reader, buffer.data(), buffer.size());
    if (count < 0) throw ArchiveException(archive_error_string(Reader) ?: "damaged archive");
    return static_cast<std::size_t>(count);
  }

  /// Checks the checksums, which the library ignores.
  void Verify(std::size_t most = std::numeric_limits<std::size_t>::max()) const {
    GzipCheck check(most);
    if (File.empty()) return check.Add(Bytes), check.Finish();
    FileStream stream = platform::File::Open(File, FileMode::Open);
    std::vector<std::uint8_t> buffer(1 << 18);
    while (std::size_t count = stream.Read(buffer)) check.Add(std::span(buffer).first(count));
    check.Finish();
  }
};

// The raw format presents the unpacked contents as a single entry. A buffer of `capacity` bytes is
// allocated at once and shrunk at the end: with a capacity of 10, contents of 25 bytes give the
// first 10.
std::vector<std::uint8_t> ArchiveReader::Gunzip(std::span<const std::uint8_t> bytes, std::size_t capacity) {
  Handle file{.Bytes = bytes};
  file.Open(&archive_read_support_format_raw);
  std::vector<std::uint8_t> contents(file.Next() ? capacity : 0);
  std::size_t filled = 0;
  // One read may return fewer bytes than requested, so this repeats until the buffer is full or
  // the contents end.
  while (filled < contents.size()) {
    const std::size_t count = file.Read(std::span(contents).subspan(filled));
    if (count == 0) break;
    filled += count;
  }
  contents.resize(filled);
  return contents;
}

ArchiveReader::ArchiveReader(std::span<const std::uint8_t> bytes, std::size_t most)
    : handle(new Handle{.Bytes = bytes}) {
  handle->Verify(most);
  handle->Open(&archive_read_support_format_tar);
}
ArchiveReader::ArchiveReader(const fs::path& file) : handle(new Handle{.File = file}) {
  handle->Verify();
  handle->Open(&archive_read_support_format_tar);
}
// Defined here because the unique_ptr can delete a Handle only where its type is complete.
ArchiveReader::~ArchiveReader() = default;

bool ArchiveReader::Next() {
  if (!handle->Next()) return false;
  const char* name = archive_entry_pathname(handle->Entry);
  if (!name) throw ArchiveException("the archive has an entry without a name");
  // Copies the name, because the library's string belongs to the entry and does not outlast it.
  key = name;
  return true;
}

bool ArchiveReader::IsFolder() const { return archive_entry_filetype(handle->Entry) == AE_IFDIR; }
// A hard link in a tar archive can carry the type of a regular file, so the link name is checked
// separately. Like the other queries, this needs a preceding Next that returned true.
bool ArchiveReader::IsFile() const {
  return archive_entry_filetype(handle->Entry) == AE_IFREG && !archive_entry_hardlink(handle->Entry);
}
std::size_t ArchiveReader::Read(std::span<std::uint8_t> buffer) { return handle->Read(buffer); }

std::string ArchiveReader::ReadText() {
  std::string text;
  std::array<std::uint8_t, 4096> buffer;
  while (std::size_t count = Read(buffer)) {
    text.append(buffer.begin(), buffer.begin() + count);
    // The count runs across all entries of this reader and is not reset: two documents of 3 MiB
    // each exceed the limit of 4 MiB during the second.
    if ((textSize += count) > MostText) throw ArchiveException("the archive's documents are too large: " + key);
  }
  return text;
}

}  // namespace game
