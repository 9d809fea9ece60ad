#pragma once

#include "framework/framework.h"

namespace game {

/// Captions by their keys.
struct CaptionTable {
  OrderedMap<std::string, std::string> Captions;
  RECORD(Captions)

  std::string Lookup(std::string_view key) const;  // empty for an unknown key; "\n" in a caption is a line break
};

}  // namespace game
