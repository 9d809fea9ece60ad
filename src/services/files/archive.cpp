/*
 * Unpacks gzipped tar archives into a folder and packs a folder into a tar archive, both through
 * libarchive. When unpacking, the files are streamed to a temporary folder while their names are
 * checked, and they reach their final places only after the last entry has been read. When
 * packing, a folder walk supplies the files, and each one is written as a header followed by its
 * contents. The packed file is kept only if the final step succeeds.
 */
#include "services/files/archive.h"

#include <archive.h>
#include <archive_entry.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "platform/machine/files.h"
#include "services/files/archive_reader.h"
#include "services/files/file_transaction.h"

namespace game {

namespace fs = std::filesystem;

namespace {

// Compares whole path components, not characters: "/a/b/c" is inside "/a/b", but "/a/bc" is not.
// The folder must not end in a slash, which would add an empty last component that matches
// nothing.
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
  // The temporary folder lies in the target so that the later renames normally stay within one
  // file system, as rename requires. mkdtemp writes the final name over the X's in this string.
  std::string pattern = place / ".unpack-XXXXXX";
  if (!mkdtemp(pattern.data())) throw IoError("cannot create a folder in " + place.string());
  fs::path fresh = pattern;
  ScopeExit done([&] { Guarded({}, [&] { Directory::DeleteTree(fresh); }); });

  OrderedSet<std::string> names;
  while (archive.Next()) {
    // Folders are created only as parents of files, so an empty folder in the archive leaves no
    // trace.
    if (archive.IsFolder()) continue;
    if (!archive.IsFile()) {
      throw ArchiveException("the archive may contain only files and folders, but has a link or device: " +
                             archive.Key());
    }
    // Makes the name relative and resolves its dots before the check: "/a/../b.txt" becomes
    // "b.txt", while "a/../../b.txt" becomes "../b.txt" and is refused.
    fs::path name = fs::path(archive.Key()).relative_path().lexically_normal();
    if (!name.has_filename() || name.is_absolute() || *name.begin() == ".." || name == "." ||
        !IsInside(fs::weakly_canonical(place / name), place)) {  // existing links in the target are resolved, too
      throw ArchiveException("the archive has an entry outside its folder: " + archive.Key());
    }
    WriteEntry(archive, fresh / name);
    // A name that occurs twice is kept once, because a second rename would no longer find its
    // source.
    names.Add(name.string());
  }
  // Starts only after every entry has passed the checks, so a refused archive replaces none of the
  // target's files. The rename replaces a file that already has the name.
  for (const std::string& name : names) {
    Directory::Create((place / name).parent_path());
    std::error_code failure;
    fs::rename(fresh / name, place / name, failure);
    if (failure) throw IoError((place / name).string() + ": " + failure.message());
  }
}

/// Writes an archive, and deletes the file if writing fails.
class Packer {
 public:
  // The format and the filter have to be set before the file is opened. Without compression no
  // filter is added, which gives a plain tar file. Extract accepts only gzip.
  Packer(const fs::path& file, ArchiveCompression compression) : path(file), writer(archive_write_new()) {
    Check(archive_write_set_format_pax_restricted(writer));
    if (compression == ArchiveCompression::Gzip) Check(archive_write_add_filter_gzip(writer));
    if (compression == ArchiveCompression::Bzip2) Check(archive_write_add_filter_bzip2(writer));
    Check(archive_write_open_filename(writer, file.c_str()));
  }
  // Frees the writer first, which also closes the file, and then deletes the file unless Finish
  // has succeeded.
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
    // The header precedes the contents in a tar file, so the size must be known before the first
    // byte is written.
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
  // Lets warnings pass, since the library's error codes lie below ARCHIVE_WARN. The wide signed
  // type also fits the byte counts that archive_write_data returns.
  void Check(la_ssize_t result) const {
    if (result < ARCHIVE_WARN)
      throw IoError(path.string() + ": " + (archive_error_string(writer) ?: "cannot be packed"));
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
  // An enum can hold a number outside its names. Checking it before the Packer exists means that a
  // wrong value creates no file.
  if (compression > ArchiveCompression::Bzip2 || compression < ArchiveCompression::None) {
    throw NotSupportedError("unknown compression of an archive: " + std::to_string(static_cast<int>(compression)));
  }
  Packer packer(archive, compression);
  for (const Path& file : FileSystemUtil::EnumerateFiles(folder, accept)) {
    // The Packer has already created the archive, so the walk can come across it. The comparison
    // is by file identity and works even if the two paths are spelled differently.
    if (fs::equivalent(file, archive)) continue;  // the archive itself, if it is in the folder
    packer.Add(file, file.lexically_relative(folder).string());
  }
  packer.Finish();
}

}  // namespace game
