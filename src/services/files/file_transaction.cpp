/*
 * Carries out file changes that can be undone, and provides helpers to walk, delete and edit
 * files. A transaction executes each operation at once and keeps it in a list; Commit then drops
 * the backups, while Rollback undoes the operations from last to first. Backups and partial copies
 * lie beside their files under fixed suffixes, so a later process can find them after an
 * interruption. The set of saved paths ensures that the oldest backup of a file is not overwritten
 * within a transaction.
 */
#include "services/files/file_transaction.h"

#include "framework/needs/log.h"
#include "platform/machine/files.h"

namespace game {
namespace {

using Path = std::filesystem::path;

bool IsLink(const Path& path) {
  std::error_code none;
  return std::filesystem::is_symlink(path, none);
}

// Leaves the attributes alone for a link, so that the change does not reach the file it points to.
// Callers also pass paths that may not exist, such as a backup before the first save.
void Remove(const Path& path) {
  if (!IsLink(path) && File::Exists(path)) File::ClearAttributes(path);
  File::Delete(path);
}

constexpr std::string_view BackupSuffix = ".before-update", PartialSuffix = ".partial";

std::vector<Path> Leftovers(const Path& folder, std::string_view suffix) {
  return Directory::Files(folder, "*" + std::string(suffix), true);
}

void MoveOver(const Path& from, const Path& to) {  // atomic: the file exists at every moment
  std::error_code failure;
  std::filesystem::rename(from, to, failure);
  if (failure) throw IoError(to.string() + ": " + failure.message());
}

void RestoreFrom(const Path& backupPath, const Path& path) {
  MoveOver(backupPath, path);
  Remove(backupPath);  // rename keeps both names if they belong to the same file
}

/// Keeps the current contents of a file under a second name.
class SaveFileOperation final : public IFileOperation {
 public:
  explicit SaveFileOperation(Path path) : path(path), backupPath(path.string().append(BackupSuffix)) {}
  void Execute() override {
    Remove(backupPath);
    std::error_code failure;
    // The second name shares the contents with the first, so the file must afterwards be replaced
    // by a rename and not written in place, which would change the backup, too. Where no hard link
    // can be made, a copy serves instead.
    std::filesystem::create_hard_link(path, backupPath, failure);
    if (failure) File::Copy(path, backupPath);
  }
  void Rollback() override { RestoreFrom(backupPath, path); }
  void Commit() override { Remove(backupPath); }

 private:
  const Path path, backupPath;
};

// Moves the file away, which frees its path for a new one, whereas SaveFileOperation leaves the
// file in place.
class BackupFileOperation final : public IFileOperation {
 public:
  explicit BackupFileOperation(Path path) : path(path), backupPath(path.string().append(BackupSuffix)) {}
  void Execute() override {
    Remove(backupPath);  // left by an interrupted update
    File::Move(path, backupPath);
  }
  void Rollback() override {
    Remove(path);
    File::Move(backupPath, path);
  }
  void Commit() override { Remove(backupPath); }

 private:
  const Path path, backupPath;
};

/// Copies to a temporary file first, so that the target never has partial contents.
void CopyAside(const Path& source, const Path& target, void (*move)(const Path& from, const Path& to)) {
  // The partial file lies in the target's folder, so the final move needs no copying between file
  // systems. The caller chooses the move: MoveOver replaces an existing target.
  Path partial = target.string().append(PartialSuffix);
  Remove(partial);
  ScopeExit done([&] { Guarded({}, [&] { Remove(partial); }); });
  File::Copy(source, partial);
  move(partial, target);
}

class CopyFileOperation final : public IFileOperation {
 public:
  CopyFileOperation(Path source, Path target) : source(std::move(source)), target(std::move(target)) {}
  void Execute() override { CopyAside(source, target, &File::Move); }
  // Deleting is the right way back because the target did not exist before the copy.
  void Rollback() override { Remove(target); }
  void Commit() override {}

 private:
  const Path source, target;
};

}  // namespace

// Records the operation only after it has succeeded. Otherwise, a failed copy would be rolled back
// by deleting a target that it did not create.
void FileTransaction::Do(std::unique_ptr<IFileOperation> operation) {
  operation->Execute();
  operations.push_back(std::move(operation));
}

void FileTransaction::Backup(const Path& path) {
  // A second BackupFileOperation would begin by deleting the backup with the original contents.
  // For Backup, Copy, Backup the current file is therefore just removed, and Rollback still
  // restores the original.
  if (savedPaths.Contains(path.string())) return Remove(path);  // this transaction has written the current file
  Do(std::make_unique<BackupFileOperation>(path));
  savedPaths.Add(path.string());
}

void FileTransaction::Save(const Path& path) {
  if (savedPaths.Contains(path.string())) return;
  Do(std::make_unique<SaveFileOperation>(path));
  savedPaths.Add(path.string());
}

// Cuts the suffix off to find the original path: "a.txt.before-update" is moved back to "a.txt".
// This must come before DeleteLeftovers, which would delete the backups.
void FileTransaction::RestoreSaved(const Path& folder) {
  for (const Path& backup : Leftovers(folder, BackupSuffix)) {
    std::string path = backup.string();
    RestoreFrom(backup, path.substr(0, path.size() - BackupSuffix.size()));
  }
  DeleteLeftovers(folder);
}

void FileTransaction::DeleteLeftovers(const Path& folder) {
  for (std::string_view suffix : {BackupSuffix, PartialSuffix}) {
    for (const Path& file : Leftovers(folder, suffix)) Remove(file);
  }
}

void FileTransaction::Copy(const Path& source, const Path& target) {
  Do(std::make_unique<CopyFileOperation>(source, target));
}

// An existing target needs no operation of its own for the copy, since undoing Save brings the old
// contents back. A new target goes through Copy, so that undoing it deletes the file.
void FileTransaction::Replace(const Path& source, const Path& target) {
  if (File::Exists(target)) {
    Save(target);
    CopyAside(source, target, &MoveOver);
  } else {
    Directory::Create(target.parent_path());
    Copy(source, target);
  }
}

void FileTransaction::Commit() {
  savedPaths.clear();
  // Each operation is removed from the list even if its commit fails, so one stubborn backup does
  // not keep the others from being deleted.
  for (; !operations.empty(); operations.pop_back()) {
    try {
      operations.back()->Commit();
    } catch (const std::exception& error) {
      Log::LoggerOf<FileTransaction>().Warn(FormatText("Cannot delete a backup: {0}", error.what()));
    }
  }
}

void FileTransaction::Rollback() {
  savedPaths.clear();
  std::string failures;
  // The reverse order is essential: after Backup and Copy of the same path, the copy must be
  // deleted before the backup returns, or undoing the copy would delete the restored file.
  // Failures are collected so that the remaining files still get their turn.
  for (; !operations.empty(); operations.pop_back()) {
    try {
      operations.back()->Rollback();
    } catch (const std::exception& error) {
      failures += std::string(failures.empty() ? "" : "; ") + error.what();
    }
  }
  if (!failures.empty()) throw IoError("cannot restore all files: " + failures);
}

// Steps to the first accepted file at once. The iterator points to the walk's predicate, so the
// walk must outlive it.
FileWalk::Iterator::Iterator(const FileWalk& walk) : accept(&walk.accept) {
  Enter(walk.folder);
  ++*this;
}

void FileWalk::Iterator::Enter(const Path& folder) { open.push_back({folder, Directory::Folders(folder)}); }

// Keeps a stack of open folders instead of recursing. For a folder with "x.txt" and "sub/y.txt" it
// yields "sub/y.txt" first. An empty stack marks the end.
FileWalk::Iterator& FileWalk::Iterator::operator++() {
  while (!open.empty()) {
    Folder& folder = open.back();
    if (folder.NextFolder < folder.Folders.size()) {
      Path inner = folder.Folders[folder.NextFolder++];
      Enter(inner);
      // Enter may reallocate the stack and leave `folder` dangling, so the loop starts again and
      // fetches the innermost folder anew.
      continue;
    }
    // Lists the files only now, because the caller may have changed them while it visited the subfolders.
    if (!folder.Files) folder.Files = Directory::Files(folder.Self);
    if (folder.NextFile < folder.Files->size()) {
      current = (*folder.Files)[folder.NextFile++];
      // An empty predicate accepts each file. After a rejected file the loop simply goes on to the
      // next.
      if (!*accept || (*accept)(current)) return *this;
    } else {
      open.pop_back();
    }
  }
  return *this;
}

void FileSystemUtil::DeleteTree(const Path& folder) {
  // Deletes the link itself, so the contents of the folder it points to remain.
  if (IsLink(folder)) return File::Delete(folder);
  if (!Directory::Exists(folder)) return;
  File::ClearAttributes(folder);  // files in a read-only folder cannot be deleted
  for (const Path& inner : Directory::Folders(folder)) DeleteTree(inner);
  for (const Path& file : Directory::Files(folder)) Remove(file);
  Directory::DeleteEmpty(folder);
}

void FileSystemUtil::ReplaceLine(const Path& file, std::string_view needle, std::string_view line) {
  std::string text;
  for (const std::string& old : File::ReadAllLines(file)) {
    // Replaces the whole line, not just the needle: with the needle "port=", the line "port=80 #
    // web" becomes `line`. The last line gets a line break even if it had none.
    text += old.find(needle) == old.npos ? old : std::string(line);
    text += '\n';
  }
  File::WriteAllText(file, text);
}

}  // namespace game
