#pragma once

#include "framework/needs/config.h"

namespace game {

struct SceneObjectUtil {
  /// Fills the authored fields that the node has keys for. What does not fit is logged and passed over.
  static void ApplyProperties(Described& target, IConfigNode& node,
                              std::string (*naming)(std::string_view) = &LowerFirstNaming);
};

}  // namespace game
