/*
 * Holds the bundles and assets of the catalogue, read from JSON or added by calls, and links them
 * to each other. LoadJson clears, parses, checks and then links, in that order. The shared
 * pointers in Bundles own the entries, while the lookup tables and Dependencies hold plain
 * pointers that are valid only as long as those entries live. JSON stores dependencies as names,
 * so loading turns names into pointers and ToJson turns them back.
 */
#include "content/bundles/bundle_catalog.h"

#include <filesystem>

#include "content/bundles/asset_types.h"
#include "content/bundles/bundle_urls.h"
#include "platform/core/json.h"

namespace game {

REGISTER(AssetEntry);
REGISTER(BundleEntry);

const ClassInfo& AssetEntry::Type() const {
  // The extension counts only if the code is unknown. Code 0 is registered for Object, so it gives
  // Object even for a path that ends in ".png".
  const ClassInfo* type = AssetTypeRegistry::TryGetType(TypeCode);
  return type ? *type : AssetTypeRegistry::TypeForExtension(std::filesystem::path(Path).extension().string());
}

std::string AssetEntry::ToText() const {
  return FormatText("{0} ({1}, {2}) of {3}", Name, Path, &Type(), Bundle ? Bundle->Name : "no bundle");
}

std::string BundleEntry::FileName() const { return BundleUrls::FileName(Name, Crc); }

std::string BundleEntry::ToText() const {
  std::string assets, needs;
  for (auto& asset : Assets) assets += " " + asset->Name;
  for (auto& name : DependencyNames) needs += " " + name;
  return FormatText("{0} version {1}, {2} bytes, needs:{3}, has:{4}", Name, Hash, Size, needs, assets);
}

namespace {

/// Refuses entries without data, and bundle names that are not safe as file names.
void Check(const std::shared_ptr<BundleEntry>& bundle) {
  if (!bundle) throw FormatError("the catalogue has a bundle without data");
  const std::string& name = bundle->Name;
  // The name becomes part of a path in the cache folder, so separators and a leading dot, as in
  // "..", are refused. The explicit length 4 keeps the zero character in the set; without it the
  // literal would end there.
  if (name.empty() || name[0] == '.' || name.find_first_of(std::string_view("/\\:\0", 4)) != name.npos) {
    throw FormatError("the bundle name \"" + name + "\" cannot be used as a file name");
  }
  // A negative size would lower the sum in MissingBytes.
  if (bundle->Size < 0) throw FormatError("the size of the bundle " + name + " is negative");
  for (auto& asset : bundle->Assets) {
    if (!asset) throw FormatError("the bundle " + name + " has an asset without data");
  }
}

}  // namespace

void BundleCatalog::LoadJson(std::string_view text) {
  // The tables point into the old entries and must go together with them. If parsing or checking
  // throws, the new bundles stay behind unlinked, so the catalogue must not be used after that.
  Bundles.clear();
  PreloadAssets.reset();
  AssetByName.clear();
  BundleByAssetName.clear();
  FromJson(text, *this);
  // All bundles are checked before any is linked, since the loops below dereference every bundle
  // and asset.
  for (auto& bundle : Bundles) Check(bundle);

  for (auto& bundle : Bundles) {
    bundle->Self = bundle;
    for (auto& asset : bundle->Assets) {
      asset->Bundle = bundle.get();
      // If two assets share a name, the later one wins in both tables, so they agree with each
      // other.
      AssetByName[asset->Name] = asset.get();
      BundleByAssetName[asset->Name] = bundle.get();
    }
  }
  for (auto& bundle : Bundles) {
    bundle->Dependencies.clear();
    // An unknown name leaves a null pointer in the list, so readers of Dependencies must test for
    // null, as ToJson does.
    for (auto& name : bundle->DependencyNames) bundle->Dependencies.push_back(FindBundle(name));
  }
}

AssetEntry& BundleCatalog::Asset(std::string_view name) const {
  auto* found = AssetByName.Find(name);
  if (!found) throw AssetNotFoundException("the catalogue has no asset " + std::string(name));
  return **found;
}

BundleEntry* BundleCatalog::BundleOf(std::string_view name) const {
  auto* found = BundleByAssetName.Find(name);
  return found ? *found : nullptr;
}

// Scans from the front, so the first of several bundles with the same name is found. LoadJson pays
// for this scan once per dependency.
std::optional<std::size_t> BundleCatalog::IndexOfBundle(std::string_view name) const {
  for (std::size_t i = 0; i < Bundles.size(); ++i) {
    if (Bundles[i]->Name == name) return i;
  }
  return std::nullopt;
}

BundleEntry* BundleCatalog::FindBundle(std::string_view name) const {
  auto index = IndexOfBundle(name);
  return index ? Bundles[*index].get() : nullptr;
}

// Does not look for an existing bundle of that name; GetOrAddBundle does. The returned reference
// survives later additions, because the vector holds pointers and not the entries themselves.
BundleEntry& BundleCatalog::AddBundle(std::string name) {
  Bundles.push_back(std::make_shared<BundleEntry>());
  Bundles.back()->Self = Bundles.back();
  Bundles.back()->Name = std::move(name);
  return *Bundles.back();
}

BundleEntry& BundleCatalog::GetOrAddBundle(std::string_view name) {
  BundleEntry* bundle = FindBundle(name);
  return bundle ? *bundle : AddBundle(std::string(name));
}

AssetEntry& BundleCatalog::AddAsset(std::string_view bundleName, std::string path, std::string name,
                                    std::string_view typeName) {
  BundleEntry& bundle = GetOrAddBundle(bundleName);
  auto asset = std::make_shared<AssetEntry>();
  asset->Name = std::move(name);
  asset->Path = std::move(path);
  // Despite its name, typeName is looked up as a file extension: ".mat" gives the code of
  // Material, while a name that is not registered as an extension gives 0.
  asset->TypeCode = AssetTypeRegistry::CodeForName(typeName);
  asset->Bundle = &bundle;
  bundle.AddAsset(asset);
  AssetByName[asset->Name] = asset.get();
  return *asset;
}

void BundleCatalog::AddDependency(std::string_view bundle, std::string_view dependency) {
  auto owner = IndexOfBundle(bundle), needed = IndexOfBundle(dependency);
  // Either missing bundle leaves the list unchanged, so no null pointer is added here, unlike in
  // LoadJson.
  if (!owner) return Debug::LogError(FormatText("The catalogue has no bundle {0}", bundle));
  if (!needed) return Debug::Log(FormatText("The bundle {0} needs the missing bundle {1}", bundle, dependency));
  Bundles[*owner]->Dependencies.push_back(Bundles[*needed].get());
}

std::string BundleCatalog::ToJson() {
  for (auto& bundle : Bundles) {
    // The names are rebuilt from the pointers, which changes the entries and is why the method is
    // not const. A dependency that was not found on loading is null and drops out of the output.
    bundle->DependencyNames.clear();
    for (BundleEntry* needed : bundle->Dependencies) {
      if (needed) bundle->DependencyNames.push_back(needed->Name);
    }
  }
  return platform::ToJson(*this, true);
}

}  // namespace game
