/*
 * Keeps the byte counts behind a loading screen and shows them as a share from 0 to 1. Completion
 * is tracked apart from the bytes, in the set of pending bundles.
 */
#include "content/bundles/load_progress.h"

#include "platform/ui/image.h"

namespace game {

BundleLoadProgress::BundleLoadProgress(const OrderedSet<BundleRef>& bundles)
    : Pending(bundles), StartTime(Time::RealtimeSinceStartup()) {
  std::int64_t uncached = 0;
  for (const BundleRef& bundle : bundles) {
    Progress.Add(bundle, 0);
    TotalBytes += static_cast<float>(bundle->Size);
    if (bundle->IsCached) continue;
    UncachedProgress.Add(bundle, 0);
    uncached += bundle->Size;
  }
  // Shifting by 20 divides by 1048576 and rounds down: 5000000 bytes give 4.
  UncachedMegabytes = static_cast<int>(uncached >> 20);
}

void BundleLoadProgress::SetBytes(const BundleRef& bundle, float bytes) {
  Progress[bundle] = bytes;
  // A bundle that was cached at the start has no entry here, so Find gives null.
  if (float* uncached = UncachedProgress.Find(bundle)) *uncached = bytes;
}

void BundleLoadProgress::MarkLoaded(const BundleRef& bundle) {
  SetBytes(bundle, static_cast<float>(bundle->Size));
  Untrack(bundle);
}

void BundleLoadProgress::SetFraction(const BundleRef& bundle, float fraction) {
  SetBytes(bundle, static_cast<float>(bundle->Size) * fraction);
}

float BundleLoadProgress::LoadedShare() const {
  float loaded = 0;
  for (auto& [bundle, bytes] : Progress) loaded += bytes;
  // Without any bytes to load the share is 1, which also avoids a division by zero.
  return TotalBytes > 0 ? Mathf::Clamp01(loaded / TotalBytes) : 1;
}

void LoadingScreenComponent::Show(std::shared_ptr<BundleLoadProgress> progress) {
  Shown = std::move(progress);
  if (Bar) Bar->SetFillAmount(Shown->LoadedShare());
  ProgressChanged.Invoke(*Shown);
}

float LoadingScreenComponent::BarValue() const {
  if (Bar) return Bar->FillAmount();
  return Shown ? Shown->LoadedShare() : 0;
}

}  // namespace game
