#pragma once

#include "framework/framework.h"

namespace game {

struct DecalContext;
class DecalSettings;
struct HitListEvent;
struct IndexedTransformList;

/// Creates decals. Does nothing if the ray meets no surface for decals.
struct DecalSpawner {
  static void Spawn(DecalContext& context, const DecalSettings& settings, const Vector3& origin,
                    const Vector3& direction);
  /// Uses the ray from the barrel to the end of the shot.
  static void SpawnAtTarget(const HitListEvent& hits, DecalContext& context, const DecalSettings& settings,
                            const IndexedTransformList& source);
};

}  // namespace game
