#pragma once

#include "framework/component.h"
#include "platform/core/hash128.h"

namespace game {

struct BundleEntry;

struct AssetNotFoundException : KeyNotFoundError {
  using KeyNotFoundError::KeyNotFoundError;
};

/// Describes an asset in a bundle.
struct AssetEntry : Described {
  std::string Name;           // name that requests use
  std::string Path;           // path inside the bundle
  std::int32_t TypeCode = 0;  // number of the class in AssetTypeRegistry
  FIELDS(Described, Name, Path, TypeCode)
  BundleEntry* Bundle = nullptr;

  const ClassInfo& Type() const;
  std::string ToText() const;
};

/// Describes a bundle on the server. The catalogue owns this entry; use a BundleRef to keep it.
struct BundleEntry : Described {
  std::string Name;
  std::string Hash;       // identifies the version
  std::uint32_t Crc = 0;  // of the bundle's file
  std::int32_t Size = 0;  // bytes
  std::string Sha256;     // of the bundle's file, to detect forged files; not checked if empty
  std::vector<std::string> DependencyNames;
  std::vector<std::shared_ptr<AssetEntry>> Assets;
  FIELDS(Described, Name, Hash, Crc, Size, Sha256, DependencyNames, Assets)
  std::vector<BundleEntry*> Dependencies;  // null for names that no bundle has
  bool IsCached = false;                   // the bundle's file is on this machine
  std::weak_ptr<BundleEntry> Self;         // set by the catalogue

  std::string FileName() const;
  Hash128 VersionHash() const { return Hash128::Parse(Hash); }
  void SetVersionHash(const Hash128& hash) { Hash = hash.ToText(); }
  void AddAsset(std::shared_ptr<AssetEntry> asset) { Assets.push_back(std::move(asset)); }
  void CopyDependenciesTo(std::vector<BundleEntry*>& bundles) const {
    bundles.insert(bundles.end(), Dependencies.begin(), Dependencies.end());
  }
  std::string ToText() const;
  friend bool operator==(const BundleEntry& a, const BundleEntry& b) { return a.Crc == b.Crc && a.Name == b.Name; }
};

/// Keeps a bundle entry, also as a key. References are equal if their bundles have the same file name.
class BundleRef {
 public:
  BundleRef(BundleEntry& bundle) : entry(bundle.Self) {}
  BundleEntry* operator->() const { return entry.get(); }
  BundleEntry& operator*() const { return *entry; }
  friend bool operator==(const BundleRef& a, const BundleRef& b) { return *a == *b; }
  std::string ToText() const { return entry->FileName(); }

 private:
  std::shared_ptr<BundleEntry> entry;
};

/// Lists all bundles and their assets.
class BundleCatalog {
 public:
  std::vector<std::shared_ptr<BundleEntry>> Bundles;
  std::optional<std::vector<std::string>> PreloadAssets;  // assets whose bundles are downloaded in the background
  RECORD(Bundles, PreloadAssets)
  OrderedMap<std::string, AssetEntry*> AssetByName;
  OrderedMap<std::string, BundleEntry*> BundleByAssetName;

  void LoadJson(std::string_view text);                // throws FormatError
  AssetEntry& Asset(std::string_view name) const;      // throws AssetNotFoundException
  BundleEntry* BundleOf(std::string_view name) const;  // bundle of an asset; null for an unknown name
  bool HasAsset(std::string_view name) const { return AssetByName.Contains(name); }

  // For the tool that writes catalogues.
  BundleEntry* FindBundle(std::string_view name) const;
  std::optional<std::size_t> IndexOfBundle(std::string_view name) const;
  BundleEntry& AddBundle(std::string name);
  BundleEntry& GetOrAddBundle(std::string_view name);
  AssetEntry& AddAsset(std::string_view bundle, std::string path, std::string name, std::string_view typeName);
  void AddDependency(std::string_view bundle, std::string_view dependency);
  std::string ToJson();
};

/// On the content entity.
struct CatalogComponent : PlainComponent {
  std::shared_ptr<BundleCatalog> Catalog;
};
struct BundleBaseUrlComponent : PlainComponent {
  std::string Url;  // the file name is appended to this address
  FIELDS(PlainComponent, Url)
};

}  // namespace game

template <>
struct std::hash<game::BundleRef> {
  std::size_t operator()(const game::BundleRef& bundle) const {
    return std::hash<std::string>()(bundle->Name) ^ bundle->Crc;
  }
};
