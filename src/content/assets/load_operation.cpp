/*
 * Loads one asset through the platform's asynchronous request; a bundle of scenes makes no request
 * and counts as done at once after Start.
 */
#include "content/assets/load_operation.h"

#include "framework/needs/log.h"
#include "platform/core/assets.h"

namespace game {

void AssetLoadOperation::Start() {
  isStarted = true;
  Log::LoggerOf<AssetLoadOperation>().Info(FormatText("Loading {0} as {1}", path, &type));
  isSceneBundle = bundle->IsStreamedSceneAssetBundle();
  if (!isSceneBundle) loadRequest = bundle->LoadAssetAsync(path, type);
}

// Before Start there is neither a scene flag nor a request, so the answer is false.
bool AssetLoadOperation::IsDone() const { return isSceneBundle || (loadRequest && loadRequest->IsDone()); }
Ref<Object> AssetLoadOperation::Result() const {
  return loadRequest && loadRequest->IsDone() ? loadRequest->Asset : Ref<Object>();
}

}  // namespace game
