/*
 * Finds the models of a profile by index and copies whole profiles.
 */
#include "render/postfx/post_fx_profile.h"

namespace game {

PostFxModel& PostFxProfile::Model(int place) {
  auto inOrder = std::apply([](auto&... model) { return std::array<PostFxModel*, Count>{&model...}; }, models);
  // Places count from 1, so DebugView is element 0.
  return *At(inOrder, place - 1);
}

Object* PostFxProfile::CloneAsset() {
  auto* copy = new PostFxProfile;
  copy->models = models;
  // Otherwise the copied grading model would still share data with the original.
  copy->Get<GradingFxModel>().StopSharing();
  return copy;
}

}  // namespace game
