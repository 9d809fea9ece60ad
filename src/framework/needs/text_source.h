#pragma once

#include "framework/component.h"

namespace game {

/// A component that shows a text of the configuration. It enters its entity with the text already looked up.
struct ITextSource {
  virtual bool Loaded() const = 0;  // the last refresh found a text
  virtual void Refresh() = 0;

 protected:
  ~ITextSource() = default;
};

}  // namespace game
