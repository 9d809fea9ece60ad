#pragma once

#include <filesystem>
#include <functional>
#include <mutex>

#include "content/bundles/bundle_catalog.h"
#include "support/http_server.h"

namespace test {

/// Serves every file of a folder, read anew for each request: "/bundles" + "/icons_12ab34cd.bundle".
void ServeFolder(HttpServer& server, const std::string& target, const std::filesystem::path& folder);

/// A server for the bundles of a catalogue that it writes itself. It speaks the real formats, and misbehaves when told.
class ContentServer {
 public:
  using Fault = std::function<void(HttpAnswer& answer)>;  // changes a good answer

  game::BundleEntry& Add(const std::string& name, const std::string& text, const std::vector<std::string>& needs = {});
  /// Blank lines fill the bundle up to a size.
  game::BundleEntry& AddOfSize(const std::string& name, std::size_t size, const std::string& text,
                               const std::vector<std::string>& needs = {});
  std::string BaseUrl() const { return http.Url("/bundles/"); }

  void Misbehave(const game::BundleEntry& bundle, Fault fault);  // once; further calls are for the requests after it
  std::vector<std::string> Requested() const;                    // names of bundles, "icons?" when asked with a query
  std::vector<HttpRequest> Requests() const { return http.Requests(); }

  game::BundleCatalog Catalogue;

 private:
  HttpAnswer Answer(const std::string& fileName);

  std::mutex mutex;  // the server answers in threads of its own
  std::map<std::string, std::string> files;
  std::map<std::string, std::vector<Fault>> faults;
  HttpServer http;
};

}  // namespace test
