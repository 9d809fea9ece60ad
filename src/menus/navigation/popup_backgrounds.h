#pragma once

#include "menus/navigation/menu_flow.h"

namespace game {

/// The parameter of a handler that opens a popup: the screens behind it, if any have animators.
using PopupBackgrounds = All<NodeList<NodeWith<BackgroundAnimators>>>;

inline std::vector<Ref<Animator>> AnimatorsOf(const PopupBackgrounds& backgrounds) {
  return backgrounds.empty() ? std::vector<Ref<Animator>>() : backgrounds[0].Its->Animators;
}

}  // namespace game
