#include "services/files/archive.h"

#include <archive.h>
#include <archive_entry.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstdlib>

#include "platform/machine/files.h"
#include "services/config/config_folder.h"
#include "services/config/yaml_text.h"
#include "services/files/file_transaction.h"

namespace game {

namespace fs = std::filesystem;

namespace {

/// Unpacks a gzip file for its checksums only: each member has one at its end. Zeros may fill up the last block.
class GzipCheck {
 public:
  explicit GzipCheck(std::size_t most) : room(most) {
    if (inflateInit2(&stream, 16 + MAX_WBITS) != Z_OK) throw ArchiveException("the archive cannot be unpacked");
  }
  ~GzipCheck() { inflateEnd(&stream); }
  GzipCheck(const GzipCheck&) = delete;

  void Add(std::span<const std::uint8_t> bytes) {
    while (!bytes.empty()) {
      if (!isInMember && bytes[0] == 0) {
        bytes = bytes.subspan(1);
        continue;
      }
      if (!std::exchange(isInMember, true)) inflateReset(&stream);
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
      if (unpacked > room) throw ArchiveException("the archive unpacks to too much");
      room -= unpacked;
      isInMember = result == Z_OK;
      bytes = bytes.subspan(piece.size() - stream.avail_in);
    }
  }
  void Finish() const {
    if (isInMember) throw ArchiveException("the archive is cut off");
  }

 private:
  z_stream stream{};
  std::vector<std::uint8_t> buffer = std::vector<std::uint8_t>(1 << 18);
  bool isInMember = true;
  std::size_t room;
};

}  // namespace

/// What an archive is read from, and the library's reader.
struct ArchiveReader::Handle {
  std::span<const std::uint8_t> Bytes;
  fs::path File;
  archive* Reader = nullptr;
  archive_entry* Entry = nullptr;

  ~Handle() { archive_read_free(Reader); }

  void Check(int result) const {
    if (result < ARCHIVE_WARN) throw ArchiveException(archive_error_string(Reader) ?: "damaged archive");
  }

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
    if (archive_filter_code(Reader, 0) != ARCHIVE_FILTER_GZIP) throw ArchiveException("this is no gzip archive");
    return true;
  }

  std::size_t Read(std::span<std::uint8_t> buffer) {
    const la_ssize_t count = archive_read_data(Reader, buffer.data(), buffer.size());
    if (count < 0) throw ArchiveException(archive_error_string(Reader) ?: "damaged archive");
    return static_cast<std::size_t>(count);
  }

  /// The library passes over the checksums.
  void Verify(std::size_t most = std::numeric_limits<std::size_t>::max()) const {
    GzipCheck check(most);
    if (File.empty()) return check.Add(Bytes), check.Finish();
    FileStream stream = platform::File::Open(File, FileMode::Open);
    std::vector<std::uint8_t> buffer(1 << 18);
    while (std::size_t count = stream.Read(buffer)) check.Add(std::span(buffer).first(count));
    check.Finish();
  }
};

std::vector<std::uint8_t> ArchiveReader::Gunzip(std::span<const std::uint8_t> bytes, std::size_t capacity) {
  Handle file{.Bytes = bytes};
  file.Open(&archive_read_support_format_raw);
  std::vector<std::uint8_t> contents(file.Next() ? capacity : 0);
  std::size_t filled = 0;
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
ArchiveReader::~ArchiveReader() = default;

bool ArchiveReader::Next() {
  if (!handle->Next()) return false;
  const char* name = archive_entry_pathname(handle->Entry);
  if (!name) throw ArchiveException("the archive has an entry without a name");
  key = name;
  return true;
}

bool ArchiveReader::IsFolder() const { return archive_entry_filetype(handle->Entry) == AE_IFDIR; }
bool ArchiveReader::IsFile() const {
  return archive_entry_filetype(handle->Entry) == AE_IFREG && !archive_entry_hardlink(handle->Entry);
}
std::size_t ArchiveReader::Read(std::span<std::uint8_t> buffer) { return handle->Read(buffer); }

std::string ArchiveReader::ReadText() {
  std::string text;
  std::array<std::uint8_t, 4096> buffer;
  while (std::size_t count = Read(buffer)) {
    text.append(buffer.begin(), buffer.begin() + count);
    if ((textSize += count) > MostText) throw ArchiveException("the archive's documents are too large: " + key);
  }
  return text;
}

namespace {

bool IsInside(const fs::path& path, const fs::path& folder) {
  auto [end, _] = std::mismatch(folder.begin(), folder.end(), path.begin(), path.end());
  return end == folder.end();
}

void WriteEntry(ArchiveReader& archive, const fs::path& path) {
  Directory::Create(path.parent_path());
  FileStream file = File::Open(path, FileMode::Create);
  std::vector<std::uint8_t> buffer(1 << 18);
  while (std::size_t count = archive.Read(buffer)) file.Write(std::span(buffer).first(count));
}

/// Unpacks into a new folder inside the target, then moves the files to their places.
void Unpack(ArchiveReader& archive, const fs::path& target) {
  Directory::Create(target);
  fs::path place = fs::canonical(target);
  std::string pattern = place / ".unpack-XXXXXX";
  if (!mkdtemp(pattern.data())) throw IoError("No folder can be made in " + place.string());
  fs::path fresh = pattern;
  ScopeExit done([&] { Guarded({}, [&] { Directory::DeleteTree(fresh); }); });

  OrderedSet<std::string> names;
  while (archive.Next()) {
    if (archive.IsFolder()) continue;
    fs::path name = fs::path(archive.Key()).lexically_normal();
    if (!archive.IsFile() || !name.has_filename() || name.is_absolute() || *name.begin() == ".." || name == "." ||
        !IsInside(fs::weakly_canonical(place / name), place)) {  // also through a link that the target has already
      throw ArchiveException("the archive has an entry that leads out of its folder: " + archive.Key());
    }
    WriteEntry(archive, fresh / name);
    names.Add(name.string());
  }
  for (const std::string& name : names) {
    Directory::Create((place / name).parent_path());
    std::error_code failure;
    fs::rename(fresh / name, place / name, failure);
    if (failure) throw IoError((place / name).string() + ": " + failure.message());
  }
}

/// Writes an archive; one that does not come to its end is deleted.
class Packer {
 public:
  Packer(const fs::path& file, ArchiveCompression compression) : path(file), writer(archive_write_new()) {
    Check(archive_write_set_format_pax_restricted(writer));
    if (compression == ArchiveCompression::Gzip) Check(archive_write_add_filter_gzip(writer));
    if (compression == ArchiveCompression::Bzip2) Check(archive_write_add_filter_bzip2(writer));
    Check(archive_write_open_filename(writer, file.c_str()));
  }
  ~Packer() {
    archive_write_free(writer);
    if (!isComplete) unlink(path.c_str());
  }

  void Add(const fs::path& file, const std::string& name) {
    FileStream source = File::Open(file, FileMode::Open);
    std::unique_ptr<archive_entry, void (*)(archive_entry*)> entry(archive_entry_new(), &archive_entry_free);
    archive_entry_set_pathname(entry.get(), name.c_str());
    archive_entry_set_filetype(entry.get(), AE_IFREG);
    archive_entry_set_perm(entry.get(), 0644);
    archive_entry_set_size(entry.get(), source.Length());
    archive_entry_set_mtime(entry.get(), WallClock::UnixMilliseconds() / 1000, 0);
    Check(archive_write_header(writer, entry.get()));
    std::vector<std::uint8_t> buffer(1 << 18);
    while (std::size_t count = source.Read(buffer)) Check(archive_write_data(writer, buffer.data(), count));
  }

  void Finish() {
    Check(archive_write_close(writer));
    isComplete = true;
  }

 private:
  void Check(la_ssize_t result) const {
    if (result < ARCHIVE_OK) throw IoError(path.string() + ": " + (archive_error_string(writer) ?: "cannot be packed"));
  }
  const fs::path path;
  archive* writer;
  bool isComplete = false;
};

}  // namespace

void ArchiveUtil::Extract(const Path& archive, const Path& target) {
  ArchiveReader reader(archive);
  Unpack(reader, target);
}
void ArchiveUtil::Extract(std::span<const std::uint8_t> archive, const Path& target) {
  ArchiveReader reader(archive);
  Unpack(reader, target);
}

void ArchiveUtil::Pack(const Path& folder, const Path& archive, ArchiveCompression compression,
                       std::function<bool(const Path&)> accept) {
  if (compression > ArchiveCompression::Bzip2 || compression < ArchiveCompression::None) {
    throw NotSupportedError("unknown compression");
  }
  Packer packer(archive, compression);
  for (const Path& file : FileSystemUtil::EnumerateFiles(folder, accept)) {
    if (fs::equivalent(file, archive)) continue;  // packed into the folder itself
    packer.Add(file, file.lexically_relative(folder).string());
  }
  packer.Finish();
}

std::string ArchiveEntryUtil::StripPrefix(std::string_view key) {
  return std::string(key.starts_with("./") ? key.substr(2) : key);
}

std::string ArchiveEntryUtil::EntryFolder(std::string_view key) {
  return std::string(WithoutSlashes(fs::path(key).parent_path().string()));
}

std::shared_ptr<IConfigNode> ArchiveEntryUtil::ReadEntry(ArchiveReader& archive) {
  std::string text = archive.ReadText();
  try {
    return Deserializer->Parse(text);
  } catch (const Error& error) {
    throw Error(archive.Key() + ", " + error.Message());
  }
}

std::shared_ptr<ConfigNode> ArchiveEntryUtil::LoadTree(std::span<const std::uint8_t> bytes,
                                                       const IConfigFileFilter& filter) {
  auto root = std::make_shared<ConfigNode>();
  ConfigMerger merger;
  constexpr std::size_t mostDepth = 64, sizeOfNode = 256, most = 64 << 20;
  std::size_t size = 0;  // in memory, roughly
  for (ArchiveReader archive(bytes, most); archive.Next();) {
    std::string key = StripPrefix(archive.Key());
    if (key.empty()) continue;
    const std::size_t depth = 1 + static_cast<std::size_t>(std::ranges::count(key, '/'));
    if (depth > mostDepth) throw ArchiveException("the archive has a path of more than 64 steps");
    if ((size += depth * sizeOfNode) > most) throw ArchiveException("the archive has too much for a configuration");
    if (archive.IsFolder()) {
      root->GetOrCreateChild(key);
    } else if (fs::path name = fs::path(key).filename(); archive.IsFile() && filter.Accept(name.string())) {
      auto document = std::dynamic_pointer_cast<ConfigData>(ReadEntry(archive));
      if (document) size += SizeOfValue(document->Map);
      merger.Add(root->GetOrCreateChild(EntryFolder(key)), name.stem().string(), std::move(document));
    }
  }
  merger.Apply();
  return root;
}

}  // namespace game
