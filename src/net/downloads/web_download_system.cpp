/*
 * Carries the web request of an entity from its start to a result. Adding a WebRequestComponent
 * creates a download in a WebDownloadComponent, which is polled in each frame. Success is
 * announced while the data is still held; after a failure the component is removed before the
 * event is scheduled. Both ways lead to End, as do the removal of the request and the release of
 * the scene.
 */
#include "net/downloads/web_download_system.h"

#include "net/downloads/bundle_cache_settings.h"
#include "net/downloads/web_request.h"
#include "platform/machine/web.h"
#include "services/scene/scene_release.h"
#include "services/web/web_download.h"

namespace game {

WebDownloadSystem::WebDownloadSystem() {
  On<&WebDownloadSystem::StartDownload>();
  On<&WebDownloadSystem::PollDownload>();
  On<&WebDownloadSystem::ReleaseWithRequest>();
  On<&WebDownloadSystem::Release>();
  On<&WebDownloadSystem::ReleaseAll>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 6, WebDownloadSystem);

std::shared_ptr<WebDownload> WebDownloadSystem::CreateDownload(const WebRequestComponent& request) {
  // Until preloading is enabled, requests with UseCache are also plain downloads, which ignore the
  // hash and the checksum.
  bool isCached = request.UseCache && BundleCacheSettings::PreloadEnabled();
  return std::make_shared<WebDownload>(isCached ? WebRequest::Cached(request.Url, request.VersionHash, request.Crc)
                                                : WebRequest::Get(request.Url));
}

void WebDownloadSystem::StartDownload(ComponentAddedEvent&, RequestNode& node) {
  Logger->Info("Downloading " + node.Request->Url);
  node.Entity->AddComponentOf<WebDownloadComponent>([&](WebDownloadComponent& download) {
    download.Download = CreateDownload(*node.Request);
    download.Silent = node.Request->Silent;
  });
}

void WebDownloadSystem::PollDownload(FrameEvent&, DownloadNode& node) {
  IWebDownload& download = *node.Download->Download;
  if (!download.Poll()) return;
  if (std::string error = download.Error(); !error.empty()) {
    return Fail(node, FormatText("Cannot download {0}: {1}", download.Url(), error));
  }
  Logger->Info("Downloaded " + download.Url());
  // The download is not ended here, because handlers still need its data. Release does that when
  // they have taken it.
  ScheduleEventOfTypeOnNode<WebDownloadSucceededEvent>(node);
}

void WebDownloadSystem::Fail(DownloadNode& node, std::string_view message) {
  // Both values are read before End, which removes the component that holds them.
  float progress = node.Download->Download->Progress();
  bool isSilent = node.Download->Silent;
  End(node);
  Logger->Error(message);
  if (isSilent) return;
  if (progress > 0 && progress < 1) {
    ScheduleEventOfTypeOnNode<WebDownloadInterruptedEvent>(node);
  } else {
    ScheduleEventOfTypeOnNode<WebDownloadFailedEvent>(node);
  }
}

void WebDownloadSystem::End(DownloadNode& node) {
  // Disposed explicitly, since another owner of the shared pointer could otherwise keep the
  // download alive.
  node.Download->Download->Dispose();
  node.Entity->RemoveComponentOf<WebDownloadComponent>();
}

// Taking the request off an entity also cancels a download that is still running.
void WebDownloadSystem::ReleaseWithRequest(ComponentRemovedEvent&, RequestNode&, Self<DownloadNode> download) {
  End(*download);
}
void WebDownloadSystem::Release(WebDownloadTakenEvent&, DownloadNode& node) { End(node); }
void WebDownloadSystem::ReleaseAll(SceneReleaseEvent&, All<NodeList<DownloadNode>> nodes) {
  for (DownloadNode& node : nodes) End(node);
}

}  // namespace game
