/*
 * Completes marked asset requests with the components that make them load immediately and with
 * high priority. Requests that already have load options are left unchanged.
 */
#include "extras/content/assets/content_order.h"

#include "content/assets/asset_request.h"

namespace game {

REGISTER(ContentNamesComponent);

ContentLoadOrderSystem::ContentLoadOrderSystem() { On<&ContentLoadOrderSystem::OnNode>(); }
INSTALL("StartupServicesStep.RegisterSystems", 500, ContentLoadOrderSystem);

void ContentLoadOrderSystem::OnNode(ComponentAddedEvent&, ContentNode& node) {
  if (node.Entity->HasComponentOf<AssetLoadOptions>()) return;  // already requested
  node.Entity->AddComponentIfAbsent<LoadNowComponent>();        // before AssetLoadOptions, which starts the request
  node.Entity->AddComponentOf<AssetLoadOptions>([](AssetLoadOptions& options) {
    // AssetLoadSystem copies this value to the request's LoadPriorityComponent.
    options.Priority = 100;
    options.CachePolicy = 2;
  });
}

void ContentLoadOrderSystem::NotifyComponents(const Ref<GameObject>& object) {
  // `true` includes inactive children, so observers on hidden objects are notified too.
  for (const Ref<IContentObserver>& observer : object->GetComponentsInChildren<IContentObserver>(true)) {
    if (observer) observer->OnContentOrdered();
  }
}

}  // namespace game
