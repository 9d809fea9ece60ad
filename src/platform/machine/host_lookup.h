#pragma once

#include <memory>
#include <string>
#include <vector>

namespace platform {

/// Searches the addresses of a computer in another thread, because a name server can take seconds to answer. Nothing
/// waits for the thread, not even the end of the program.
class HostLookup {
 public:
  explicit HostLookup(const std::string& host);

  bool IsDone() const;
  // Valid when the search is done.
  const std::vector<std::string>& Addresses() const;  // "192.0.2.1", "2001:db8::1"; in the order to try
  const std::string& Problem() const;                 // why there are none

 private:
  struct Answer;
  std::shared_ptr<Answer> answer;
};

}  // namespace platform
