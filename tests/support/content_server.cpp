/*
 * Puts bundles and plain folders behind a local HTTP server for tests. Add fills the catalogue,
 * stores the text under the bundle's file name and registers a handler that leads to Answer.
 * Answer looks the text up at request time and lets one waiting fault change it. Handlers run on
 * the server's threads, so the stored files and faults are used only under the mutex.
 */
#include "support/content_server.h"

#include "content/bundles/bundle_urls.h"
#include "platform/core/checksum.h"
#include "platform/machine/files.h"

namespace test {

void ServeFolder(HttpServer& server, const std::string& target, const std::filesystem::path& folder) {
  for (const auto& file : platform::Directory::Files(folder, "*", true)) {
    server.Answer(target + "/" + file.lexically_relative(folder).generic_string(), [file](const HttpRequest&) {
      auto bytes = platform::File::ReadAllBytes(file);
      return HttpAnswer::Text(std::string(bytes.begin(), bytes.end()));
    });
  }
}

game::BundleEntry& ContentServer::Add(const std::string& name, const std::string& text,
                                      const std::vector<std::string>& needs) {
  game::BundleEntry& bundle = Catalogue.AddBundle(name);
  bundle.Size = static_cast<std::int32_t>(text.size());
  bundle.Crc = platform::Crc32(std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size()));
  // Registers an asset for each line of the text that starts with "asset ". The path runs from the
  // space to the next comma: "asset ui/a.png,3" gives "ui/a.png".
  for (std::size_t at = text.find("asset "); at != text.npos; at = text.find("\nasset ", at + 1)) {
    std::size_t start = text.find(' ', at) + 1;
    const std::string path = text.substr(start, text.find(',', start) - start);
    Catalogue.AddAsset(name, path, path, "");
  }
  for (auto& needed : needs) Catalogue.AddDependency(name, needed);

  const std::string fileName = bundle.FileName();
  {
    std::lock_guard lock(mutex);
    files[fileName] = text;
  }
  http.Answer("/bundles/" + fileName, [this, fileName](const HttpRequest&) { return Answer(fileName); });
  return bundle;
}

game::BundleEntry& ContentServer::AddOfSize(const std::string& name, std::size_t size, const std::string& text,
                                            const std::vector<std::string>& needs) {
  // Blanks are added in lines of 80 characters, the line break included. A text that is already
  // longer than `size` is not shortened.
  std::string filled = text + "\n";
  while (filled.size() < size) filled += filled.size() % 80 == 79 ? '\n' : ' ';
  return Add(name, filled, needs);
}

HttpAnswer ContentServer::Answer(const std::string& fileName) {
  std::lock_guard lock(mutex);
  HttpAnswer answer = HttpAnswer::Text(files.at(fileName));
  if (auto& waiting = faults[fileName]; !waiting.empty()) {
    // The fault runs while the mutex is held, so it must not call Misbehave or Add. It is removed
    // afterwards and therefore affects one answer.
    waiting.front()(answer);
    waiting.erase(waiting.begin());
  }
  return answer;
}

void ContentServer::Misbehave(const game::BundleEntry& bundle, Fault fault) {
  std::lock_guard lock(mutex);
  faults[bundle.FileName()].push_back(std::move(fault));
}

std::vector<std::string> ContentServer::Requested() const {
  std::vector<std::string> names;
  for (auto& request : http.Requests()) {
    const std::string file = request.Target.substr(request.Target.rfind('/') + 1);
    // Cutting at the last underscore keeps underscores within the name: "ui_icons_12ab34cd.bundle"
    // becomes "ui_icons".
    names.push_back(file.substr(0, file.rfind('_')) + (file.find('?') == file.npos ? "" : "?"));
  }
  return names;
}

}  // namespace test
