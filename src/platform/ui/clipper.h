#pragma once

#include "platform/core/ref.h"

namespace platform {

/// Clips graphics by setting their clip rectangle: see `MaskableGraphic::SetClipRect`.
struct IClipper {
  virtual ~IClipper() = default;
  virtual void ApplyClip() = 0;
};

/// Applies the registered clippers in every canvas update. A clipper registers when it is enabled and unregisters when
/// it is disabled.
struct ClipperRegistry {
  static void Register(const Ref<IClipper>& clipper);
  static void Unregister(const Ref<IClipper>& clipper);
};

}  // namespace platform
