#pragma once

#include <filesystem>

#include "net/server/http_server.h"

namespace game {

/// What the game downloads: its settings, the status of the service, further configuration, bundles.
class PracticeWeb {
 public:
  PracticeWeb(const std::filesystem::path& content, int gamePort);
  int Port() const { return http.Port(); }
  void SetStatus(int code);                        // not 0: the service is closed
  void SetNewestBuild(const std::string& answer);  // other than the one that asks

 private:
  HttpServer http;
};

}  // namespace game
