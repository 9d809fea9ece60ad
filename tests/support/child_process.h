#pragma once

#include <sys/types.h>

#include <functional>

namespace test {

/// Runs code in a copy of this process, so that locks and sudden ends are real. Start it before a Runtime exists.
class ChildProcess {
 public:
  /// Returns when the code has called `ready`, or has ended.
  explicit ChildProcess(const std::function<void(const std::function<void()>& ready)>& code);
  ~ChildProcess() { Kill(); }
  ChildProcess(const ChildProcess&) = delete;
  ChildProcess& operator=(const ChildProcess&) = delete;

  void Kill();    // at once, as by a crash
  bool Finish();  // waits for its end; false when the code has thrown or was killed

 private:
  pid_t id;
};

}  // namespace test
