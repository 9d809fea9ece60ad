/*
 * Forks the test process and uses a pipe as the ready signal: the constructor blocks in the parent
 * until the child closes its write end, either through `ready` or by exiting.
 */
#include "support/child_process.h"

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <stdexcept>
#include <utility>

namespace test {

ChildProcess::ChildProcess(const std::function<void(const std::function<void()>& ready)>& code) {
  int ends[2];
  if (pipe(ends) < 0 || (id = fork()) < 0) throw std::runtime_error("no further process can be started");
  if (id == 0) {
    close(ends[0]);
    int result = 1;
    try {
      code([&] { close(std::exchange(ends[1], -1)); });
      result = 0;
    } catch (...) {
    }
    _exit(result);
  }
  // The parent must drop its own copy of the write end, or the read below would never see the end
  // of the pipe.
  close(ends[1]);
  char nothing;
  while (read(ends[0], &nothing, 1) > 0) {
  }
  close(ends[0]);
}

void ChildProcess::Kill() {
  if (id <= 0) return;
  kill(id, SIGKILL);
  Finish();
}

bool ChildProcess::Finish() {
  int status = -1;
  // Setting the id to 0 makes a later Kill, such as the destructor's, do nothing.
  waitpid(std::exchange(id, 0), &status, 0);
  return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}  // namespace test
