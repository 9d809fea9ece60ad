#pragma once

#include "content/assets/asset_request.h"
#include "framework/system.h"
#include "services/boot/load_step.h"

namespace game {

struct SceneSetEntry {
  bool Enabled = true;
  std::string SceneName;
  Ref<Object> Context;
  RECORD(Enabled, SceneName, Context)
};

/// Lists scenes that belong together, in the order of loading.
class SceneSetAsset : public DataAsset {
 public:
  std::vector<SceneSetEntry> Entries;
  FIELDS(DataAsset, Entries)
};

/// On a request: identifies the SceneSetLoader that has created the request.
struct SceneSetRequestTag : PlainComponent {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// Loads a scene set from the content, then its scenes.
class SceneSetLoader : public LoadStep {
 public:
  Ref<GameObject> Target;  // activated when the step starts; can be null
  std::shared_ptr<AssetReference> Content;
  FIELDS(LoadStep, Target, Content)
  bool Started = false, Done = false;

  void Update() override;

 protected:
  void Run() override { Request(); }

 private:
  void Request();
  Ref<Object> FindLoadedAsset() const;
  std::string Identity() const { return std::to_string(GetInstanceID()); }
};

/// Keeps the requests of scene loaders on this machine: they are not sent to the server.
class EntityMarkerSystem : public EntityLookup {
 public:
  struct RequestNode : Node {
    Has<SceneSetRequestTag> Tag;
  };
  EntityMarkerSystem();
  void OnNode(ComponentAddedEvent& event, RequestNode& node);
};

}  // namespace game
