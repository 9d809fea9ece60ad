#pragma once

#include <tuple>

#include "render/postfx/grading_model.h"

namespace game {

/// The effects of a camera. A model is accessed by its class or by its fixed index.
class PostFxProfile : public DataAsset {
 public:
  enum Place : int {
    DebugView = 1,
    Fog,
    AntiAlias,
    Occlusion,
    Reflection,
    FocusBlur,
    MotionBlur,
    Exposure,
    Glow,
    Grading,
    CustomLut,
    Fringe,
    Grain,
    Vignette,
    Dither
  };
  static constexpr int Count = Dither;
  FIELDS(DataAsset)

  PostFxModel& Model(int place);
  template <class M>
  M& Get() {
    return std::get<M>(models);
  }

 private:
  Object* CloneAsset() override;

  std::tuple<DebugViewFxModel, FogFxModel, AntiAliasFxModel, OcclusionFxModel, ReflectionFxModel, FocusBlurFxModel,
             MotionBlurFxModel, ExposureFxModel, GlowFxModel, GradingFxModel, CustomLutFxModel, FringeFxModel,
             GrainFxModel, VignetteFxModel, DitherFxModel>
      models;
};

}  // namespace game
