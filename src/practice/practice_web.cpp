/*
 * Runs a local web server that answers the game's downloads and shows a few pages in two
 * languages. The constructor notes the server's address in `base`, then registers an answer for
 * each path; the static functions build addresses from `base` without needing an object. Because
 * `base` and `picture` belong to the whole process, only one PracticeWeb should exist at a time: a
 * second would overwrite them, and the end of either clears them. For links, NewLink makes a
 * random address, the page handler records the visit, and WasVisited looks it up.
 */
#include "practice/practice_web.h"

#include <mutex>
#include <set>

#include "platform/machine/files.h"
#include "services/config/language_setting.h"
#include "services/config/yaml_service.h"
#include "services/crypto/ciphers.h"
#include "services/files/archive.h"

namespace game {

namespace {

std::string base;  // address of the running web server, without a slash at the end
std::string picture;
std::mutex visitedMutex;  // the web server has threads of its own
// Path and query of the links that were opened, without `base`. Guarded by `visitedMutex`.
std::set<std::string> visited;

struct Page {
  const char *Name, *English, *German;
};
// `Name` is the path of the page. `ArchiveOfTexts` refers to "names", `NewLink` and the page
// handler to "link", so a change of these names must be made there too. The texts go into the HTML
// unescaped.
constexpr Page pages[] = {
    {"rules", "Rules: be fair, and enjoy yourself. Nothing here costs real money.",
     "Regeln: Sei fair und hab Spaß. Nichts hier kostet echtes Geld."},
    {"privacy", "Privacy: your accounts stay on this computer, in the file accounts.json.",
     "Datenschutz: Deine Konten bleiben auf diesem Rechner, in der Datei accounts.json."},
    {"recovery", "Forgotten your password? Sign in as player with the password practice, or create a new account.",
     "Passwort vergessen? Melde dich als player mit dem Passwort practice an, oder erstelle ein neues Konto."},
    {"names", "Names have 3 to 20 letters and digits. Single dots, hyphens and underscores may stand between them.",
     "Namen haben 3 bis 20 Buchstaben und Ziffern. Dazwischen darf je ein Punkt, Binde- oder Unterstrich stehen."},
    {"savings", "Savings groups: battles bring cells. Once all three members have ten cells, each gets a crate.",
     "Spargruppen: Gefechte bringen Zellen. Haben alle drei Mitglieder zehn Zellen, bekommt jeder eine Kiste."},
    {"link", "You can go back to the game. It shows whether your account is linked.",
     "Du kannst zurück ins Spiel. Es zeigt, ob dein Konto verknüpft ist."}};

HttpAnswer Shown(const Page& page) {
  HttpAnswer answer = HttpAnswer::Text(
      FormatText("<!DOCTYPE html><meta charset=\"utf-8\"><title>Practice</title>"
                 "<body style=\"font: 20px sans-serif; max-width: 40em; margin: 3em auto\"><p>{0}</p><p>{1}</p>",
                 page.English, page.German));
  answer.Headers = {{"Content-Type", "text/html; charset=utf-8"}};
  return answer;
}

}  // namespace

/// Packs texts that the game's own configuration lacks.
static std::string ArchiveOfTexts() {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "practice-XXXXXX";
  std::string name = folder.string();
  // mkdtemp replaces the six X in `name` itself, so from here on `name` is the real path, and
  // `folder` is still the pattern.
  if (!mkdtemp(name.data())) throw IoError("cannot create the temporary folder " + name);
  ScopeExit remove([&] { Directory::DeleteTree(name); });
  // The archive lies beside the packed folder, not in it, so that it cannot become part of itself.
  const std::filesystem::path files = std::filesystem::path(name) / "files", archive = files.string() + ".tar.gz";
  Directory::Create(files / "localization/server");
  File::WriteAllText(files / "localization/server/config.yml",
                     "accountRulesAddress: {text: \"" + PracticeWeb::AddressOf("names") + "\"}\n");
  ArchiveUtil::Pack(files, archive, ArchiveCompression::Gzip);
  std::vector<std::uint8_t> bytes = File::ReadAllBytes(archive);
  return {bytes.begin(), bytes.end()};
}

static std::string InstalledVersion(const std::filesystem::path& content) {
  const std::string tag = YamlService().Load(content / "config/endpoints/config.yml")->GetString("tag");
  // Keeps what stands before the @, so 1.4.0@main becomes 1.4.0. Without an @, find returns npos
  // and the whole tag stays.
  return tag.substr(0, tag.find('@'));
}

PracticeWeb::PracticeWeb(const std::filesystem::path& content, int gamePort, int port) : http(port) {
  // Must come first: the settings below and `ArchiveOfTexts` build their addresses from `base`.
  base = http.Url("");
  SetStatus(0);
  for (const Page& page : pages) {
    // The captured reference stays valid because `pages` lasts as long as the program.
    http.Answer(FormatText("/{0}", page.Name), [&page](const HttpRequest& request) {
      if (request.Target.starts_with("/link?")) {
        const std::lock_guard lock(visitedMutex);
        visited.insert(request.Target);
      }
      return Shown(page);
    });
  }
  http.Answer("/client-settings.yml",
              HttpAnswer::Text(FormatText("host: 127.0.0.1\nport: \"{0}\"\nconfigBaseUrl: {1}/config\n"
                                          "buildInfoUrl: {1}/build-info.yml\nbundleBaseUrl: {1}/bundles\n",
                                          gamePort, base)));
  const std::string version = InstalledVersion(content);
  SetNewestBuild(FormatText("version: \"{0}\"\n", version));  // the game that asks is up to date
  const HttpAnswer texts = HttpAnswer::Text(ArchiveOfTexts());
  for (std::string_view language : LanguageSetting::Codes) {
    http.Answer(FormatText("/config/{0}/{1}/config.tar.gz", version, language), texts);
  }
  http.Serve("/bundles", content / "packed");
  const std::filesystem::path file = content / "bundles/icons/practice_ground.jpg";  // missing in a released game
  if (!File::Exists(file)) return;
  const std::vector<std::uint8_t> bytes = File::ReadAllBytes(file);
  http.Answer("/practice_ground.jpg", HttpAnswer::Text(std::string(bytes.begin(), bytes.end())));
  picture = AddressOf("practice_ground.jpg");
}

PracticeWeb::~PracticeWeb() {
  // This runs before the member `http` is destroyed, so AddressOf already returns an empty text
  // while the server stops.
  base.clear();
  picture.clear();
}

std::string PracticeWeb::PictureAddress() { return picture; }

std::string PracticeWeb::AddressOf(std::string_view page) {
  return base.empty() ? "" : FormatText("{0}/{1}", base, page);
}
std::string PracticeWeb::NewLink() {
  const std::string address = AddressOf("link");
  return address.empty() ? "" : FormatText("{0}?{1}", address, Crypto::ToHex(Crypto::RandomBytes(16)));
}
bool PracticeWeb::WasVisited(const std::string& link) {
  const std::lock_guard lock(visitedMutex);
  // Cutting off `base` leaves what the handler stored, such as /link?3f. The first test also keeps
  // substr from throwing when a link is shorter than `base`.
  return link.starts_with(base) && visited.contains(link.substr(base.size()));
}

void PracticeWeb::SetStatus(int code) { http.Answer("/status.yml", HttpAnswer::Text(FormatText("code: {0}\n", code))); }

void PracticeWeb::SetNewestBuild(const std::string& answer) {
  http.Answer("/build-info.yml", HttpAnswer::Text(answer));
}

}  // namespace game
