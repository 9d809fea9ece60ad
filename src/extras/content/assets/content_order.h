#pragma once

#include "framework/system.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an asset request that has to be loaded before all others. `Names` has no effect.
struct ContentNamesComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

/// Notifies behaviours when the content of their object was requested.
struct IContentObserver {
  virtual void OnContentOrdered() = 0;

 protected:
  ~IContentObserver() = default;
};

/// Loads the asset requests that have a ContentNamesComponent before all others, within one frame, and keeps the assets
/// in memory.
class ContentLoadOrderSystem : public EntityLookup {
 public:
  struct ContentNode : Node {
    Has<ContentNamesComponent> Content;
  };
  ContentLoadOrderSystem();
  void OnNode(ComponentAddedEvent& event, ContentNode& node);
  static void NotifyComponents(const Ref<GameObject>& object);
};

}  // namespace game
