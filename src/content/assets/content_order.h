#pragma once

#include "framework/system.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct SceneSetRequestTag;

/// Content that an entity needs from its first moment on.
struct ContentNamesComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

/// On behaviours that want to know when the content of their object is on its way.
struct IContentObserver {
  virtual void OnContentOrdered() = 0;

 protected:
  ~IContentObserver() = default;
};

/// Such content comes before everything else, within one frame, and stays in memory.
class ContentLoadOrderSystem : public EntityLookup {
 public:
  struct ContentNode : Node {
    Has<ContentNamesComponent> Content;
  };
  ContentLoadOrderSystem();
  void OnNode(ComponentAddedEvent& event, ContentNode& node);
  static void NotifyComponents(const Ref<GameObject>& object);
};

/// Requests of scene loaders concern this machine only.
class EntityMarkerSystem : public EntityLookup {
 public:
  struct RequestNode : Node {
    Has<SceneSetRequestTag> Tag;
  };
  EntityMarkerSystem();
  void OnNode(ComponentAddedEvent& event, RequestNode& node);
};

}  // namespace game
