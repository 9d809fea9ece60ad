/*
 * Finishes a connection attempt once its host lookup has ended. `Continue` can be polled: it does
 * nothing while there is no attempt or the lookup is still running. After that it picks an IPv4
 * address and passes it to `open`, or throws an IoError.
 */
#include "net/connection/connect_attempt.h"

#include <boost/system/system_error.hpp>

#include "framework/needs/log.h"
#include "net/connection/net_socket.h"

namespace game {
namespace {

/// Returns the first IPv4 address of the host.
std::string AddressOf(const ConnectAttempt& attempt) {
  const std::vector<std::string>& addresses = attempt.Lookup.Addresses();
  if (addresses.empty()) {
    throw NoUsableAddressException(
        FormatText("cannot find the address of {0}: {1}", attempt.Host, attempt.Lookup.Problem()));
  }
  for (const std::string& address : addresses) {
    // In text form, an IPv6 address contains colons and an IPv4 address does not.
    if (address.find(':') == std::string::npos) return address;
  }
  ILog& log = Log::LoggerOf<ConnectAttempt>();
  log.Error(FormatText("{0} has no IPv4 address", attempt.Host));
  log.Error(FormatText("The host has {0} IPv6 addresses", addresses.size()));
  for (const std::string& address : addresses) log.Error(FormatText("IPv6 address: {0}", address));
  throw NoUsableAddressException(FormatText("{0} has no IPv4 address", attempt.Host));
}

}  // namespace

void ConnectAttempt::Continue(std::optional<ConnectAttempt>& attempt,
                              const std::function<void(ConnectAttempt&, const std::string&)>& open) {
  if (!attempt || !attempt->Lookup.IsDone()) return;
  // The caller's attempt is cleared before anything can throw, so a failed attempt is not repeated
  // by the next call, and `open` finds `attempt` empty.
  ConnectAttempt found = *std::exchange(attempt, std::nullopt);
  const std::string address = AddressOf(found);
  try {
    open(found, address);
  } catch (const boost::system::system_error& error) {  // no free file handle, for example
    throw IoError(FormatText("cannot connect to {0}: {1}", found.Host, error.what()));
  }
}

}  // namespace game
