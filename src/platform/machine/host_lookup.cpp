/*
 * Resolves a host name on a detached thread that shares one Answer with the HostLookup object. The
 * thread fills in the addresses or the problem first and sets IsDone last, so a caller that has
 * seen IsDone as true can read both without a lock.
 */
#include "platform/machine/host_lookup.h"

#include <netdb.h>

#include <atomic>
#include <thread>

namespace platform {

struct HostLookup::Answer {
  std::atomic<bool> IsDone = false;
  std::vector<std::string> Addresses;
  std::string Problem;

  void Find(const std::string& host) {
    addrinfo wanted{}, *found = nullptr;
    // Without a socket type, getaddrinfo can list the same address once per type.
    wanted.ai_socktype = SOCK_STREAM;
    if (const int error = getaddrinfo(host.c_str(), nullptr, &wanted, &found)) {
      Problem = gai_strerror(error);
    } else {
      for (const addrinfo* each = found; each; each = each->ai_next) {
        char text[NI_MAXHOST];
        if (getnameinfo(each->ai_addr, each->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
          Addresses.emplace_back(text);
      }
      freeaddrinfo(found);
    }
    IsDone = true;
  }
};

HostLookup::HostLookup(const std::string& host) : answer(std::make_shared<Answer>()) {
  // The copied pointer keeps the Answer alive if the HostLookup is destroyed first.
  std::thread([answer = answer, host] { answer->Find(host); }).detach();
}

bool HostLookup::IsDone() const { return answer->IsDone; }
const std::vector<std::string>& HostLookup::Addresses() const { return answer->Addresses; }
const std::string& HostLookup::Problem() const { return answer->Problem; }

}  // namespace platform
