/*
 * Loads the practice accounts from a JSON file and writes them back when they have changed. `Open`
 * takes a lock, reads the accounts and remembers their text; `Save` compares the current text with
 * it. The state is one `OpenFile`, whose empty `Path` means that nothing is saved. A file that
 * cannot be read is moved aside, so that a later `Save` does not overwrite it.
 */
#include "practice/accounts_file.h"

#include <chrono>
#include <cstdio>
#include <thread>

#include "platform/core/base64.h"
#include "platform/core/json.h"
#include "platform/core/per_run.h"
#include "platform/machine/files.h"
#include "practice/practice_account.h"

namespace game {
namespace {

struct AccountRecord {
  std::string Name;
  std::vector<std::string> Passwords;         // password hashes in Base64
  std::map<std::string, std::string> Things;  // saved objects as JSON, by name
  RECORD(Name, Passwords, Things)
};
struct AccountsRecord {
  std::vector<AccountRecord> Accounts;
  RECORD(Accounts)
};

// `Lock` keeps its stream open, and with it the claim on the accounts, until the next `Open`
// closes it.
struct OpenFile {
  std::filesystem::path Path;
  std::string Text;  // current content of the file
  bool HasFailed = false;
  FileStream Lock;
};
PerRun<OpenFile> file;

void Warn(std::string_view what, std::string_view reason) {
  std::fputs(FormatText("practice_server: {0} ({1})\n", what, reason).c_str(), stderr);
}

std::string TextOfAll() {
  AccountsRecord all;
  for (const auto& account : PracticeAccount::All()) {
    AccountRecord& record = all.Accounts.emplace_back(account->Name);
    for (const Bytes& hash : account->Passwords) record.Passwords.push_back(Base64::Encode(hash));
    record.Things = account->Things();
  }
  return ToJson(all, true);
}

// Builds a separate list, so an exception while reading leaves the present accounts untouched.
std::vector<std::shared_ptr<PracticeAccount>> Read(std::string_view text) {
  AccountsRecord all;
  FromJson(text, all);
  std::vector<std::shared_ptr<PracticeAccount>> accounts;
  for (const AccountRecord& record : all.Accounts) {
    const auto account = accounts.emplace_back(std::make_shared<PracticeAccount>());
    account->Name = record.Name;
    for (const std::string& hash : record.Passwords) account->Passwords.push_back(Base64::Decode(hash));
    account->Restore(record.Things);
  }
  return accounts;
}

/// Creates an empty file that only its owner can read. Saving later keeps these permissions.
void CreateFor(const std::filesystem::path& path) {
  namespace fs = std::filesystem;
  Directory::Create(path.parent_path());
  File::Open(path, FileMode::CreateNew);
  // Restricts the file while it is still empty, before `Save` writes password hashes into it.
  fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write);
}

enum class Access { Ours, Locked, Served };

/// Locks the accounts, because two servers would overwrite each other's changes. Waits up to a second for a server that
/// is about to exit.
Access Lock(const std::function<bool()>& isServed) {
  std::filesystem::path path = file->Path;
  // Locks a neighbour such as `accounts.json.lock`, so the accounts file itself can still be
  // replaced or renamed.
  path += ".lock";
  try {
    Directory::Create(path.parent_path());
    // Ten tries with pauses of 100 ms make up the second. `isServed` is asked after each failed
    // try, so a working server ends the wait early.
    for (int tries = 10; tries > 0; --tries) {
      try {
        file->Lock = File::Open(path, FileMode::OpenOrCreate, FileShare::None);
        return Access::Ours;
      } catch (const FileInUseError&) {
        if (isServed && isServed()) return Access::Served;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
      }
    }
    return Access::Locked;
  } catch (const Error&) {
    return Access::Ours;  // the folder cannot be written; `Save` reports that
  }
}

}  // namespace

bool AccountsFile::Open(std::filesystem::path path, const std::function<bool()>& isServed) {
  // Releases the lock of an earlier `Open`; otherwise opening the same path again would wait for
  // this very program.
  file->Lock.Close();
  *file = {std::move(path)};
  const Access access = Lock(isServed);
  if (access == Access::Served) return file->Path.clear(), false;
  const bool isForUs = access == Access::Ours;
  try {
    if (File::Exists(file->Path)) PracticeAccount::All() = Read(File::ReadAllText(file->Path));
    // Keeps the text as this program would write it, not as it was read. A different layout alone
    // causes no write, and without a file none is created until an account changes.
    file->Text = TextOfAll();
  } catch (const Error& error) {
    // Without the lock, the file belongs to the other server and stays where it is.
    if (isForUs) PutAside(error.what());
  }
  if (isForUs) return true;
  Warn("accounts will not be saved", "another game is running, and its server has locked the accounts");
  file->Path.clear();
  return true;
}

bool AccountsFile::IsOpen() { return !file->Path.empty(); }

void AccountsFile::Save() {
  if (file->Path.empty()) return;
  std::string text = TextOfAll();
  if (text == file->Text) return;
  try {
    if (!File::Exists(file->Path)) CreateFor(file->Path);
    File::WriteAllText(file->Path, text);
    // Updated only after the write has succeeded, so the next `Save` tries again after a failure.
    // The warning appears once until a write succeeds.
    file->Text = std::move(text);
    file->HasFailed = false;
  } catch (const Error& error) {
    if (!std::exchange(file->HasFailed, true)) Warn("the accounts cannot be saved", error.what());
  }
}

void AccountsFile::PutAside(std::string_view reason) {
  if (!File::Exists(file->Path)) return;
  std::filesystem::path aside;
  // Takes the first free number: if `damaged-1` exists, the file becomes `damaged-2`.
  for (int number = 1; aside.empty() || File::Exists(aside); ++number)
    aside = file->Path.parent_path() / FormatText("{0}.damaged-{1}", file->Path.filename().string(), number);
  try {
    File::Move(file->Path, aside);
    // The JSON text is not empty, so the next `Save` sees a difference and writes a new file.
    file->Text.clear();
    Warn(FormatText("the accounts are damaged and were moved to {0}", aside.string()), reason);
  } catch (const Error&) {
    Warn(FormatText("{0} cannot be read; accounts will not be saved", file->Path.string()), reason);
    // Stops saving, because a write would replace the file that could not be moved.
    file->Path.clear();
  }
}

}  // namespace game
