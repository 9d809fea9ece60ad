/*
 * Makes assets on demand and keeps them by path, either for the program's own resources or for
 * bundles, which are text files that name a maker for each asset. Makers and open bundles are held
 * in the state of the run, while makers added outside of a run are held in lasting tables that are
 * searched second. Asynchronous operations only queue their work; Frame::FinishLoads later runs it
 * and completes them.
 */
#include "platform/core/assets.h"

#include <fstream>
#include <map>
#include <optional>
#include <set>

#include "platform/core/checksum.h"
#include "platform/core/debug.h"
#include "platform/core/frame.h"
#include "platform/core/object_access.h"
#include "platform/core/per_run.h"
#include "platform/core/text.h"

namespace platform {
namespace {

struct Resource {
  std::function<Ref<Object>()> Make;  // null if the asset was added as an object
  Ref<Object> Made;
};

struct AssetState {
  std::map<std::string, Resource, std::less<>> Resources;
  std::map<std::string, AssetBundle::Maker, std::less<>> Makers;
  std::set<std::filesystem::path> OpenBundles;
  std::vector<std::function<void()>> Requests;  // run in the next frame
};
PerRun<AssetState> state;

template <class T>
using Table = std::map<std::string, T, std::less<>>;

// Makers of assets that were added outside of a run, usually before main. They stay for all runs.
Table<std::function<Ref<Object>()>>& LastingResources() {
  // Created at the first call, so that initialisers in other source files can add makers before
  // main. It is never deleted, so it also outlasts other static objects at exit.
  static auto& resources = *new Table<std::function<Ref<Object>()>>;
  return resources;
}
Table<AssetBundle::Maker>& LastingMakers() {
  static auto& makers = *new Table<AssetBundle::Maker>;
  return makers;
}

template <class T>
const T* FindIn(const Table<T>& table, std::string_view name) {
  auto found = table.find(name);
  return found == table.end() ? nullptr : &found->second;
}

/// Marks a finished asset as content of the game, and informs it if it is a data asset.
Ref<Object> Loaded(Ref<Object> asset) {
  if (!asset) return asset;
  asset->MarkAsContent();
  if (auto* data = dynamic_cast<DataAsset*>(asset.Pointer())) data->OnLoaded();
  return asset;
}

template <class Operation>
std::shared_ptr<Operation> Request(std::function<void(Operation&)> work) {
  auto operation = std::make_shared<Operation>();
  // The queued function shares ownership of the operation, so the caller may drop its pointer.
  // Complete has its own guard, so that an operation whose work throws is still completed.
  state->Requests.push_back([operation, work = std::move(work)] {
    Guarded({}, [&] { work(*operation); });
    Guarded({}, [&] { operation->Complete(); });
  });
  return operation;
}

}  // namespace

void Frame::FinishLoads() {
  // The list is emptied before the first call, so requests made by this work wait for the next
  // call and do not disturb the loop.
  for (auto& finish : std::exchange(state->Requests, {})) finish();
}

void Resources::Add(const std::string& path, Ref<Object> asset) {
  // The null maker tells UnloadUnusedAssets that this object cannot be made again.
  state->Resources[path] = {nullptr, Loaded(std::move(asset))};
}

void Resources::Add(const std::string& path, std::function<Ref<Object>()> maker) {
  if (ObjectAccess::IsRunActive()) {
    state->Resources[path] = {std::move(maker), {}};
  } else {
    LastingResources()[path] = std::move(maker);
  }
}

Ref<Object> Resources::Load(const std::string& path) {
  auto found = state->Resources.find(path);
  if (found == state->Resources.end()) {
    auto* maker = FindIn(LastingResources(), path);
    if (!maker) return {};
    // The lasting maker is copied into the table of the run, so the object it makes belongs to
    // this run only. An entry added during the run is found first and hides a lasting one.
    found = state->Resources.emplace(path, Resource{*maker, {}}).first;
  }
  Resource& resource = found->second;
  // The reference stays valid if the maker loads or adds other paths, because a map does not move
  // its entries. A maker that returns null is asked again at the next load.
  if (!resource.Made && resource.Make) resource.Made = Loaded(resource.Make());
  return resource.Made;
}

std::shared_ptr<AsyncOperation> Resources::UnloadUnusedAssets() {
  return Request<AsyncOperation>([](AsyncOperation&) {
    for (auto& [path, resource] : state->Resources) {
      // A single use is the reference in this table, so nobody else holds the asset. The next Load
      // makes it again.
      if (resource.Make && resource.Made && resource.Made.Slot()->Uses == 1) resource.Made = nullptr;
    }
  });
}

namespace {

struct BundledAsset {
  std::string ClassName, Maker, Argument;
  Ref<Object> Made;
};

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  // Binary mode keeps line ends as they are, since the checksum covers the exact bytes.
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  return std::string(std::istreambuf_iterator<char>(file), {});
}

// Cuts the text before the next comma off the line, together with the comma: "a.png, Texture2D"
// gives "a.png" and leaves " Texture2D". Without a comma it takes the whole line and leaves it
// empty.
std::string TakeField(std::string_view& line) {
  std::size_t comma = line.find(',');
  std::string field = Trim(line.substr(0, comma));
  line.remove_prefix(comma == line.npos ? line.size() : comma + 1);
  return field;
}

/// Bundles come from servers, so an argument must not lead out of the bundle's folder.
std::filesystem::path FileBelow(const std::filesystem::path& folder, const std::filesystem::path& argument) {
  // Normalising resolves inner steps, so a path that climbs out begins with "..": "a/../b.png"
  // becomes "b.png", but "a/../../b.png" becomes "../b.png" and gives an empty path.
  auto plain = argument.lexically_normal();
  bool isBelow = !plain.empty() && plain.is_relative() && *plain.begin() != "..";
  return isBelow ? folder / plain : std::filesystem::path();
}

}  // namespace

struct AssetBundle::Content {
  std::filesystem::path File;
  Table<BundledAsset> Assets;
  std::vector<std::string> Scenes;

  void Read(std::string_view text) {  // throws FormatError
    while (!text.empty()) {
      std::string line = Trim(text.substr(0, text.find('\n')));
      // On a last line without a line end, find returns npos and the minimum is size - 1, so all
      // of the text is consumed and the loop ends.
      text.remove_prefix(std::min(text.find('\n'), text.size() - 1) + 1);
      std::string_view rest = line;
      if (StartsWith(line, "scene ")) {
        Scenes.push_back(Trim(rest.substr(6)));
      } else if (StartsWith(line, "asset ")) {
        rest.remove_prefix(6);
        // The order of these declarations is the order of the fields in the line.
        std::string path = TakeField(rest), className = TakeField(rest), maker = TakeField(rest);
        if (maker.empty()) throw FormatError("an asset's line must name the maker that creates the asset: " + line);
        // The argument is all that remains, so it may contain commas. A repeated path replaces the
        // earlier asset.
        Assets[path] = {className, maker, Trim(rest), {}};
      } else if (!line.empty()) {
        throw FormatError("a line must begin with \"asset\" or \"scene\": " + line);
      }
    }
  }
};

AssetBundle::AssetBundle(std::unique_ptr<Content> content) : content(std::move(content)) {
  // The parameter of the same name has been moved from, so the member must be named with this.
  SetName(this->content->File.filename().string());
  state->OpenBundles.insert(this->content->File);
}
AssetBundle::~AssetBundle() {
  // Unload has already taken the content and removed the entry, so there is nothing to do after
  // it.
  if (content) state->OpenBundles.erase(content->File);
}

void AssetBundle::RegisterMaker(const std::string& name, Maker maker) {
  (ObjectAccess::IsRunActive() ? state->Makers : LastingMakers())[name] = std::move(maker);
}

std::shared_ptr<AssetBundleCreateRequest> AssetBundle::LoadFromFileAsync(const std::filesystem::path& path,
                                                                         std::uint32_t crc) {
  return Request<AssetBundleCreateRequest>([=](AssetBundleCreateRequest& request) {
    auto refuse = [&](std::string_view why) {
      Debug::LogWarning(FormatText("Cannot open the bundle {0}: {1}", path.string(), why));
    };
    auto content = std::make_unique<Content>();
    // The canonical form lets two spellings of one path count as the same bundle. It does not need
    // the file to exist, so a missing file is reported below.
    content->File = std::filesystem::weakly_canonical(path);
    if (state->OpenBundles.contains(content->File)) return refuse("already loaded");
    auto text = ReadFile(content->File);
    if (!text) return refuse("cannot read the file");
    std::span bytes(reinterpret_cast<const std::uint8_t*>(text->data()), text->size());
    // A checksum of zero, the default, skips the test.
    if (crc != 0 && Crc32(bytes) != crc) return refuse("wrong checksum");
    try {
      content->Read(*text);
    } catch (const FormatError& error) {
      return refuse(error.Message());
    }
    request.AssetBundle = new platform::AssetBundle(std::move(content));
  });
}

Ref<Object> AssetBundle::LoadAsset(const std::string& path, const ClassInfo& type) {
  RequireAlive();
  auto found = content->Assets.find(path);
  if (found == content->Assets.end()) return {};
  BundledAsset& asset = found->second;
  if (!asset.Made) {
    const Maker* maker = FindIn(state->Makers, asset.Maker);
    if (!maker) maker = FindIn(LastingMakers(), asset.Maker);
    if (!maker) throw KeyNotFoundError("unknown maker " + asset.Maker + " of asset " + path);
    Ref<Object> made = (*maker)({path, asset.Argument, FileBelow(content->File.parent_path(), asset.Argument)});
    if (!made) return {};
    // The exact class name is required. The object is not stored before this test, so a later call
    // runs the maker again.
    if (made->Class().Name != asset.ClassName) throw InvalidCastError("asset " + path + " is not a " + asset.ClassName);
    asset.Made = Loaded(made);
  }
  // An asset of an unsuitable type gives null but stays made for later calls.
  return asset.Made->Class().Is(type) ? asset.Made : Ref<Object>();
}

std::shared_ptr<AssetBundleRequest> AssetBundle::LoadAssetAsync(const std::string& path, const ClassInfo& type) {
  RequireAlive();
  // The bundle can be unloaded before the request runs; Asset then stays null. The type is held by
  // reference and must live until then.
  return Request<AssetBundleRequest>([self = Ref(this), path, &type](AssetBundleRequest& request) {
    if (self) request.Asset = self->LoadAsset(path, type);
  });
}

bool AssetBundle::IsStreamedSceneAssetBundle() const {
  RequireAlive();
  return !content->Scenes.empty();
}

void AssetBundle::Unload(bool allObjects) {
  RequireAlive();
  Ref<AssetBundle> self = this;
  // Taking the content out first keeps the destructor from erasing the entry again, and keeps the
  // table of assets alive after the bundle is destroyed.
  auto closed = std::move(content);
  state->OpenBundles.erase(closed->File);
  DestroyImmediate(self);
  if (!allObjects) return;
  for (auto& [path, asset] : closed->Assets) DestroyImmediate(asset.Made);
}

}  // namespace platform
