#pragma once

#include "framework/system.h"

namespace game {

class WebDownload;
struct SceneReleaseEvent;
struct WebDownloadComponent;
struct WebDownloadTakenEvent;
struct WebRequestComponent;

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
