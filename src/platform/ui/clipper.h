#pragma once

#include "platform/core/ref.h"

namespace platform {

/// Cuts graphics by giving them a clip rectangle, see `MaskableGraphic::SetClipRect`.
struct IClipper {
  virtual ~IClipper() = default;
  virtual void ApplyClip() = 0;
};

/// Registered clippers are applied in every canvas update: register when enabled, unregister when disabled.
struct ClipperRegistry {
  static void Register(const Ref<IClipper>& clipper);
  static void Unregister(const Ref<IClipper>& clipper);
};

}  // namespace platform
