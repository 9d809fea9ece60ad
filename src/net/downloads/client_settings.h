#pragma once

#include "framework/framework.h"

namespace game {

/// What the server tells a client at start.
struct ClientSettings : Described {
  std::string Host, Port;     // of the game server
  std::string ConfigBaseUrl;  // of further configuration
  std::string BuildInfoUrl;   // of the newest build
  std::string BundleBaseUrl;  // of the asset bundles
  FIELDS(Described, Host, Port, ConfigBaseUrl, BuildInfoUrl, BundleBaseUrl)

  static std::shared_ptr<ClientSettings>& Current();  // none until they are loaded
};

}  // namespace game
