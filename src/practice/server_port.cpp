#include "practice/server_port.h"

#include <charconv>

namespace game {

namespace fs = std::filesystem;

ServerPort::ServerPort(const fs::path& accounts, const fs::path& content) : file(accounts) {
  file += ".port";
  const fs::path code = fs::read_symlink("/proc/self/exe").parent_path() / "liblogic.so";
  std::error_code none;
  build = FormatText("{0} {1}", fs::weakly_canonical(content).string(),
                     fs::last_write_time(code, none).time_since_epoch().count());
}

int ServerPort::Find() {
  try {
    hold = File::Open(file, FileMode::Open, FileShare::Read);
    const std::vector<std::string> lines = File::ReadAllLines(file);
    int port = 0;
    if (lines.size() == 2 && lines[1] == build)
      std::from_chars(lines[0].data(), lines[0].data() + lines[0].size(), port);
    if (port == 0) hold.Close();
    return port;
  } catch (const Error&) {  // no server, or one that is ending
    return 0;
  }
}

void ServerPort::Publish(int port) {
  try {
    // Written in place: a new file would lose the locks of those who have found the port.
    FileStream stream = File::Open(file, FileMode::OpenOrCreate);
    stream.SetLength(0);
    stream.Write(FormatText("{0}\n{1}\n", port, build));
  } catch (const Error&) {  // read-only folder: other games start servers of their own
  }
}

bool ServerPort::Withdraw() {
  try {
    hold = File::Open(file, FileMode::Open, FileShare::None);
    hold.SetLength(0);
  } catch (const FileInUseError&) {
    return false;
  } catch (const Error&) {
  }
  return true;
}

}  // namespace game
