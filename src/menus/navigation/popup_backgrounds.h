#pragma once

#include "framework/node.h"
#include "menus/navigation/menu_flow.h"

namespace game {

/// A parameter for handlers that open a popup: the screens behind the popup that have animators.
using PopupBackgrounds = All<NodeList<NodeWith<BackgroundAnimators>>>;

inline std::vector<Ref<Animator>> AnimatorsOf(const PopupBackgrounds& backgrounds) {
  return backgrounds.empty() ? std::vector<Ref<Animator>>() : backgrounds[0].Its->Animators;
}

}  // namespace game
