#pragma once

#include "framework/system.h"
#include "platform/core/hash128.h"

namespace game {

struct IWebDownload;
class WebDownload;
struct SceneReleaseEvent;

/// Asks for a download. Its entity hears of the end, and has a WebDownloadComponent until then.
struct WebRequestComponent : PlainComponent {
  std::string Url;
  Hash128 VersionHash;  // of what can be cached
  std::uint32_t Crc = 0;
  bool UseCache = true;
  bool Silent = false;  // a failure is only logged
  FIELDS(PlainComponent, Url, VersionHash, Crc, UseCache, Silent)

  WebRequestComponent() = default;
  WebRequestComponent(std::string url, Hash128 version, std::uint32_t crc)
      : Url(std::move(url)), VersionHash(version), Crc(crc) {}
};

struct WebDownloadComponent : PlainComponent {
  std::shared_ptr<IWebDownload> Download;
  bool Silent = false;
};

/// Sent in every frame until somebody has taken the bytes and says so with WebDownloadTakenEvent.
struct WebDownloadSucceededEvent : EcsEvent {};
struct WebDownloadTakenEvent : EcsEvent {};
struct WebDownloadFailedEvent : EcsEvent {};
struct WebDownloadInterruptedEvent : EcsEvent {};  // it broke off on the way

/// Serves the entities that ask for a download.
class WebDownloadSystem : public EntityLookup {
 public:
  struct RequestNode : Node {
    Has<WebRequestComponent> Request;
  };
  struct DownloadNode : Node {
    Has<WebDownloadComponent> Download;
  };

  WebDownloadSystem();
  void StartDownload(ComponentAddedEvent& event, RequestNode& node);
  void PollDownload(FrameEvent& event, DownloadNode& node);
  void ReleaseWithRequest(ComponentRemovedEvent& event, RequestNode& node, Self<DownloadNode> download);
  void Release(WebDownloadTakenEvent& event, DownloadNode& node);
  void ReleaseAll(SceneReleaseEvent& event, All<NodeList<DownloadNode>> nodes);

  /// For callers that poll the download themselves.
  static std::shared_ptr<WebDownload> CreateDownload(const WebRequestComponent& request);

 private:
  void End(DownloadNode& node);
  void Fail(DownloadNode& node, std::string_view message);
};

}  // namespace game
