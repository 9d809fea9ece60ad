#pragma once

#include "framework/component.h"
#include "render/decals/decal_ageing.h"
#include "render/decals/decal_mesh_generator.h"

namespace game {

/// On the hull of a vehicle whose shots leave decals.
class DecalLimits : public Behaviour, public IComponent {
 public:
  int MaxCount = 100;
  float LifetimeScale = 1;
  bool Enabled = true;
  int MaxSprayDecals = 8;  // for one shot of pellets
  FIELDS(Behaviour, MaxCount, LifetimeScale, Enabled, MaxSprayDecals)
};

/// The decals of an entity, such as a vehicle.
struct DecalContext : PlainComponent {
  DecalEntries Entries;
  DecalMeshGenerator Generator;
  std::optional<DecalAgeing> Ageing;
  std::optional<ImpactMarkAgeing> MarkAgeing;
  bool Enabled = false;
};

}  // namespace game
