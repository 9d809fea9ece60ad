#pragma once

#include "framework/framework.h"

namespace game {

/// One effect of a camera: whether it runs, and how.
class PostFxModel {
 public:
  virtual ~PostFxModel() = default;
  bool Enabled() const { return isEnabled; }
  void SetEnabled(bool value) {
    isEnabled = value;
    if (value) Validate();
  }
  virtual void Validate() {}
  virtual std::unique_ptr<PostFxModel> Clone() const { return std::make_unique<PostFxModel>(*this); }

 private:
  bool isEnabled = false;
};

struct AntiAliasFxSettings {
  int Method = 0;  // 0 by edges, 1 over time
};
class AntiAliasFxModel : public PostFxModel {
 public:
  AntiAliasFxSettings Settings;
  std::unique_ptr<PostFxModel> Clone() const override { return std::make_unique<AntiAliasFxModel>(*this); }
};

struct GradingSettings {
  float Saturation = 1;
};
class GradingFxModel : public PostFxModel {
 public:
  const GradingSettings& Settings() const { return settings; }
  void SetSettingsAndValidate(const GradingSettings& value) {
    settings = value;
    Validate();
  }
  std::unique_ptr<PostFxModel> Clone() const override { return std::make_unique<GradingFxModel>(*this); }

 private:
  GradingSettings settings;
};

/// Which effects a camera has. The places of the models are fixed, from 1 to 15.
class PostFxProfile : public DataAsset {
 public:
  static constexpr int Count = 15, AntiAlias = 3, Occlusion = 4, Grading = 10, CustomLut = 11, Fringe = 12, Grain = 13,
                       Vignette = 14;
  FIELDS(DataAsset)

  PostFxProfile() {
    for (auto& model : models) model = std::make_unique<PostFxModel>();
    models[AntiAlias - 1] = std::make_unique<AntiAliasFxModel>();
    models[Grading - 1] = std::make_unique<GradingFxModel>();
  }
  PostFxModel& Model(int place) { return *At(models, place - 1); }

 private:
  Object* CloneAsset() override {
    auto* copy = new PostFxProfile;
    for (int i = 0; i < Count; ++i) copy->models[i] = models[i]->Clone();
    return copy;
  }
  std::array<std::unique_ptr<PostFxModel>, Count> models;
};

/// Gives the camera on its object the effects of a profile.
class PostFxDriver : public Behaviour {
 public:
  Ref<PostFxProfile> Profile;
  FIELDS(Behaviour, Profile)
};

}  // namespace game
