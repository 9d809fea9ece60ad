#pragma once

#include <sys/resource.h>
#include <unistd.h>

#include <vector>

namespace test {

/// Lets this process open only so many more files and sockets while it exists.
struct FewHandles {
  /// The sanitizer opens a pipe to check the type of an object, so it reports false errors without handles.
  static constexpr bool WorksInThisBuild = !__has_feature(undefined_behavior_sanitizer);

  explicit FewHandles(int count) {
    getrlimit(RLIMIT_NOFILE, &usual);
    std::vector<int> next;
    for (int i = 0; i <= count; ++i) next.push_back(dup(0));
    for (int handle : next) close(handle);
    const rlimit low{static_cast<rlim_t>(next.back()), usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &low);
  }
  FewHandles(const FewHandles&) = delete;
  ~FewHandles() { setrlimit(RLIMIT_NOFILE, &usual); }
  rlimit usual{};
};

}  // namespace test
