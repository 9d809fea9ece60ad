#pragma once

#include <sys/types.h>

#include <functional>

namespace test {

/// Runs code in a copy of this process, to test real file locks and crashes. Create it before a Runtime exists.
class ChildProcess {
 public:
  /// Returns when the code has called `ready` or has ended.
  explicit ChildProcess(const std::function<void(const std::function<void()>& ready)>& code);
  ~ChildProcess() { Kill(); }
  ChildProcess(const ChildProcess&) = delete;
  ChildProcess& operator=(const ChildProcess&) = delete;

  void Kill();    // immediately, like a crash
  bool Finish();  // waits for the end; false if the code has thrown or was killed

 private:
  pid_t id;
};

}  // namespace test
