#pragma once

#include "content/assets/asset_request.h"
#include "services/boot/load_step.h"

namespace game {

struct SceneSetEntry {
  bool Enabled = true;
  std::string SceneName;
  Ref<Object> Context;
  RECORD(Enabled, SceneName, Context)
};

/// Scenes that belong together, in the order of loading.
class SceneSetAsset : public DataAsset {
 public:
  std::vector<SceneSetEntry> Entries;
  FIELDS(DataAsset, Entries)
};

/// Says which loader made a request.
struct SceneSetRequestTag : PlainComponent {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// Fetches a scene set from the content and adds its scenes.
class SceneSetLoader : public LoadStep {
 public:
  Ref<GameObject> Target;  // switched on when the step begins; may be none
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

}  // namespace game
