#pragma once

#include "content/bundles/bundle_catalog.h"
#include "framework/event.h"

namespace platform {
class Image;
}

namespace game {

/// Tracks the bundles that a loading screen waits for.
class BundleLoadProgress : public PlainComponent {
 public:
  explicit BundleLoadProgress(const OrderedSet<BundleRef>& bundles);

  OrderedMap<BundleRef, float> Progress;          // loaded bytes of each bundle
  OrderedMap<BundleRef, float> UncachedProgress;  // loaded bytes of the bundles that are not in the cache
  OrderedSet<BundleRef> Pending;
  float TotalBytes = 0;
  int UncachedMegabytes = 0;
  float StartTime;  // real time

  void MarkLoaded(const BundleRef& bundle);
  void SetFraction(const BundleRef& bundle, float fraction);
  void Untrack(const BundleRef& bundle) { Pending.Remove(bundle); }
  bool IsComplete() const { return Pending.empty(); }
  float LoadedShare() const;  // 0 to 1

 private:
  void SetBytes(const BundleRef& bundle, float bytes);
};

/// Turns an entity into a loading screen. Add this behaviour next to the EntityBehaviour.
class LoadingScreenComponent : public Behaviour, public IComponent {
 public:
  float TickDelay = 0.1f;  // seconds between two updates
  Ref<Image> Bar;          // shows the loaded share; can be null
  FIELDS(Behaviour, TickDelay, Bar)

  std::shared_ptr<BundleLoadProgress> Shown;
  EngineEvent<const BundleLoadProgress&> ProgressChanged;
  void Show(std::shared_ptr<BundleLoadProgress> progress);
  float BarValue() const;
};

struct LoadTickWantedComponent : PlainComponent {};  // requests another update
struct LoadTickEvent : EcsEvent {};
struct BundlesReadyComponent : PlainComponent {};  // all bundles are open, so updates stop

}  // namespace game
