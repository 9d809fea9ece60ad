#pragma once

#include <filesystem>

#include "net/server/http_server.h"

namespace game {

/// Serves the downloads of the game: settings, the status of the service, further configuration, and bundles. Also
/// serves pages for the player's browser.
class PracticeWeb {
 public:
  /// Returns the address of a page, such as "rules". Empty if no web server is running.
  static std::string AddressOf(std::string_view page);
  static std::string PictureAddress();  // of a picture for the news; empty if there is none
  /// Returns the address of a new page that links an account. `WasVisited` then tells whether the page was opened.
  static std::string NewLink();
  static bool WasVisited(const std::string& link);

  PracticeWeb(const std::filesystem::path& content, int gamePort, int port = 0);  // 0 chooses a free port
  ~PracticeWeb();
  int Port() const { return http.Port(); }
  void SetStatus(int code);                        // every code except 0 closes the service
  void SetNewestBuild(const std::string& answer);  // a version that differs from the game's makes the game outdated

 private:
  HttpServer http;
};

}  // namespace game
