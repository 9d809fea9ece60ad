/*
 * Declares a system that ties downloads to the lifetime of entities. Its two node types select the
 * entities for the handlers: one matches a request, the other a download in progress or waiting to
 * be taken, and an entity can match both at once.
 */
#pragma once

#include "framework/system.h"

namespace game {

class WebDownload;
struct SceneReleaseEvent;
struct WebDownloadComponent;
struct WebDownloadTakenEvent;
struct WebRequestComponent;

/// Runs the downloads that entities request with a WebRequestComponent.
class WebDownloadSystem : public EntityLookup {
 public:
  struct RequestNode : Node {
    Has<WebRequestComponent> Request;
  };
  // An entity matches from StartDownload until End removes the component.
  struct DownloadNode : Node {
    Has<WebDownloadComponent> Download;
  };

  WebDownloadSystem();
  void StartDownload(ComponentAddedEvent& event, RequestNode& node);
  void PollDownload(FrameEvent& event, DownloadNode& node);
  void ReleaseWithRequest(ComponentRemovedEvent& event, RequestNode& node, Self<DownloadNode> download);
  void Release(WebDownloadTakenEvent& event, DownloadNode& node);
  void ReleaseAll(SceneReleaseEvent& event, All<NodeList<DownloadNode>> nodes);

  /// Creates a download that the caller polls.
  static std::shared_ptr<WebDownload> CreateDownload(const WebRequestComponent& request);

 private:
  // Call it after the last access to the node's download component.
  void End(DownloadNode& node);
  void Fail(DownloadNode& node, std::string_view message);
};

}  // namespace game
