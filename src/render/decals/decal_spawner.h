#pragma once

#include "framework/framework.h"

namespace game {

struct DecalContext;
class DecalSettings;
struct HitListEvent;
struct IndexedTransformList;

/// Throws decals. Nothing happens where the ray finds no surface that takes them.
struct DecalSpawner {
  static void Spawn(DecalContext& context, const DecalSettings& settings, const Vector3& origin,
                    const Vector3& direction);
  /// From the barrel to where the shot ended.
  static void SpawnAtTarget(const HitListEvent& hits, DecalContext& context, const DecalSettings& settings,
                            const IndexedTransformList& source);
};

}  // namespace game
