#pragma once

#include "framework/framework.h"

namespace game {

/// The addresses that a client downloads at the start.
struct ClientSettings : Described {
  std::string Host, Port;     // of the game server
  std::string ConfigBaseUrl;  // for more configuration
  std::string BuildInfoUrl;   // for information about the newest build
  std::string BundleBaseUrl;  // for asset bundles
  FIELDS(Described, Host, Port, ConfigBaseUrl, BuildInfoUrl, BundleBaseUrl)

  static std::shared_ptr<ClientSettings>& Current();  // null until the settings are loaded
};

}  // namespace game
