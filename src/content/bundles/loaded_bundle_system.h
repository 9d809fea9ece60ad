/*
 * Keeps LoadedBundles up to date from events: a successful job adds its bundle, and a pending
 * request renews the last use of its open bundles.
 */
#pragma once

#include "content/bundles/bundle_jobs.h"
#include "framework/system.h"

namespace game {

/// Registers loaded bundles in LoadedBundles.
class LoadedBundleSystem : public EntityLookup {
 public:
  struct WorkerNode : Node {
    Has<BundleJobComponent> Job;
  };
  struct LoadNode : Node {
    Has<BundleLoadComponent> Load;
  };

  LoadedBundleSystem();
  void RegisterLoadedBundle(BundleJobSucceededEvent& event, WorkerNode& worker);
  void TouchBundles(BundlesPendingEvent& event, LoadNode& request);
};

}  // namespace game
