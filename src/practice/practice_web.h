#pragma once

#include <filesystem>

#include "net/server/http_server.h"

namespace game {

/// Serves the downloads of the game: settings, the status of the service, further configuration, and bundles.
class PracticeWeb {
 public:
  PracticeWeb(const std::filesystem::path& content, int gamePort, int port = 0);  // 0 chooses a free port
  int Port() const { return http.Port(); }
  void SetStatus(int code);                        // every code except 0 closes the service
  void SetNewestBuild(const std::string& answer);  // a version that differs from the game's makes the game outdated

 private:
  HttpServer http;
};

}  // namespace game
