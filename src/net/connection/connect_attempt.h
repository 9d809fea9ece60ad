#pragma once

#include "framework/framework.h"
#include "platform/machine/host_lookup.h"

namespace game {

/// An attempt of a socket to connect to a server, while the address of the server is looked up.
struct ConnectAttempt {
  std::string Host;
  int Port = 0;
  std::function<void()> OnDone;
  HostLookup Lookup{Host};

  /// Once the lookup has ended, clears `attempt` and passes it to `open` with the server's IPv4 address. Throws IoError
  /// if the host has no such address or the system refuses a socket.
  static void Continue(std::optional<ConnectAttempt>& attempt,
                       const std::function<void(ConnectAttempt& found, const std::string& address)>& open);
};

}  // namespace game
