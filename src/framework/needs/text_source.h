#pragma once

#include "framework/component.h"

namespace game {

/// Implemented by components with texts from the configuration. The texts are loaded before the component is added to
/// its entity.
struct ITextSource {
  virtual bool Loaded() const = 0;  // whether the texts were loaded
  virtual void Refresh() = 0;

 protected:
  ~ITextSource() = default;
};

}  // namespace game
