#pragma once

#include "content/bundles/bundle_catalog.h"
#include "framework/event.h"

namespace platform {
class Image;
}

namespace game {

/// The bundles that a loading screen waits for, in bytes.
class BundleLoadProgress : public PlainComponent {
 public:
  explicit BundleLoadProgress(const OrderedSet<BundleRef>& bundles);

  OrderedMap<BundleRef, float> Progress;          // bytes of each
  OrderedMap<BundleRef, float> UncachedProgress;  // of those that have to be downloaded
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

/// Makes an entity the loading screen: a behaviour beside its EntityBehaviour.
class LoadingScreenComponent : public Behaviour, public IComponent {
 public:
  float TickDelay = 0.1f;  // seconds between two looks at the loader
  Ref<Image> Bar;          // filled as far as the bundles are; may be none
  FIELDS(Behaviour, TickDelay, Bar)

  std::shared_ptr<BundleLoadProgress> Shown;
  EngineEvent<const BundleLoadProgress&> ProgressChanged;
  void Show(std::shared_ptr<BundleLoadProgress> progress);
  float BarValue() const;
};

struct LoadTickWantedComponent : PlainComponent {};  // asks for one more look
struct LoadTickEvent : EcsEvent {};
struct BundlesReadyComponent : PlainComponent {};  // all bundles are open: no further look

}  // namespace game
