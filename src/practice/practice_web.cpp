#include "practice/practice_web.h"

#include "platform/machine/files.h"
#include "services/config/language_setting.h"
#include "services/config/yaml_service.h"
#include "services/files/archive.h"

namespace game {

static std::string EmptyArchive() {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "practice-XXXXXX";
  std::string name = folder.string();
  if (!mkdtemp(name.data())) throw IoError("cannot create the temporary folder " + name);
  ScopeExit remove([&] { Directory::DeleteTree(name); });
  const std::filesystem::path files = std::filesystem::path(name) / "files", archive = files.string() + ".tar.gz";
  Directory::Create(files);
  ArchiveUtil::Pack(files, archive, ArchiveCompression::Gzip);
  std::vector<std::uint8_t> bytes = File::ReadAllBytes(archive);
  return {bytes.begin(), bytes.end()};
}

static std::string InstalledVersion(const std::filesystem::path& content) {
  const std::string tag = YamlService().Load(content / "config/endpoints/config.yml")->GetString("tag");
  return tag.substr(0, tag.find('@'));
}

PracticeWeb::PracticeWeb(const std::filesystem::path& content, int gamePort, int port) : http(port) {
  const std::string base = http.Url("");
  SetStatus(0);
  http.Answer("/client-settings.yml",
              HttpAnswer::Text(FormatText("host: 127.0.0.1\nport: \"{0}\"\nconfigBaseUrl: {1}/config\n"
                                          "buildInfoUrl: {1}/build-info.yml\nbundleBaseUrl: {1}/bundles\n",
                                          gamePort, base)));
  const std::string version = InstalledVersion(content);
  SetNewestBuild(FormatText("version: \"{0}\"\n", version));  // the game that asks is up to date
  const HttpAnswer nothingFurther = HttpAnswer::Text(EmptyArchive());
  for (std::string_view language : LanguageSetting::Codes) {
    http.Answer(FormatText("/config/{0}/{1}/config.tar.gz", version, language), nothingFurther);
  }
  http.Serve("/bundles", content / "packed");
}

void PracticeWeb::SetStatus(int code) { http.Answer("/status.yml", HttpAnswer::Text(FormatText("code: {0}\n", code))); }

void PracticeWeb::SetNewestBuild(const std::string& answer) {
  http.Answer("/build-info.yml", HttpAnswer::Text(answer));
}

}  // namespace game
