/*
 * Keeps one registry of the open bundles, the bundles marked as pending and the total size.
 * Register ends the pending state and adds a record; IsLoaded and Touch both renew the LastUse of
 * the record they find.
 */
#include "content/bundles/loaded_bundles.h"

#include "platform/core/assets.h"

namespace game {
namespace {

struct Registry {
  OrderedMap<BundleRef, LoadedBundle> ByBundle;  // in order of registration
  OrderedSet<BundleRef> Pending;
  std::int64_t TotalSize = 0;
};
PerRun<Registry> registry;

}  // namespace

bool LoadedBundles::IsLoaded(const BundleRef& bundle) {
  LoadedBundle* found = registry->ByBundle.Find(bundle);
  if (found) found->LastUse = Time::Now();
  return found != nullptr;
}

LoadedBundle& LoadedBundles::Touch(const BundleRef& bundle) {
  LoadedBundle& record = registry->ByBundle.At(bundle);
  record.LastUse = Time::Now();
  return record;
}

void LoadedBundles::Register(const BundleRef& bundle, const Ref<AssetBundle>& opened) {
  UnmarkPending(bundle);
  registry->ByBundle.Add(bundle, {Time::Now(), opened, bundle});
  // The sum only grows until ResetStatic replaces the registry.
  registry->TotalSize += bundle->Size;
}

bool LoadedBundles::IsPending(const BundleRef& bundle) { return registry->Pending.Contains(bundle); }
void LoadedBundles::MarkPending(const BundleRef& bundle) { registry->Pending.Add(bundle); }
void LoadedBundles::UnmarkPending(const BundleRef& bundle) { registry->Pending.Remove(bundle); }
std::int64_t LoadedBundles::TotalSize() { return registry->TotalSize; }

void LoadedBundles::ResetStatic() {
  // The registry is emptied, pending marks and size included, before the first Unload, so code
  // that runs during an Unload finds no record of a bundle that is closing.
  for (auto& [bundle, record] : std::exchange(*registry, {}).ByBundle) {
    if (record.AssetBundle) record.AssetBundle->Unload(true);
  }
}

}  // namespace game
