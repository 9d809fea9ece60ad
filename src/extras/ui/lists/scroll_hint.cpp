/*
 * Tells the animator in each frame whether the list's normalized scroll position is still below
 * 0.7.
 */
#include "extras/ui/lists/scroll_hint.h"

#include "platform/animation/animator.h"
#include "platform/ui/scroll_rect.h"
#include "ui/animation/clips.h"

namespace game {

void ScrollHint::Awake() { animator = GetComponent<Animator>(); }

void ScrollHint::Update() { animator->SetBool(ShownFlag, List->HorizontalNormalizedPosition() < 0.7f); }

}  // namespace game
