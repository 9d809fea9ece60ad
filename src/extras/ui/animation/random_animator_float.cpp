/*
 * Picks one value between the two limits at the start and writes it to the animator parameter.
 */
#include "extras/ui/animation/random_animator_float.h"

#include "platform/animation/animator.h"

namespace game {

void RandomAnimatorFloat::Start() { GetComponent<Animator>()->SetFloat(Parameter, Random::Range(Minimum, Maximum)); }

}  // namespace game
