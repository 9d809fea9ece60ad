/*
 * Turns two bundle events into calls on LoadedBundles, and keeps no state of its own.
 */
#include "content/bundles/loaded_bundle_system.h"

#include "content/bundles/bundle_task.h"
#include "content/bundles/loaded_bundles.h"

namespace game {

LoadedBundleSystem::LoadedBundleSystem() {
  On<&LoadedBundleSystem::RegisterLoadedBundle>();
  On<&LoadedBundleSystem::TouchBundles>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 4, LoadedBundleSystem);

void LoadedBundleSystem::RegisterLoadedBundle(BundleJobSucceededEvent&, WorkerNode& worker) {
  const BundleRef& bundle = *worker.Job->Bundle;
  // Register adds the bundle's size on each call, so a bundle that already has a record must not
  // go through it again.
  if (!LoadedBundles::IsLoaded(bundle)) LoadedBundles::Register(bundle, worker.Job->Request->AssetBundle);
}

void LoadedBundleSystem::TouchBundles(BundlesPendingEvent&, LoadNode& request) {
  // Called for its side effect: IsLoaded renews LastUse if the bundle is open, and changes nothing
  // if it is not.
  for (const BundleRef& bundle : request.Load->Needed) LoadedBundles::IsLoaded(bundle);
}

}  // namespace game
