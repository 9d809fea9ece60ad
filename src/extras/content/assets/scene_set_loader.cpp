/*
 * Loads a scene set as a startup step. Request creates an entity that asks for the set, and Update
 * looks each frame for a loaded asset with this loader's tag. Once it is found, Update starts the
 * enabled scenes in list order and completes the step in the following Update. The marker system
 * reacts to the same tag on the request.
 */
#include "extras/content/assets/scene_set_loader.h"

#include "services/scene/scene_object_util.h"

namespace game {
namespace {

struct LoadedSetNode : Node {
  Has<SceneSetRequestTag> Tag;
  Has<LoadedAssetComponent> Content;
};

}  // namespace

void SceneSetLoader::Request() {
  Started = true;
  if (Target) Target->SetActive(true);
  IEntity& request = EngineService->GetEngine().CreateEntity("scene set request");
  request.AddComponentOf<AssetRequestComponent>([&](auto& component) { component.Reference = Content; });
  request.AddComponentOf<AssetLoadOptions>();
  request.AddComponentOf<SceneSetRequestTag>([&](auto& component) { component.Text = Identity(); });
}

void SceneSetLoader::Update() {
  if (Done) {
    // Stops further updates, so that the step completes only once.
    SetEnabled(false);
    Log::LoggerOf<SceneSetLoader>().Info("The scene set is loaded");
    return Complete();
  }
  if (!Started) return;
  const Ref<Object> asset = FindLoadedAsset();
  if (!asset) return;
  auto* set = dynamic_cast<SceneSetAsset*>(asset.Pointer());
  // A wrong asset type ends the polling without completing the step.
  if (!set) {
    SetEnabled(false);
    return Log::LoggerOf<SceneSetLoader>().Error(asset->ToText() + " is not a scene set");
  }

  Log::LoggerOf<SceneSetLoader>().Info(FormatText("Loading the scenes of {0}", asset->ToText()));
  Done = true;
  for (const SceneSetEntry& entry : set->Entries) {
    if (!entry.Enabled) continue;
    Log::LoggerOf<SceneSetLoader>().Info(FormatText("Loading the scene {0} of the set", entry.SceneName));
    SceneObjectUtil::LoadSceneLogged(entry.Context, entry.SceneName, true);
  }
}

Ref<Object> SceneSetLoader::FindLoadedAsset() const {
  const std::string identity = Identity();
  for (LoadedSetNode& node : EngineService->GetEngine().NodesOfType<LoadedSetNode>()) {
    // Several loaders can have requests at the same time; the instance ID in the tag tells them
    // apart.
    if (node.Tag->Text == identity) return node.Content->Asset;
  }
  return {};
}

EntityMarkerSystem::EntityMarkerSystem() { On<&EntityMarkerSystem::OnNode>(); }
INSTALL("StartupServicesStep.RegisterSystems", 500, EntityMarkerSystem);

void EntityMarkerSystem::OnNode(ComponentAddedEvent&, RequestNode& node) {
  node.Entity->AddComponentOf<LocalOnlyComponent>();
}

}  // namespace game
