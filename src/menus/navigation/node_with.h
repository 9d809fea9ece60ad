#pragma once

#include "framework/node.h"

namespace game {

/// The node of every entity that has one component: `NodeWith<NameTextComponent>& named` has `named.Its->Text`.
template <class T>
struct NodeWith : Node {
  Has<T> Its;
};

}  // namespace game
