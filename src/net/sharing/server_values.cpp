/*
 * Stores the newest server value, then passes it to subscribers.
 */
#include "net/sharing/server_values.h"

namespace game {

void ServerValueChannel::Set(std::shared_ptr<Described> newValue) {
  value = std::move(newValue);
  Changed.Invoke(value);
}

}  // namespace game
