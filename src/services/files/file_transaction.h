#pragma once

#include <filesystem>
#include <iterator>

#include "framework/framework.h"

namespace game {

/// Changes a file in a way that can be undone.
struct IFileOperation {
  virtual ~IFileOperation() = default;
  virtual void Execute() = 0;
  virtual void Rollback() = 0;
  virtual void Commit() = 0;
};

/// Changes files so that either all changes stay or none. A replaced file exists at every moment, with its old or its
/// new contents.
class FileTransaction {
 public:
  using Path = std::filesystem::path;

  void Save(const Path& path);                        // keeps a backup; the file itself stays
  void Backup(const Path& path);                      // moves the file aside
  void Copy(const Path& source, const Path& target);  // the target must not exist
  void Replace(const Path& source, const Path& target);
  void Commit();    // backups that cannot be deleted are logged, and stay
  void Rollback();  // restores as much as possible, then throws IoError for the rest

  // Clean up after a process that was interrupted.
  static void RestoreSaved(const Path& folder);     // before its commit: restores the old files
  static void DeleteLeftovers(const Path& folder);  // during its commit: deletes the remaining backups

 private:
  void Do(std::unique_ptr<IFileOperation> operation);

  std::vector<std::unique_ptr<IFileOperation>> operations;
  OrderedSet<std::string> savedPaths;  // files whose backups have the contents from before the transaction
};

/// Visits every file below a folder, files of subfolders first. A folder is read when the walk reaches it.
class FileWalk {
 public:
  using Path = std::filesystem::path;
  using Predicate = std::function<bool(const Path&)>;
  FileWalk(Path folder, Predicate accept) : folder(std::move(folder)), accept(std::move(accept)) {}

  class Iterator {
   public:
    explicit Iterator(const FileWalk& walk);
    const Path& operator*() const { return current; }
    Iterator& operator++();
    bool operator==(std::default_sentinel_t) const { return open.empty(); }

   private:
    struct Folder {
      Path Self;
      std::vector<Path> Folders;
      std::optional<std::vector<Path>> Files = std::nullopt;
      std::size_t NextFolder = 0, NextFile = 0;
    };
    void Enter(const Path& folder);
    const Predicate* accept;
    std::vector<Folder> open;
    Path current;
  };
  Iterator begin() const { return Iterator(*this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  Path folder;
  Predicate accept;
};

struct FileSystemUtil {
  using Path = std::filesystem::path;
  static void DeleteTree(const Path& folder);  // deletes read-only files, too; removes links without following them
  static FileWalk EnumerateFiles(const Path& folder, FileWalk::Predicate accept = nullptr) { return {folder, accept}; }
  static void ReplaceLine(const Path& file, std::string_view needle,
                          std::string_view line);  // replaces each line that contains `needle`
};

}  // namespace game
