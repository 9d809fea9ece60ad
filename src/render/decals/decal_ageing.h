#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"

namespace game {

/// A decal in the scene. Its mesh and its material go with it.
struct DecalEntry {
  Ref<GameObject> Object;
  Ref<platform::Material> Material;  // its own copy
  float Expiry = 0;                  // game time
  int Kind = 0;                      // of the list that made it
};
using DecalEntries = std::list<DecalEntry>;  // the oldest first

/// Makes decal objects of one kind. All kinds of an owner share their entries, and so the order of drawing.
class DecalObjectList {
 public:
  static constexpr int FirstQueue = 2200;

  const int MaxCount;  // one more can be there
  const float LifetimeScale;
  const Ref<GameObject> Parent;

  DecalObjectList(Ref<GameObject> parent, int maxCount, float lifetimeScale, DecalEntries& entries);
  virtual ~DecalObjectList() = default;

  int Count() const;  // of its own kind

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

/// The decals of shots. Their shader fades them out; the objects go when a later one comes.
class DecalAgeing : public DecalObjectList {
 public:
  using DecalObjectList::DecalObjectList;

  void Add(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint, float lifetime);
  void Update();  // removes what has expired, of every kind

 protected:
  int EvictKind() const override { return 0; }
  std::string ObjectName() const override { return "Decal"; }
};

/// The decals of impact marks.
class ImpactMarkAgeing : public DecalObjectList {
 public:
  using DecalObjectList::DecalObjectList;

  Ref<GameObject> Add(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint, float lifetime);
  void Remove(const Ref<GameObject>& target);  // and the entries of objects that are gone

 protected:
  int EvictKind() const override { return 1; }
  std::string ObjectName() const override { return "Impact mark"; }
};

}  // namespace game
