#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"

namespace game {

/// A decal in the scene. Its mesh and material are destroyed with it.
struct DecalEntry {
  Ref<GameObject> Object;
  Ref<platform::Material> Material;  // a copy for this decal only
  float Expiry = 0;                  // game time
  int Kind = 0;                      // `EvictKind` of the list that created the decal
};
using DecalEntries = std::list<DecalEntry>;  // sorted from the oldest to the newest

/// Creates the objects of one kind of decals. All kinds of an owner share one list of entries, and with it the drawing
/// order.
class DecalObjectList {
 public:
  static constexpr int FirstQueue = 2200;

  const int MaxCount;  // with more decals than this, each new decal replaces the oldest one
  const float LifetimeScale;
  const Ref<GameObject> Parent;

  DecalObjectList(Ref<GameObject> parent, int maxCount, float lifetimeScale, DecalEntries& entries);
  virtual ~DecalObjectList() = default;

  int Count() const;  // decals that this list has created

 protected:
  virtual int EvictKind() const = 0;
  virtual std::string ObjectName() const = 0;

  DecalEntry& Append(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint, float lifetime);
  void RemoveAndRenumber(const std::function<bool(const DecalEntry&)>& isDone);

  DecalEntries& Entries;

 private:
  void EvictOldest();
  static void SetVertexColors(Mesh& mesh, Color tint, float life);
  DecalEntry CreateDecalObject(const Ref<Mesh>& mesh, const Ref<Material>& material, float expiry) const;
};

/// The decals of shots. Their shader fades them out; their objects are removed when later decals are added.
class DecalAgeing : public DecalObjectList {
 public:
  using DecalObjectList::DecalObjectList;

  void Add(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint, float lifetime);
  void Update();  // removes expired decals of every kind

 protected:
  int EvictKind() const override { return 0; }
  std::string ObjectName() const override { return "Decal"; }
};

/// The decals of the marks that players put on walls.
class ImpactMarkAgeing : public DecalObjectList {
 public:
  using DecalObjectList::DecalObjectList;

  Ref<GameObject> Add(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint, float lifetime);
  void Remove(const Ref<GameObject>& target);  // also removes the entries of destroyed objects

 protected:
  int EvictKind() const override { return 1; }
  std::string ObjectName() const override { return "Impact mark"; }
};

}  // namespace game
