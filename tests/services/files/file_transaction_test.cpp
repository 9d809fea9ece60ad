/*
 * Replaces files under a transaction and checks that rollback, commit and the recovery of an
 * interrupted run leave the right contents and no backups. Backups lie beside their files with the
 * ending .before-update, which lets the static functions work from a folder alone, without the
 * transaction object. The remaining tests cover helpers that walk, delete and edit files.
 */
#include "services/files/file_transaction.h"

#include "services/services_test.h"

using namespace game;
using testing::ElementsAre;

namespace {

class FileTransactionTest : public ServicesTest {
 protected:
  std::string Read(const Path& name) { return File::ReadAllText(folder / name); }
  std::vector<std::string> Names(const Path& name) {
    std::vector<std::string> names;
    for (const Path& path : FileSystemUtil::EnumerateFiles(folder / name)) {
      names.push_back(path.lexically_relative(folder / name));
    }
    return names;
  }
  FileTransaction transaction;
};

}  // namespace

TEST_F(FileTransactionTest, RollbackRestoresFilesAndCommitDeletesBackups) {
  Write("new/game", "2");
  Write("new/data/map", "2");
  for (bool commits : {false, true}) {
    std::filesystem::permissions(Write("old/game", "1"), std::filesystem::perms::owner_read);
    // A stale backup: if Replace kept it, the rollback would bring back this text instead of "1".
    Write("old/game.before-update", "of an update that crashed");
    transaction.Replace(folder / "new/game", folder / "old/game");
    transaction.Replace(folder / "new/data/map", folder / "old/data/map");
    EXPECT_EQ(Read("old/game"), "2");
    commits ? transaction.Commit() : transaction.Rollback();
    EXPECT_EQ(Read("old/game"), commits ? "2" : "1");
    // The backups are gone in both cases. After the rollback old/data/map is gone too, since it
    // did not exist before.
    EXPECT_EQ(Names("old").size(), commits ? 2u : 1u);
  }
}

TEST_F(FileTransactionTest, ARetryKeepsTheFirstBackup) {
  Write("new", "2");
  Write("old", "1");
  transaction.Replace(folder / "new", folder / "old");
  // By now old holds "2"; a second backup would overwrite the "1" that the rollback needs.
  transaction.Replace(folder / "new", folder / "old");
  EXPECT_THROW(transaction.Replace(folder / "missing", folder / "old"), IoError);
  EXPECT_EQ(Read("old"), "2");  // not partially written
  transaction.Rollback();
  EXPECT_EQ(Read("old"), "1");
}

TEST_F(FileTransactionTest, FilesOfAnInterruptedTransactionAreRestored) {
  Write("new", "2");
  Write("game/a", "1");
  Write("game/data/b", "1");
  Write("game/a.before-update", "0");  // left by an earlier, successful update
  Write("game/data/c.before-update", "0");
  // Must come before the first Save, or RestoreSaved would later take the stale c.before-update
  // for a file to bring back.
  FileTransaction::DeleteLeftovers(folder / "game");
  Write("game/data/c.partial", "half a file");
  transaction.Save(folder / "game/a");
  transaction.Replace(folder / "new", folder / "game/data/b");
  FileTransaction::RestoreSaved(folder / "game");
  EXPECT_EQ(Read("game/a") + Read("game/data/b"), "11");
  EXPECT_THAT(Names("game"), ElementsAre("data/b", "a"));
}

TEST_F(FileTransactionTest, RollbackContinuesAfterAFailure) {
  for (auto name : {"a", "b", "c"}) {
    Write(name, "1");
    transaction.Backup(folder / name);
  }
  // b is the middle one, so in either direction a file remains to be handled after the failure.
  File::Delete(folder / "b.before-update");
  EXPECT_THROW(transaction.Rollback(), IoError);
  EXPECT_EQ(Read("a") + Read("c"), "11");
}

TEST_F(FileTransactionTest, FolderWalkVisitsInnerFilesFirstAndDeletionIgnoresLinkTargets) {
  Write("foreign/file", "stays");
  Write("tree/z", "");
  Write("tree/inner/a", "");
  Write("tree/inner/b", "");
  EXPECT_THAT(Names("tree"), ElementsAre("inner/a", "inner/b", "z"));
  FileWalk walk = FileSystemUtil::EnumerateFiles(folder / "tree");
  auto file = walk.begin();
  File::Delete(folder / "tree/z");
  Write("tree/y", "");
  // Moves from inner/a over inner/b to y, which was written after the walk began and is found
  // because a folder's own files are listed last.
  for (int i = 0; i < 2; ++i) ++file;
  EXPECT_EQ((*file).filename(), "y") << "files are listed after the subfolders were visited";
  std::filesystem::create_symlink(folder / "foreign", folder / "tree/link");
  std::filesystem::create_symlink(folder / "foreign/file", folder / "tree/inner/link");
  // Without write permission on the folder an ordinary user cannot remove its entries, so
  // DeleteTree has to restore it first.
  std::filesystem::permissions(folder / "tree/inner",
                               std::filesystem::perms::owner_read | std::filesystem::perms::owner_exec);
  FileSystemUtil::DeleteTree(folder / "tree");
  FileSystemUtil::DeleteTree(folder / "tree");
  EXPECT_FALSE(Directory::Exists(folder / "tree"));
  EXPECT_EQ(Read("foreign/file"), "stays");
}

TEST_F(FileTransactionTest, ReplaceLineReplacesWholeLines) {
  auto file = Write("entry", "Name=Game\nExec=old --fast\nIcon=x\n");
  // The prefix selects the line, and the new text replaces all of it, including --fast.
  FileSystemUtil::ReplaceLine(file, "Exec=", "Exec=new");
  EXPECT_EQ(Read("entry"), "Name=Game\nExec=new\nIcon=x\n");
}
