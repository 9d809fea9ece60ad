#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// One change that can be taken back.
struct IFileOperation {
  using Path = std::filesystem::path;
  virtual ~IFileOperation() = default;
  virtual void Execute() = 0;
  virtual void Rollback() = 0;
  virtual void Commit() = 0;
};

/// Changes files so that in the end either all changes stay or none.
class FileTransaction {
 public:
  using Path = std::filesystem::path;

  void Backup(const Path& path);                      // moves the file aside
  void Copy(const Path& source, const Path& target);  // the target must not exist
  void Replace(const Path& source, const Path& target);
  void Commit();    // backups that cannot be deleted are logged, and stay
  void Rollback();  // restores all that can be restored, then throws IoError for the rest

 private:
  void Do(std::unique_ptr<IFileOperation> operation);
  std::vector<std::unique_ptr<IFileOperation>> operations;
};

struct FileSystemUtil {
  using Path = std::filesystem::path;
  static void DeleteTree(const Path& folder);  // links go as links; harmless when there is none
  /// Every file below the folder, those of its folders first. Folders are read when the walk reaches them.
  class FileWalk;
  static FileWalk EnumerateFiles(const Path& folder, std::function<bool(const Path&)> accept = nullptr);
  static void ReplaceLine(const Path& file, std::string_view needle,
                          std::string_view line);  // each that has the needle
};

}  // namespace game
