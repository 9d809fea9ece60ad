#pragma once

#include <filesystem>
#include <functional>
#include <mutex>

#include "content/bundles/bundle_catalog.h"
#include "support/http_server.h"

namespace test {

/// Serves every file of a folder below the address `target`, such as "/bundles/icons_12ab34cd.bundle". Files are read
/// again for each request.
void ServeFolder(HttpServer& server, const std::string& target, const std::filesystem::path& folder);

/// Serves bundles in the real formats, with a catalogue that it creates. Can return faulty answers on request.
class ContentServer {
 public:
  using Fault = std::function<void(HttpAnswer& answer)>;  // changes a correct answer into a faulty one

  game::BundleEntry& Add(const std::string& name, const std::string& text, const std::vector<std::string>& needs = {});
  /// Fills the bundle with blank lines up to the given size.
  game::BundleEntry& AddOfSize(const std::string& name, std::size_t size, const std::string& text,
                               const std::vector<std::string>& needs = {});
  std::string BaseUrl() const { return http.Url("/bundles/"); }

  // Changes the answer to the next request for the bundle. Further calls change the answers to later requests.
  void Misbehave(const game::BundleEntry& bundle, Fault fault);
  // Names of the requested bundles, "icons?" for an address with a query.
  std::vector<std::string> Requested() const;
  std::vector<HttpRequest> Requests() const { return http.Requests(); }

  game::BundleCatalog Catalogue;

 private:
  HttpAnswer Answer(const std::string& fileName);

  std::mutex mutex;  // needed because the server answers on other threads
  std::map<std::string, std::string> files;
  std::map<std::string, std::vector<Fault>> faults;
  HttpServer http;
};

}  // namespace test
