/*
 * Fetches the catalogue file from the installation folder through a file address, parses it and
 * puts it on the content entity. Run creates that entity and the download; Update does nothing
 * before that, then polls until Finish or Fail ends the step. The entity has its memory cache and
 * base address before the catalogue arrives, so whoever reacts to the CatalogComponent finds them
 * there.
 */
#include "content/assets/catalogue_fetch_step.h"

#include "content/assets/asset_memory_cache.h"
#include "content/bundles/bundle_catalog.h"
#include "content/bundles/bundle_urls.h"
#include "framework/install.h"
#include "net/downloads/bundle_cache_settings.h"
#include "net/downloads/client_settings.h"
#include "platform/machine/application.h"
#include "platform/machine/web.h"
#include "services/application/app_platform.h"
#include "services/web/web_download.h"

namespace game {
namespace {

std::string FileUrlPrefix() {
  RuntimePlatform platform = Application::Platform();
  bool isWindows = platform == RuntimePlatform::WindowsPlayer || platform == RuntimePlatform::WindowsEditor;
  return isWindows ? "file:///" : "file://";
}

}  // namespace

void CatalogueFetchStep::RegisterSystems() { Installers::Run("CatalogueFetchStep.RegisterSystems", *EngineService); }

void CatalogueFetchStep::Run() {
  if (!ClientSettings::Current()) ThrowNullReference("client settings");
  BundleCacheSettings::Apply();
  std::string base = ClientSettings::Current()->BundleBaseUrl + "/" + BundlePlatform::Name();
  Debug::Log("Bundles are downloaded from " + base);
  BundleEntity = EngineService->GetEngine().CreateEntity("content").Share();

  const std::string folder = AppPlatform::InstallFolder().string();
  // The log line above shows the address with the mark still in it, because the folder is filled
  // in here.
  base = ReplaceAll(base, InstallFolderMark, folder);
  Download = std::make_shared<WebDownload>(
      WebRequest::Get(FileUrlPrefix() + ReplaceAll(folder, "\\", "/") + "/" + std::string(BundleUrls::CatalogueFile)));
  Download->RetriesLeft = 0;
  BundleEntity->AddComponentOf<AssetMemoryCache>();
  // The slash at the end lets a file name be appended directly.
  BundleEntity->AddComponentOf<BundleBaseUrlComponent>([&](BundleBaseUrlComponent& url) { url.Url = base + "/"; });
}

void CatalogueFetchStep::Update() {
  if (!Download) return;
  // Tested before the poll, so the result of the download no longer matters. The exchange clears
  // the flag, which makes it work once.
  if (std::exchange(UseEmptyCatalogue, false)) return Finish(std::make_shared<BundleCatalog>());
  if (!Download->Poll()) return;
  if (std::string error = Download->Error(); !error.empty()) return Fail(error);
  std::shared_ptr<BundleCatalog> catalogue;
  try {
    catalogue = ParseCatalogue(Download->Bytes());
  } catch (const Error& error) {
    return Fail(error.Message());
  }
  Finish(std::move(catalogue));
}

std::shared_ptr<BundleCatalog> CatalogueFetchStep::ParseCatalogue(std::span<const std::uint8_t> bytes) {
  if (bytes.empty()) throw FormatError("the catalogue is empty");
  auto catalogue = std::make_shared<BundleCatalog>();
  // The bytes have no terminating zero, so the view needs the explicit length.
  catalogue->LoadJson(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
  return catalogue;
}

void CatalogueFetchStep::Finish(std::shared_ptr<BundleCatalog> catalogue) {
  // Download stays set, so a further Update would finish the step a second time; disabling the
  // step prevents this.
  SetEnabled(false);
  BundleEntity->AddComponentOf<CatalogComponent>(
      [&](CatalogComponent& component) { component.Catalog = std::move(catalogue); });
  Complete();
}

void CatalogueFetchStep::Fail(std::string_view why) {
  SetEnabled(false);
  std::string message = FormatText("Cannot read the catalogue {0}: {1}", Download->Url(), why);
  Debug::LogError(message);
  // The private Fail hides the one of the base class, so the call must be qualified.
  LoadStep::Fail<CatalogueFailedEvent>(message);
}

}  // namespace game
